#pragma once

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

/// Meant to give the tank purchase panel its service. There is none of either kind, so its start fails, and the scene
/// goes on without one.
struct CreateTankPurchaseService final : Component {
    CLASS_ENUM(ServiceType, int32_t, Mock, ClientContext);

    Ref<Component> tankPurchaseBehaviour;
    ServiceType serviceType = ServiceType::Mock;

    void OnStart() override;

    static void Fields(auto&& f) {
        f(Member<&CreateTankPurchaseService::tankPurchaseBehaviour>);
        f(Member<&CreateTankPurchaseService::serviceType>);
    }
};

}  // namespace Vornholt::Game::Client
