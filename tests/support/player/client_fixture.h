#pragma once

#include "engine/assets/asset_store.h"
#include "engine/assets/resources.h"
#include "protocol/match/server_to_client/base_message.h"
#include "support/player/match_fixture.h"

namespace Vornholt::Game::Client {

/// A match whose client also gets messages and records that the test has made up.
class ClientFixture : public MatchFixture {
protected:
    /// As if the server had sent it; to the player's tank, unless `fill` names another addressee.
    template <class T>
    static void Tell(const std::function<void(T&)>& fill) {
        T message;
        if constexpr (std::derived_from<T, GameServerGameClientProtocol::IInstanceMessage>)
            message.InstanceId = Tank().InstanceId();
        fill(message);
        Match().Receive(message);
    }

    /// An asset that is written in the test. It may refer to the game's own.
    template <class T>
    static T& Authored(const std::string& text) {
        static const auto files = std::make_shared<Files>();  // outlives every match
        return Engine::Require(static_cast<T*>(files->Find(files->Add(text), Engine::TargetClassOf<T>).Pointer));
    }

private:
    struct Files final : Engine::AssetStore {
        Files() : AssetStore(Engine::Resources::Store().shared_from_this()) {}

        std::string Add(const std::string& text) {
            const std::string path = "Test" + std::to_string(Texts.size()) + ".xml";
            Texts[path] = text;
            return AddFile(path);
        }
        std::string Read(const std::string& path) const override { return Texts.at(path); }

        std::map<std::string, std::string> Texts;
    };
};

}  // namespace Vornholt::Game::Client
