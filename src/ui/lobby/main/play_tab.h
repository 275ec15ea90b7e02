/*
 * Declares the panel's view model, its view and the command for the first tutorial. The view turns
 * the cards over, while the view model supplies the commands that lead into a match. Both have a
 * PlaySoloCommand and a PlayCoopCommand, but the view's only flip a card. The view activates the
 * view model when it starts, and from then on data changes reach the view through the view model's
 * notifications.
 */
#pragma once

#include <map>

#include "client/context/lobby_messages.h"
#include "client/context/navigation.h"
#include "engine/core/routine.h"
#include "engine/render/sprite.h"
#include "engine/ui/rectangle.h"
#include "net/common/match.h"
#include "protocol/lobby/match_making.h"
#include "ui/framework/view.h"
#include "ui/lobby/main/main_screen_view_model.h"

// A panel of cards from which a match can be chosen. The main screen has buttons of its own instead.
namespace Vornholt::UI {

/// Asks for the first tutorial and enters it, once.
class PlayTutorialCommand final : public ICommand {
public:
    /// Announces a change at every answer; may be null.
    explicit PlayTutorialCommand(std::shared_ptr<GenericViewModel> context = {}) : context_(std::move(context)) {}

    // False from the first Execute on, also after the request has been answered.
    bool CanExecute() override { return !isWaitingForMatchMakeResponse_; }
    void Execute() override;

private:
    void OnMatchMakeResponse(const std::shared_ptr<FromLobby::MatchMakeResponse>& response);
    void NotifyContext() const;

    // Shared ownership: the command keeps the view model alive for its notifications.
    const std::shared_ptr<GenericViewModel> context_;
    bool isWaitingForMatchMakeResponse_ = false;
    // Held from Execute until an answer ends the request or the lobby connection turns out to have
    // changed.
    Engine::Subscription answered_;
};

// Lets the owner of a tab switch it on and off without knowing its type.
struct ITabViewModel {
    virtual ~ITabViewModel() = default;
    virtual void SetActive(bool active) = 0;
};

class PlayTabViewModel final : public ActivatedViewModel, public ITabViewModel {
public:
    void SetActive(bool active) override;

    std::string PlayerName() const;
    Ref<Engine::Sprite> PlayerAvatarIcon() const;
    /// The level as it is shown, from 1; 0 while the lobby has not told.
    int32_t PlayerLevel() const;
    /// 0 to 1.
    float PlayerLevelProgressPercentage() const;

    // These four forward to the free functions that the main screen uses too, so both offer the
    // same matches. Without the UI qualifier each would call itself.
    bool EnableSimulatedMatches() const { return UI::EnableSimulatedMatches(); }
    bool IsSkirmishMode() const { return UI::IsSkirmishMode(); }
    bool IsFirstMatch() const { return UI::IsFirstMatch(); }
    bool ShowBotMatchHighlight() const { return UI::ShowBotMatchHighlight(); }

    // A plain field, so whoever writes it must also notify, as ShowTrainingPage does.
    bool IsTrainingPageActive = false;
    Command OpenGameModePage() { return ShowTrainingPage(false); }
    Command OpenTrainingPage() { return ShowTrainingPage(true); }

    Command PlaySoloCommand() const;
    Command PlayPvpRegularCommand() const;
    Command PlaySimulatedCommand() const;
    /// A beginner's first three matches need no choice of a tank.
    Command PlayCoopCommand();
    // Asked of the command itself, so that the lock on a card and its button cannot disagree.
    // Every call builds a new command.
    bool SoloUnlocked() const { return PlaySoloCommand()->CanExecute(); }
    bool PvpRegularUnlocked() const { return PlayPvpRegularCommand()->CanExecute(); }
    // Not const, because the beginner's command captures this view model in order to set its flag.
    bool CoopUnlocked() { return PlayCoopCommand()->CanExecute(); }
    // The requirement texts for solo, regular, coop and friends are empty until the lobby's rules
    // have arrived.
    std::string SoloRequirementText() const;
    std::string PvpRegularRequirementText() const;
    std::string CoopRequirementText() const;
    std::string PlayWithFriendsRequirementText() const;
    // A fixed notice that names no level, since the mode cannot be unlocked.
    std::string PvpRankedRequirementText() const;
    Command OpenProfileCommand() const;
    // There are no ranked matches, and whoever sees this has logged in.
    Command PlayPvpRankedCommand() const { return nullptr; }
    bool PvpRankedUnlocked() const { return false; }
    Command LoginCommand() const { return std::make_shared<NotAvailableCommand>(); }

    static void Fields(auto&& f) {
        using Self = PlayTabViewModel;
        f(Extends<Self, ActivatedViewModel>);
        f(Member<&Self::PlayerName>);
        f(Member<&Self::PlayerAvatarIcon>);
        f(Member<&Self::PlayerLevel>);
        f(Member<&Self::PlayerLevelProgressPercentage>);
        f(Member<&Self::EnableSimulatedMatches>);
        f(Member<&Self::IsSkirmishMode>);
        f(Member<&Self::IsFirstMatch>);
        f(Member<&Self::ShowBotMatchHighlight>);
        f(Member<&Self::IsTrainingPageActive>);
        f(Member<&Self::OpenGameModePage>);
        f(Member<&Self::OpenTrainingPage>);
        f(Member<&Self::PlaySoloCommand>);
        f(Member<&Self::PlayPvpRegularCommand>);
        f(Member<&Self::PlaySimulatedCommand>);
        f(Member<&Self::PlayCoopCommand>);
        f(Member<&Self::SoloUnlocked>);
        f(Member<&Self::PvpRegularUnlocked>);
        f(Member<&Self::CoopUnlocked>);
        f(Member<&Self::SoloRequirementText>);
        f(Member<&Self::PvpRegularRequirementText>);
        f(Member<&Self::CoopRequirementText>);
        f(Member<&Self::PlayWithFriendsRequirementText>);
        f(Member<&Self::PvpRankedRequirementText>);
        f(Member<&Self::OpenProfileCommand>);
        f(Member<&Self::PlayPvpRankedCommand>);
        f(Member<&Self::PvpRankedUnlocked>);
        f(Member<&Self::LoginCommand>);
    }

private:
    void OnActivate() override;
    Command ShowTrainingPage(bool show);
    void OnMatchMakeResponse(const FromLobby::MatchMakeResponse& response);

    // True from a beginner's request until the next match making answer, whatever that says.
    // Despite the name it serves the first three matches.
    bool isFirstOrSecondMatchInProgress_ = false;
};

/// Each card has two sides. A tap turns it over, and back whichever showed its back.
class PlayTabControl final : public View {
public:
    // Time for the whole turn, both halves together. At 0 the sides change without animation.
    float FlipAnimationDurationSeconds = 0.2f;
    Ref<Engine::Rectangle> SoloFront, SoloBack, PvpFront, PvpBack, CoopFront, CoopBack;  // the solo card is optional

    // The three commands below turn cards over; they ask for no match.
    Command PlaySoloCommand() { return FlipCommand(Common::GameServerMode::Solo); }
    Command PlayCoopCommand() { return FlipCommand(Common::GameServerMode::Coop); }
    Command PlayPvpCommand() { return FlipCommand(Common::GameServerMode::Pvp); }
    Command PlayTutorialCommand() const;

    void OnFlipCommand(Common::GameServerMode mode);

    void OnWake() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

    static void Fields(auto&& f) {
        using Self = PlayTabControl;
        f(Extends<Self, View>);
        f(Member<&Self::FlipAnimationDurationSeconds>);
        f(Member<&Self::SoloFront>);
        f(Member<&Self::SoloBack>);
        f(Member<&Self::PvpFront>);
        f(Member<&Self::PvpBack>);
        f(Member<&Self::CoopFront>);
        f(Member<&Self::CoopBack>);
        f(Member<&Self::PlaySoloCommand>);
        f(Member<&Self::PlayCoopCommand>);
        f(Member<&Self::PlayPvpCommand>);
        f(Member<&Self::PlayTutorialCommand>);
    }

private:
    struct Card {
        Ref<Engine::Rectangle> Front, Back;
        // False at the start, so the layout has to begin with the fronts showing.
        bool ShowsBack = false;
    };

    Command FlipCommand(Common::GameServerMode mode);
    void Flip(Card& card);
    // Takes both sides by value, because the routine goes on over several frames after the call
    // has returned.
    Engine::Routine Turn(Ref<Engine::Rectangle> outgoing, Ref<Engine::Rectangle> incoming) const;

    // Filled in OnWake. A mode without an entry has no card to turn.
    std::map<Common::GameServerMode, Card> cards_;
    // Replaced at every OnEnable and stopped in OnDisable.
    Engine::RoutineHandle pings_;
};

}  // namespace Vornholt::UI
