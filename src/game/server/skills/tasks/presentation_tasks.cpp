/*
 * Lets a skill make something seen or heard on the map: effects, materials, models, animations and
 * sounds. The simple specifications do their work at once in Run. Those that may have to wait
 * build a task through CreateSkillTask, whose OnStart either completes at once or leaves a
 * listener or a tick to call CompleteTask later. Every path has to reach CompleteTask in the end,
 * which is why the tasks also end when the awaited thing is missing. A missing target object ends
 * a step without a failure, and a map effect without a creator is still made.
 */
#include "engine/core/text.h"
#include "game/core/models/unit_effect_link.h"
#include "game/core/records/effect_specifications.h"
#include "game/core/records/sound_effect_specification.h"
#include "game/server/objects/server_destructible_object.h"
#include "game/server/skills/server_script.h"
#include "protocol/match/server_to_client/appearance.h"
#include "protocol/match/server_to_client/effects.h"

// What is to be seen and heard of a skill.
namespace Vornholt::Game::Server {

namespace {

using Core::AbstractNextTaskSpecification;
using Engine::Registered;

// ---- Effects ----

/// Shows an effect on a living object.
struct SkillAddUnitEffectTaskSpecification final : AbstractNextTaskSpecification {
    Ref<const Core::UnitEffectLink> Effect;
    MapObjectVariable MapObject;
    Variable<Common::SkeletonPointType> TargetingSystem;  // where on the object
    Variable<Vector3> PositionOffset;
    Variable<Quaternion> RotationOffset;
    // Waiting keeps the task open until the effect is destroyed. FollowUnit only travels along in
    // the placement and has no say in when the task ends.
    bool WaitForEffectDestruction = false, FollowUnit = false;

    // Only declared here, because make_shared needs the complete task class, and that class is
    // itself built on this specification. The definition follows once both are known.
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    // Hands the base and then the members to the visitor f. A field added to the struct but not
    // listed here stays unknown to whatever walks the fields this way.
    static void Fields(auto&& f) {
        using Self = SkillAddUnitEffectTaskSpecification;
        f(Extends<Self, AbstractNextTaskSpecification>);
        f(Member<&Self::Effect>);
        f(Member<&Self::TargetingSystem>);
        f(Member<&Self::PositionOffset>);
        f(Member<&Self::RotationOffset>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::WaitForEffectDestruction>);
        f(Member<&Self::FollowUnit>);
    }
};
// Checked while compiling, so a type for which Registered does not hold stops the build.
static_assert(Registered<SkillAddUnitEffectTaskSpecification>);

class SkillAddUnitEffectTask final : public TaskOf<SkillAddUnitEffectTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const auto object = ReadObject<ServerDestructibleObject>(*this, specification.MapObject);
        // A missing or dead object ends the task without an effect, even when the task was meant
        // to wait.
        if (!object || object->IsDead()) return CompleteTask();
        const EffectPlacement placement{
            GetVariableValue(specification.TargetingSystem, Common::SkeletonPointType::None),
            GetVariableValue(specification.PositionOffset, {}), GetVariableValue(specification.RotationOffset, {}),
            specification.FollowUnit};
        // The server needs a copy only to know when the effect ends, or to show it to those who see the object later.
        if (!specification.WaitForEffectDestruction && !specification.Effect->LongRunning) {
            // Reached only when both flags are off. The effect is announced and the task ends in
            // the same call, with no copy to listen to.
            object->AnnounceEffect(*specification.Effect, placement);
            return CompleteTask();
        }
        // Reached in the three other cases. A long running effect that is not waited for gets its
        // copy, and the task still ends at once. With waiting, the listener hangs on the copy, so
        // a null copy has to end the task here, as nothing else would.
        Core::UnitEffectLink* copy = object->AddEffect(*specification.Effect, placement);
        if (!copy || !specification.WaitForEffectDestruction) return CompleteTask();
        Listen(copy->OnEffectDestroyed, [this](auto&) { CompleteTask(); });
    }
};

std::shared_ptr<SkillTask> SkillAddUnitEffectTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillAddUnitEffectTask>(*this, std::move(place));
}

/// Puts an effect on the map, which ends by its own life time.
struct SkillAddMapEffectTaskSpecification final : AbstractNextTaskSpecification {
    Core::MapEffectSpecificationLink MapEffect;
    MapObjectVariable Creator;
    Variable<Common::Team> Team;
    Variable<Vector3> Position;
    Variable<Quaternion> Rotation;
    MapObjectVariable CreatedEffect;  // not written by a task that waits
    bool WaitForEffectDestruction = false;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillAddMapEffectTaskSpecification;
        f(Extends<Self, AbstractNextTaskSpecification>);
        f(Member<&Self::Creator>);
        f(Member<&Self::MapEffect>);
        f(Member<&Self::Team>);
        f(Member<&Self::Position>);
        f(Member<&Self::Rotation>);
        f(Member<&Self::CreatedEffect>);
        f(Member<&Self::WaitForEffectDestruction>);
    }
};
static_assert(Registered<SkillAddMapEffectTaskSpecification>);

class SkillAddMapEffectTask final : public TaskOf<SkillAddMapEffectTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    void OnStart() override {
        // Without a configured effect the task ends at once and does not touch CreatedEffect.
        if (!specification.MapEffect) return CompleteTask();
        // The team comes from its own variable and not from the creator; left unset, it is
        // neutral.
        const Core::MapObjectSetup setup{"MapEffect", GetVariableValue(specification.Team, Common::Team::TeamNeutral),
                                         GetVariableValue(specification.Position, {}),
                                         GetVariableValue(specification.Rotation, {})};
        // The creator is optional: without one the effect is made all the same and joins the match
        // with no owner.
        const MapObjectPtr creator = ReadObject(*this, specification.Creator);
        const MapObjectPtr effect = specification.MapEffect->CreateServerMapObject(MatchOf(*this), setup, creator);
        MatchOf(*this).AddMapObject(effect, creator ? creator->Owner() : nullptr);
        // The effect is handed over in the same call that completes the task, while it may still
        // be running.
        if (!specification.WaitForEffectDestruction) return CompleteTask(specification.CreatedEffect, effect);
        // The effect may already be gone when AddMapObject returns. OnDestroy could then have
        // fired before anyone listened, and the task would stay open, so this test belongs after
        // the adding and before Listen.
        if (effect->Destroyed()) return CompleteTask();
        Listen(effect->OnDestroy, [this](auto&) { CompleteTask(); });
    }
};

std::shared_ptr<SkillTask> SkillAddMapEffectTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillAddMapEffectTask>(*this, std::move(place));
}

// ---- The object's own looks ----

struct SkillChangeUnitMaterialTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    std::string ShaderName, TextureCategory, CustomColorName;
    bool UseMaterialColor = false;
    Color MaterialColor;
    bool UseCustomColor = false;  // not read: the colour applies whenever it is given
    Variable<Color> CustomColor;
    Variable<float> CustomColorH, CustomColorS, CustomColorV;

    // Gathers the configured names and the present values of the colour variables in one message
    // and lets the object apply it.
    void Run(SkillTask& task) const override {
        const MapObjectPtr object = ReadObject(task, MapObject);
        if (!object) return;
        ToClient::ChangeUnitMaterial change;
        change.ShaderName = ShaderName;
        // With the flag off, the message's Color is left untouched, even if a MaterialColor was
        // configured.
        if (UseMaterialColor) change.Color = MaterialColor;
        change.TextureCategory = TextureCategory;
        change.CustomColorName = CustomColorName;
        change.CustomColor = ReadOptional(task, CustomColor);
        // Each of the three is read on its own, so a skill can give only CustomColorV and leave
        // the other two out.
        change.CustomColorH = ReadOptional(task, CustomColorH);
        change.CustomColorS = ReadOptional(task, CustomColorS);
        change.CustomColorV = ReadOptional(task, CustomColorV);
        object->ChangeMaterial(change);
    }

    static void Fields(auto&& f) {
        using Self = SkillChangeUnitMaterialTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::ShaderName>);
        f(Member<&Self::UseMaterialColor>);
        f(Member<&Self::MaterialColor>);
        f(Member<&Self::TextureCategory>);
        f(Member<&Self::UseCustomColor>);
        f(Member<&Self::CustomColorName>);
        f(Member<&Self::CustomColor>);
        f(Member<&Self::CustomColorH>);
        f(Member<&Self::CustomColorS>);
        f(Member<&Self::CustomColorV>);
    }
};
static_assert(Registered<SkillChangeUnitMaterialTaskSpecification>);

struct SkillChangeUnitModelTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Ref<Core::ModelLink> Model;

    // The object gets both the linked model and the link's Id. The link is followed only once an
    // object was found.
    void Run(SkillTask& task) const override {
        if (const MapObjectPtr object = ReadObject(task, MapObject)) object->ChangeModel(Model->Object(), Model->Id);
    }

    static void Fields(auto&& f) {
        using Self = SkillChangeUnitModelTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Model>);
    }
};
static_assert(Registered<SkillChangeUnitModelTaskSpecification>);

/// Does not wait for an object that plays nothing, nor beyond its end.
struct SkillPlayAnimationTaskSpecification final : AbstractNextTaskSpecification {
    MapObjectVariable MapObject;
    Core::AnimatorType Animator = Core::AnimatorType::DefaultAnimator;
    std::string Trigger;
    // When off, the task ends as soon as the trigger was given, and AnimationEvent is not looked
    // at.
    bool WaitForAnimationEvent = false;
    std::string AnimationEvent;  // in any case of letters
    Variable<float> Speed;
    std::string SpeedParameter;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillPlayAnimationTaskSpecification;
        f(Extends<Self, AbstractNextTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Animator>);
        f(Member<&Self::Trigger>);
        f(Member<&Self::WaitForAnimationEvent>);
        f(Member<&Self::AnimationEvent>);
        f(Member<&Self::Speed>);
        f(Member<&Self::SpeedParameter>);
    }
};
static_assert(Registered<SkillPlayAnimationTaskSpecification>);

class SkillPlayAnimationTask final : public TaskOf<SkillPlayAnimationTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const MapObjectPtr object = ReadObject(*this, specification.MapObject);
        const float speed = GetVariableValue(specification.Speed, 1);
        if (!object) return CompleteTask();
        // Listening has to begin before PlayAnimation: an event raised during that call would
        // otherwise be missed, and the task would go on waiting for it.
        if (specification.WaitForAnimationEvent) {
            // Events with other names are passed over and the wait goes on. With "Fire"
            // configured, a reported "fire" ends the task.
            Listen(object->OnAnimationEvent, [this](auto&, const std::string& name) {
                if (Engine::EqualIgnoringCase(name, specification.AnimationEvent)) CompleteTask();
            });
            // An object destroyed in mid-animation may not get to raise the event, so its end
            // completes the task as well.
            Listen(object->OnDestroy, [this](auto&) { CompleteTask(); });
        }
        const bool plays =
            object->PlayAnimation(specification.Animator, specification.Trigger, speed, specification.SpeedParameter);
        // If nothing plays, there is no event to expect, so even a waiting task ends here. If
        // something plays, only a task that does not wait ends here.
        if (!plays || !specification.WaitForAnimationEvent) CompleteTask();
    }
};

std::shared_ptr<SkillTask> SkillPlayAnimationTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillPlayAnimationTask>(*this, std::move(place));
}

// ---- Sound ----

/// Waits a tick, in which clients learn of an object that was just made.
struct SkillPlaySoundEffectTaskSpecification final : AbstractNextTaskSpecification {
    MapObjectVariable MapObject;
    Core::SoundEffectSpecificationLink Effect;
    float Delay = 0;  // seconds, on the client

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using Self = SkillPlaySoundEffectTaskSpecification;
        f(Extends<Self, AbstractNextTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Effect>);
        f(Member<&Self::Delay>);
    }
};
static_assert(Registered<SkillPlaySoundEffectTaskSpecification>);

class SkillPlaySoundEffectTask final : public TaskOf<SkillPlaySoundEffectTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    // Sends nothing yet; the work is done in the first tick.
    void OnStart() override { StartTicks(); }

    // The object variable is read here and not in OnStart, so the object it holds at the tick is
    // the one that counts. If there is none by then, no message goes out and the task still
    // completes.
    void OnTick() override {
        if (const MapObjectPtr object = ReadObject(*this, specification.MapObject)) {
            const auto message = object->NewMessage<ToClient::PlaySoundEffect>();
            message->SoundEffectId = specification.Effect->Id;
            // The delay is left to the receiver: with a Delay of 2 the message still leaves in
            // this tick, and the task ends with it.
            message->Delay = specification.Delay;
            object->SendTo(ServerPlayerPredicate::IsVisible, message);
        }
        CompleteTask();
    }

    bool SurvivesFailedTick() const override { return false; }
};

std::shared_ptr<SkillTask> SkillPlaySoundEffectTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<SkillPlaySoundEffectTask>(*this, std::move(place));
}

}  // namespace

}  // namespace Vornholt::Game::Server
