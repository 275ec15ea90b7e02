#include "ui/widgets/tab_strips.h"

#include "client/context/client_context.h"
#include "engine/core/field_table.h"
#include "engine/core/require.h"
#include "engine/core/time.h"
#include "engine/math/scalar.h"
#include "engine/ui/layout.h"
#include "ui/framework/display_controls.h"

namespace Vornholt::UI {

using Engine::LayoutElement;

namespace {

static_assert(
    Engine::Registered<AccordionItemViewModel, AccordionViewModel, AccordionControl, TabViewModel, TabBarControl>);

struct WidthChange {
    Ref<LayoutElement> Element;
    float From, To;
};

Engine::Routine ChangeWidths(std::vector<WidthChange> changes, float seconds) {
    for (float elapsed = 0;; elapsed += Engine::Time::FrameTime()) {
        const float share = elapsed < seconds ? elapsed / seconds : 1;
        for (const auto& [element, from, to] : changes) {
            if (element) element->SetPreferred(Engine::Axis::Horizontal, Engine::Lerp(from, to, share));
        }
        if (share == 1) co_return;
        co_await Engine::NextFrame();
    }
}

/// The selected entry takes the room that the others leave; with -1 all become narrow.
Engine::RoutineHandle AnimateWidths(Component& strip, const std::vector<SceneObject*>& entries, ptrdiff_t selected,
                                    float seconds) {
    if (entries.empty() || !strip.IsActive()) return {};
    const auto elementOf = [](const SceneObject* entry) {
        return &Engine::Require(entry->GetComponent<LayoutElement>());
    };
    const float narrow = std::max(elementOf(entries.front())->Minimum().X, 0.f);
    const float wide = Engine::Rectangle::Of(*strip.Object()).Size().X - narrow * float(entries.size() - 1);
    std::vector<WidthChange> changes;
    for (const SceneObject* entry : entries) {
        const bool isSelected = std::ssize(changes) == selected;
        changes.push_back(
            {elementOf(entry), std::max(elementOf(entry)->Preferred().X, narrow), isSelected ? wide : narrow});
    }
    return strip.StartRoutine(ChangeWidths(std::move(changes), seconds));
}

bool IsSameItem(const BindingSource& a, const BindingSource& b) {
    const auto *first = a.As<IAccordionKey>(), *second = b.As<IAccordionKey>();
    return first && second ? first->Key() == second->Key() : a == b;
}

}  // namespace

// ---- Accordion ----

Command AccordionViewModel::SelectCommand(const std::shared_ptr<GenericViewModel>& item) {
    // The item holds the command, so the command must not hold the item.
    return MakeCommand([this, item = std::weak_ptr(item)] {
        SelectedItem = item.lock();
        NotifyViewModelChanged();
    });
}

void AccordionControl::CreateBindings() {
    Bind(Items, [this](const BoundList& items) {
        items_ = items;
        entries_.Show(items, *Object(), *ItemTemplate);
    });
    Bind(SelectedItem, [this](const BindingSource& selected) { AnimateSelection(selected); });
}

void AccordionControl::AnimateSelection(const BindingSource& selected) {
    std::vector<SceneObject*> entries = entries_.Objects();
    entries.resize(std::min(entries.size(), items_.size()));
    ptrdiff_t selectedIndex = -1;
    for (size_t i = 0; i < entries.size(); ++i) {
        const bool isSelected = IsSameItem(items_[i], selected);
        if (isSelected) selectedIndex = static_cast<ptrdiff_t>(i);
        if (auto* item = entries[i]->GetComponent<IAccordionItem>()) item->SetSelected(isSelected);
    }
    animation_.Stop();
    animation_ = AnimateWidths(*this, entries, selectedIndex, AnimationTimeSeconds);
}

void AccordionControl::DestroySignal() {
    entries_.Clear();
    ViewControl::DestroySignal();
}

// ---- Tab bar ----

int32_t TabViewModel::NotificationCount() const {
    if (Tab.NotificationPath.empty()) return 0;
    return ClientContext::Current().NotificationManager.GetNotifications(Tab.NotificationPath);
}

void TabBarControl::CreateBindings() {
    for (const Tab& tab : Tabs) {
        const auto select = [self = Ref<TabBarControl>(this), index = static_cast<int32_t>(tabs_.size())] {
            if (index == self->shownIndex_) return;
            self->ShowSelection(index);
            self->WriteBack(self->SelectedIndex, index);
        };
        tabs_.push_back(std::make_shared<TabViewModel>(tab));
        tabs_.back()->SelectCommand = std::make_shared<GenericCommand>(select);
    }
    entries_.Show({tabs_.begin(), tabs_.end()}, *Object(), *ItemTemplate);
    if (SelectedIndex.Type() == BindingSpecification::BindingType::None) ShowSelection(0);
    Bind(SelectedIndex, [this](int32_t index) {
        const bool exists = index >= 0 && index < std::ssize(tabs_);
        ShowSelection(exists ? index : 0);
        if (!exists) WriteBack(SelectedIndex, 0);
    });
}

void TabBarControl::ShowSelection(int32_t index) {
    for (int32_t i = 0; i < std::ssize(tabs_); ++i) {
        TabViewModel& tab = *tabs_[size_t(i)];
        tab.Active = i == index;
        tab.NotifyViewModelChanged();
        Adapters::Active(tab.Tab.Panel)(tab.Active);
    }
    if (std::exchange(shownIndex_, index) == index || !AnimateTabSize) return;
    animation_.Stop();
    animation_ = AnimateWidths(*this, entries_.Objects(), index, AnimationTimeSeconds);
}

}  // namespace Vornholt::UI
