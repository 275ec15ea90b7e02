#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

// Moves and contacts follow this table and nothing else; queries follow their mask. Names and numbers stand in models
// and scenes.
namespace Engine::Layers {

enum Number : int {
    Default,                 // everything without a role
    IgnoreRays,              // what rays skip unless their mask names it
    UI,                      // HUD elements
    Interactive,             // what a tap hits: units, ground surface
    Unit,                    // movement colliders of server objects
    GhostUnit,               // the same while passing through units
    UnitHit,                 // what projectiles, explosions and searches find
    ClientUnit,              // movement colliders of client objects
    ClientGhostUnit,         // the same while passing through units
    ClientUnitHit,           // as UnitHit, client
    SkillTrigger,            // trigger volumes of skills
    CaptureArea,             // trigger volumes of objectives, power-ups, tower ranges
    PreparationPhaseArea,    // base areas
    Hideout,                 // hideout areas; also blocks sight
    EnvironmentOpaque,       // ground, walls; blocks sight
    EnvironmentTransparent,  // fences, water edges
    CameraArea,              // where the camera may go
    Hangar,                  // drawn by the hangar camera only
};

/// One bit for each layer.
template <class... Numbers>
constexpr uint32_t Mask(Numbers... layers) {
    return (0u | ... | (1u << layers));
}
inline constexpr uint32_t All = ~0u;

struct Row {
    std::string_view Name;
    uint32_t Touches = 0;
};

inline constexpr std::array<Row, 32> Table = [] {
    constexpr uint32_t environment = Mask(EnvironmentOpaque, EnvironmentTransparent);
    constexpr uint32_t triggers = Mask(SkillTrigger, CaptureArea);
    std::array<Row, 32> table;  // from 18 on free
    table[Default] = {"Default"};
    table[IgnoreRays] = {"IgnoreRays"};
    table[UI] = {"UI"};
    table[Interactive] = {"Interactive"};
    table[Unit] = {"Unit", Mask(Unit) | environment | triggers};
    table[GhostUnit] = {"GhostUnit", environment | triggers};
    table[UnitHit] = {"UnitHit"};
    table[ClientUnit] = {"ClientUnit", Mask(ClientUnit) | environment};
    table[ClientGhostUnit] = {"ClientGhostUnit", environment};
    table[ClientUnitHit] = {"ClientUnitHit"};
    table[SkillTrigger] = {"SkillTrigger", Mask(Unit, GhostUnit)};
    table[CaptureArea] = {"CaptureArea", Mask(Unit, GhostUnit)};
    table[PreparationPhaseArea] = {"PreparationPhaseArea"};
    table[Hideout] = {"Hideout"};
    table[EnvironmentOpaque] = {"EnvironmentOpaque", Mask(Unit, GhostUnit, ClientUnit, ClientGhostUnit)};
    table[EnvironmentTransparent] = {"EnvironmentTransparent", Mask(Unit, GhostUnit, ClientUnit, ClientGhostUnit)};
    table[CameraArea] = {"CameraArea"};
    table[Hangar] = {"Hangar"};
    return table;
}();

constexpr bool Touch(int a, int b) { return Table[a].Touches >> b & 1; }

/// The number of a layer; none for an unknown name.
constexpr std::optional<int> Find(std::string_view name) {
    for (int layer = 0; !name.empty() && layer < int(Table.size()); ++layer) {
        if (Table[layer].Name == name) return layer;
    }
    return {};
}

}  // namespace Engine::Layers
