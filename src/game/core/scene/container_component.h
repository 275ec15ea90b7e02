#pragma once

#include <memory>
#include <string_view>

#include "engine/core/component.h"

namespace Vornholt::Game::Core {

/// Keeps something on a scene object that is found by its name, from one scene to the next.
class ContainerComponent final : public Engine::Component {
public:
    std::shared_ptr<void> Content;

    /// None when it is missing and not to be created.
    static ContainerComponent* Get(std::string_view name, bool create);
};

}  // namespace Vornholt::Game::Core
