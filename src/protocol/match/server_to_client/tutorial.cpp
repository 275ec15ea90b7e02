#include "protocol/match/server_to_client/tutorial.h"

#include "net/wire/codec.h"
#include "protocol/match/server_to_client/rows.h"

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {

using Net::Tag;

constinit const Net::MessageRows tutorialRows = {
    Tag<CreateVoiceChatController>(113),
    Tag<VoiceChat>(114),
    Tag<TutorialEvent>(184),
    Tag<InteractionRequest>(185),
};

}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient
