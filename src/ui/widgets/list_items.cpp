/*
 * Fills list rows from the `std::any` that their list hands over, and a slot from a tooltip
 * provider. A row must ask for exactly the type that was stored, constness included, because
 * `std::any_cast` does not convert.
 */
#include "ui/widgets/list_items.h"

#include <stdexcept>

#include "client/context/client_configuration.h"
#include "engine/core/field_table.h"
#include "engine/core/scene_object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "ui/widgets/show_icon.h"
#include "ui/widgets/tooltip_anchor.h"

namespace Vornholt::UI {

namespace {
static_assert(
    Engine::Registered<AuthenticationListItem, ComponentListItem, AccessoryListItem, LobbyAgentItem, GenericSlot>);
}

void AuthenticationListItem::PopulateUI(const std::any& data) {
    // The cast to a reference avoids copying the shared pointer, and throws `std::bad_any_cast`
    // for any other type.
    TextOutput->SetContent(std::any_cast<const std::shared_ptr<const Entry>&>(data)->second);
}

void AuthenticationListItem::SetSelected(bool selected) {
    TextOutput->SetColor(selected ? Game::Client::NamedColors::Red : Game::Client::NamedColors::White);
}

void ComponentListItem::PopulateUI(const std::any& data) {
    const auto* component = std::any_cast<const Game::Core::ComponentSpecification*>(&data);
    // The first test catches another type, the second a stored null pointer. In both cases the row
    // keeps what it showed before.
    if (!component || !*component) return;
    CountBox->SetActive(false);
    ShowIcon(*Icon, (*component)->Icon);
    Anchor->SetProvider(*component);
}

void AccessoryListItem::PopulateUI(const std::any&) {
    throw std::logic_error("AccessoryListItem.PopulateUI is not implemented");
}

void AccessoryListItem::SetSelected(bool) {
    throw std::logic_error("AccessoryListItem.SetSelected is not implemented");
}

void LobbyAgentItem::PopulateUI(const std::any& data) {
    Output->SetContent(std::any_cast<const Game::Client::LobbyAgentAddress*>(data)->ToString());
}

void GenericSlot::SetData(const ITooltipProvider* provider) {
    data_ = provider;
    // Null empties the slot: it clears the icon's source and switches the tooltip off. The slot
    // keeps a bare pointer and does not own the provider.
    ShowIcon(*Icon, provider ? provider->TooltipIcon() : nullptr);
    Tooltip->SetProvider(provider);
    Tooltip->SetEnabled(provider != nullptr);
}

}  // namespace Vornholt::UI
