#pragma once

#include <memory>
#include <vector>

#include "engine/core/event.h"
#include "ui/hud/hud_names.h"
#include "ui/widgets/generic_pop_up.h"

namespace Vornholt::UI {

class ListView;

using ModifierList = std::vector<std::shared_ptr<const Game::Core::ModifierAttributes>>;

/// The pop-up that explains the modifiers of a unit: the friendly ones, the hostile ones, and the words of the selected
/// one.
class ModifierInfo final : public SimplePopUp {
public:
    Ref<ListView> FriendlyModifierList, HostileModifierList;
    Ref<Engine::Text> TooltipText;

    /// Shows them as they are now, whatever becomes of them.
    void SetModifier(const ModifierList& modifiers);
    /// Shows the words of this one.
    void Select(const Game::Core::IModifierSpecification& modifier);

    void Show() override;
    void OnStart() override;

    static void Fields(auto&& f) {
        f(Extends<ModifierInfo, SimplePopUp>);
        f(Member<&ModifierInfo::FriendlyModifierList>);
        f(Member<&ModifierInfo::HostileModifierList>);
        f(Member<&ModifierInfo::TooltipText>);
    }

private:
    void OnItemSelected(ListView& list, ListView& otherList, int index);

    Engine::Subscription friendlySelected_, hostileSelected_;
};

}  // namespace Vornholt::UI
