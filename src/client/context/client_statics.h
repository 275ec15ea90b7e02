#pragma once

#include <string>
#include <string_view>

#include "engine/math/color.h"
#include "engine/math/geometry.h"
#include "game/core/engine_names.h"
#include "game/core/records/unit_specification.h"
#include "net/common/tank.h"
#include "net/common/team.h"

namespace Vornholt::Game::Client {

struct ClientStatics {
    /// The width in canvas units that screens are laid out for; the canvas scaler keeps it up to date.
    static inline float CanvasReferenceWidth = 1280;

    static float ConvertMillimeterToPixel(float millimeters);
    /// To canvas units.
    static float ConvertMillimeterToEngineUnits(float millimeters);

    /// The colour in which the player of the running match sees a team. To a spectator the player teams have none.
    static Color GetTeamColor(Common::Team team);
    static Color GetTeamColorMapObjects(Common::Team team);
    static Color GetTeamColor(Common::Team team, Common::Team playerTeam);

    /// "Rook" of "Rook.1234".
    static std::string RemoveSuffix(std::string_view username);
    /// Rich text with the suffix small and grey. What looks like a tag in the name stays as it is.
    static std::string ShrinkSuffix(std::string_view username);
};

/// The name without its suffix; empty for a guest.
std::string ExtractNamePrefixAndClearIfGuest(std::string_view fullUserName);

/// "FF0000FF"
std::string ToHexString(const Color& color);
std::string AddColorTags(std::string_view text, const Color& color);
/// Words of a player inside a text with tags: what looks like a tag in them stays as he wrote it. A text widget that
/// shows nothing but his words takes the style `foreign` instead.
std::string EscapeTags(std::string_view foreignText);

/// What an element of the user interface and all below it cover, in the coordinates of the container.
Engine::Rect ToRect(const SceneObject& element, const SceneObject& container);

Common::TankRole ToTankRole(Core::UnitSpecification::Role role);

namespace Constants::TagNames {
/// The object that catches the pointer where no control is.
inline constexpr std::string_view TankPlayerController = "TankPlayerController";
}  // namespace Constants::TagNames

}  // namespace Vornholt::Game::Client
