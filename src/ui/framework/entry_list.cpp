/*
 * Keeps a scene object for each list position and gives it the element there as data context. Show
 * first puts surplus entries away through Shorten, then makes or replaces objects where needed,
 * and lastly refreshes an entry or hands it its new element. Hidden entries stay for reuse by a
 * later Show, while pooled ones leave the list.
 */
#include "ui/framework/entry_list.h"

#include "engine/core/scene_object.h"
#include "engine/ui/event_system.h"
#include "game/core/pool/world_object_pool_manager.h"
#include "ui/framework/skins.h"

namespace Vornholt::UI {

namespace {

bool StandsForAnother(const BindingSource& element, SceneObject& entry) {
    const auto* view = entry.GetComponent<View>();
    // Reads the context the entry still has, so this must run before View::Show replaces it. A
    // missing view or an element without an id counts as no change.
    const auto* before = view ? view->DataContext().As<IListElement>() : nullptr;
    const auto* now = element.As<IListElement>();
    return before && now && before->ElementId() != now->ElementId();
}

/// An entry that keeps its element shows it anew: who is selected or free may have changed with the list.
bool ShowsAlready(SceneObject& entry, const BindingSource& element) {
    const auto views = entry.GetComponents<View>();
    if (!views.empty() && views.front()->DataContext() != element) return false;
    for (View* view : views) view->Refresh();
    return true;
}

}  // namespace

void EntryList::Show(const BoundList& elements, SceneObject& content, SceneObject& entryTemplate) {
    Show(elements, content, [&](const BindingSource&) -> SceneObject& { return entryTemplate; });
}

void EntryList::Show(const BoundList& elements, SceneObject& content,
                     const std::function<SceneObject&(const BindingSource&)>& templateOf) {
    Shorten(elements.size());
    if (entries_.size() < elements.size()) entries_.resize(elements.size());
    for (size_t i = 0; i < elements.size(); ++i) {
        Entry& entry = entries_[i];
        SceneObject& wanted = templateOf(elements[i]);
        if (!entry.Object || entry.Template != &wanted) {
            auto* pool = surplus_ == Surplus::Pooled ? UiPool() : nullptr;
            SceneObject* made = pool ? pool->GetFreeObject(wanted, &content) : Instantiate(wanted, &content);
            // The new object takes the old one's place among its siblings, so the index is read
            // before the old one is destroyed.
            if (entry.Object) made->SetSiblingIndex(entry.Object->SiblingIndex());
            Destroy(entry.Object.Get());
            // This also sets IsShown back to false, so a new object is shown in full below.
            entry = {&wanted, made};
        }
        // Entries that are new or were hidden skip the shortcut: when a list goes from 5 to 3 and
        // back to 5 elements, the last two are activated and shown again.
        if (std::exchange(entry.IsShown, true) && ShowsAlready(*entry.Object, elements[i])) continue;
        if (StandsForAnother(elements[i], *entry.Object)) Engine::EventSystem::DropClicks(*entry.Object);
        entry.Object->SetActive(true);
        View::Show(*entry.Object, elements[i]);
    }
}

void EntryList::Shorten(size_t count) {
    auto* pool = surplus_ == Surplus::Pooled ? UiPool() : nullptr;
    for (size_t i = count; i < entries_.size(); ++i) {
        Entry& entry = entries_[i];
        if (!entry.Object || !std::exchange(entry.IsShown, false)) continue;
        // Else a change of the old element could make the entry show itself again.
        for (View* view : entry.Object->GetComponents<View>()) view->ForgetDataContext();
        Engine::EventSystem::DropClicks(*entry.Object);
        entry.Object->SetActive(false);
        if (pool) pool->ReturnObject(entry.Template, entry.Object.Get());
    }
    // Returned objects belong to the pool now, so their entries must go. If there is no pool, even
    // with Surplus::Pooled, they stay here hidden.
    if (pool && count < entries_.size()) entries_.resize(count);
}

std::vector<SceneObject*> EntryList::Objects() const {
    std::vector<SceneObject*> objects;
    for (const Entry& entry : entries_) {
        if (entry.Object) objects.push_back(entry.Object.Get());
    }
    return objects;
}

}  // namespace Vornholt::UI
