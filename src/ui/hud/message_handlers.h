#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "engine/core/component.h"
#include "ui/hud/hud_names.h"
#include "ui/hud/messages.h"

// The three places of the HUD in which messages appear.
namespace Vornholt::UI {

/// Shows lines of text.
class MessageHandler : public Component {
public:
    virtual void ShowMessage(const Message& message) = 0;
};

/// One line; the next one replaces it at once.
class SystemMessageHandler final : public MessageHandler {
public:
    Ref<Engine::Text> Text;
    Ref<Engine::CanvasGroup> CanvasGroup;

    void ShowMessage(const Message& message) override;
    void HideMessage();
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&SystemMessageHandler::Text>);
        f(Member<&SystemMessageHandler::CanvasGroup>);
    }

private:
    float remainingSeconds_ = 0;
};

/// The latest few lines with their time, and a longer log behind them.
class GameMessageHandler final : public MessageHandler {
public:
    Ref<SceneObject> GameMessageObjectTemplate;  // one line: a text and a canvas group
    Ref<SceneObject> Display;                    // the parent of the lines
    Ref<Engine::ScrollView> ScrollView;
    Ref<Engine::Text> Log;
    int32_t DisplayMessageLimit = 4, LogLineLimit = 20;

    void ShowMessage(const Message& message) override;
    /// Between the latest lines and the log.
    void ToggleDisplay();
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&GameMessageHandler::GameMessageObjectTemplate>);
        f(Member<&GameMessageHandler::Display>);
        f(Member<&GameMessageHandler::ScrollView>);
        f(Member<&GameMessageHandler::Log>);
        f(Member<&GameMessageHandler::DisplayMessageLimit>);
        f(Member<&GameMessageHandler::LogLineLimit>);
    }

private:
    struct Line {
        Ref<SceneObject> Object;
        float RemainingSeconds;
    };

    void RemoveOldestLine();
    Engine::Routine ScrollToNewest();

    std::deque<Line> lines_;
    std::deque<std::string> log_;
};

/// Banners, one at a time: of those that wait the one of the highest priority comes first.
class StatusMessageHandler final : public Component {
public:
    Ref<Engine::Animator> Animator;
    Ref<Engine::Image> Background, CenterText, LeftIcon, RightIcon;
    Ref<Engine::Text> Caption;  // the banner's word, in the player's language
    Ref<Engine::Text> Detail;   // what a capture brings, or whose tower has fallen
    Ref<Engine::CanvasGroup> CanvasGroup;

    static bool IsKillMessage(StatusMessageType type);

    void ShowMessage(const StatusMessage& message);
    void OnEnable() override { waiting_.clear(); }
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&StatusMessageHandler::Animator>);
        f(Member<&StatusMessageHandler::Background>);
        f(Member<&StatusMessageHandler::CenterText>);
        f(Member<&StatusMessageHandler::LeftIcon>);
        f(Member<&StatusMessageHandler::RightIcon>);
        f(Member<&StatusMessageHandler::Caption>);
        f(Member<&StatusMessageHandler::Detail>);
        f(Member<&StatusMessageHandler::CanvasGroup>);
    }

private:
    void Display(const StatusMessage& message);

    std::vector<StatusMessage> waiting_;  // in the order of arrival
    float remainingSeconds_ = 0;
};

/// One banner; the next one replaces it at once.
class AuxiliaryMessageHandler final : public Component {
public:
    Ref<Engine::Image> Image;
    Ref<Engine::Text> Caption;
    Ref<Engine::CanvasGroup> CanvasGroup;

    void ShowMessage(const AuxiliaryMessage& message);
    void HideMessage();
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&AuxiliaryMessageHandler::Image>);
        f(Member<&AuxiliaryMessageHandler::Caption>);
        f(Member<&AuxiliaryMessageHandler::CanvasGroup>);
    }

private:
    float remainingSeconds_ = 0;
};

}  // namespace Vornholt::UI
