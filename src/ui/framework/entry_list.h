#pragma once

#include <string>
#include <vector>

#include "ui/framework/bound.h"

namespace Vornholt::UI {

/// An element that is made anew whenever its list changes, and says by its id whom it stands for. A press on its entry
/// ends without a click when somebody else takes its place under the finger.
struct IListElement {
    virtual ~IListElement() = default;
    virtual std::string ElementId() const = 0;
};

/// The objects that show the elements of a list, one for each, in order. They are reused by position: a list that
/// grows makes only the missing ones.
class EntryList {
public:
    /// What becomes of an entry that the list no longer needs.
    enum class Surplus { Hidden, Pooled };

    explicit EntryList(Surplus surplus = Surplus::Hidden) : surplus_(surplus) {}

    /// Each element becomes the data context of its entry.
    void Show(const BoundList& elements, SceneObject& content, SceneObject& entryTemplate);
    /// Shows the elements with a template for each; an entry made from another template is replaced.
    void Show(const BoundList& elements, SceneObject& content,
              const std::function<SceneObject&(const BindingSource&)>& templateOf);
    void Clear() { Shorten(0); }

    /// The hidden ones too.
    std::vector<SceneObject*> Objects() const;

private:
    struct Entry {
        Ref<SceneObject> Template, Object;
        bool IsShown = false;
    };

    void Shorten(size_t count);

    const Surplus surplus_;
    std::vector<Entry> entries_;
};

}  // namespace Vornholt::UI
