#pragma once

#include <vector>

#include "dev/arena/arena_tank.h"
#include "engine/core/scene_object.h"
#include "game/core/engine_names.h"

// What makes the test arena worth a visit before there is a game.
namespace Dev {

/// Drives its tank. The keys W, A, S, D or the left stick steer it, a tap sends it somewhere, the turret follows the
/// pointer, F fires, Space pushes the tank away from the pointer, the number keys change it for another one, and U buys
/// it the next level of an item.
class ArenaDriver final : public Engine::Component {
public:
    using Requires = ArenaTank;

    std::vector<Vornholt::Game::Core::TankSpecificationLink> Tanks;
    Vornholt::Game::Core::ItemConfigurationSpecificationLink Item;
    Engine::Ref<Engine::SceneObject> Shot;  // what is seen and heard of one

    /// Drives on in one of the tanks.
    void ChangeTank(size_t index);
    /// The next level of the item.
    void Upgrade();

    void OnFixedStep() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&ArenaDriver::Tanks>);
        f(Member<&ArenaDriver::Item>);
        f(Member<&ArenaDriver::Shot>);
    }

private:
    Vornholt::Game::Core::ArenaUnit& Tank() const { return Object()->GetComponent<ArenaTank>()->Unit(); }
    void Steer();
    void Aim(const Engine::Vector3& point);
    void SendTo(const Engine::Vector3& point);
    void StartLeg();
    void PushFrom(const Engine::Vector3& point);
    void Fire();

    Engine::Vector3 wish_;              // where the player steers; zero for nowhere
    std::vector<Engine::Vector3> way_;  // the corners to come, the next one last
    bool isLongWay_ = false;
};

/// Follows from above.
class ArenaCamera final : public Engine::Component {
public:
    Engine::Ref<ArenaTank> Target;
    float Away = 38;

    void OnLateFrame() override;

    static void Fields(auto&& f) {
        f(Member<&ArenaCamera::Target>);
        f(Member<&ArenaCamera::Away>);
    }

private:
    Engine::Vector3 focus_;
    bool follows_ = false;
};

}  // namespace Dev
