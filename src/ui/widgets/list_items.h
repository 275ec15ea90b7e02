#pragma once

#include <optional>
#include <string>
#include <utility>

#include "engine/core/fields.h"
#include "game/core/engine_names.h"
#include "net/common/account.h"
#include "ui/framework/abstract_list_item.h"

namespace Engine {
class Image;
class Text;
}  // namespace Engine

// Small rows for a `ListView`, and a slot for one icon.
namespace Vornholt::UI {

class TooltipAnchor;
struct ITooltipProvider;

/// Shows a `std::shared_ptr<const Entry>`, in red while it is selected.
class AuthenticationListItem final : public AbstractListItem {
public:
    using Entry = std::pair<std::optional<Common::AuthenticationProviderType>, std::string>;

    Ref<Engine::Text> TextOutput;

    void PopulateUI(const std::any& data) override;
    void SetSelected(bool selected) override;

    static void Fields(auto&& f) { f(Member<&AuthenticationListItem::TextOutput>); }
};

/// Shows a `const ComponentSpecification*`, and ignores anything else.
class ComponentListItem final : public AbstractListItem {
public:
    Ref<Engine::Image> Icon;
    Ref<SceneObject> CountBox;
    Ref<TooltipAnchor> Anchor;

    void PopulateUI(const std::any& data) override;
    void SetSelected(bool) override {}

    static void Fields(auto&& f) {
        f(Member<&ComponentListItem::Icon>);
        f(Member<&ComponentListItem::CountBox>);
        f(Member<&ComponentListItem::Anchor>);
    }
};

/// A row for which no content is defined: a list that uses it fails.
class AccessoryListItem final : public AbstractListItem {
public:
    void PopulateUI(const std::any& data) override;
    void SetSelected(bool selected) override;

    static void Fields(auto&&) {}
};

/// Shows a `const LobbyAgentAddress*`.
class LobbyAgentItem final : public AbstractListItem {
public:
    Ref<Engine::Text> Output;

    void PopulateUI(const std::any& data) override;
    void SetSelected(bool) override {}

    static void Fields(auto&& f) { f(Member<&LobbyAgentItem::Output>); }
};

/// An icon with its tooltip, or empty.
class GenericSlot final : public Component {
public:
    Ref<Engine::Image> Icon;
    Ref<TooltipAnchor> Tooltip;

    const ITooltipProvider* Data() const { return data_; }
    void SetData(const ITooltipProvider* provider);

    static void Fields(auto&& f) {
        f(Member<&GenericSlot::Icon>);
        f(Member<&GenericSlot::Tooltip>);
    }

private:
    const ITooltipProvider* data_ = nullptr;
};

}  // namespace Vornholt::UI
