/*
 * Carries out the steps of a tutorial that act on the HUD. Most are instant: their Run reads
 * script variables, falls back to a default where one is given, and changes a HUD element or scene
 * object directly. Lines of text go through ShowLine to a ScriptLine, which keeps the line so that
 * it can follow a change of language. The input layer is the exception, as its task may stay alive
 * until the player's input or an interruption. What these steps change is not undone when they
 * end, so a script needs a further step to restore it.
 */
#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/core/field_table.h"
#include "engine/render/camera.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/text.h"
#include "game/client/control/tank_player_controller.h"
#include "game/core/script/skill_event.h"
#include "game/core/script/skill_task.h"
#include "nls/localization_manager.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "ui/hud/attack_button.h"
#include "ui/hud/minimap.h"
#include "ui/hud/script/hud_elements.h"
#include "ui/hud/skill_button_manager.h"
#include "ui/hud/tutorial_input_layer.h"

// The tasks by which a tutorial shows, hides, points at and locks parts of the HUD.
namespace Vornholt::UI {

namespace Core = Game::Core;
using Core::InstantTaskSpecification;
using Core::SkillTask;
using Core::Variable;
using Engine::Extends;
using Engine::Rectangle;
using Game::Client::TankPlayerController;

namespace {

/// Puts a copy of a template beside a part of the HUD, over a place in the world, or into the middle of the screen. It
/// stays until another task switches it off.
struct HighlightHudElementTaskSpecification final : InstantTaskSpecification {
    // The order matters: Run uses the number of the side as an index into its table `sides`, so a
    // new value needs an entry at the same place there.
    CLASS_ENUM(HudElementAnchorType, int32_t, None, Left, Right, Top, Bottom);

    Variable<SceneObject> Anchor;
    Variable<Vector3> WorldAnchor;
    Variable<Vector3> Offset;  // pixels
    HudElementAnchorType HudElementAnchor = HudElementAnchorType::None;
    float Rotation = 0;  // degrees
    Ref<SceneObject> UIEffectObjectTemplate;
    Variable<SceneObject> UIEffect;  // gets the copy

    void Run(SkillTask& task) const override {
        // The container has to be chosen before the copy exists, as it becomes the parent of the
        // copy. The copy is then stored in UIEffect, through which a later task can reach it.
        SceneObject& copy = *Engine::Instantiate(*UIEffectObjectTemplate, &Container(task));
        task.SetVariableValue(UIEffect, &copy);
        // Turned before it is measured, because BoundsOf takes the corners as they stand in the
        // world: a copy of 40 by 20 turned by 90 degrees counts as 20 by 40.
        copy.SetLocalRotation(Quaternion::AngleAxis(Rotation, Vector3::Forward));

        // In pixels, however the canvas is scaled.
        const Engine::Bounds target = Target(task);
        // Half of both sizes together is the distance between the centres at which the two boxes
        // just touch. With a target of 200 by 100 around (500, 300) and a copy of 40 by 40, reach
        // is (120, 70). Left then gives (380, 300), where the right edge of a copy centred there
        // lies at 400, just as the left edge of the target does. None leaves the centres on each
        // other, and Offset is added last.
        const Vector3 reach = (target.Size() + BoundsOf(Rectangle::Of(copy)).Size()) / 2;
        constexpr Vector3 sides[] = {{0, 0, 0}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
        const Vector3 place = target.Center() + Scale(Engine::At(sides, int32_t(HudElementAnchor)), reach) +
                              task.GetVariableValue(Offset, {});
        // The depth is dropped, since a target projected from the world brings its distance from
        // the camera in Z.
        copy.SetPosition({place.X, place.Y, 0});
    }

    /// What points at a control of the battle vanishes with it while a pop-up is open.
    SceneObject& Container(SkillTask& task) const {
        const HudManager& manager = HudManager::Current();
        SceneObject* controls = manager.Hud->Object();
        // Climbs from the anchor itself through its parents. Reaching the battle controls makes
        // them the parent of the copy; an anchor outside them, or none, leads to the
        // HighlightContainer.
        for (const SceneObject* above = task.GetVariableValue(Anchor, nullptr).Get(); above; above = above->Parent()) {
            if (above == controls) return *controls;
        }
        return *manager.HighlightContainer;
    }

    Engine::Bounds Target(SkillTask& task) const {
        // A world anchor wins over an element, and the box is then a single point, so reach is
        // half the copy alone. The point is projected once, when the task runs; the copy does not
        // follow later movement of the camera.
        if (WorldAnchor) {
            const Vector3 point =
                Engine::Require(Engine::Camera::Main()).WorldToScreen(task.GetVariableValue(WorldAnchor));
            return {point, point};
        }
        const Ref<SceneObject> anchor = task.GetVariableValue(Anchor, nullptr);
        // An anchor without a Rectangle is treated like no anchor and falls through to the middle
        // of the screen.
        if (const Rectangle* element = anchor ? anchor->GetComponent<Rectangle>() : nullptr) return BoundsOf(*element);
        const Vector3 middle{static_cast<float>(Engine::Screen::Width / 2),
                             static_cast<float>(Engine::Screen::Height / 2), 0};
        return {middle, middle};
    }

    static Engine::Bounds BoundsOf(const Rectangle& rectangle) {
        const auto corners = rectangle.WorldCorners();
        // Starts at a corner rather than from an empty box, which would draw the origin of the
        // screen into the result. The box has upright sides even if the rectangle is turned.
        Engine::Bounds bounds{corners[0], corners[0]};
        for (const Vector3& corner : corners) bounds.Include(corner);
        return bounds;
    }

    static void Fields(auto&& f) {
        using S = HighlightHudElementTaskSpecification;
        f(Extends<S, InstantTaskSpecification>);
        f(Member<&S::Anchor>);
        f(Member<&S::UIEffect>);
        f(Member<&S::WorldAnchor>);
        f(Member<&S::Offset>);
        f(Member<&S::HudElementAnchor>);
        f(Member<&S::Rotation>);
        f(Member<&S::UIEffectObjectTemplate>);
    }
};

struct ChangeHudElementVisibilityTaskSpecification final : InstantTaskSpecification {
    Variable<bool> Visible;
    bool DefaultVisible = false;
    std::vector<HudElementType> HudElements;

    void Run(SkillTask& task) const override {
        // One value holds for the whole list, so showing some elements and hiding others takes two
        // tasks. The default counts only when the variable gives no value.
        const bool visible = task.GetVariableValue(Visible, DefaultVisible);
        for (const HudElementType type : HudElements) {
            SceneObject* element = FindHudElement(type);
            if (!element) continue;
            // An element with a canvas of its own goes on working unseen.
            auto* canvas = type == HudElementType::UnitFrames ? nullptr : element->GetComponent<Engine::Canvas>();
            // UnitFrames is switched as a whole object even if it has a canvas. Whoever shows an
            // element again must use the same switch: enabling a canvas does not wake an object
            // that was made inactive, nor the reverse.
            canvas ? canvas->SetEnabled(visible) : element->SetActive(visible);
        }
    }

    static void Fields(auto&& f) {
        using S = ChangeHudElementVisibilityTaskSpecification;
        f(Extends<S, InstantTaskSpecification>);
        f(Member<&S::Visible>);
        f(Member<&S::DefaultVisible>);
        f(Member<&S::HudElements>);
    }
};

/// Locks the attack button; no other element can be locked.
struct PreventUserInputTaskSpecification final : InstantTaskSpecification {
    Variable<bool> AllowInput;
    bool AllowInputDefault = false;
    std::vector<HudElementType> HudElements;

    void Run(SkillTask& task) const override {
        // The list only decides whether the task does anything; without AttackButton in it the
        // button keeps its state. The same task also unlocks, when AllowInput yields true.
        if (std::ranges::count(HudElements, HudElementType::AttackButton) == 0) return;
        HudManager::Current().SkillButtonManager->AttackButton->SetEnabled(
            task.GetVariableValue(AllowInput, AllowInputDefault));
    }

    static void Fields(auto&& f) {
        using S = PreventUserInputTaskSpecification;
        f(Extends<S, InstantTaskSpecification>);
        f(Member<&S::AllowInput>);
        f(Member<&S::AllowInputDefault>);
        f(Member<&S::HudElements>);
    }
};

struct SetWorldObjectActiveTaskSpecification final : InstantTaskSpecification {
    Variable<SceneObject> Object;
    Variable<bool> Active;
    bool ActiveDefault = false;

    void Run(SkillTask& task) const override {
        // Object has no fallback and its value is used at once, so the script must have set it
        // before this task runs. Only Active may be left out.
        task.GetVariableValue(Object)->SetActive(task.GetVariableValue(Active, ActiveDefault));
    }

    static void Fields(auto&& f) {
        using S = SetWorldObjectActiveTaskSpecification;
        f(Extends<S, InstantTaskSpecification>);
        f(Member<&S::Object>);
        f(Member<&S::Active>);
        f(Member<&S::ActiveDefault>);
    }
};

/// Pings a place on the minimap. Nothing follows it.
struct ShowTutorialPingTaskSpecification final : InstantTaskSpecification {
    Variable<Vector3> Position;
    TutorialPingType PingType = TutorialPingType::Test;

    void Run(SkillTask& task) const override {
        Minimap::Current().ShowTutorialPing(task.GetVariableValue(Position, {}), PingType);
    }
    // Null whatever number is passed, so a task meant to run after the ping has to be started from
    // another branch.
    const Core::SkillTaskSpecification* Next(int32_t) const override { return nullptr; }

    static void Fields(auto&& f) {
        f(Extends<ShowTutorialPingTaskSpecification, InstantTaskSpecification>);
        f(Member<&ShowTutorialPingTaskSpecification::Position>);
        f(Member<&ShowTutorialPingTaskSpecification::PingType>);
    }
};

// --- Lines of text

/// Makes the `Text` on its object show a line of a script, in another language as soon as the player chooses one.
class ScriptLine final : public Component {
public:
    void Show(const NLS::NLSStringResource& line) {
        // The line itself is kept, not its words, because ShowWords has to localize it anew after
        // each change of language.
        line_ = line;
        ShowWords();
    }
    void OnWake() override {
        NLS::NLSAdapter::LocalizationManager().PrimaryLanguageChanged.Add(this, &ScriptLine::ShowWords);
    }

    static void Fields(auto&&) {}

private:
    void ShowWords() {
        // An empty line leaves the old words in the Text; ShowLine hides the element in that case,
        // so they are not seen.
        if (line_) Engine::Require(Object()->GetComponent<Engine::Text>()).SetContent(line_.Localized());
    }

    NLS::NLSStringResource line_;
};

/// Without a text the element is hidden. None when the HUD lacks it.
SceneObject* ShowLine(HudElementType type, const NLS::NLSStringResource& line) {
    SceneObject* element = FindHudElement(type);
    if (!element) return nullptr;
    element->SetActive(bool(line));
    // Inactive children are included because the call above has just switched the element off if
    // the line is empty. The empty line must still reach the ScriptLine, or a change of language
    // would write the previous one again.
    Engine::Require(element->GetComponentInChildren<ScriptLine>(Engine::Include::Inactive)).Show(line);
    if (auto* animation = element->GetComponentInChildren<Engine::SimpleAnimation>()) {
        // Rewinding makes a new line start its animation from the beginning, even while that of
        // the previous line is still running.
        animation->Rewind();
        animation->Play();
    }
    return element;
}

struct SkillSetNarratorTaskSpecification final : InstantTaskSpecification {
    NLS::NLSStringResource Text;

    void Run(SkillTask&) const override { ShowLine(HudElementType::Narrator, Text); }

    static void Fields(auto&& f) {
        f(Extends<SkillSetNarratorTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillSetNarratorTaskSpecification::Text>);
    }
};

struct SetQuestTaskSpecification final : InstantTaskSpecification {
    NLS::NLSStringResource Text;
    bool ShowCloseButton = false;

    void Run(SkillTask&) const override {
        const SceneObject* element = ShowLine(HudElementType::QuestText, Text);
        // The search includes inactive objects, since an earlier quest may have hidden the button
        // and this one may want it back.
        const auto* button =
            element ? element->GetComponentInChildren<Engine::Button>(Engine::Include::Inactive) : nullptr;
        if (button) button->Object()->SetActive(ShowCloseButton);
    }

    static void Fields(auto&& f) {
        f(Extends<SetQuestTaskSpecification, InstantTaskSpecification>);
        f(Member<&SetQuestTaskSpecification::Text>);
        f(Member<&SetQuestTaskSpecification::ShowCloseButton>);
    }
};

// --- The input layer

/// Sets up the layer that filters touches, and may wait for one. The layer keeps the settings afterwards.
struct ChangeTutorialInputLayerTaskSpecification final : Core::InterruptableTaskSpecification {
    Variable<SceneObject> AllowedControl;
    // WaitEvent counts only together with WaitForUserInput. The flags further down go to the layer
    // one by one, so a task replaces the whole setup: a flag left at its default overwrites what
    // an earlier task chose.
    bool Enabled = false, WaitForUserInput = false, LimitEvents = true, ShowMask = false;
    TutorialInputLayer::WaitEventType WaitEvent = TutorialInputLayer::WaitEventType::PointerClick;
    bool PointerDownEnabled = true, PointerUpEnabled = true, PointerClickEnabled = true;
    bool BeginDragEnabled = true, DragEnabled = true, EndDragEnabled = true;
    bool LimitPointerDown = true, LimitPointerUp = true, LimitPointerClick = true;
    bool LimitBeginDrag = true, LimitDrag = true, LimitEndDrag = true;
    bool DisableClickDuringDrag = false;

    std::shared_ptr<SkillTask> CreateSkillTask(Core::TaskPlace place) const override;

    static void Fields(auto&& f) {
        using S = ChangeTutorialInputLayerTaskSpecification;
        f(Extends<S, InterruptableTaskSpecification>);
        f(Member<&S::AllowedControl>);
        f(Member<&S::Enabled>);
        f(Member<&S::WaitForUserInput>);
        f(Member<&S::LimitEvents>);
        f(Member<&S::ShowMask>);
        f(Member<&S::WaitEvent>);
        f(Member<&S::PointerDownEnabled>);
        f(Member<&S::PointerUpEnabled>);
        f(Member<&S::PointerClickEnabled>);
        f(Member<&S::BeginDragEnabled>);
        f(Member<&S::DragEnabled>);
        f(Member<&S::EndDragEnabled>);
        f(Member<&S::LimitPointerDown>);
        f(Member<&S::LimitPointerUp>);
        f(Member<&S::LimitPointerClick>);
        f(Member<&S::LimitBeginDrag>);
        f(Member<&S::LimitDrag>);
        f(Member<&S::LimitEndDrag>);
        f(Member<&S::DisableClickDuringDrag>);
    }
};

class ChangeTutorialInputLayerTask final : public Core::TaskOf<ChangeTutorialInputLayerTaskSpecification> {
    using TaskOf::TaskOf;

    void OnStart() override {
        TutorialInputLayer& layer = TutorialInputLayer::Current();
        const auto& wanted = specification;
        // A drag whose end would not get through would go on for ever.
        if (!wanted.EndDragEnabled || (wanted.LimitEvents && wanted.LimitEndDrag)) layer.ForceEndDrag();
        // Must come before SetLayerEnabled, since it compares the old state with the wanted one.
        // Only the change from off to on ends the drag of the tank's controls; setting up a layer
        // that is already on leaves it alone.
        if (wanted.Enabled && !layer.LayerEnabled()) TankPlayerController::Current().ForceEndDrag();

        layer.SetLayerEnabled(wanted.Enabled);
        layer.LimitEvents = wanted.LimitEvents;
        layer.LimitPointerDown = wanted.LimitPointerDown;
        layer.LimitPointerUp = wanted.LimitPointerUp;
        layer.LimitPointerClick = wanted.LimitPointerClick;
        layer.LimitBeginDrag = wanted.LimitBeginDrag;
        layer.LimitDrag = wanted.LimitDrag;
        layer.LimitEndDrag = wanted.LimitEndDrag;
        layer.SetAllowedWorldObject(GetVariableValue(wanted.AllowedControl, nullptr).Get());
        layer.SetShowMask(wanted.ShowMask);
        layer.PointerDownEnabled = wanted.PointerDownEnabled;
        layer.PointerUpEnabled = wanted.PointerUpEnabled;
        layer.PointerClickEnabled = wanted.PointerClickEnabled;
        layer.BeginDragEnabled = wanted.BeginDragEnabled;
        layer.DragEnabled = wanted.DragEnabled;
        layer.EndDragEnabled = wanted.EndDragEnabled;
        layer.DisableClickDuringDrag = wanted.DisableClickDuringDrag;

        constexpr auto none = TutorialInputLayer::WaitEventType::None;
        // None is written even if nothing is to be waited for, which removes the event an earlier
        // task had set. The task then completes at once; otherwise it stays until OnUserInput is
        // raised.
        layer.WaitEvent = wanted.WaitForUserInput ? wanted.WaitEvent : none;
        if (layer.WaitEvent == none) return CompleteTask();
        Listen(layer.OnUserInput, [this](auto&&...) { CompleteTask(); });
    }

    // Ends the waiting only; the layer stays as OnStart set it up.
    void OnInterruptEvent(const Core::SkillEventArgs&) override { CompleteTask(); }
};

std::shared_ptr<SkillTask> ChangeTutorialInputLayerTaskSpecification::CreateSkillTask(Core::TaskPlace place) const {
    return std::make_shared<ChangeTutorialInputLayerTask>(*this, std::move(place));
}

static_assert(
    Engine::Registered<ScriptLine, HighlightHudElementTaskSpecification, ChangeHudElementVisibilityTaskSpecification,
                       PreventUserInputTaskSpecification, SetWorldObjectActiveTaskSpecification,
                       ShowTutorialPingTaskSpecification, SkillSetNarratorTaskSpecification, SetQuestTaskSpecification,
                       ChangeTutorialInputLayerTaskSpecification>);

}  // namespace

}  // namespace Vornholt::UI
