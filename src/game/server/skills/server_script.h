#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "game/core/script/skill_event.h"
#include "game/core/script/skill_task.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objects/combat_events.h"
#include "game/server/objects/server_map_object.h"

// What the source files with the server's tasks and expressions have in common.
namespace Vornholt::Game::Server {

using Core::ConditionalTaskSpecification;
using Core::InstantTaskSpecification;
using Core::InterruptableTaskSpecification;
using Core::SkillEvent;
using Core::SkillEventArgs;
using Core::SkillTask;
using Core::TaskOf;
using Core::TaskPlace;
using Core::Variable;

using MapObjectPtr = std::shared_ptr<ServerMapObject>;
using MapObjectVariable = Variable<ServerMapObject>;
/// Two variables may hold the same list. May be absent, and so may its entries.
using MapObjectList = std::shared_ptr<std::vector<MapObjectPtr>>;
using CollisionDataPtr = std::shared_ptr<const CollisionData>;

/// Done at once, although its record may name an `InterruptEvent`.
struct UninterruptedTaskSpecification : InstantTaskSpecification {
    Variable<SkillEvent> InterruptEvent;

    static void Fields(auto&& f) {
        f(Extends<UninterruptedTaskSpecification, InstantTaskSpecification>);
        f(Member<&UninterruptedTaskSpecification::InterruptEvent>);
    }
};

/// The match of a task. Fails on a client.
inline IServerMapService& MatchOf(const Core::ScriptTask& task) {
    return dynamic_cast<IServerMapService&>(task.MapService());
}

/// The object in a variable as a T; none when the variable is left out, is empty or holds another kind.
template <class T = ServerMapObject>
std::shared_ptr<T> ReadObject(Core::ScriptTask& task, const MapObjectVariable& variable) {
    return As<T>(task.GetVariableValue(variable, nullptr));
}

/// Fails with the message where `ReadObject` answers none.
template <class T>
std::shared_ptr<T> RequireObject(Core::ScriptTask& task, const MapObjectVariable& variable, const char* message) {
    std::shared_ptr<T> object = ReadObject<T>(task, variable);
    if (!object) throw std::logic_error(message);
    return object;
}

/// None when the record leaves the variable out.
template <class T>
std::optional<T> ReadOptional(Core::ScriptTask& task, const Variable<T>& variable) {
    return variable ? std::optional<T>(task.GetVariableValue(variable)) : std::nullopt;
}

/// Fires the event, if there is one, in the name of the task.
inline void Fire(const std::shared_ptr<SkillEvent>& event, SkillTask& sender) {
    if (event) event->FireSkillEvent({sender.Shared(), sender.Context()});
}

}  // namespace Vornholt::Game::Server

// Compiled once, in values/server_variables.cpp.
extern template struct Vornholt::Game::Core::GenericVariableSpecification<Vornholt::Game::Server::ServerMapObject>;
