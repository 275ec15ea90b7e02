#pragma once

namespace Engine {
class Sprite;
}

namespace Vornholt::Game::Core {

/// A record with a picture, by which players know what it is.
struct IIconSpecification {
    virtual ~IIconSpecification() = default;
    /// None when it has no picture.
    virtual Engine::Sprite* Icon() const = 0;
};

}  // namespace Vornholt::Game::Core
