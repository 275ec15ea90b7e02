#include <algorithm>
#include <cmath>

#include "engine/animation/animator.h"
#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/physics.h"
#include "engine/render/renderer.h"
#include "game/core/common_statics.h"
#include "game/core/engine_names.h"
#include "game/core/visuals/unit_behaviours.h"
#include "game/core/visuals/viewer.h"

namespace Vornholt::Game::Core {

namespace {

/// Paints the renderers of its object in the colour of the unit's side.
class SideColor final : public Component {
public:
    /// Below 1 for areas: those of friends cannot hurt the player, and leave the stage to those that can.
    float FriendOpacity = 1;

    /// In every frame, since designs and cloaking exchange materials, and a pooled model changes sides.
    void OnFrame() override {
        const std::optional<Color> side = Viewer::Current ? Viewer::Current->TeamColorOf(*Object()) : std::nullopt;
        if (!side) return;
        for (Component* component : Object()->Components()) {
            auto* renderer = dynamic_cast<Engine::Renderer*>(component);
            if (!renderer || !renderer->Enabled()) continue;
            Color& color = renderer->OwnMaterial()->Color;
            color = {side->R, side->G, side->B, color.A};
            if (FriendOpacity < 1) color.A = Viewer::Current->SideOf(*Object()) == Side::Friend ? FriendOpacity : 1;
        }
    }

    static void Fields(auto&& f) { f(Member<&SideColor::FriendOpacity>); }
};

/// A tank is stopped by a circle that is shorter than its hull. Where bow or stern would sink into a wall or another
/// tank, this shows its parts that much farther back. The server's model stays as it is.
class HullClearance final : public Component {
public:
    std::vector<Ref<SceneObject>> Parts;  // children of its object
    float Bow = 2.6f, Stern = 2.6f;       // metres from the middle

    void OnLateFrame() override {
        if (!Viewer::Current || !Viewer::Current->SideOf(*Object())) return;
        const Vector3 forward = Object()->Forward();
        const float wanted = Overlap(-forward, Stern) - Overlap(forward, Bow);
        constexpr float metresPerSecond = 8;
        const float most = metresPerSecond * Engine::Time::FrameTime();
        Shift(std::clamp(wanted - shift_, -most, most));
    }
    void OnDisable() override { Shift(-shift_); }

    static void Fields(auto&& f) {
        f(Member<&HullClearance::Parts>);
        f(Member<&HullClearance::Bow>);
        f(Member<&HullClearance::Stern>);
    }

private:
    float Overlap(const Vector3& direction, float length) const {
        constexpr uint32_t solids = CommonStatics::EnvironmentLayerMask | CommonStatics::ClientUnitLayerMask;
        const auto hit =
            Engine::Physics::RayNearest(Object()->Position() + Vector3::Up * 1.2f, direction, length, solids);
        return hit ? length - hit->Distance : 0;
    }

    void Shift(float metres) {
        if (metres == 0) return;
        shift_ += metres;
        for (const auto& part : Parts) {
            if (part) part->SetLocalPosition(part->LocalPosition() + Vector3::Forward * metres);
        }
    }

    float shift_ = 0;
};

/// Plays the source of its object while the tank is seen to drive, higher and louder with its speed.
class EngineSound final : public Component {
public:
    Ref<TrackAnimator> Tracks;
    Ref<Engine::Renderer> SeenBy;  // a hidden tank is not heard either

    void OnFrame() override {
        if (!Viewer::Current) return;  // a game server has even removed the source
        const bool isSeen = SeenBy->Enabled();
        const float speed = isSeen ? std::min(std::abs(Tracks->normalizedMovementSpeed), 1.5f) : 0;
        auto& source = Engine::Require(Object()->GetComponent<Engine::AudioSource>());
        if (speed == 0) return source.Stop();
        source.Volume = std::min(2 * speed, 1.f) * Viewer::Current->SfxVolume();
        source.Pitch = 0.75f + 0.4f * speed;
        if (!source.IsPlaying()) source.Play();
    }

    static void Fields(auto&& f) {
        f(Member<&EngineSound::Tracks>);
        f(Member<&EngineSound::SeenBy>);
    }
};

/// On an effect: sets a trigger of the model that the effect is put on, so that a gun recoils without a message of its
/// own.
class TriggerOnCarrier final : public Component {
public:
    std::string Trigger;

    /// Not before: an effect is taken from the pool first, and put below its owner then.
    void OnFrame() override {
        if (std::exchange(hasTriggered_, true)) return;
        if (auto* animator = Object()->GetComponentInParent<Engine::Animator>()) animator->SetTrigger(Trigger);
    }
    void OnDisable() override { hasTriggered_ = false; }

    static void Fields(auto&& f) { f(Member<&TriggerOnCarrier::Trigger>); }

private:
    bool hasTriggered_ = false;
};

static_assert(Engine::Registered<SideColor, HullClearance, EngineSound, TriggerOnCarrier>);

}  // namespace

}  // namespace Vornholt::Game::Core
