#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "ui/framework/entry_list.h"
#include "ui/framework/skins.h"

namespace Engine {
class Animator;
}

namespace Vornholt::UI {

/// One copy of a template for each element of a list, below the `Content` of its skin or else below its own object:
/// `<VerticalLayout/><ListControl Elements="Friends" ItemTemplate="UserInterface/Friends/Row"/>`
class ListControl : public SkinnedControl<ListSkin> {
public:
    Bound<BoundList> Elements;
    Ref<SceneObject> ItemTemplate;

    void CreateBindings() override;

    static void Fields(auto&& f) {
        f(Extends<ListControl, SkinnedControl>);
        f(Member<&ListControl::Elements>);
        f(Member<&ListControl::ItemTemplate>);
    }

protected:
    virtual SceneObject& TemplateOf(const BindingSource&) const { return *ItemTemplate; }
    virtual void OnShown(const EntryList&) {}

private:
    EntryList entries_;
};

/// Hands the animators of its entries, also of the hidden ones, to the sequence that plays them.
class AnimatedListControl final : public ListControl {
public:
    CLASS_ENUM(AnimationAction, int32_t, MatchRewardBadges, MatchRewardComponents);
    AnimationAction Action = AnimationAction::MatchRewardBadges;

    /// After every update; null for an entry without animator.
    static Engine::Event<AnimationAction, const std::vector<Ref<Engine::Animator>>&>& AnimatorsChanged();

    static void Fields(auto&& f) {
        f(Extends<AnimatedListControl, ListControl>);
        f(Member<&AnimatedListControl::Action>);
    }

private:
    void OnShown(const EntryList& entries) override;
};

/// An element that chooses its template in an `ExtendedListControl`.
struct ITemplateViewModel {
    virtual ~ITemplateViewModel() = default;
    virtual std::string TemplateId() const = 0;
};

struct ItemTemplateDefinition {
    std::string TemplateId;
    Ref<SceneObject> Template;

    static void Fields(auto&& f) {
        f(Member<&ItemTemplateDefinition::TemplateId>);
        f(Member<&ItemTemplateDefinition::Template>);
    }
};

class ExtendedListControl final : public ListControl {
public:
    std::vector<ItemTemplateDefinition> ItemTemplates;

    static void Fields(auto&& f) {
        f(Extends<ExtendedListControl, ListControl>);
        f(Member<&ExtendedListControl::ItemTemplates>);
    }

private:
    SceneObject& TemplateOf(const BindingSource& element) const override;
};

}  // namespace Vornholt::UI
