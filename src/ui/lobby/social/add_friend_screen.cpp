/*
 * Searches for players while the user types and lists the hits, each with a command to invite. A
 * valid term starts a delayed request, and the answer arrives through OnSearchUserResultReceived,
 * which is heard only while the screen is active and replaces the whole list. An empty list brings
 * up a hint, whose text depends on whether the last answer was empty.
 */
#include "nls/nls_adapter.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/social/friend_entry.h"

namespace Vornholt::UI {

/// Finds players by the beginning of their names. An invitation leads back to the friends.
class AddFriendScreenViewModel final : public Screen<ScreenId::AddFriendsScreen> {
public:
    std::string Title() const override { return Strings::FindFriendLabel(); }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }

    const std::string& SearchString() const { return searchString_; }
    /// Searches once the text has rested for a moment.
    void SetSearchString(const std::string& term) {
        searchString_ = term;
        // Until the next answer the hint must not claim that nobody was found.
        hasFoundNobody_ = false;
        if (Social().ValidateSearchTermInput(term)) {
            // Each change starts the delay anew: if "a", "an" and "ann" are all valid and follow
            // quickly, only "ann" is sent.
            search_.Stop();
            search_ = Engine::StartDetached(SearchLater(term));
        } else {
            ResultList.clear();
            NotifyViewModelChanged();
        }
    }
    std::vector<std::shared_ptr<FriendEntryViewModel>> ResultList;
    bool ShowSearchInfo() const { return ResultList.empty(); }
    std::string SearchInfo() const {
        return NLS::Localize(hasFoundNobody_ ? "ui.friends.nobody" : "ui.friends.search");
    }
    Command ClearSearchStringCommand() {
        return MakeCommand([this] { SetSearchString(""); });
    }

    static void Fields(auto&& f) {
        using Self = AddFriendScreenViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::SearchString>, &Self::SetSearchString);
        f(Member<&Self::ResultList>);
        f(Member<&Self::ShowSearchInfo>);
        f(Member<&Self::SearchInfo>);
        f(Member<&Self::ClearSearchStringCommand>);
    }

private:
    // Static and with its own copy of the term, so the routine needs nothing from the screen while
    // it waits.
    static Engine::Routine SearchLater(std::string term) {
        co_await Engine::Seconds(Social().SearchRequestDelaySec());
        Social().SendSearchUserRequest(term);
    }

    void OnActivate() override {
        WhileActive(Social().OnSearchUserResultReceived, [this](const auto& users) {
            ResultList.clear();
            for (const auto& user : users) {
                ResultList.push_back(std::make_shared<FriendEntryViewModel>(user));
                ResultList.back()->InviteFriendCommand = InviteFriendCommand(*user);
            }
            hasFoundNobody_ = users.empty();
            NotifyViewModelChanged();
        });
    }

    Command InviteFriendCommand(const Game::Client::UserDataItem& user) const {
        // The name is copied because the command may run long after this reference to the user was
        // passed in.
        const auto invite = [this, name = user.Username()] {
            if (!IsActive()) return;  // the second of two quick taps
            Social().InviteUserByName(name);
            Screens().Back();
        };
        // The friends are asked for at each check, so the command goes off once the player is
        // among them.
        return MakeCommand(invite, [name = user.Username()] {
            const auto friends = Social().FriendNames();
            return std::ranges::count(friends, name) == 0;
        });
    }

    std::string searchString_;
    bool hasFoundNobody_ = false;
    Engine::RoutineHandle search_;
};

static_assert(ScreenEntry<AddFriendScreenViewModel>);

}  // namespace Vornholt::UI
