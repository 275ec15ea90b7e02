#pragma once

#include "ui/framework/entry_list.h"
#include "ui/framework/view.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"

namespace Vornholt::UI {

/// Its `Entries` are `TankEntryViewModel`s. A change is announced by the code that makes it.
struct TankPickingEntriesControlViewModel final : GenericViewModel {
    std::shared_ptr<TankEntryViewModel> ActiveEntry;

    static void Fields(auto&& f) {
        using Self = TankPickingEntriesControlViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::ActiveEntry>);
    }
};

/// A list of tanks with a view model of its own, where a `ListControl` shows a list of its screen's.
class TankPickingEntriesControl final : public ViewBehaviour<TankPickingEntriesControlViewModel> {
public:
    Ref<SceneObject> contentTransform, controlObjectTemplate;

    static void Fields(auto&& f) {
        f(Extends<TankPickingEntriesControl, ViewBehaviour>);
        f(Member<&TankPickingEntriesControl::contentTransform>);
        f(Member<&TankPickingEntriesControl::controlObjectTemplate>);
    }

private:
    void CreateBindings() override;

    EntryList entries_;
};

}  // namespace Vornholt::UI
