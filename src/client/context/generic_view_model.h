#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "client/context/command.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::UI {

using Engine::Extends;
using Engine::Member;

/// The state that a screen, pop-up or list row shows. Layouts bind to the names in its field list, and its source file
/// registers it (`Engine::Registered`); docs/authoring.md shows a whole screen.
///
/// It lives in a `std::shared_ptr`, so it can listen with `event.Add(this, &Self::OnEvent)` once it is constructed.
class GenericViewModel : public Engine::Referable, public std::enable_shared_from_this<GenericViewModel> {
public:
    /// Anything may have changed: views read all their bindings again.
    Engine::Event<> PropertyChanged;
    virtual void NotifyViewModelChanged();

    /// The rows of a screen that is one list.
    std::vector<std::shared_ptr<GenericViewModel>> Entries;
    bool ShowNoEntriesAvailable() const { return Entries.empty(); }

    static void ClearAssetCaches();

    static void Fields(auto&& f) {
        f(Member<&GenericViewModel::Entries>);
        f(Member<&GenericViewModel::ShowNoEntriesAvailable>);
    }

protected:
    /// A command whose functions may capture `this`: it keeps the view model alive while it runs, and cannot execute
    /// once the view model is gone.
    Command MakeCommand(std::function<void()> action, std::function<bool()> condition = {}) const;

    /// The shared pointer to this object, as its own class: `Shared(this)`.
    template <class Self>
    std::shared_ptr<Self> Shared(Self* self) const {
        return {shared_from_this(), self};
    }
};

}  // namespace Vornholt::UI
