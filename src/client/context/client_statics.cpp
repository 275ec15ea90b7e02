/*
 * Turns values of the game into what the interface shows: team colours, sizes, player names and
 * the area an element covers. A colour comes from one of two palettes, read afresh from the
 * configuration at each call, and then chosen by team. Names are cut at their first dot and
 * escaped before tags are put around them.
 */
#include "client/context/client_statics.h"

#include <algorithm>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/math/scalar.h"
#include "engine/render/screen.h"
#include "engine/ui/rectangle.h"
#include "net/common/global_statics.h"

namespace Vornholt::Game::Client {

using Common::Team;

namespace {

struct Palette {
    Color Own, Other, Computer, Nobody;

    // The AI team is tested first and the remaining teams without players second, so only player
    // teams reach the comparison. If `playerTeam` is no player team, each of them comes out as
    // `Other`.
    Color Of(Team team, Team playerTeam) const {
        if (team == Team::TeamAI) return Computer;
        if (!Common::Teams::IsPlayerTeam(team)) return Nobody;
        return team == playerTeam ? Own : Other;
    }

    // Keeps a spectator from seeing all player teams as opponents, which `Of` alone would do. The
    // AI team keeps its colour for him.
    Color InMatch(Team team) const {
        const Team playerTeam = ClientContext::Current().PlayerTeam;
        return Common::Teams::IsPlayerTeam(playerTeam) || team == Team::TeamAI ? Of(team, playerTeam) : Nobody;
    }
};

// The values must follow the order of `Palette`'s members; as all are colours, a swap would still
// compile.
Palette InterfacePalette() {
    const ClientConfiguration& colors = Configuration();
    return {colors.MyTeamColor, colors.OtherTeamColor, colors.AIColor, colors.NoTeamColor};
}

Palette MapObjectPalette() {
    const ClientConfiguration& colors = Configuration();
    return {colors.MyTeamColorMapObjects, colors.OtherTeamColorMapObjects, colors.AIColorMapObjects,
            colors.NoTeamColorMapObjects};
}

}  // namespace

// A density of 0 or less counts as unknown and is replaced by 96. At 96 dots per inch, 25.4 mm
// give 96 pixels.
float ClientStatics::ConvertMillimeterToPixel(float millimeters) {
    constexpr float usualDotsPerInch = 96, millimetersPerInch = 25.4f;
    return (Engine::Screen::DotsPerInch > 0 ? Engine::Screen::DotsPerInch : usualDotsPerInch) / millimetersPerInch *
           millimeters;
}

// With a canvas width of 1280 on a screen 2560 pixels wide, 96 pixels become 48 units.
float ClientStatics::ConvertMillimeterToEngineUnits(float millimeters) {
    return ConvertMillimeterToPixel(millimeters) * CanvasReferenceWidth / static_cast<float>(Engine::Screen::Width);
}

Color ClientStatics::GetTeamColor(Team team) { return InterfacePalette().InMatch(team); }
Color ClientStatics::GetTeamColorMapObjects(Team team) { return MapObjectPalette().InMatch(team); }
Color ClientStatics::GetTeamColor(Team team, Team playerTeam) { return InterfacePalette().Of(team, playerTeam); }

// Without a dot, `find` returns `npos` and `substr` keeps the whole name.
std::string ClientStatics::RemoveSuffix(std::string_view username) {
    return std::string(username.substr(0, username.find('.')));
}

std::string ClientStatics::ShrinkSuffix(std::string_view username) {
    const size_t dot = username.find('.');
    if (dot == username.npos) return EscapeTags(username);
    // The suffix is cut at its own next dot: "Rook.1234.x" shows "Rook" and ".1234". Both parts
    // are escaped one by one, so that the tags added here keep working.
    return Engine::Format("{0}<color=#AAAAAA><size=18>.{1}</size></color>", EscapeTags(username.substr(0, dot)),
                          EscapeTags(RemoveSuffix(username.substr(dot + 1))));
}

std::string ExtractNamePrefixAndClearIfGuest(std::string_view fullUserName) {
    // The suffix goes first, so a guest is recognised whatever follows the dot.
    std::string prefix = ClientStatics::RemoveSuffix(fullUserName);
    return Engine::EqualIgnoringCase(prefix, Common::GlobalStatics::GuestUsername) ? "" : prefix;
}

std::string ToHexString(const Color& color) {
    // Clamping keeps each channel at two digits: 2.0 gives 510, then 255, "FF"; a negative channel
    // gives "00".
    const auto byte = [](float channel) { return std::clamp(Engine::ToInt(channel * 255), 0, 255); };
    return Engine::Format("{0:X2}{1:X2}{2:X2}{3:X2}", byte(color.R), byte(color.G), byte(color.B), byte(color.A));
}

// The text goes in as it is, so a player's words have to pass through `EscapeTags` before.
std::string AddColorTags(std::string_view text, const Color& color) {
    return Engine::Format("<color=#{0}>{1}</color>", ToHexString(color), text);
}

// Going byte by byte is enough, since in UTF-8 a '<' does not occur inside a longer character.
// Escape once only: a second pass inserts another invisible character.
std::string EscapeTags(std::string_view foreignText) {
    std::string text;
    for (const char letter : foreignText) {
        text += letter;
        if (letter == '<') text += "\u2060";  // an invisible character, which begins no tag
    }
    return text;
}

Engine::Rect ToRect(const SceneObject& element, const SceneObject& container) {
    // Empty until the first rectangle, since starting from a zero rectangle would stretch the
    // result to the origin. {10, 10, 5, 5} and {20, 0, 5, 5} give {10, 0, 15, 15}.
    std::optional<Engine::Rect> all;
    for (const auto* rectangle : element.GetComponentsInChildren<Engine::Rectangle>()) {
        const Engine::Rect bounds = rectangle->BoundsIn(container);
        if (!all) all = bounds;
        const float left = std::min(all->X, bounds.X), right = std::max(all->X + all->Width, bounds.X + bounds.Width);
        const float bottom = std::min(all->Y, bounds.Y), top = std::max(all->Y + all->Height, bounds.Y + bounds.Height);
        all = Engine::Rect{left, bottom, right - left, top - bottom};
    }
    return all.value_or(Engine::Rect{});
}

// Matched by name, not by number: a role renamed in just one of the enums becomes `Any` without an
// error.
Common::TankRole ToTankRole(Core::UnitSpecification::Role role) {
    return Engine::FromName<Common::TankRole>(Engine::NameOf(role)).value_or(Common::TankRole::Any);
}

}  // namespace Vornholt::Game::Client
