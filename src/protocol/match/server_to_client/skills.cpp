#include "protocol/match/server_to_client/skills.h"

#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

constinit const Net::MessageRows skillsRows = {
    Tag<UnitModifiers>(4),       Tag<UnitModifierUpdate>(5), Tag<UnitSkillState>(7),
    Tag<SetSkillSlotSkill>(159), Tag<UnitAutoAttack>(162),   Tag<StartTankChanneling>(179),
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
