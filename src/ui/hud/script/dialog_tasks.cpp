/*
 * Puts two kinds of question to the player and holds the script until the answer comes. A message
 * goes through the shared GenericPopUp, and the button pressed decides the branch on which the
 * script goes on. The choice of controls goes through TutorialInputSelection: a click there
 * carries out the switch and then raises OnInputSelected, on which the waiting task closes the
 * pop-up, completes and stores the choice. For both, a specification holds the settings and
 * creates the task that does the waiting.
 */
#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/ui/button.h"
#include "game/core/script/skill_task.h"
#include "nls/nls_string_resource.h"
#include "ui/hud/switch_control_command.h"
#include "ui/widgets/generic_pop_up.h"
#include "ui/widgets/i_hud.h"
#include "ui/widgets/scene_singleton.h"

// The tasks by which a tutorial asks the player something.
namespace Vornholt::UI {

namespace Core = Game::Core;
using Core::SkillTask;
using Core::TaskPlace;
using Engine::Extends;
using Game::Client::ControlType;

namespace {

/// Goes on with `TrueTask` after the positive button and with `FalseTask` after the negative one, or with the next task
/// where it has neither.
struct ShowMessageDialogTaskSpecification final : Core::AbstractConditionalTaskSpecification {
    NLS::NLSStringResource Title, Message;
    PositiveButton Positive = PositiveButton::None;
    NegativeButton Negative = NegativeButton::None;
    float BackgroundOpaqueness = 1;

    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        using S = ShowMessageDialogTaskSpecification;
        f(Extends<S, AbstractConditionalTaskSpecification>);
        f(Member<&S::Title>);
        f(Member<&S::Message>);
        f(Member<&S::Positive>);
        f(Member<&S::Negative>);
        f(Member<&S::BackgroundOpaqueness>);
    }
};

class ShowMessageDialogTask final : public Core::TaskOf<ShowMessageDialogTaskSpecification, SkillTask> {
    using TaskOf::TaskOf;

    void OnStart() override {
        const auto words = [](const NLS::NLSStringResource& text) { return text ? text.Localized() : ""; };
        // The pop-up can outlive the task, so the callback holds the task weakly and uses `this`
        // only while `self` keeps it alive. Closing comes first because the pop-up is shared: if
        // completing led straight to another message, a later Close would take that one away.
        const auto answer = [this, alive = weak_from_this()](bool positive) {
            GenericPopUp::Current().Close();
            if (const auto self = alive.lock()) CompleteTask(positive);
        };
        GenericPopUp::Current().OpenText(words(specification.Title), words(specification.Message),
                                         specification.Positive, specification.Negative, answer, false,
                                         specification.BackgroundOpaqueness);
    }
};

std::shared_ptr<SkillTask> ShowMessageDialogTaskSpecification::CreateSkillTask(TaskPlace place) const {
    // The task must be owned by a shared_ptr, since OnStart calls weak_from_this; without an owner
    // that pointer is empty and no answer would complete the task.
    return std::make_shared<ShowMessageDialogTask>(*this, std::move(place));
}

/// The choice between joystick and touch, on the object "TutorialInputSelection".
class TutorialInputSelection final : public AbstractPopUp {
public:
    Ref<SceneObject> Background;
    Ref<Engine::Button> Thumb, Touch;
    Engine::Event<ControlType> OnInputSelected;

    static TutorialInputSelection& Current() {
        return RequireSceneSingleton(FindSceneSingleton<TutorialInputSelection>("TutorialInputSelection"),
                                     "No TutorialInputSelection found");
    }

    void Show() override { Background->SetActive(true); }
    void Hide() override { Background->SetActive(false); }
    // ShowInputSelectionDialogTask completes only from a choice, so a pop-up that went away
    // without one would leave the script waiting.
    bool NeedsAnswer() const override { return true; }

    void OnStart() override {
        Thumb->Click.Add(this, &TutorialInputSelection::Select<ControlType::Thumb>);
        Touch->Click.Add(this, &TutorialInputSelection::Select<ControlType::Touch>);
    }

    static void Fields(auto&& f) {
        f(Member<&TutorialInputSelection::Background>);
        f(Member<&TutorialInputSelection::Thumb>);
        f(Member<&TutorialInputSelection::Touch>);
    }

private:
    // The type is a template argument because the click handlers take no arguments; each button is
    // bound to its own instance. The switch is carried out before the event, so listeners run
    // after it.
    template <ControlType type>
    void Select() {
        SwitchControlCommand(type).Execute();
        OnInputSelected.Raise(type);
    }
};

struct ShowInputSelectionDialogTaskSpecification final : Core::AbstractNextTaskSpecification {
    std::shared_ptr<SkillTask> CreateSkillTask(TaskPlace place) const override;

    static void Fields(auto&& f) {
        f(Extends<ShowInputSelectionDialogTaskSpecification, AbstractNextTaskSpecification>);
    }
};

class ShowInputSelectionDialogTask final : public SkillTask {
    using SkillTask::SkillTask;

    void OnStart() override {
        // Listening starts before the pop-up opens, so no choice can come unheard.
        Listen(TutorialInputSelection::Current().OnInputSelected, &ShowInputSelectionDialogTask::OnSelected);
        // As one of the HUD's pop-ups, over which no key drives the tank.
        UI::IHud::Current().OpenPopUp(*TutorialInputSelection::Current().Object(), false);
    }

    void OnSelected(ControlType type) {
        UI::IHud::Current().ClosePopUp(*TutorialInputSelection::Current().Object());
        CompleteTask();
        // Thumb is stored as group 1 and Touch as group 2. SendMetricsTaskSpecification sends this
        // number along with its metrics, so changing the numbers changes what the lobby receives.
        CachedPrefs::Lobby::TutorialGroup.Set(type == ControlType::Thumb ? 1 : 2);
        CachedPrefs::Save();
    }
};

std::shared_ptr<SkillTask> ShowInputSelectionDialogTaskSpecification::CreateSkillTask(TaskPlace place) const {
    return std::make_shared<ShowInputSelectionDialogTask>(*this, std::move(place));
}

static_assert(Engine::Registered<ShowMessageDialogTaskSpecification, TutorialInputSelection,
                                 ShowInputSelectionDialogTaskSpecification>);

}  // namespace

}  // namespace Vornholt::UI
