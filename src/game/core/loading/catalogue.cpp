/*
 * Maps each record kind to its type, folders and load functions, and loads records from a bundle
 * or the built-in resources. A call picks the row of the kind, PathOf finds the first folder that
 * holds the id, and the row's function loads that path as the right type. Load reports failure by
 * throwing, LoadAsync by completing its state with an empty result.
 */
#include "game/core/loading/catalogue.h"

#include <array>
#include <span>

#include "engine/bundles/bundle.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/models/model_components.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/records/achievement_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/records/sound_effect_specification.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/unit_specification.h"
#include "game/core/skill/skill_specification.h"

namespace Vornholt::Game::Core {

using Engine::Bundle;
using Engine::Resources;

namespace {

// The record type is hidden behind two plain function pointers, so rows of different types fit in
// one table.
struct CatalogueRow {
    RecordKind Kind;
    std::string_view Operation, ClassName;
    std::array<std::string_view, 3> Folders;  // searched in this order
    LoadState::Result (*Load)(Bundle* bundle, const std::string& path);
    void (*LoadAsync)(Bundle* bundle, const std::string& path, std::shared_ptr<LoadState> state);
};

// Takes its parameters by value because the routine outlives the call that starts it; references
// would dangle after the first wait.
template <class T>
Engine::Routine CompleteLater(std::shared_ptr<Engine::ResourceRequest> request, std::string path,
                              std::shared_ptr<LoadState> state) {
    co_await request;
    T* found = request->Get<T>();
    // Only a warning: the state must still be completed, with null, or whoever waits for it would
    // never be told.
    if (!found) {
        Engine::Logger::Get("Catalogue").Warn(path + " holds no " + std::string(Engine::TargetClassOf<T>.Name));
    }
    state->Complete({found, found});
}

// The lambdas capture nothing, so they convert to function pointers and the whole table can be
// constexpr.
template <class T>
constexpr CatalogueRow RowOf(RecordKind kind, std::string_view operation, std::array<std::string_view, 3> folders) {
    return {kind,
            operation,
            Engine::TargetClassOf<T>.Name,
            folders,
            [](Bundle* bundle, const std::string& path) -> LoadState::Result {
                T* found = bundle ? bundle->Load<T>(path) : Resources::Load<T>(path);
                // The pointer is converted while T is still known; from here on only the record
                // kind tells the type.
                return {found, found};
            },
            [](Bundle* bundle, const std::string& path, std::shared_ptr<LoadState> state) {
                auto request = bundle ? bundle->LoadAsync<T>(path) : Resources::LoadAsync<T>(path);
                Engine::StartDetached(CompleteLater<T>(std::move(request), path, std::move(state)));
            }};
}

// A modifier id is looked for in "Modifiers" first, then among components and modules, so an id
// present in several folders gives the earliest one.
constexpr CatalogueRow rows[] = {
    RowOf<TankDroneSpecification>(RecordKind::TankDrone, "GetTankDroneSpecification", {"TankDrones"}),
    RowOf<TankDesignSpecification>(RecordKind::TankDesign, "GetTankDesignSpecification", {"TankDesigns"}),
    RowOf<IModifierSpecification>(RecordKind::Modifier, "GetModifierSpecification",
                                  {"Modifiers", "Components", "Modules"}),
    RowOf<ModuleSpecification>(RecordKind::Module, "GetModuleSpecification", {"Modules"}),
    RowOf<MapObjectSpecification>(RecordKind::MapObject, "GetMapObjectSpecification", {"MapObjects"}),
    RowOf<ItemConfigurationSpecification>(RecordKind::ItemConfiguration, "GetItemConfiguration",
                                          {"DefaultItemConfigurations"}),
    RowOf<ComponentSpecification>(RecordKind::Component, "GetComponentSpecification", {"Components"}),
    RowOf<SupplySpecification>(RecordKind::Supply, "GetSupplySpecification", {"Supplies"}),
    RowOf<SoundEffectSpecification>(RecordKind::SoundEffect, "GetSoundEffectSpecification", {"SoundEffects"}),
    RowOf<SkillSpecification>(RecordKind::Skill, "GetSkillSpecification", {"Skills", "Supplies", "Research"}),
    RowOf<UnitEffectLink>(RecordKind::UnitEffect, "GetUnitEffectLink", {"MapObjectEffects"}),
    RowOf<ModelLink>(RecordKind::Model, "GetModel", {"Models"}),
    RowOf<AchievementSpecification>(RecordKind::Achievement, "GetAchievement", {"Achievements"}),
    RowOf<MapSpecification>(RecordKind::Map, "GetMapSpecification", {"Maps"}),
};
// Rows are picked by using the kind as an index, so a row out of order would load the wrong type;
// this stops the build instead.
static_assert(Engine::RowsFollowEnum(rows, &CatalogueRow::Kind));

const CatalogueRow& RowOf(RecordKind kind) { return rows[static_cast<size_t>(kind)]; }

/// Ids come from anywhere, also from other machines: both stores look a path up in their index and open no file that is
/// not in it.
std::string PathOf(Bundle* bundle, const CatalogueRow& row, std::string_view id) {
    for (const std::string_view folder : row.Folders) {
        // Rows with fewer than three folders leave the rest empty, and an empty name ends the
        // search.
        if (folder.empty()) break;
        // For a model "x" this gives "GameData/Models/x" in the built-in resources and
        // "Assets/Common/Resources/GameData/Models/x.asset" in a bundle.
        std::string path = "GameData/" + std::string(folder) + "/" + std::string(id);
        if (bundle) path = "Assets/Common/Resources/" + path + ".asset";
        if (bundle ? bundle->Contains(path) : Resources::Store().Contains(path)) return path;
    }
    throw std::runtime_error("no specification found");
}

}  // namespace

LoadState::Result Catalogue::Load(Bundle* bundle, RecordKind kind, std::string_view id) {
    const CatalogueRow& row = RowOf(kind);
    try {
        const LoadState::Result found = row.Load(bundle, PathOf(bundle, row, id));
        // The path can exist and still hold no record of the wanted type, which counts as missing
        // too.
        if (!found.Target) throw std::runtime_error("no specification found");
        return found;
    } catch (const std::exception&) {
        // Wraps whatever went wrong, so callers can catch one error type that names the class and
        // id while the cause stays attached.
        std::throw_with_nested(
            MissingRecordError("couldn't load " + std::string(row.ClassName) + " " + std::string(id)));
    }
}

std::shared_ptr<LoadState> Catalogue::LoadAsync(Bundle* bundle, RecordKind kind, std::string_view id) {
    const CatalogueRow& row = RowOf(kind);
    auto state = std::make_shared<LoadState>();
    try {
        row.LoadAsync(bundle, PathOf(bundle, row, id), state);
    } catch (const std::exception&) {
        // When no path is found, the state is already complete on return, with an empty result;
        // callers have to check it rather than catch an error.
        state->Complete({});
    }
    return state;
}

std::string_view Catalogue::OperationOf(RecordKind kind) { return RowOf(kind).Operation; }

}  // namespace Vornholt::Game::Core
