#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/context/generic_view_model.h"
#include "net/common/account.h"

namespace Engine {
class Sprite;
}

// Further ways to sign in to the account that is logged in.
namespace Vornholt::Game::Client {

/// Obtains a credential of the method and asks the lobby to link it. When it belongs to another account, the player
/// may take it from there in a dialogue. Not during a match.
class LinkCommand : public UI::ICommand {
public:
    /// Calls back when the account has the method.
    LinkCommand(Common::AuthenticationMethod method, std::function<void()> onLinked)
        : method_(method), onLinked_(std::move(onLinked)) {}

    bool CanExecute() override;
    void Execute() override;

private:
    const Common::AuthenticationMethod method_;
    const std::function<void()> onLinked_;
};

template <Common::AuthenticationMethod Method>
struct LinkCommandOf final : LinkCommand {
    explicit LinkCommandOf(std::function<void()> onLinked = {}) : LinkCommand(Method, std::move(onLinked)) {}
};

using GoogleLinkCommand = LinkCommandOf<Common::AuthenticationMethod::Google>;
using GamecenterLinkCommand = LinkCommandOf<Common::AuthenticationMethod::GameCenter>;
using FacebookLinkCommand = LinkCommandOf<Common::AuthenticationMethod::Facebook>;
using HalvorikLinkCommand = LinkCommandOf<Common::AuthenticationMethod::HalvorikOffice>;

/// A row of the settings screen.
struct AccountLinkViewModel final : UI::GenericViewModel {
    /// With its command and its icon. It announces by itself when the link is made.
    static std::shared_ptr<AccountLinkViewModel> Create(Common::AuthenticationMethod method);

    /// The name of the method, "Google".
    std::string ConnectionProviderName;
    /// The method as the player reads it, "Google Play Games".
    std::string DisplayName;
    UI::Command LinkAccountCommand;
    Ref<Engine::Sprite> Icon;
    bool AccountLinked() const;

    static void Fields(auto&& f) {
        f(Engine::Extends<AccountLinkViewModel, GenericViewModel>);
        f(Member<&AccountLinkViewModel::ConnectionProviderName>);
        f(Member<&AccountLinkViewModel::DisplayName>);
        f(Member<&AccountLinkViewModel::LinkAccountCommand>);
        f(Member<&AccountLinkViewModel::Icon>);
        f(Member<&AccountLinkViewModel::AccountLinked>);
    }
};

/// A row that offers a provider without telling whether it is linked.
struct ConnectAccountViewModel final : UI::GenericViewModel {
    ConnectAccountViewModel(std::string providerName, UI::Command command, Ref<Engine::Sprite> icon)
        : ConnectionProviderName(std::move(providerName)),
          ConnectAccountCommand(std::move(command)),
          Icon(std::move(icon)) {}

    std::string ConnectionProviderName;
    UI::Command ConnectAccountCommand;
    Ref<Engine::Sprite> Icon;

    static void Fields(auto&& f) {
        f(Engine::Extends<ConnectAccountViewModel, GenericViewModel>);
        f(Member<&ConnectAccountViewModel::ConnectionProviderName>);
        f(Member<&ConnectAccountViewModel::ConnectAccountCommand>);
        f(Member<&ConnectAccountViewModel::Icon>);
    }
};

struct AuthenticationMethodString {
    /// Fails for `None` and `Guest`.
    static std::string ConvertAuthenticationMethodToStaticString(Common::AuthenticationMethod method);
};

/// The lobby has given the account the method: the next start logs in with it. Tells the player.
void AddAuthenticationMethod(Common::AuthenticationMethod method, const std::function<void()>& onLinked);

}  // namespace Vornholt::Game::Client
