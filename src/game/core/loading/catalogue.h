#pragma once

#include <memory>
#include <stdexcept>
#include <string_view>

#include "game/core/loading/i_resource_loader.h"

namespace Engine {
class Bundle;
class ResourceRequest;
}  // namespace Engine

namespace Vornholt::Game::Core {

/// A record that the game needs is not there or cannot be read; the reason is nested in it.
struct MissingRecordError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The files of all records: those of one kind lie in a folder below "GameData/", each named after its id.
struct Catalogue {
    /// With a bundle the records are taken from there alone.
    static LoadState::Result Load(Engine::Bundle* bundle, RecordKind kind, std::string_view id);
    /// Completes in a later frame.
    static std::shared_ptr<LoadState> LoadAsync(Engine::Bundle* bundle, RecordKind kind, std::string_view id);
    /// "GetTankDroneSpecification": the loader's operation for this kind.
    static std::string_view OperationOf(RecordKind kind);
};

}  // namespace Vornholt::Game::Core
