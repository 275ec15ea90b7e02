#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "engine/core/event.h"
#include "engine/ui/pointer_event.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

ENUM(TutorialPingType, int32_t, Test);

/// The battlefield in small, on or below the object "Minimap". A tap drives there, a drag moves the camera, and in
/// emote mode a tap pings the team. Positions on it count from its lower left corner.
class Minimap final : public Component,
                      public Engine::PointerClickHandler,
                      public Engine::BeginDragHandler,
                      public Engine::DragHandler,
                      public Engine::EndDragHandler {
public:
    Ref<Engine::Rectangle> Map, CameraPing;
    Ref<SceneObject> EnemyTankContainer, FriendlyTankContainer, MapObjectContainer;
    Ref<SceneObject> TankPictureContainer;
    Ref<SceneObject> PingObjectTemplate;  // the icon of a map object
    Ref<Game::Client::TrackUnitController> TrackUnitController;
    std::vector<Ref<SceneObject>> TutorialPings, EmotePings, EmoteButtons;  // one for each type
    Ref<SceneObject> EmoteBorder;                                           // marks the button of the chosen emote
    float CommanderOrderDurationS = 30;

    static Minimap& Current();

    static Vector2 CoordsToMap(const Vector3& coords);
    static Vector3 MapToCoords(Vector2 map);
    Vector2 ClampMinimapCoordinatesToMap(Vector2 coord);

    // A type that has no ping shows nothing.
    void ShowTutorialPing(const Vector3& position, TutorialPingType type);
    void ShowEmotePing(Vector2 position, int32_t type);

    bool IsEmoting() const { return isEmoting_; }
    void SetEmoting(bool emoting);
    void CloseEmotes() { SetEmoting(false); }
    void OnEmoteSelected(int32_t whichEmote);
    /// Sends the emote with this number. Layouts hand over texts.
    void OnEmoteButton(const std::string& number);
    void OnSetEmoteMode() { SetEmoting(!isEmoting_); }

    void OnPointerClick(Engine::PointerEvent& event) override;
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
    void OnStart() override;
    void OnFixedStep() override;
    void OnFrame() override;

    static void Fields(auto&& f) {
        f(Member<&Minimap::Map>);
        f(Member<&Minimap::CameraPing>);
        f(Member<&Minimap::EnemyTankContainer>);
        f(Member<&Minimap::TankPictureContainer>);
        f(Member<&Minimap::FriendlyTankContainer>);
        f(Member<&Minimap::MapObjectContainer>);
        f(Member<&Minimap::PingObjectTemplate>);
        f(Member<&Minimap::TrackUnitController>);
        f(Member<&Minimap::TutorialPings>);
        f(Member<&Minimap::EmotePings>);
        f(Member<&Minimap::EmoteButtons>);
        f(Member<&Minimap::EmoteBorder>);
        f(Member<&Minimap::CommanderOrderDurationS>);
    }

private:
    void AddIcon(const std::shared_ptr<ClientMapObject>& object);
    std::optional<Vector2> PositionOf(const Engine::PointerEvent& event) const;
    void SendEmote(Vector2 position);
    void OrderBotsTo(const Vector3& place);

    Engine::Subscription objectCreated_;
    bool isEmoting_ = false, isDragging_ = false;
    int32_t lastSelectedEmoteIndex_ = 0;
    int32_t emoteCount_ = 0;                // used and not yet given back
    double lastEmoteTimeStamp_ = 0;         // on the steady clock
    uint32_t resetCommanderOrderTick_ = 0;  // 0: no order stands
};

}  // namespace Vornholt::UI
