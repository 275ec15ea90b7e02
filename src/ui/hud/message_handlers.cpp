#include "ui/hud/message_handlers.h"

#include <algorithm>

#include "client/context/client_context.h"
#include "client/context/client_statics.h"
#include "engine/animation/animation_operation.h"
#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/core/records/i_icon_specification.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/objective_specifications.h"
#include "nls/nls_adapter.h"
#include "ui/hud/game_time_display.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

namespace {

using Game::Client::MessageSettingsMatch;

static_assert(
    Engine::Registered<SystemMessageHandler, GameMessageHandler, StatusMessageHandler, AuxiliaryMessageHandler>);
const Engine::AnimationOperation toggleDisplay("ToggleDisplay", &GameMessageHandler::ToggleDisplay);

struct Banner {
    StatusMessageType Type;
    Ref<Engine::Sprite> MessageSettingsMatch::*Picture;
};

constexpr Banner banners[] = {
    {StatusMessageType::Captured, &MessageSettingsMatch::TextCaptured},
    {StatusMessageType::Defended, &MessageSettingsMatch::TextDefended},
    {StatusMessageType::Destroyed, &MessageSettingsMatch::TextDestroyed},
    {StatusMessageType::Devastating, &MessageSettingsMatch::TextDevastating},
    {StatusMessageType::Dominating, &MessageSettingsMatch::TextDominating},
    {StatusMessageType::DoubleKill, &MessageSettingsMatch::TextDoubleKill},
    {StatusMessageType::FirstStrike, &MessageSettingsMatch::TextFirstStrike},
    {StatusMessageType::Invincible, &MessageSettingsMatch::TextInvincible},
    {StatusMessageType::Lost, &MessageSettingsMatch::TextLost},
    {StatusMessageType::PentaKill, &MessageSettingsMatch::TextPentaKill},
    {StatusMessageType::QuadKill, &MessageSettingsMatch::TextQuadKill},
    {StatusMessageType::Rampage, &MessageSettingsMatch::TextRampage},
    {StatusMessageType::Terminated, &MessageSettingsMatch::TextTerminated},
    {StatusMessageType::TripleKill, &MessageSettingsMatch::TextTripleKill},
    {StatusMessageType::Unstoppable, &MessageSettingsMatch::TextUnstoppable},
};
static_assert(Engine::RowsFollowEnum(banners, &Banner::Type));

const MessageSettingsMatch& MessageSettings() {
    return ClientContext::Current().ClientConfigurationMatch->MessageSettings;
}

/// One frame of a message's time; it fades during its last seconds.
void CountDown(float& remainingSeconds, float MessageSettingsMatch::*fadeOutSeconds, Engine::CanvasGroup& group) {
    if (remainingSeconds <= 0) return;
    remainingSeconds -= Engine::Time::FrameTime();
    group.SetAlpha(remainingSeconds > 0 ? std::min(remainingSeconds / (MessageSettings().*fadeOutSeconds), 1.f) : 0);
}

template <class Type>
std::string BannerWords(Type type) {
    return NLS::Localize("hud.banner." + std::string(Engine::NameOf(type)));
}

/// Null for another kind of record, and for an id that the client does not know.
template <class Record>
const Record* FindRecord(const std::string& specificationId) {
    const Record* record = nullptr;
    Engine::Guarded(
        [&] { record = dynamic_cast<const Record*>(MatchClient().Map().GetMapObjectSpecification(specificationId)); });
    return record;
}

void ShowIconOf(Engine::Image& image, const std::string& specificationId) {
    const auto* record = FindRecord<Game::Core::IIconSpecification>(specificationId);
    ShowIcon(image, record ? record->Icon() : nullptr);
}

std::string DetailOf(const StatusMessage& message) {
    const bool isOurs = message.BackgroundColor == StatusMessageBackgroundColor::Blue;
    if (message.Type == StatusMessageType::Captured) {
        const auto* place = FindRecord<Game::Core::CaptureableObjectSpecification>(message.VictimSpecificationId);
        return place ? NLS::Localize(Engine::Format("hud.gain.{0}", place->Type)) : "";
    }
    const bool isTower = FindRecord<Game::Core::ControlTowerSpecification>(message.VictimSpecificationId) != nullptr;
    return isTower ? NLS::Localize(isOurs ? "hud.fallen.theirs" : "hud.fallen.ours") : "";
}

}  // namespace

void SystemMessageHandler::ShowMessage(const Message& message) {
    remainingSeconds_ = message.Duration;
    Text->SetContent(message.Content);
    CanvasGroup->SetAlpha(1);
}

void SystemMessageHandler::HideMessage() {
    remainingSeconds_ = 0;
    CanvasGroup->SetAlpha(0);
}

void SystemMessageHandler::OnFrame() {
    CountDown(remainingSeconds_, &MessageSettingsMatch::SystemMessageFadeOut, *CanvasGroup);
}

void GameMessageHandler::ShowMessage(const Message& message) {
    const std::string text =
        Engine::Format("[{0}] {1}", GameTimeDisplay::FormatGameTime(message.Timestamp), message.Content);
    if (!lines_.empty() && std::ssize(lines_) >= DisplayMessageLimit) RemoveOldestLine();
    SceneObject* line = Engine::Instantiate(*GameMessageObjectTemplate, Display.Get());
    Engine::Require(line->GetComponent<Engine::Text>()).SetContent(text);
    lines_.push_back({line, message.Duration});

    log_.push_back(text);
    if (std::ssize(log_) > LogLineLimit) log_.pop_front();
    Log->SetContent(Engine::Join("\n", log_));
    StartRoutine(ScrollToNewest());
}

void GameMessageHandler::RemoveOldestLine() {
    Engine::Destroy(lines_.front().Object.Get());
    lines_.pop_front();
}

Engine::Routine GameMessageHandler::ScrollToNewest() {
    co_await Engine::EndOfFrame();
    if (ScrollView->IsActive()) ScrollView->SetNormalizedPosition({0, 0});
}

void GameMessageHandler::ToggleDisplay() {
    Display->SetActive(!Display->ActiveSelf());
    ScrollView->Object()->SetActive(!ScrollView->Object()->ActiveSelf());
    StartRoutine(ScrollToNewest());
}

void GameMessageHandler::OnFrame() {
    for (Line& line : lines_) {
        CountDown(line.RemainingSeconds, &MessageSettingsMatch::GameMessageFadeOut,
                  Engine::Require(line.Object->GetComponent<Engine::CanvasGroup>()));
    }
    while (!lines_.empty() && lines_.front().RemainingSeconds <= 0) RemoveOldestLine();
}

bool StatusMessageHandler::IsKillMessage(StatusMessageType type) {
    return Engine::IsDeclared(type) && type != StatusMessageType::Captured && type != StatusMessageType::Defended &&
           type != StatusMessageType::Lost;
}

void StatusMessageHandler::ShowMessage(const StatusMessage& message) { waiting_.push_back(message); }

void StatusMessageHandler::OnFrame() {
    if (remainingSeconds_ <= 0 && !waiting_.empty()) {
        const auto next = std::ranges::max_element(waiting_, {}, [](const StatusMessage& message) {
            return Configuration().StatusMessageTypePriorities.Priority(message.Type);
        });
        const StatusMessage message = *next;
        waiting_.erase(next);
        Display(message);
    }
    CountDown(remainingSeconds_, &MessageSettingsMatch::StatusMessageFadeOut, *CanvasGroup);
}

void StatusMessageHandler::Display(const StatusMessage& message) {
    const bool isOurs = message.BackgroundColor == StatusMessageBackgroundColor::Blue;
    remainingSeconds_ = message.Duration;
    ShowIcon(*CenterText, MessageSettings().*Engine::At(banners, message.Type).Picture);
    Caption->SetContent(BannerWords(message.Type));
    Detail->SetContent(DetailOf(message));
    ShowIcon(*Background, isOurs ? MessageSettings().BackgroundBlue : MessageSettings().BackgroundRed);
    ShowIconOf(*LeftIcon, message.KillerSpecificationId);
    ShowIconOf(*RightIcon, message.VictimSpecificationId);
    if (IsKillMessage(message.Type)) Animator->SetTrigger("StartAnimation");
}

void AuxiliaryMessageHandler::ShowMessage(const AuxiliaryMessage& message) {
    const bool isTeamWipe = message.Type == AuxiliaryMessageType::TeamWipe;
    remainingSeconds_ = message.Duration;
    ShowIcon(*Image, isTeamWipe ? MessageSettings().AuxiliaryTeamWipe : MessageSettings().AuxiliaryBossKill);
    Caption->SetContent(BannerWords(message.Type));
    CanvasGroup->SetAlpha(1);
}

void AuxiliaryMessageHandler::HideMessage() {
    remainingSeconds_ = 0;
    CanvasGroup->SetAlpha(0);
}

void AuxiliaryMessageHandler::OnFrame() {
    CountDown(remainingSeconds_, &MessageSettingsMatch::AuxiliaryMessageFadeOut, *CanvasGroup);
}

}  // namespace Vornholt::UI
