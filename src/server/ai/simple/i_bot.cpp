/*
 * Turns the commands a bot issues into one-line text. Absent goals print as an empty string or a
 * dash, so a partly filled command can still be written out.
 */
#include "server/ai/simple/i_bot.h"

#include "engine/core/text.h"
#include "game/server/objects/server_destructible_object.h"
#include "game/server/skills/server_user_triggered_skill.h"

namespace Vornholt::Game::Server {

using Engine::Format;

namespace {

std::string TextOf(const std::optional<Vector3>& vector) {
    return vector ? Format("({0:F1}, {1:F1}, {2:F1})", vector->X, vector->Y, vector->Z) : "";
}

}  // namespace

std::string MovementActor::ToString() const {
    return Format("{0}{1}{2} TargetRange:{3} FreeSpotSearchMode:{4}", TargetUnit ? TargetUnit->Name() : "",
                  TextOf(TargetPosition), TextOf(TargetDirection), TargetRange ? Engine::ToText(*TargetRange) : "-",
                  FreeSpotSearchMode);
}

std::string AutoAttackActor::ToString() const {
    return Format("{0} Enabled:{1}", Target ? Target->Name() : "-", Enabled);
}

// The skill itself must be set. The first aim present decides the form, position before direction
// before object; a use without an aim gives the bare name.
std::string SkillActor::ToString() const {
    const std::string& name = SkillManager->Specification().Name.ResourceString;
    if (TargetPosition) return name + " @ " + TextOf(TargetPosition);
    if (TargetDirection) return name + " => " + TextOf(TargetDirection);
    return TargetInstance ? name + " ~ " + TargetInstance->Name() : name;
}

}  // namespace Vornholt::Game::Server
