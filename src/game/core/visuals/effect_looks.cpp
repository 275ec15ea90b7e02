#include <cmath>

#include "engine/audio/audio_source.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "game/core/engine_names.h"
#include "game/core/visuals/viewer.h"

namespace Vornholt::Game::Core {

namespace {

/// Fades the renderer of its object: the curve gives the share of its authored opacity over the seconds since it came.
class Fade final : public Component {
public:
    Engine::Curve Opacity;

    void OnEnable() override { age_ = 0; }
    void OnFrame() override {
        if (!Viewer::Current) return;
        Engine::Require(Object()->GetComponent<Engine::Renderer>()).OwnMaterial()->TintColor.A = Opacity.Evaluate(age_);
        age_ += Engine::Time::FrameTime();
    }

    static void Fields(auto&& f) { f(Member<&Fade::Opacity>); }

private:
    float age_ = 0;
};

/// Lays the line of its object onto another one, and lets its picture flow along it.
class BeamCore final : public Component {
public:
    Ref<Engine::LineRenderer> Beam;
    float Flow = 0;  // lengths of the beam per second, towards its end

    void OnLateFrame() override {
        if (!Viewer::Current) return;
        auto& core = Engine::Require(Object()->GetComponent<Engine::LineRenderer>());
        core.SetEnabled(Beam->Enabled());
        core.Points = Beam->Points;
        float& offset = core.OwnMaterial()->Offsets[Engine::Material::MainTex].X;
        offset = std::fmod(offset - Flow * Engine::Time::FrameTime(), 1.f);
    }

    static void Fields(auto&& f) {
        f(Member<&BeamCore::Beam>);
        f(Member<&BeamCore::Flow>);
    }
};

/// Sends the source of its object to a mixer group by whose sound it is, so that what concerns the player stands out.
class OutputBySide final : public Component {
public:
    Ref<Engine::AudioMixerGroup> Own, Friend, Foe;

    /// Late, since an effect gets its owner after it has woken. One that has lost its owner stays in its group.
    void OnLateFrame() override {
        const std::optional<Side> side = Viewer::Current ? Viewer::Current->SideOf(*Object()) : std::nullopt;
        if (!side) return;
        Engine::Require(Object()->GetComponent<Engine::AudioSource>()).Output = side == Side::Own      ? Own
                                                                                : side == Side::Friend ? Friend
                                                                                                       : Foe;
    }

    static void Fields(auto&& f) {
        f(Member<&OutputBySide::Own>);
        f(Member<&OutputBySide::Friend>);
        f(Member<&OutputBySide::Foe>);
    }
};

static_assert(Engine::Registered<Fade, BeamCore, OutputBySide>);

}  // namespace

}  // namespace Vornholt::Game::Core
