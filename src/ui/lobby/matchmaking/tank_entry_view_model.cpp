#include "ui/lobby/matchmaking/tank_entry_view_model.h"

#include "nls/nls_string_resource.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<TankEntryViewModel>);

constexpr struct {
    NLS::StaticString Name;
    Ref<Sprite> MetaGameInterfaceResources::*Icon;
} roles[] = {
    {Strings::TankRoleAll, nullptr},
    {Strings::TankRolePredator, &MetaGameInterfaceResources::PredatorIcon},
    {Strings::TankRoleHighTech, &MetaGameInterfaceResources::HighTechIcon},
    {Strings::TankRoleTitan, &MetaGameInterfaceResources::TitanIcon},
    {Strings::TankRoleSupport, &MetaGameInterfaceResources::SupportIcon},
};

}  // namespace

std::string NameOfRole(Role role) { return Engine::At(roles, int32_t(role)).Name(); }

Ref<Sprite> IconOfRole(Role role) {
    const auto icon = Engine::At(roles, int32_t(role)).Icon;
    return icon ? *MetaGameInterfaceResources::Instance().*icon : Ref<Sprite>();
}

std::string TankEntryViewModel::Name() const { return Tank ? NLS::Localize(Tank->Name) : ""; }
std::string TankEntryViewModel::Description() const { return Tank ? NLS::Localize(Tank->Description) : ""; }
Ref<Sprite> TankEntryViewModel::TankLevelIcon() const { return Context().GetTankLevelIcon(Level); }

Command TankEntryViewModel::OnSelect() {
    return MakeCommand([this] {
        if (SelectCallback) SelectCallback(Shared(this));
    });
}

}  // namespace Vornholt::UI
