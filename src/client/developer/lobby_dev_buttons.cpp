#include "client/context/base_client_main.h"
#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "client/developer/dev_panel.h"
#include "engine/core/field_table.h"
#include "protocol/lobby/developer_requests.h"
#include "ui/lobby/matchmaking/match_making.h"

namespace Vornholt {

using Common::DevelopmentRights;
using Game::Client::CachedPrefs;
using Game::Client::ClientMain;
using Game::Client::Configuration;
using Game::Client::Context;
using Game::Client::SendToLobby;

/// Changes the account and starts simulated matches. The lobby decides what of it is allowed.
class LobbyDevButtons final : public DevPanel {
public:
    Ref<SceneObject> DevButtonContainer, MenuParent, LobbyAgentList;

    void Current_DevelopmentRightsChanged(DevelopmentRights rights) {
        const bool hasMenu =
            Common::DevelopmentRightsExtension::Contains(rights, DevelopmentRights::EnableLobbyDevelopmentMenu);
        const bool hasServers = Context().EnableServerSelectionMenu;
        if (DevButtonContainer) DevButtonContainer->SetActive(hasMenu || hasServers);
        if (MenuParent) MenuParent->SetActive(hasMenu);
        if (LobbyAgentList) LobbyAgentList->SetActive(hasServers);
    }

    void OnWake() override {
        Current_DevelopmentRightsChanged(DevelopmentRightsOfAccount());
        if (!MenuParent->ActiveSelf()) return;
        AddButtons<LobbyDevButtons>({
            {"RequestBattlePoints", [](auto&) { SendToLobby(ToLobby::Request10kBP()); }},
            {"RequestBraskPoints", [](auto&) { SendToLobby(ToLobby::Request10kBrP()); }},
            {"RequestMaxOutTanks", [](auto&) { SendToLobby(ToLobby::RequestMaxOutTanks()); }},
            {"RequestMaxProfileLevel", [](auto&) { SendToLobby(ToLobby::RequestMaxProfileLevel()); }},
            {"RequestRookieRewards", [](auto&) { SendToLobby(ToLobby::RequestRookieRewards()); }},
            {"GrantAllMissions", [](auto&) { RequestMissions(&ToLobby::RequestResetMissions::GrantAllMissionsOnly); }},
            {"ResetDailyMissions", [](auto&) { RequestMissions(nullptr); }},
            {"ResetWeeklyActivityPoints",
             [](auto&) { RequestMissions(&ToLobby::RequestResetMissions::ResetWeeklyActivityPoints); }},
            {"SimulatedMatch", [](auto&) { UI::OpenTankPickingScreenCommand(Common::GameMode::Simulated)->Execute(); }},
            {"ReportSelf", [](auto&) { ReportSelf(); }},
            {"Logout", [](auto&) { Logout(); }},
        });
    }
    void OnStart() override {
        if (!LobbyAgentList) return;
        for (int index = 0; const auto& agent : Configuration().OfficeLobbyAgents)
            AddButton(
                agent.ToString(), [this, i = index++] { OnLobbyAgentSelected(i); }, *LobbyAgentList);
    }

    /// The launcher then connects to the chosen lobby.
    void OnLobbyAgentSelected(int index) {
        const auto& agents = Configuration().OfficeLobbyAgents;
        if (index < 0 || index >= std::ssize(agents)) return;
        CachedPrefs::Authentication::SelectedLobbyAgentIndex.Set(index);
        CachedPrefs::Save();
        const auto& agent = agents[size_t(index)];
        Context().LobbyAgentHost = agent.Address;
        Context().LobbyAgentPort = agent.Port;
        Context().LobbyAgentUseSSL = agent.UseSSL;
        ClientMain::ReconnectConnections();
    }

    static void Fields(auto&& f) {
        f(Extends<LobbyDevButtons, DevPanel>);
        f(Member<&LobbyDevButtons::DevButtonContainer>);
        f(Member<&LobbyDevButtons::MenuParent>);
        f(Member<&LobbyDevButtons::LobbyAgentList>);
    }

private:
    static void RequestMissions(bool ToLobby::RequestResetMissions::*option) {
        ToLobby::RequestResetMissions request;
        if (option) request.*option = true;
        SendToLobby(request);
    }
    static void Logout() {
        CachedPrefs::Authentication::SetStoredAuthenticationMethod(Common::AuthenticationMethod::None);
        ClientMain::ReconnectConnections();
    }
};

namespace {
static_assert(Engine::Registered<LobbyDevButtons>);
}

}  // namespace Vornholt
