/*
 * Declares engine and game types by name alone, so that the HUD's headers can hold references to
 * them without including their definitions. A source file that uses the members of such a type
 * must include its full header. It also gives the whole HUD short names for the two protocol
 * namespaces, opened empty here so that the aliases have something to name, and for the client's
 * object classes.
 */
#pragma once

#include "game/client/client_fwd.h"

#include "engine/core/fields.h"
#include "game/core/engine_names.h"

// What the headers of the HUD name without needing to know it.
namespace Engine {
class Animator;
class Button;
class CanvasGroup;
class Image;
class RawImage;
class Rectangle;
class ScrollView;
class Slider;
class Sprite;
class Text;
class Toggle;
}  // namespace Engine

namespace Vornholt::Game::Core {
struct IModifierSpecification;
struct ItemConfigurationSpecification;
struct ModifierAttributes;
struct SoundEffectSpecification;
}  // namespace Vornholt::Game::Core

namespace Vornholt::GameServerGameClientProtocol::GameClientToGameServer {}
namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {}

namespace Vornholt::UI {

namespace FromServer = GameServerGameClientProtocol::GameServerToGameClient;
namespace ToServer = GameServerGameClientProtocol::GameClientToGameServer;

using Game::Client::ClientDestructibleObject;
using Game::Client::ClientMapObject;
using Game::Client::ClientTank;
using Game::Client::ClientUnit;

}  // namespace Vornholt::UI
