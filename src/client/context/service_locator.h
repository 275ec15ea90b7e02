#pragma once

#include <type_traits>

#include "client/context/client_context.h"
#include "client/context/data_context_service_impl.h"

namespace Vornholt::Game::Client {

/// The services of the client context by their class: `ServiceLocatorSingleton::GetService<DataContextServiceImpl>()`.
struct ServiceLocatorSingleton {
    /// Only the lobby can be missing.
    template <class Service>
    static Service* GetService() {
        ClientContext& context = ClientContext::Current();
        if constexpr (std::is_same_v<Service, ILobby>) {
            return context.Lobby().get();
        } else if constexpr (std::is_same_v<Service, SocialServiceClientContext>) {
            return &context.DataContext.SocialService();
        } else {
            static_assert(std::is_same_v<Service, DataContextServiceImpl>, "Service not implemented.");
            return &context.DataServices();
        }
    }
};

}  // namespace Vornholt::Game::Client
