#include <algorithm>
#include <array>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/developer/dev_panel.h"
#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/client/client_map_main.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_control_point.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "ui/hud/combi_health_bar.h"

namespace Vornholt {

using Common::DevelopmentRights;
using Common::Team;
using Game::Client::CachedPrefs;
using Game::Client::ClientMapMain;
using Game::Client::ClientMapService;
using Game::Client::Context;
using Game::Client::DisplayThrottle;
namespace ToServer = Game::Client::ToServer;

/// Steers the match, and switches parts of the HUD and of its effects. The server decides what of it is allowed.
class ClientMapDevButtons final : public DevPanel {
public:
    /// What "EnableDisableUI" and "ShowHideUI" work on.
    std::vector<Ref<SceneObject>> UiObjectToDeactivate;
    bool EnableUI = true, ShowHealthbars = true, ShowUI = true;

    void OnWake() override {
        if (!Common::DevelopmentRightsExtension::Contains(DevelopmentRightsOfAccount(),
                                                          DevelopmentRights::EnableMapDevelopmentMenu))
            return Object()->SetActive(false);
        using Panel = ClientMapDevButtons;
        AddButtons<Panel>({
            {"InstantMatchFinishVictory", [](Panel&) { FinishMatch(OwnTeam()); }},
            {"InstantMatchFinishDefeat", [](Panel&) { FinishMatch(EnemyTeam()); }},
            {"WipeCreeps", [](Panel&) { Send(ToServer::RequestWipeCreeps()); }},
            {"WipeTanks", [](Panel&) { Send(ToServer::RequestWipeTanks()); }},
            {"DominationPoolA", [](Panel&) { StepDominationPool("A"); }},
            {"DominationPoolB", [](Panel&) { StepDominationPool("B"); }},
            {"DominationPoolC", [](Panel&) { StepDominationPool("C"); }},
            {"ReportSelf", [](Panel&) { ReportSelf(); }},
        });
        // The parts of the HUD, by the names of their objects.
        const std::pair<const char*, std::vector<const char*>> parts[] = {
            {"ToggleCombatMessages", {"CombatMessages"}},
            {"ToggleEnemyUnitFrames", {"Enemy1", "Enemy2", "Enemy3", "Enemy4"}},
            {"ToggleOwnUnitFrames", {"Ally1", "Ally2", "Ally3"}},
            {"ToggleMenu", {"MenuDrawer"}},
            {"ToggleOwnInfoFrame", {"PlayerInfoFrame"}},
            {"ToggleTargetInfoFrame", {"TargetInfoFrame"}},
            {"ToggleSkillButtons", {"SkillButtons"}},
            {"ToggleUpgrades", {"ShopBox"}},
            {"ToggleMessages", {"MessageController"}},
            {"ToggleMinimap", {"Minimap"}},
            {"ToggleDevButtons", {"DevButtons"}},
        };
        for (const auto& [name, objects] : parts) AddButton(name, [this, objects] { Fade(objects); });
        AddButtons<Panel>({
            {"EnableDisableUI", [](Panel& panel) { panel.OnEnableDisableUI(); }},
            {"ShowHideUI", [](Panel& panel) { panel.OnShowHideUI(); }},
            {"ShowHideHealthbars",
             [](Panel& panel) { UI::CombiHealthBar::ToggleShowHealthbarsDevButton(panel.ShowHealthbars ^= true); }},
            {"ShowCombatMessages", [](Panel&) { Cycle(Context().ShowCombatMessages); }},
            {"MapEffects", [](Panel& panel) { panel.Cycle(Context().ShowMapEffects, "MapEffects"); }},
            {"ModifierEffects", [](Panel& panel) { panel.Cycle(Context().ShowModifierEffects, "ModifierEffects"); }},
            {"UnitEffects", [](Panel& panel) { panel.Cycle(Context().ShowUnitEffects, "UnitEffects"); }},
            {"ShowSkillCooldowns", [](Panel&) { Context().ShowSkillCooldowns ^= true; }},
            {"TogglePlayerNames", [](Panel&) { TogglePlayerNames(); }},
        });
    }

    void OnEnableDisableUI() {
        EnableUI = !EnableUI;
        for (const auto& object : UiObjectToDeactivate)
            if (object) object->SetActive(EnableUI);
    }
    void OnShowHideUI() {
        ShowUI = !ShowUI;
        for (const auto& object : UiObjectToDeactivate)
            if (auto* group = object ? object->GetComponent<Engine::CanvasGroup>() : nullptr) group->SetAlpha(ShowUI);
    }

    static void Fields(auto&& f) {
        f(Extends<ClientMapDevButtons, DevPanel>);
        f(Member<&ClientMapDevButtons::UiObjectToDeactivate>);
    }

private:
    static ClientMapService& Match() { return Engine::Require(ClientMapMain::FindService()); }
    static Team OwnTeam() { return Match().PlayerTeam(); }
    static Team EnemyTeam() { return OwnTeam() == Team::Team01 ? Team::Team02 : Team::Team01; }
    static void Send(auto message) { Match().Send(std::make_shared<decltype(message)>(std::move(message))); }

    static void FinishMatch(Team winner) {
        ToServer::InstantMatchFinishRequest request;
        request.MatchEndReason = Common::MatchEndReason::EndMatch;
        request.WinningTeam = winner;
        Send(request);
    }

    /// Each press drains the enemy's pool at that control point further; after the last one it is full again.
    static void StepDominationPool(std::string_view letter) {
        const auto& points = Match().AllControlPoints();
        const auto point = std::ranges::find_if(points, [&](const auto& p) { return p->Name().ends_with(letter); });
        if (point == points.end()) return;
        const float pool =
            OwnTeam() == Team::Team02 ? (*point)->Team1DominationPointPool : (*point)->Team2DominationPointPool;
        const float drained = 100 - pool / (*point)->DominationPoolPerTeam() * 100;
        constexpr std::array<float, 6> dominationPoolSteps{10, 30, 50, 70, 90, 99};
        const auto next = std::ranges::upper_bound(dominationPoolSteps, drained);

        ToServer::SetControlPointState request;
        request.InstanceId = (*point)->InstanceId();
        request.Team = OwnTeam();
        request.DominationPoolPercentage = next == dominationPoolSteps.end() ? 0 : *next;
        Send(request);
    }

    void Fade(const std::vector<const char*>& names) const {
        for (const char* name : names) {
            SceneObject* part = Object()->Root()->FindDescendant(name);
            if (!part) continue;
            auto* group = part->GetComponent<Engine::CanvasGroup>();
            if (!group) group = part->AddComponent<Engine::CanvasGroup>();
            group->SetAlpha(1 - group->Alpha());
        }
    }

    /// Every one, every second one and so on up to the fourth, then none.
    static void Cycle(DisplayThrottle& shown) { shown.Every = shown.Every > 3 ? 0 : shown.Every + 1; }
    void Cycle(DisplayThrottle& shown, const char* name) const {
        Cycle(shown);
        const SceneObject& button = Engine::Require(ButtonParent->FindChild(name));
        Engine::Require(button.GetComponentInChildren<Engine::Text>(Engine::Include::Inactive))
            .SetContent(Engine::Format("{0}: {1}", name, shown.Every));
    }

    static void TogglePlayerNames() {
        CachedPrefs::Game::ShowUnitAccountNames.Set(!CachedPrefs::Game::ShowUnitAccountNames());
        CachedPrefs::Save();
    }
};

namespace {
static_assert(Engine::Registered<ClientMapDevButtons>);
}

}  // namespace Vornholt
