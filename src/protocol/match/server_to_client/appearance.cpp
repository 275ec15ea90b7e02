/*
 * Numbers the messages about an object's visibility and looks, and words two of them as text.
 */
#include "protocol/match/server_to_client/appearance.h"

#include "engine/core/text.h"
#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

// `constinit` has the table ready before any dynamic initialization, so a serializer built at
// start-up in another file can already read it.
constinit const Net::MessageRows appearanceRows = {
    Tag<MapObjectState>(13),   Tag<ContactBroken>(127),      Tag<PlayUnitAnimation>(128),
    Tag<ChangeUnitModel>(130), Tag<ChangeUnitMaterial>(134),
};

std::string MapObjectState::ToString() const {
    return Engine::Format("MapObjectState = {{ InstanceId: {0}, Visible: {1} }}", InstanceId, Visible);
}

std::string ContactBroken::ToString() const {
    return Engine::Format("ContactBroken {{ InstanceId: {0} }}", InstanceId);
}

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
