#pragma once

#include <gmock/gmock.h>

#include "client/context/cached_prefs.h"
#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/i_lobby.h"
#include "engine/services/preferences.h"
#include "engine/services/secret_store.h"
#include "engine/test_world.h"
#include "protocol/lobby/account_information.h"

namespace Vornholt::Game::Client {

/// Keeps what is sent.
struct RecordingLobby final : ILobby {
    using Offer = FromLobby::ShopOfferData;

    std::vector<std::shared_ptr<const ToLobby::BaseMessage>> Sent;
    float PingMilliseconds = 0;

    /// The messages of this class that were sent since the last call.
    template <class Message>
    std::vector<Message> Take() {
        std::vector<Message> taken;
        for (const auto& message : std::exchange(Sent, {}))
            if (const auto* wanted = dynamic_cast<const Message*>(message.get())) taken.push_back(*wanted);
        return taken;
    }

    void Send(std::shared_ptr<const ToLobby::BaseMessage> message) override { Sent.push_back(std::move(message)); }
    void SwitchToLobbyMode() override {}
    void SwitchToMatchMode() override {}
    void ProcessPendingMessages() override {}
    bool IsPurchasePending() const override { return false; }
    void PurchaseTankOffer(const Offer&, std::shared_ptr<UI::IScreenViewModel>) override {}
    void PurchaseTankDesignOffer(const Offer&) override {}
    void PurchaseDroneModelOffer(const Offer&) override {}
    void PurchaseSupplyOffer(const Offer&) override {}
    void PurchaseComponentOffer(const Offer&) override {}
    void PurchaseModuleOffer(const Offer&) override {}
    void PurchasePremiumOffer(const Offer&) override {}
    void PurchaseBattlePointsOffer(const Offer&) override {}
    void PurchaseDroneSlot(int64_t, int32_t, const std::string&) override {}
    void SendPing() override {}
    float Ping() const override { return PingMilliseconds; }
};

/// A new client context in which "Me.1" is logged in, with a configuration that the test may change.
class ContextTest : public Engine::TestWorld {
protected:
    ContextTest() {
        context.ClientConfigurationFixed = &configuration;
        context.SetLobby(lobby);
        data.GlobalServerData.Set(std::make_shared<FromLobby::GlobalServerData>());
        data.AccountInformation.Set(std::make_shared<FromLobby::AccountInformation>());
        data.AccountInformation->UsernamePrefix = "Me";
        data.AccountInformation->UsernameSuffix = "1";
    }
    ~ContextTest() override { Forget(); }

    static ClientContext& Forget() {
        ClientContext::Reset();
        CachedPrefs::Reset();
        Engine::Preferences::Close();
        Engine::SecretStore::Install(nullptr);
        return ClientContext::Current();
    }

    ClientContext& context = Forget();
    DataContext& data = context.DataContext;
    ClientConfiguration configuration = *context.ClientConfigurationFixed;
    const std::shared_ptr<RecordingLobby> lobby = std::make_shared<RecordingLobby>();
};

}  // namespace Vornholt::Game::Client
