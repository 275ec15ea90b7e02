#include <algorithm>
#include <vector>

#include "client/context/client_statics.h"
#include "engine/core/field_table.h"
#include "engine/render/camera.h"
#include "engine/ui/overlap.h"
#include "engine/ui/rectangle.h"
#include "game/core/objects/object_kinds.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "ui/hud/combi_health_bar.h"
#include "ui/hud/hud_context.h"

namespace Vornholt::UI {

using Engine::Rect;

/// Gives each unit its health bar, and keeps the bars readable where units crowd. The bars of tanks stack, in the order
/// in which the tanks stand, and stay clear of the HUD's top bar. A name hides while it would cover a tank or its bar,
/// and the bar of a lesser unit fades behind that of a tank. All lengths are the canvas units of the bars, from the
/// screen's lower left corner.
class HealthBarLayout final : public Component {
public:
    static constexpr int Order = -10;  // the bars place themselves afterwards

    Ref<Engine::Rectangle> TopBar;
    Vector2 TankSize{44, 36};
    float CoveredAlpha = 0.25f;

    void OnStart() override {
        unitCreated_ = MatchClient().OnTankInstantiateNotification.Subscribe(
            [](ClientMapObject& object, int32_t) { GiveHealthBar(object); });
    }

    void OnLateFrame() override {
        const Engine::Camera* camera = Engine::Camera::Main();
        if (!camera) return;
        const float unitsPerPixel = CombiHealthBar::ScreenHeight / camera->PixelRect().Height;
        Collect(*camera, unitsPerPixel);
        StackUpwards();
        const float topBarEdge = TopBar->WorldCorners()[0].Y * unitsPerPixel;
        KeepBelow(topBarEdge);

        taken_.clear();
        for (const Entry& tank : tanks_) taken_.push_back(tank.Plate());
        for (const Entry& tank : tanks_) {
            const bool showsName = tank.Name().Y < topBarEdge && IsFree(tank.Name()) && !CoversAnotherTank(tank);
            if (showsName) taken_.push_back(tank.Name());
            tank.Bar->SetArrangement({.Lift = tank.Lift, .NameAlpha = showsName ? 1.f : 0.f});
        }
        for (const Entry& other : others_)
            other.Bar->SetArrangement({.Alpha = IsFree(other.Plate()) ? 1 : CoveredAlpha});
    }

    static void Fields(auto&& f) {
        f(Member<&HealthBarLayout::TopBar>);
        f(Member<&HealthBarLayout::TankSize>);
        f(Member<&HealthBarLayout::CoveredAlpha>);
    }

private:
    /// Nothing to an object whose record has no template for it.
    static void GiveHealthBar(ClientMapObject& object) {
        auto* unit = dynamic_cast<ClientDestructibleObject*>(&object);
        if (!unit || !unit->Specification().HealthBarObjectTemplate) return;
        const SceneObject* bar = MatchClient().WorldObjectPoolManager().GetFreeObject(
            *unit->Specification().HealthBarObjectTemplate, {}, {});
        const bool isSkillUnit = dynamic_cast<Game::Core::ISkillUnit*>(unit);
        const std::string& playerName = MatchClient().GetPlayerNameById(unit->Owner());
        Engine::Require(bar->GetComponent<CombiHealthBar>())
            .Init(*unit, isSkillUnit ? unit->Name() : Game::Client::ClientStatics::RemoveSuffix(playerName),
                  unit->Team() == MatchClient().PlayerTeam());
    }

    struct Entry {
        CombiHealthBar* Bar;
        Vector2 Unit, Anchor;  // where the unit stands, and where its bar would be
        float Lift = 0;

        Rect Placed(const Rect& part) const {
            return {part.X + Anchor.X, part.Y + Anchor.Y + Lift, part.Width, part.Height};
        }
        Rect Plate() const { return Placed(Bar->PlateRect()); }
        Rect Name() const { return Placed(Bar->PlayerInformation().NameRect()); }
    };

    /// The tanks from the bottom of the screen up.
    void Collect(const Engine::Camera& camera, float unitsPerPixel) {
        const auto onScreen = [&](const Vector3& point) {
            const Vector3 pixel = camera.WorldToScreen(point);
            return Vector2{pixel.X, pixel.Y} * unitsPerPixel;
        };
        tanks_.clear();
        others_.clear();
        for (CombiHealthBar* bar : CombiHealthBar::All()) {
            const auto unit = bar->ShownUnit();
            if (!unit) continue;
            const Vector3 place = unit->ShownPosition();
            (unit->AsTank() ? tanks_ : others_).push_back({bar, onScreen(place), onScreen(place + bar->Offset())});
        }
        std::ranges::stable_sort(tanks_, {}, [](const Entry& tank) { return tank.Anchor.Y; });
    }

    static bool ShareAColumn(const Rect& a, const Rect& b) { return a.X < b.X + b.Width && b.X < a.X + a.Width; }

    void StackUpwards() {
        for (auto tank = tanks_.begin(); tank != tanks_.end(); ++tank) {
            for (auto lower = tanks_.begin(); lower != tank; ++lower) {
                const Rect plate = tank->Plate(), below = lower->Plate();
                if (ShareAColumn(plate, below)) tank->Lift += std::max(below.Y + below.Height - plate.Y, 0.f);
            }
        }
    }

    /// A tank that drives on beyond the line takes its bar along.
    void KeepBelow(float line) {
        for (auto tank = tanks_.rbegin(); tank != tanks_.rend(); ++tank) {
            const Rect plate = tank->Plate();
            float ceiling = std::max(line, tank->Unit.Y);
            for (auto higher = tanks_.rbegin(); higher != tank; ++higher) {
                if (ShareAColumn(plate, higher->Plate())) ceiling = std::min(ceiling, higher->Plate().Y);
            }
            tank->Lift -= std::max(plate.Y + plate.Height - ceiling, 0.f);
        }
    }

    bool IsFree(const Rect& place) const {
        return std::ranges::none_of(taken_, [&](const Rect& taken) { return Overlap(taken, place); });
    }

    bool CoversAnotherTank(const Entry& named) const {
        return std::ranges::any_of(tanks_, [&](const Entry& tank) {
            const Vector2 corner = tank.Unit - TankSize / 2;
            return &tank != &named && Overlap(named.Name(), Rect{corner.X, corner.Y, TankSize.X, TankSize.Y});
        });
    }

    Engine::Subscription unitCreated_;
    // Valid for one frame; they are members only to keep their memory.
    std::vector<Entry> tanks_, others_;
    std::vector<Rect> taken_;
};

namespace {
static_assert(Engine::Registered<HealthBarLayout>);
}

}  // namespace Vornholt::UI
