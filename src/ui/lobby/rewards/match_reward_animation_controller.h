#pragma once

#include <optional>

#include "client/context/lobby_messages.h"
#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Engine {
class Animator;
class Image;
class Slider;
class Sprite;
class Text;
}  // namespace Engine

namespace Vornholt::UI {

/// Where a tank's bar of experience stands.
struct BarPosition {
    int32_t Level = 0;
    /// 0 to 1; 1 at the highest level.
    float Share = 0;

    auto operator<=>(const BarPosition&) const = default;
};

/// The bar before a match, after it, and with the boost on top.
struct ExperienceBar {
    BarPosition Before, After, Boosted;

    static ExperienceBar Of(const FromLobby::MatchFinished& match);
};

/// The panel that interrupts the bar at each new level of the tank.
struct TankLevelUpOverlay {
    Ref<SceneObject> Object;
    Ref<Engine::Image> tankIcon;
    Ref<Engine::Text> tankLevelUpText, abilityPointsText;

    Ref<SceneObject> techDroneLevelPanel;
    Ref<Engine::Text> techDroneLevelNumber, techDroneLevelText;
    Ref<Engine::Image> techDroneImage;
    Ref<Engine::Sprite> techLevelIcon, droneLevelIcon;

    Ref<SceneObject> tankDesignPanel;
    Ref<Engine::Image> tankDesignImage;
    Ref<Engine::Text> tankDesignText;

    void Show(const std::string& tankId, int32_t level) const;

    static void Fields(auto&& f) {
        using Self = TankLevelUpOverlay;
        f(Member<&Self::Object>);
        f(Member<&Self::tankIcon>);
        f(Member<&Self::tankLevelUpText>);
        f(Member<&Self::abilityPointsText>);
        f(Member<&Self::techDroneLevelPanel>);
        f(Member<&Self::techDroneLevelNumber>);
        f(Member<&Self::techDroneLevelText>);
        f(Member<&Self::techDroneImage>);
        f(Member<&Self::techLevelIcon>);
        f(Member<&Self::droneLevelIcon>);
        f(Member<&Self::tankDesignPanel>);
        f(Member<&Self::tankDesignImage>);
        f(Member<&Self::tankDesignText>);
    }

private:
    /// A new tech level, else a new level of the drone, else nothing.
    void ShowUnlocked(int32_t level) const;
};

/// Plays the reward screen: the badges one by one, the points, the tank's bar level by level, the components. Each of
/// its animators rests in "Idle" once it has appeared.
class MatchRewardAnimationController final : public Component {
public:
    using Animators = std::vector<Ref<Engine::Animator>>;

    Ref<Engine::Animator> ExperienceGroup, ComponentGroup;
    Ref<Engine::Text> TankLevelText;
    Ref<Engine::Slider> ExperienceSlider, BoostSlider;  // 0 to 1
    float SliderAnimtionWaitTimeSeconds = 0, SliderAnimationStepSize = 0.02f;
    TankLevelUpOverlay LevelUpOverlay;
    /// Shown while the sequence runs; a tap on it skips to the end.
    Ref<SceneObject> CancelOverlay;

    /// Fails when the scene has none.
    static MatchRewardAnimationController& Current();

    void StartAnimations();
    void FinishAnimations();
    void StartBoostAnimation();
    void CloseLevelUpOverlay();

    void OnWake() override;
    void OnStart() override { StartAnimations(); }

    static void Fields(auto&& f) {
        using Self = MatchRewardAnimationController;
        f(Member<&Self::ExperienceGroup>);
        f(Member<&Self::ComponentGroup>);
        f(Member<&Self::TankLevelText>);
        f(Member<&Self::ExperienceSlider>);
        f(Member<&Self::BoostSlider>);
        f(Member<&Self::SliderAnimtionWaitTimeSeconds>);
        f(Member<&Self::SliderAnimationStepSize>);
        f(Member<&Self::LevelUpOverlay>);
        f(Member<&Self::CancelOverlay>);
    }

private:
    Engine::Routine MainSequence();
    Engine::Routine Fill(Ref<Engine::Slider> slider, BarPosition target);
    void ShowBar(Engine::Slider& slider, BarPosition position);

    /// None until the list has handed them over.
    std::optional<Animators> badgeAnimators_, componentAnimators_;
    Engine::Subscription listsChanged_;

    std::string tankId_;
    ExperienceBar bar_;
    BarPosition shown_;
    Engine::RoutineHandle sequence_;
};

}  // namespace Vornholt::UI
