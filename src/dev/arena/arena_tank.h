#pragma once

#include <memory>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/fields.h"
#include "game/core/arena/arena_match.h"
#include "game/core/arena/arena_unit.h"
#include "game/core/engine_names.h"
#include "game/core/modifiers/modifier_manager.h"
#include "game/core/records/links.h"

namespace Dev {

/// The match that the tanks of a scene share.
class Arena final : public Engine::Component {
public:
    static constexpr int Order = -100;  // tanks move before anybody looks at them

    Vornholt::Game::Core::ArenaMatch Match;

    void OnFixedStep() override { Match.Step(); }

    static void Fields(auto&&) {}
};

/// Makes its object a tank: with the model of its record, and driven by the motors that the model asks for.
class ArenaTank final : public Engine::Component {
public:
    Vornholt::Game::Core::TankSpecificationLink Tank;

    void OnWake() override;
    void Become(const Vornholt::Game::Core::TankSpecificationLink& tank);
    /// It gets the next level of the item, until it has them all or becomes another one.
    void Upgrade(const Vornholt::Game::Core::ItemConfigurationSpecification& item);
    Vornholt::Game::Core::ArenaUnit& Unit() const { return *unit_; }
    /// What is seen of it.
    const Engine::SceneObject& Model() const { return *model_; }

    static void Fields(auto&& f) { f(Member<&ArenaTank::Tank>); }

private:
    void UpdateAttributes();

    std::shared_ptr<Vornholt::Game::Core::ArenaUnit> unit_;
    Engine::Ref<Engine::SceneObject> model_;
    std::vector<std::shared_ptr<Vornholt::Game::Core::ModifierAttributes>> modifiers_;
    size_t levels_ = 0;  // of the item
};

/// Shows a model between the last two places of its unit, which moves in steps: pictures come more often than ticks.
class BetweenTicks final : public Engine::Component {
public:
    static constexpr int Order = Arena::Order - 1;  // whoever moves and aims sees the model at its true place

    void OnFixedStep() override;
    void OnLateFrame() override;

    static void Fields(auto&&) {}

private:
    Engine::Vector3 position_;
    Engine::Quaternion rotation_;
    bool hasMoved_ = false;
};

}  // namespace Dev
