/*
 * Shows a friend's group invitation and sends one answer to it. The lobby shell gets a function
 * that makes the pop-up from the inviter's name, so the lobby need not know this class. Both
 * buttons and the deactivation end in Send, where only the first answer counts. The name must stay
 * current until then, because the inviter is looked up by it.
 */
#include "client/context/lobby_shell.h"
#include "protocol/lobby/social.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::InvitationType;

/// Asks the player whether he joins a friend's group. However it is left without an answer, that is a refusal.
class GroupInvitationConfirmationPopUpViewModel final : public PopUp<PopUpId::GroupInvitationConfirmation>,
                                                        public Game::Client::IGroupInvitationPopUp {
public:
    explicit GroupInvitationConfirmationPopUpViewModel(std::string inviter)
        : inviter_(std::move(inviter)), userChanged_(Data().UserDataUpdate.Subscribe([this](const auto& update) {
              // The old name is compared because inviter_ still holds it. If Anna becomes Berta,
              // the update carries Anna as the old name, inviter_ turns to Berta, and a further
              // change is matched against Berta.
              if (!update->User || update->OldUsername != inviter_) return;
              inviter_ = update->User->Username.value_or("");
              NotifyViewModelChanged();
          })) {}

    const std::string& Inviter() const override { return inviter_; }
    std::string TitleString() const { return Strings::GroupInvitationTitle(); }
    std::string ContentString() const { return Strings::GroupInvitationTextFormatInviter(inviter_); }
    std::string OkString() const { return Strings::uiAccept(); }
    std::string CancelString() const { return Strings::uiReject(); }
    Command OkCommand() { return AnswerCommand(&Game::Client::SocialServiceClientContext::AcceptInvitation); }
    Command CancelCommand() { return AnswerCommand(&Game::Client::SocialServiceClientContext::DeclineInvitation); }

    static void Fields(auto&& f) {
        using Self = GroupInvitationConfirmationPopUpViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::Inviter>);
        f(Member<&Self::TitleString>);
        f(Member<&Self::ContentString>);
        f(Member<&Self::OkString>);
        f(Member<&Self::CancelString>);
        f(Member<&Self::OkCommand>);
        f(Member<&Self::CancelCommand>);
    }

private:
    using Answer = void (Game::Client::SocialServiceClientContext::*)(const Game::Client::UserDataItem&,
                                                                      InvitationType);

    void Send(Answer answer) {
        // The mark is set before anything is sent. A refusal from OnDeactivate after a button was
        // pressed therefore stops here.
        if (std::exchange(isAnswered_, true)) return;
        // If the inviter can no longer be found, nothing is sent, yet the invitation counts as
        // answered.
        if (const auto user = Social().GetUserByName(inviter_)) (Social().*answer)(*user, InvitationType::Group);
    }
    Command AnswerCommand(Answer answer) {
        // The answer has to go out before the pop-up closes; the other way round, the deactivation
        // could decline what the player accepts.
        return MakeCommand([this, answer] {
            Send(answer);
            Close();
        });
    }
    void OnDeactivate() override { Send(&Game::Client::SocialServiceClientContext::DeclineInvitation); }

    // Stands before the subscription whose callback writes to it, so it is constructed earlier and
    // destroyed later.
    std::string inviter_;
    /// He may take another name while his invitation is open, or waits for its turn.
    Engine::Subscription userChanged_;
    bool isAnswered_ = false;
};

namespace {

static_assert(PopUpEntry<GroupInvitationConfirmationPopUpViewModel, std::string>);

// The value itself has no use. Its initialisation puts the function into the shell at program
// start.
const bool invitationsAreOffered = [] {
    Game::Client::LobbyShell::Current().GroupInvitationPopUp = [](std::string inviter) {
        return PopUpTable::Make(PopUpId::GroupInvitationConfirmation, std::move(inviter));
    };
    return true;
}();

}  // namespace

}  // namespace Vornholt::UI
