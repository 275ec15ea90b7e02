/*
 * Shows modifiers as framed icons and explains the selected one in words. SetModifier splits the
 * modifiers into a friendly and a hostile list, whose entries carry them as shared pointers; the
 * frames and the pop-up unpack them again. The two lists act as one selection: choosing in one
 * clears the other, and OnItemSelected writes the text. SetModifier has to run before Show or
 * Select, since both work on what the lists already hold.
 */
#include "ui/hud/modifier_info.h"

#include <cmath>

#include "engine/core/field_table.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/modifiers/modifier_manager.h"
#include "game/core/modifiers/modifier_specification.h"
#include "nls/nls_string_resource.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/interface_resources.h"
#include "ui/hud/hud_context.h"
#include "ui/widgets/list_view.h"
#include "ui/widgets/show_icon.h"
#include "ui/widgets/tooltip_formatter.h"

namespace Vornholt::UI {

using Game::Core::ModifierAttributes;
using SharedModifier = std::shared_ptr<const ModifierAttributes>;

namespace {

// Any nature other than Friendly counts as hostile, in the choice of list as well as in colour and
// icon.
bool IsFriendly(const ModifierAttributes& modifier) {
    return modifier.Specification.ModifierNature() == Game::Core::ModifierNature::Friendly;
}

}  // namespace

/// The icon of a modifier in a border that tells friendly from hostile, and shows the selection.
class SimpleModifierFrame : public AbstractListItem {
public:
    Ref<Engine::Image> Border, Icon;

    void PopulateUI(const std::any& data) override {
        // The data must hold exactly a SharedModifier: std::any_cast does not convert, and throws
        // on another type.
        modifier_ = std::any_cast<SharedModifier>(data);
        if (const auto& icon = modifier_->Specification.Icon) {
            ShowIcon(*Icon, icon);
        } else {
            ShowIcon(*Icon, IsFriendly(*modifier_) ? FriendlyIcon : HostileIcon);
        }
    }

    void SetSelected(bool selected) override {
        // A frame may be told of its selection before it has data; without a modifier there is no
        // nature to take a colour from.
        if (!modifier_) return;
        const Color& natureColor = IsFriendly(*modifier_) ? Configuration().Friendly : Configuration().Hostile;
        Border->SetColor(selected ? UserInterfaceResources::Instance()->Interface.Pushed : natureColor);
    }

    Ref<Engine::Sprite> FriendlyIcon, HostileIcon;  // for modifiers without an icon

    static void Fields(auto&& f) {
        f(Member<&SimpleModifierFrame::Border>);
        f(Member<&SimpleModifierFrame::Icon>);
        f(Member<&SimpleModifierFrame::FriendlyIcon>);
        f(Member<&SimpleModifierFrame::HostileIcon>);
    }

protected:
    SharedModifier modifier_;
};

/// A modifier with its stacks and the time that is left. It cannot be selected.
class ModifierFrame final : public SimpleModifierFrame {
public:
    Ref<Engine::Image> Duration;
    Ref<Engine::Text> StackCounter;

    void PopulateUI(const std::any& data) override {
        SimpleModifierFrame::PopulateUI(data);
        // The limit decides, not the current count: a modifier that can stack shows "1" with a
        // single stack, while one that cannot shows no number.
        const bool stacks = modifier_->Specification.GetMaxStackSize(modifier_->Level) >= 2;
        StackCounter->SetContent(stacks ? std::to_string(modifier_->CurrentStacks) : "");
    }

    // Still calls the base, with false, so that the border gets the colour of the modifier's
    // nature.
    void SetSelected(bool) override { SimpleModifierFrame::SetSelected(false); }

    void OnFrame() override {
        if (!modifier_) return;
        const float duration = modifier_->Specification.GetDurationSec(modifier_->Level);
        // Auras and modifiers of infinite duration have no time to count down, so the image is
        // switched off and the division is skipped. Otherwise 3 seconds left of 12 fill a quarter.
        Duration->SetEnabled(std::isfinite(duration) && !modifier_->Specification.IsAura());
        if (Duration->Enabled()) Duration->SetFillAmount(SecondsUntil(modifier_->EndTime) / duration);
    }

    static void Fields(auto&& f) {
        f(Extends<ModifierFrame, SimpleModifierFrame>);
        f(Member<&ModifierFrame::Duration>);
        f(Member<&ModifierFrame::StackCounter>);
    }
};

namespace {
static_assert(Engine::Registered<ModifierInfo, SimpleModifierFrame, ModifierFrame>);
}

void ModifierInfo::OnStart() {
    // Both lists share one handler and differ only in the order of the arguments: first the list
    // that was used, then the one to clear.
    friendlySelected_ = FriendlyModifierList->OnItemSelected.Subscribe(
        [this](int index) { OnItemSelected(*FriendlyModifierList, *HostileModifierList, index); });
    hostileSelected_ = HostileModifierList->OnItemSelected.Subscribe(
        [this](int index) { OnItemSelected(*HostileModifierList, *FriendlyModifierList, index); });
}

void ModifierInfo::SetModifier(const ModifierList& modifiers) {
    std::vector<ListObject> friendly, hostile;
    for (const SharedModifier& modifier : modifiers) {
        // Copies level and stacks as of this moment, so later changes to the unit's modifiers do
        // not alter the open pop-up.
        const ModifierAttributes copy{modifier->Specification, nullptr, modifier->Level, modifier->CurrentStacks};
        (IsFriendly(copy) ? friendly : hostile).emplace_back(std::make_shared<ModifierAttributes>(copy));
    }
    FriendlyModifierList->SetObjects(std::move(friendly));
    HostileModifierList->SetObjects(std::move(hostile));
}

void ModifierInfo::Show() {
    SimplePopUp::Show();
    // Clears the words of the last visit, which would otherwise remain when both lists are empty.
    TooltipText->SetContent("");
    // The friendly list goes first; the hostile one gets the selection only if there is no
    // friendly modifier.
    ListView& first = FriendlyModifierList->Objects().empty() ? *HostileModifierList : *FriendlyModifierList;
    if (!first.Objects().empty()) first.SetSelectedItem(first.Objects().front());
}

void ModifierInfo::Select(const Game::Core::IModifierSpecification& modifier) {
    for (ListView* list : {FriendlyModifierList.Get(), HostileModifierList.Get()}) {
        for (const ListObject& shown : list->Objects()) {
            // Compares addresses, so the caller must pass the very specification that the modifier
            // refers to, not an equal one. If neither list has it, the selection stays as it was.
            if (&std::any_cast<const SharedModifier&>(shown.Data)->Specification == &modifier) {
                return list->SetSelectedItem(shown);
            }
        }
    }
}

void ModifierInfo::OnItemSelected(ListView& list, ListView& otherList, int index) {
    // A negative index stands for no selection. Clearing the other list below may lead back here
    // with one, and going on would clear the list just chosen.
    if (index < 0) return;
    otherList.SetSelectedItem({});
    const ModifierAttributes& modifier = *std::any_cast<const SharedModifier&>(list.GetItemAt(index).Data);
    const auto& specification = modifier.Specification;
    // The name is translated before it is put in capitals, so that the player's words are changed
    // and not the key.
    std::string text = "<b>" + Engine::ToUpper(NLS::Localize(specification.Name)) + "</b>\n";
    // A modifier without a description at this level shows only its name. The numbers in the text
    // come from the copied level and stacks, so they match the frame that was chosen.
    if (const auto& description = specification.GetDescription(modifier.Level)) {
        text += TooltipFormatter::Describe(
            NLS::Localize(description),
            TooltipFormatter::GetVariables(modifier.Level, &specification, modifier.CurrentStacks));
    }
    TooltipText->SetContent(text);
}

}  // namespace Vornholt::UI
