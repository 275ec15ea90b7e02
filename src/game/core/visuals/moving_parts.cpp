#include <algorithm>
#include <utility>

#include "engine/core/field_table.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/renderer.h"
#include "game/core/engine_names.h"
#include "game/core/visuals/viewer.h"

// Parts of models and effects that turn, grow or fade by themselves.
namespace Vornholt::Game::Core {

using Engine::LineRenderer;
using Engine::Random;
using Engine::Time;

namespace {

/// Keeps the rotation in the world with which it woke.
class IgnoreParentRotation final : public Component {
public:
    void OnWake() override { rotation_ = Object()->Rotation(); }
    void OnFrame() override { Object()->SetRotation(rotation_); }

private:
    Quaternion rotation_;
};

/// Turns about the vertical axis of the world.
class ModelRotator final : public Component {
public:
    float speed = 1;  // degrees per second

    void OnFrame() override {
        Object()->SetRotation(
            (Quaternion::AngleAxis(speed * Time::FrameTime(), Vector3::Up) * Object()->Rotation()).Normalized());
    }

    static void Fields(auto&& f) { f(Member<&ModelRotator::speed>); }
};

class RotateAroundLocalAxis final : public Component {
public:
    float speedX = 20, speedY = 20, speedZ = 20;  // degrees per second

    void OnFrame() override {
        const Quaternion turn = Quaternion::Euler(Vector3{speedX, speedY, speedZ} * Time::FrameTime());
        Object()->SetLocalRotation((Object()->LocalRotation() * turn).Normalized());
    }

    static void Fields(auto&& f) {
        f(Member<&RotateAroundLocalAxis::speedX>);
        f(Member<&RotateAroundLocalAxis::speedY>);
        f(Member<&RotateAroundLocalAxis::speedZ>);
    }
};

/// Tumbles slowly from one random rotation to the next.
class RotateRandom final : public Component {
public:
    void OnStart() override { target_ = Random::Effects().Rotation(); }
    void OnFixedStep() override {
        Object()->SetRotation(Nlerp(Object()->Rotation(), target_, Time::StepLength() * 0.5f));
        if (Dot(target_ * Vector3::Forward, Object()->Forward()) > 0.9f) target_ = Random::Effects().Rotation();
    }

private:
    Quaternion target_;
};

/// Bends the plants on its object down while the player's tank is among them, so that he sees it. For everybody else
/// they stand.
class BendingPlants final : public Component {
public:
    float Radius = 0;

    void OnFrame() override {
        const std::optional<Vector3> tank = Viewer::Current ? Viewer::Current->TankPosition() : std::nullopt;
        const bool isInside = tank && Distance(*tank, Object()->Position()) < Radius;
        const float step = bendingSpeed * Time::FrameTime();
        const float height = std::clamp(isInside ? bentHeight : 1, height_ - step, height_ + step);
        if (std::exchange(height_, height) == height) return;  // nearly always
        Object()->SetLocalScale({1, height_, 1});
    }

    static void Fields(auto&& f) { f(Member<&BendingPlants::Radius>); }

private:
    // In shares of the whole height, and per second.
    static constexpr float bentHeight = 0.04f, bendingSpeed = 3;

    float height_ = 1;
};

/// Fades a line out after a delay, and scrolls its texture.
class Line final : public Component {
public:
    Ref<LineRenderer> myLine;
    bool fadeEnabled = false, animationEnabled = false;
    float fadeSpeed = -0.1f;  // alpha per second
    float fadeDelay = 1;      // seconds
    Color startColor{1, 1, 1, 0}, endColor{1, 1, 1, 0};
    float animationSpeed = 1;  // tenths of the texture per frame

    void OnDisable() override {
        delayLeft_ = fadeDelay;
        if (myLine) Fade(1);
    }

    void OnFrame() override {
        if (fadeEnabled && (delayLeft_ -= Time::FrameTime()) <= 0) Fade(fadeSpeed * Time::FrameTime());
        if (!animationEnabled) return;
        offset_ -= 0.1f * animationSpeed;
        if (offset_ <= 0) offset_ = 1;
        myLine->OwnMaterial()->SetTextureOffset("_MainTex", {offset_, 0});
    }

    static void Fields(auto&& f) {
        f(Member<&Line::myLine>);
        f(Member<&Line::fadeEnabled>);
        f(Member<&Line::fadeSpeed>);
        f(Member<&Line::fadeDelay>);
        f(Member<&Line::startColor>);
        f(Member<&Line::endColor>);
        f(Member<&Line::animationEnabled>);
        f(Member<&Line::animationSpeed>);
    }

private:
    void Fade(float alphaChange) {
        for (Color* color : {&startColor, &endColor}) color->A = std::clamp(color->A + alphaChange, 0.f, 1.f);
        myLine->StartColor = startColor;
        myLine->EndColor = endColor;
    }

    float delayLeft_ = 0, offset_ = 1;
};

/// Lets the line of its object grow from one place to another, in ten frames for each unit of `lineDrawSpeed`.
class RailgunPath final : public Component {
public:
    Ref<SceneObject> origin, destination;
    float lineDrawSpeed = 6;

    void OnFrame() override {
        share_ = std::min(share_ + 0.1f / lineDrawSpeed, 1.f);
        const Vector3 from = origin->Position();
        if (auto* line = Object()->GetComponent<LineRenderer>())
            line->Points = {from, Lerp(from, destination->Position(), share_)};
    }
    void OnDisable() override { share_ = 0; }

    static void Fields(auto&& f) {
        f(Member<&RailgunPath::origin>);
        f(Member<&RailgunPath::destination>);
        f(Member<&RailgunPath::lineDrawSpeed>);
    }

private:
    float share_ = 0;
};

/// Lets the trail of its object flicker in length.
class TrailRendererRandomLength final : public Component {
public:
    float trailLengthMin = 0.2f, trailLengthMax = 0.5f, interval = 0.3f;  // seconds

    void OnFrame() override {
        if (Time::GameTime() < nextChange_) return;
        nextChange_ = Time::GameTime() + interval;
        if (auto* trail = Object()->GetComponent<Engine::TrailRenderer>())
            trail->Time = Random::Effects().Range(trailLengthMin, trailLengthMax);
    }

    static void Fields(auto&& f) {
        f(Member<&TrailRendererRandomLength::trailLengthMin>);
        f(Member<&TrailRendererRandomLength::trailLengthMax>);
        f(Member<&TrailRendererRandomLength::interval>);
    }

private:
    double nextChange_ = 0;
};

static_assert(Engine::Registered<IgnoreParentRotation, ModelRotator, RotateAroundLocalAxis, RotateRandom, BendingPlants,
                                 Line, RailgunPath, TrailRendererRandomLength>);

}  // namespace

}  // namespace Vornholt::Game::Core
