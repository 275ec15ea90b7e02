/*
 * Colours an object by its owner first and then by its team, so the player's own objects never
 * take the team colour.
 */
#include "ui/hud/hud_context.h"

#include "client/context/client_statics.h"

namespace Vornholt::UI {

Color SideColor(const ClientMapObject& object) {
    if (object.Mine()) return Configuration().PlayerColor;
    if (!Common::Teams::IsPlayerTeam(object.Team())) return Configuration().NoTeamColor;
    return object.Team() == MatchClient().PlayerTeam() ? Configuration().MyTeamColor : Configuration().OtherTeamColor;
}

}  // namespace Vornholt::UI
