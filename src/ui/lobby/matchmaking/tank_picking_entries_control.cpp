/*
 * Passes the view model's tanks to the entry list through the "Entries" binding, with the content
 * transform and template object set on the control.
 */
#include "ui/lobby/matchmaking/tank_picking_entries_control.h"

#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"

namespace Vornholt::UI {

namespace {
static_assert(Engine::Registered<TankPickingEntriesControlViewModel, TankPickingEntriesControl>);
}

void TankPickingEntriesControl::CreateBindings() {
    Bind<BoundList>(
        "Entries", [this](const BoundList& tanks) { entries_.Show(tanks, *contentTransform, *controlObjectTemplate); });
}

}  // namespace Vornholt::UI
