/*
 * Keeps the minimap icon of one map object in step with that object, and holds a small component
 * that hides things after a while. SetTarget comes first and settles what cannot change later,
 * such as the sprites and whether hull is shown; until then OnFrame does nothing. Each frame then
 * sets visibility, place, fill and colour anew. Control points take a path of their own, which
 * also passes their colour to the shared data context.
 */
#include "ui/hud/minimap_icon.h"

#include <cmath>

#include "client/context/data_context.h"
#include "engine/core/field_table.h"
#include "engine/core/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game/client/objects/client_control_point.h"
#include "game/core/objects/object_kinds.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/minimap.h"
#include "ui/widgets/show_icon.h"

namespace Vornholt::UI {

/// Hides its object some time after it was shown.
class FadeOut final : public Component {
public:
    float FadeTime = 2;  // seconds

    // Switching the object off and on restarts the time, even if it was still showing.
    void OnEnable() override { startTime_ = Engine::Time::GameTime(); }
    void OnFrame() override {
        if (Engine::Time::GameTime() - startTime_ > FadeTime) Object()->SetActive(false);
    }

    static void Fields(auto&& f) { f(Member<&FadeOut::FadeTime>); }

private:
    double startTime_ = 0;
};

namespace {

static_assert(Engine::Registered<Ping, FadeOut>);

constexpr Color lostHullColor{0.06f, 0.09f, 0.11f};
constexpr float shareOfSideColor = 0.45f;  // without it a damaged building would look destroyed

}  // namespace

void Ping::SetTarget(std::shared_ptr<ClientMapObject> target, const Ref<Engine::Sprite>& icon) {
    target_ = std::move(target);
    const bool isTank = target_->AsTank() != nullptr;
    showsHull_ = dynamic_cast<Game::Core::IDestructibleBuilding*>(target_.get()) != nullptr;
    Background->Object()->SetActive(isTank || showsHull_);
    Icon->Object()->SetActive(!isTank);
    ShowIcon(*TankIcon, icon);
    // Only this image falls back to the default sprite. It must have its sprite before the
    // background copies it below.
    ShowIcon(*Icon, icon ? icon : DefaultIcon);
    if (!showsHull_) return;

    // A building's icon empties as it loses hull, in front of its own silhouette.
    Background->SetSprite(Icon->Sprite());
    Icon->SetType(Engine::Image::ImageType::Filled);
    Icon->SetDirection(Engine::Image::FillDirection::Up);
    // Buildings of any team but Team01 are mirrored left to right.
    if (target_->Team() != Common::Team::Team01) Object()->SetLocalScale({-1, 1, 1});
}

void Ping::OnFrame() {
    if (!target_) return;
    const Game::Core::IDestructibleObject* destructible = target_->AsDestructible();
    const bool isShown = target_->Visible() && target_->UnitObject() && !(destructible && destructible->IsDead());
    // Hidden by transparency, so the object stays active and this method can show it again later.
    // The tank's picture hangs under another parent, which this alpha does not reach, so it is
    // switched separately.
    Engine::Require(Object()->GetComponent<Engine::CanvasGroup>()).SetAlpha(isShown ? 1 : 0);
    TankIcon->Object()->SetActive(isShown && target_->AsTank());
    if (!isShown) return;
    const Vector2 place = Minimap::CoordsToMap(target_->Position());
    for (SceneObject* part : {Object(), TankIcon->Object()}) Engine::Rectangle::Of(*part).SetAnchoredPosition(place);
    if (showsHull_) {
        // With 300 of 1200 hull points the lower quarter of the icon is filled. Above it the
        // silhouette shows through, in a dark tone mixed with the side's colour.
        Icon->SetFillAmount(destructible->HullPoints() / destructible->MaxHullPoints());
        Background->SetColor(Lerp(lostHullColor, SideColor(*target_), shareOfSideColor));
    }
    // Leaves early because ShowControlPoint sets the icon's colour itself, and the line below
    // would undo the blinking.
    if (auto* point = dynamic_cast<Game::Client::ClientControlPoint*>(target_.get())) return ShowControlPoint(*point);
    (target_->AsTank() ? Background : Icon)->SetColor(SideColor(*target_));
}

/// An own point blinks while the enemy takes it. The display of the control points shows the same colour.
void Ping::ShowControlPoint(const Game::Client::ClientControlPoint& point) {
    const float period = Configuration().MinimapBlinkSpeed;
    const bool isAttacked = point.Team() == MatchClient().PlayerTeam() && point.CaptureLevel() > 0;
    // With a period of 1 second, the own colour shows from 0 to 0.5 and the enemy's from 0.5 to 1.
    // All points read the same clock, so they blink together.
    const bool showsEnemy = isAttacked && std::fmod(Engine::Time::GameTime(), period) >= period / 2;
    Icon->SetColor(showsEnemy ? Configuration().OtherTeamColor : SideColor(point));

    DataContext& data = Data();
    Color* const published[] = {&data.ControlPointColorA, &data.ControlPointColorB, &data.ControlPointColorC};
    // std::exchange stores the new colour and returns the old one, so listeners are told only when
    // the colour differs, not every frame.
    if (std::exchange(*Engine::At(published, point.Specification().LogicalName), Icon->Color()) != Icon->Color()) {
        data.ControlPointStateChanged.Raise();
    }
}

}  // namespace Vornholt::UI
