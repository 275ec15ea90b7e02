/*
 * Offers the bot, normal PvP and ranked modes, and tells which of the two PvP ones are locked and
 * why. The commands come from OpenTankPickingScreenCommand, and the lock flags ask those same
 * commands, so a button and its lock follow one rule. The view reads these members through Fields.
 * The pointer sound for match buttons is registered here too.
 */
#include "client/context/audio_controller.h"
#include "client/context/levels.h"
#include "protocol/lobby/account_information.h"
#include "ui/framework/pointer_sounds.h"
#include "ui/lobby/matchmaking/match_making.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::GameMode;

class GameModeSelectionViewModel final : public Screen<ScreenId::GameModeSelection> {
public:
    std::string Title() const override { return Strings::GameModeSelectionScreenTitle(); }
    bool ShowChatButton() const override { return false; }

    Command SelectBotMatchCommand() const { return OpenTankPickingScreenCommand(GameMode::Coop); }
    Command SelectPvpMatchCommand() const { return OpenTankPickingScreenCommand(GameMode::NormalPvp); }
    Command SelectRankedMatchCommand() const { return OpenTankPickingScreenCommand(GameMode::RankedPvp); }

    // Builds a command just to ask it, so level, group and screen are judged at the moment of
    // reading.
    bool NormalPvpIsLocked() const { return !SelectPvpMatchCommand()->CanExecute(); }
    bool RankedPvpIsLocked() const { return !SelectRankedMatchCommand()->CanExecute(); }
    std::string NormalPvpIsLockedText() const {
        // The group's obstacle comes before the level requirement, which is given only when the
        // group itself could play.
        if (!Social().CanGroupPlayGameMode(GameMode::NormalPvp)) return GroupCannotPlayText(GameMode::NormalPvp, true);
        const int32_t level = Engine::Require(Data().GlobalServerData).RegularPvpProfileLevelRequirement;
        return Strings::GameModeRequirementFormat(MakeProfileLevelDisplayValue(level));
    }
    std::string RankedPvpIsLockedText() const { return Strings::GameModeComingSoon(); }

    static void Fields(auto&& f) {
        using Self = GameModeSelectionViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::SelectBotMatchCommand>);
        f(Member<&Self::SelectPvpMatchCommand>);
        f(Member<&Self::SelectRankedMatchCommand>);
        f(Member<&Self::NormalPvpIsLocked>);
        f(Member<&Self::RankedPvpIsLocked>);
        f(Member<&Self::NormalPvpIsLockedText>);
        f(Member<&Self::RankedPvpIsLockedText>);
    }

private:
    // The locks depend on the group, so without this a mode could stay shown as locked or open
    // after the group has changed.
    void OnActivate() override { RefreshOn(Social().OnGroupStatusChanged); }
};

/// For the buttons that ask for a match.
class StartMatchMakingSoundOnPointerDown final : public ClickOnPointerDown {
    void Play(AudioController& audio) override {
        // Pressing a button that cannot be interacted with stays silent.
        if (HasInteractableButton()) audio.PlayStartMatchMakingNotificationSound();
    }
};

namespace {
static_assert(Engine::Registered<StartMatchMakingSoundOnPointerDown>);
static_assert(ScreenEntry<GameModeSelectionViewModel>);
}  // namespace

}  // namespace Vornholt::UI
