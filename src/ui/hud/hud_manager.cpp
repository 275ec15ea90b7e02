/*
 * Keeps the stack of open pop-ups, answers the back key, shows the channeling bar and plays the
 * end of the match. Opening pushes onto the stack and closing erases from it, and the HUD returns
 * once the stack is empty. The settings screen and pending questions are kept outside that stack,
 * so whatever asks if the battlefield is covered must test all three. The end of the match runs as
 * a routine that waits, then clears all of them except the questions before it opens the summary.
 */
#include "ui/hud/hud_manager.h"

#include <algorithm>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/client/control/track_unit_controller.h"
#include "nls/english_names.h"
#include "nls/static_string_resource.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "protocol/match/server_to_client/skills.h"
#include "ui/framework/view.h"
#include "ui/hud/confirmation.h"
#include "ui/hud/drone_selection.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/match_summary.h"
#include "ui/hud/message_handlers.h"
#include "ui/hud/settings_screen_view_model.h"
#include "ui/hud/skill_button_manager.h"
#include "ui/hud/tutorial_input_layer.h"
#include "ui/widgets/generic_pop_up.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<HudManager>);
const Engine::AnimationOperation hudOperations[] = {
    {"CloseLastPopUp", &HudManager::CloseLastPopUp},
    {"OpenMatchStatsPopUp", &HudManager::OpenMatchStatsPopUp},
    {"OpenAttributesPopUp", &HudManager::OpenAttributesPopUp},
    {"OpenNewSettingsScreen", &HudManager::OpenNewSettingsScreen},
    {"ShowSurrenderPopUp", &HudManager::ShowSurrenderPopUp},
    {"OnSkipTutorial", &HudManager::OnSkipTutorial},
    {"OnFinishTutorial", &HudManager::OnFinishTutorial},
};

// With a focus the summary opens after 2 + 3 = 5 seconds, without one after 3.
constexpr float cameraMoveSeconds = 2, secondsBeforeSummary = 3;

}  // namespace

HudManager& HudManager::Current() {
    return RequireSceneSingleton(FindSceneSingleton<HudManager>("HudManager"), "No HudManager found");
}

void HudManager::OnStart() {
    ClientBehaviour::OnStart();
    // The bar is refreshed by simulation ticks, the unit in which a channeling's start and end are
    // given.
    ClientMapService().OnSimulationTick().Add(this, &HudManager::ShowChanneling);
}

/// The back key closes what the player has opened himself, but nothing that waits for his answer.
void HudManager::OnFrame() {
    // A pending question blocks the key even for the settings, and the settings come before the
    // stack because they lie over it.
    if (!Engine::Input::WasPressed("Escape") || IsAsking()) return;
    if (SettingsScreen->Object()->ActiveSelf()) return CloseSettingsScreen();
    const SceneObject* top = CurrentPopUp();
    const bool isOver = ClientContext::Current().Phase > Common::ServerMapState::InMatch;
    // The comparison relies on the order of the phases: whatever comes after `InMatch` counts as
    // over, so this key cannot close the summary then.
    if (!top || isOver || top->GetComponent<DroneSelection>() || TutorialInputLayer::Current().LayerEnabled()) return;
    CloseLastPopUpUnlessModal();
}

// `EndMatch` sets this flag in the shared context, and a new tank is what clears it here.
void HudManager::OnPlayerTankCreated() { ClientContext::Current().HideHealthBars = false; }

SceneObject* HudManager::TooltipParent() const { return TooltipContainer.Get(); }

// An empty result means that there is no tank, which a caller can tell apart from a tank with 0
// points.
std::optional<float> HudManager::PlayerHullPoints() const {
    const ClientTank* tank = FindPlayerTank();
    return tank ? std::optional(tank->HullPoints()) : std::nullopt;
}

// ---- The stack of pop-ups ----

void HudManager::OpenPopUp(SceneObject& popUp, bool hideHud) {
    // The latest call decides: opening a pop-up with `hideHud` false over one that hid the HUD
    // shows the HUD again.
    HideHud(hideHud);
    SystemMessages->HideMessage();
    popUpStack_.emplace_back(&popUp);
    if (auto* shown = popUp.GetComponent<AbstractPopUp>()) shown->Show();
}

void HudManager::ClosePopUp(const SceneObject& popUp) {
    // The search starts at the top, so if a pop-up stands on the stack twice, its upper entry
    // goes. One that is not on the stack is ignored.
    const auto entry = std::find(popUpStack_.rbegin(), popUpStack_.rend(), &popUp);
    if (entry == popUpStack_.rend()) return;
    // The base of a reverse iterator lies one element behind the one it refers to, hence the step.
    // In a stack A, B, A the search for A stops at index 2, the next reverse position is B at
    // index 1, and its base is index 2 again, the entry to erase.
    popUpStack_.erase(std::next(entry).base());
    if (auto* shown = popUp.GetComponent<AbstractPopUp>()) shown->Hide();
    // While other pop-ups remain, the HUD keeps the visibility it has.
    if (popUpStack_.empty()) HideHud(false);
}

void HudManager::CloseLastPopUp() {
    if (!popUpStack_.empty()) ClosePopUp(*popUpStack_.back());
}

void HudManager::CloseLastPopUpUnlessModal() {
    const SceneObject* top = CurrentPopUp();
    const auto* popUp = top ? top->GetComponent<AbstractPopUp>() : nullptr;
    // A pop-up without an `AbstractPopUp` component cannot ask for an answer and therefore closes.
    if (top && !(popUp && popUp->NeedsAnswer())) ClosePopUp(*top);
}

void HudManager::CloseAllPopUps() {
    // Dropped before the loop, so that no request is still waiting when the pop-ups close.
    if (GenericPopUp* modal = GenericPopUp::Find()) modal->DropWaitingRequests();
    while (!popUpStack_.empty()) CloseLastPopUp();
    // Needed when the stack was empty from the start: `ClosePopUp` has not run then, and
    // `PlayEndMatch` may have hidden the HUD.
    HideHud(false);
}

SceneObject* HudManager::CurrentPopUp() const { return popUpStack_.empty() ? nullptr : popUpStack_.back().Get(); }

bool HudManager::IsAsking() {
    const auto& popUps = ClientContext::Current().PopUpManager;
    return popUps && !popUps->IsPopUpQueueEmpty();
}

bool HudManager::TakesKeys() const {
    return !CurrentPopUp() && !IsAsking() && !SettingsScreen->Object()->ActiveSelf() && !Engine::Input::IsTextWanted();
}

// Only the opacity changes; the HUD's objects stay active and keep updating.
void HudManager::HideHud(bool hide) { Hud->SetAlpha(hide ? 0 : 1); }

void HudManager::OpenMatchStatsPopUp() { OpenPopUp(*MatchStatsPopUp); }

void HudManager::OpenAttributesPopUp() { OpenPopUp(*AttributesPopUp); }

void HudManager::OpenMatchProfilePopUp(std::shared_ptr<const MatchPlayerData> playerData) {
    // Set before the pop-up opens, so that the data is in place when its `Show` runs.
    CurrentProfileMatchPlayerData = std::move(playerData);
    OpenPopUp(*MatchProfilePopUp);
}

// ---- The settings, which lie over everything ----

void HudManager::OpenNewSettingsScreen() {
    // Each opening gets a new view model. It is activated here and deactivated in
    // `CloseSettingsScreen`, which fetches it from the data context of the view.
    const auto settings = std::make_shared<SettingsScreenViewModel>();
    settings->CloseButtonCommand = std::make_shared<GenericCommand>([this] { CloseSettingsScreen(); });
    settings->Activate();
    SettingsScreen->Object()->SetActive(true);
    View::Show(*SettingsScreen->Object(), settings);
}

void HudManager::CloseSettingsScreen() {
    // The end of the match calls this without knowing whether the settings were ever open, hence
    // the test. The data context is not cleared, so a later call can reach the same view model
    // again.
    if (const auto settings = SettingsScreen->DataContext().Shared<SettingsScreenViewModel>()) settings->Deactivate();
    SettingsScreen->Object()->SetActive(false);
}

// ---- Leaving the match ----

void HudManager::ShowSurrenderPopUp() {
    GenericPopUp::Current().ShowModalYesNo(StaticStringResource::MatchAbortConfirmationHeader(),
                                           StaticStringResource::MatchAbortConfirmationText(),
                                           [] { SendToServer(ToServer::AbortMatchRequest()); });
}

void HudManager::OnSkipTutorial() {
    AskForConfirmation(StaticStringResource::SkipTutorialConfirmationDialogHeader(),
                       StaticStringResource::SkipTutorialConfirmationDialog(), [] {
                           ToServer::InstantMatchFinishRequest request;
                           request.MatchEndReason = Common::MatchEndReason::AbortMatch;
                           request.WinningTeam = Common::Team::TeamInvalid;
                           SendToServer(request);
                           // Stored only in the confirmed case, together with the request to
                           // finish.
                           CachedPrefs::Lobby::SetSkipTutorial(true);
                           CachedPrefs::Save();
                       });
}

void HudManager::OnFinishTutorial() { TutorialInputLayer::Current().FireOnUserInput(nullptr); }

void HudManager::PlayEndMatch(SceneObject* focusPosition) {
    // The settings lie over everything and would hide the camera's move.
    CloseSettingsScreen();
    HideHud(true);
    Hud->SetBlocksRays(false);  // a pop-up opened by an unseen button would cover the summary
    StartRoutine(EndMatch(focusPosition));
}

// The focus comes as a `Ref` by value because the routine keeps its parameters across the waits
// and uses this one again afterwards.
Engine::Routine HudManager::EndMatch(Ref<SceneObject> focusPosition) {
    ClientContext::Current().HideHealthBars = true;
    if (focusPosition) {
        TrackUnitController->SetFixedCameraPosition(focusPosition.Get(), false, cameraMoveSeconds);
        co_await Engine::Seconds(cameraMoveSeconds);
        const Vector3 camera = TrackUnitController->trackingCameraTarget->Object()->Position();
        Logger::Get("HudManager")
            .Debug(Engine::Format("Camera distance to reactor = {0}", Distance(camera, focusPosition->Position())));
    }
    co_await Engine::Seconds(secondsBeforeSummary);
    // The hidden HUD has still taken touches.
    CloseSettingsScreen();
    // This shows the HUD for a moment and the next line hides it again. No wait may come between
    // them, or the HUD would appear in front of the summary.
    CloseAllPopUps();
    OpenPopUp(*MatchSummary::Current().Object());
}

// ---- Channeling ----

void HudManager::ShowChanneling() {
    const ClientTank* tank = FindPlayerTank();
    if (!tank || !ChannelingBar) return;
    const FromServer::StartTankChanneling* status = tank->ChannelingStatus();
    const uint32_t tick = ClientMapService().EstimatedTick();
    // The end is exclusive: a channeling from tick 100 to 160 shows at ticks 100 to 159. This also
    // guarantees that the unsigned differences below do not wrap and that the maximum is above
    // zero; at tick 130 the bar stands at 30 of 60.
    const bool isChanneling = status && status->StartTick <= tick && tick < status->EndTick;
    ChannelingBar->Object()->SetActive(isChanneling);
    if (!isChanneling) return;
    ChannelingBar->SetMaximum(static_cast<float>(status->EndTick - status->StartTick));
    ChannelingBar->SetValue(static_cast<float>(tick - status->StartTick));
    if (!ChannelingText) return;
    ChannelingText->SetContent(Engine::Format("{0} {1}", NLS::LocalizeName(status->ChannelingDescription.value_or("")),
                                              CountdownText(SecondsUntil(status->EndTick), "{0:N0}")));
}

}  // namespace Vornholt::UI
