/*
 * Translates between world and minimap positions, and turns taps and drags on the map into
 * driving, camera moves and emotes. OnStart subscribes to new map objects, and AddIcon gives those
 * that belong on the map an icon that updates itself from then on. A tap goes through PositionOf,
 * and isEmoting_ then decides whether it drives the tank or sends an emote. SendEmote and
 * OnFixedStep share two pieces of state: the count of used emotes, which one raises and the other
 * lowers, and the tick at which a standing order to the bots runs out.
 */
#include "ui/hud/minimap.h"

#include <limits>

#include "client/context/audio_controller.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "game/client/control/tank_player_controller.h"
#include "game/client/control/track_unit_controller.h"
#include "game/client/objects/client_control_point.h"
#include "game/client/objects/client_npcs.h"
#include "game/client/objects/client_objectives.h"
#include "net/common/global_statics.h"
#include "nls/static_string_resource.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/client_to_server/match_service_messages.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/message_controller.h"
#include "ui/hud/minimap_icon.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

using namespace Game::Client;

namespace {

using Settings = Common::MinimapSettings;

static_assert(Engine::Registered<Minimap>);
const Engine::AnimationOperation minimapOperations[] = {{"OnEmoteSelected", &Minimap::OnEmoteButton},
                                                        {"OnSetEmoteMode", &Minimap::OnSetEmoteMode}};

// Map units for each world unit. With half sizes of 100 and 50 the scale would be 2; with an
// offset of 50, a world x of -50 then lands at 0 and an x of 50 at 200.
constexpr float scale = Settings::MinimapHalfSize / Settings::MinimapCameraProjectionHalfSize;
constexpr Vector2 offset{Settings::MinimapCameraOffsetX, Settings::MinimapCameraOffsetY};

// A player has so many emotes, and gets one back after each such time.
constexpr int32_t maxEmotes = 4;
constexpr double emoteRefillSeconds = 2;

// The cast makes a negative type a huge number, so one comparison turns away both -1 and a type
// past the end. There is one object for each type, so a second ping of the same type moves the
// first instead of adding another.
void ShowPing(const std::vector<Ref<SceneObject>>& pings, int32_t type, Vector2 position) {
    // Both come from another player's client.
    if (static_cast<size_t>(type) >= pings.size() || !std::isfinite(position.X) || !std::isfinite(position.Y)) return;
    SceneObject& ping = *pings[static_cast<size_t>(type)];
    ping.SetActive(false);  // so that its time begins anew
    ping.SetActive(true);
    Engine::Rectangle::Of(ping).SetAnchoredPosition(position);
    if (AudioController* audio = AudioController::Current()) audio->PlayPingMapSound();
}

bool CanBeOrderedTo(ClientMapObject& object) {
    return object.AsTank() || dynamic_cast<ClientBase*>(&object) || dynamic_cast<ClientCaptureableObject*>(&object);
}

}  // namespace

Minimap& Minimap::Current() {
    return RequireSceneSingleton(FindSceneSingleton<Minimap>("Minimap"), "No Minimap found");
}

// The map looks down on the ground: world X and Z become map X and Y, and the height is dropped.
Vector2 Minimap::CoordsToMap(const Vector3& coords) { return (Vector2{coords.X, coords.Z} + offset) * scale; }

// Undoes CoordsToMap in reverse order, first the scale, then the offset. The height comes back as
// 0, whatever it was before.
Vector3 Minimap::MapToCoords(Vector2 map) {
    const Vector2 ground = map / scale - offset;
    return {ground.X, 0, ground.Y};
}

// The limits are those of the camera and apply to world positions, hence the way there and back.
Vector2 Minimap::ClampMinimapCoordinatesToMap(Vector2 coord) {
    return CoordsToMap(TrackUnitController->ClampCameraCoordinatesToMap(MapToCoords(coord)));
}

// ---- What it shows ----

void Minimap::OnStart() {
    // The notification gives a plain reference, but the icon keeps its target in a shared pointer.
    objectCreated_ = MatchClient().OnTankInstantiateNotification.Subscribe(
        [this](ClientMapObject& object, int32_t) { AddIcon(Shared(object)); });
    TankPlayerController::Current().OnGroundTapped.Add(this, &Minimap::CloseEmotes);
}

// An object gets no icon if it is no IMiniMapInstance or if it is a control tower that is
// protected at this moment. Tanks are sorted by side into two containers, all else goes into a
// third.
void Minimap::AddIcon(const std::shared_ptr<ClientMapObject>& object) {
    const auto* instance = dynamic_cast<IMiniMapInstance*>(object.get());
    const auto* tower = dynamic_cast<ClientControlTower*>(object.get());
    if (!instance || (tower && tower->Protected())) return;
    const Ref<SceneObject>& parent = !object->AsTank()                              ? MapObjectContainer
                                     : object->Team() == MatchClient().PlayerTeam() ? FriendlyTankContainer
                                                                                    : EnemyTankContainer;
    SceneObject* icon = Engine::Instantiate(*PingObjectTemplate, parent.Get());
    Ping& ping = Engine::Require(icon->GetComponent<Ping>());
    // A tank's picture then moves to another parent, so Ping::OnFrame has to place and hide it
    // separately from the icon's own object.
    ping.SetTarget(object, instance->MiniMapIconTexture());
    // Icons go above all discs, or tanks that stand together would cost two draw calls each.
    if (object->AsTank()) ping.TankIcon->Object()->SetParent(TankPictureContainer.Get());
}

// The frame keeps its height and takes its width from the shape of the screen: at a height of 45,
// a view of 1600 by 900 makes it 80 wide. It is centred on the point that the camera tracks, not
// on the camera itself.
void Minimap::OnFrame() {
    if (const Engine::Camera* camera = Engine::Camera::Main()) {
        const Engine::Rect view = camera->PixelRect();
        CameraPing->SetSize(Engine::Axis::Horizontal, CameraPing->Size().Y * view.Width / view.Height);
    }
    CameraPing->SetAnchoredPosition(CoordsToMap(TrackUnitController->trackingCameraTarget->Object()->Position()));
}

void Minimap::ShowTutorialPing(const Vector3& position, TutorialPingType type) {
    ShowPing(TutorialPings, static_cast<int32_t>(type), CoordsToMap(position));
}

// Unlike the tutorial's position, this one is already in map units, as SendEmote sends it.
void Minimap::ShowEmotePing(Vector2 position, int32_t type) { ShowPing(EmotePings, type, position); }

// ---- Taps and drags ----

std::optional<Vector2> Minimap::PositionOf(const Engine::PointerEvent& event) const {
    // Adding half the size moves the origin from the middle to the lower left corner, where
    // CoordsToMap has it: on a map 200 wide, -100 becomes 0.
    const std::optional<Vector2> point = Map->ToLocal(event.Position, event.PressCamera.Get());
    return point ? std::optional(*point + Map->Size() / 2) : std::nullopt;
}

// A click that comes while a drag is still on does nothing, so letting go of the camera does not
// send the tank off. Emote mode ends after one tap, even if the emote was refused.
void Minimap::OnPointerClick(Engine::PointerEvent& event) {
    const std::optional<Vector2> position = PositionOf(event);
    if (isDragging_ || !position) return;
    isEmoting_ ? SendEmote(*position) : TankPlayerController::Current().MoveToPosition(MapToCoords(*position), true);
    CloseEmotes();
}

void Minimap::OnBeginDrag(Engine::PointerEvent&) { isDragging_ = true; }

void Minimap::OnDrag(Engine::PointerEvent& event) {
    // The tracked unit is let go even when the pointer yields no position; the camera's target
    // then stays where it is.
    TrackUnitController->ClearTrackedUnit();
    if (const std::optional<Vector2> position = PositionOf(event)) {
        TrackUnitController->trackingCameraTarget->Object()->SetPosition(
            TrackUnitController->ClampCameraCoordinatesToMap(MapToCoords(*position)).Flat());
    }
}

void Minimap::OnEndDrag(Engine::PointerEvent&) { isDragging_ = false; }

// ---- Emotes ----

void Minimap::SetEmoting(bool emoting) {
    isEmoting_ = emoting;
    EmoteBorder->SetActive(emoting);
}

// std::stoi throws if the text does not begin with a number, so the layout must hand over digits.
void Minimap::OnEmoteButton(const std::string& number) { OnEmoteSelected(std::stoi(number)); }

void Minimap::OnEmoteSelected(int32_t whichEmote) {
    if (static_cast<size_t>(whichEmote) >= EmoteButtons.size()) return;
    PlayClickSound();
    // The same button again switches the mode off, another one only changes the emote: from off, 1
    // opens with 1, then 2 stays open with 2, then 2 closes. The comparison needs the old index,
    // so the new one is stored afterwards.
    SetEmoting(!isEmoting_ || whichEmote != lastSelectedEmoteIndex_);
    lastSelectedEmoteIndex_ = whichEmote;
    EmoteBorder->SetLocalPosition(Engine::At(EmoteButtons, whichEmote)->LocalPosition());
}

void Minimap::SendEmote(Vector2 position) {
    if (emoteCount_ >= maxEmotes) {
        return MessageController::Current().ShowMessage(StaticStringResource::EmoteSpamMessage());
    }
    // Without a tank of their own the player can still ping, but gives the bots no order.
    if (FindPlayerTank()) OrderBotsTo(MapToCoords(position));
    ToServer::EmotePing ping;
    ping.LocalPosition = position;
    ping.EmoteType = lastSelectedEmoteIndex_;
    SendToServer(ping);
    // Only the first used emote starts the clock, so sending more does not delay the refill. After
    // emotes at 0 and 1 seconds, one comes back just after 2 seconds and the other just after 4.
    if (emoteCount_++ == 0) lastEmoteTimeStamp_ = Engine::Clock::Steady();
}

// Picks the closest object that can be a target; at equal distance the earlier one stays. If there
// is none, nothing is sent, and an earlier order keeps its end.
void Minimap::OrderBotsTo(const Vector3& place) {
    const ClientMapObject* nearest = nullptr;
    float nearestDistance = std::numeric_limits<float>::infinity();
    for (const auto& object : MatchClient().MapObjects()) {
        const float distance = Distance(object->Position(), place);
        if (distance >= nearestDistance || !CanBeOrderedTo(*object)) continue;
        nearest = object.get();
        nearestDistance = distance;
    }
    if (!nearest) return;
    // A new order overwrites the tick of the one before, so the full duration counts again from
    // now.
    resetCommanderOrderTick_ = MatchClient().TickIn(CommanderOrderDurationS);
    ToServer::SetCommanderOrder order;
    order.TargetId = nearest->InstanceId();
    order.Value = 1;
    SendForPlayerTank(order);
}

void Minimap::OnFixedStep() {
    // If the player has no tank when the time is up, the tick stays set, and the message goes out
    // in the first step in which there is one again.
    if (resetCommanderOrderTick_ != 0 && FindPlayerTank() &&
        MatchClient().EstimatedTick() >= resetCommanderOrderTick_) {
        resetCommanderOrderTick_ = 0;
        SendForPlayerTank(ToServer::SetCommanderOrder());
    }
    if (emoteCount_ > 0 && Engine::Clock::Steady() - lastEmoteTimeStamp_ > emoteRefillSeconds) {
        --emoteCount_;
        lastEmoteTimeStamp_ = Engine::Clock::Steady();
    }
}

}  // namespace Vornholt::UI
