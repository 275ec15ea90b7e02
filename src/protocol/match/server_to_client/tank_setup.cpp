#include "protocol/match/server_to_client/tank_setup.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

constinit const Net::MessageRows tankSetupRows = {
    Tag<TankConfiguration>(157),
    Tag<TankItems>(160),
    Tag<AutobuyShopItemsReport>(183),
};

std::string TankConfiguration::ToString() const {
    return Engine::Format(
        "TankConfiguration = InstanceId: {0}, Level: {1}, SkillLevels: {2}, Supply: {3}, DroneName: {4}, "
        "DroneModel: {5}, Modules: {6}, Skin: {7}",
        InstanceId, Level, Engine::Join(",", SkillLevels), Supply, DroneName, DroneModelId, Engine::Join(",", Modules),
        TankDesignId);
}

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
