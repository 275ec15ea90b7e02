/*
 * Joins the record of a tank with the player's account data for display, and supplies the names,
 * descriptions and icons of the roles. The constructor fetches the record and then calls
 * ReadAccount, which can be run again later to refresh ownership and levels without touching the
 * record.
 */
#include "ui/lobby/matchmaking/tank_entry_view_model.h"

#include "client/context/levels.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/tanks.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

namespace {

static_assert(Engine::Registered<TankEntryViewModel>);

// Indexed by the number of the Role, so the rows must keep the order of that enum. The first row
// stands for all roles and has no icon.
constexpr struct {
    NLS::StaticString Name, Description;
    Ref<Sprite> MetaGameInterfaceResources::*Icon;
} roles[] = {
    {Strings::TankRoleAll, Strings::TankRoleAll, nullptr},
    {Strings::TankRolePredator, Strings::TankRolePredatorDescription, &MetaGameInterfaceResources::PredatorIcon},
    {Strings::TankRoleHighTech, Strings::TankRoleHighTechDescription, &MetaGameInterfaceResources::HighTechIcon},
    {Strings::TankRoleTitan, Strings::TankRoleTitanDescription, &MetaGameInterfaceResources::TitanIcon},
    {Strings::TankRoleSupport, Strings::TankRoleSupportDescription, &MetaGameInterfaceResources::SupportIcon},
};

}  // namespace

std::string NameOfRole(Role role) { return Engine::At(roles, int32_t(role)).Name(); }

std::string DescriptionOfRole(Role role) { return Engine::At(roles, int32_t(role)).Description(); }

Ref<Sprite> IconOfRole(Role role) {
    const auto icon = Engine::At(roles, int32_t(role)).Icon;
    // The null member pointer of the first row must be caught here, as applying it would be
    // undefined behaviour.
    return icon ? *MetaGameInterfaceResources::Instance().*icon : Ref<Sprite>();
}

TankEntryViewModel::TankEntryViewModel(std::string_view tankId) : Tank(Records().GetTankSpecification(tankId)) {
    ReadAccount(tankId);
}

void TankEntryViewModel::ReadAccount(std::string_view tankId) {
    const auto& roster = Data().FreeTankRoster;
    const FromLobby::UserTankData* own = Data().FindUserTankData(tankId);
    Owned = own && own->IsOwned;
    // An owned tank is not marked as free even when the roster lists it, so this sets at most one
    // of the two flags.
    FreeToPlay = !Owned && roster && std::ranges::count(roster->TankIds, tankId) > 0;
    // Levels count from 0, so a tank without account data shows as level "1".
    Level = own ? own->TankLevel : 0;
    SkillLevels = own ? own->AbilityLevels : std::vector<Common::AbilityLevelIndex>();
}

std::string TankEntryViewModel::Name() const { return Tank ? NLS::Localize(Tank->Name) : ""; }
std::string TankEntryViewModel::Description() const { return Tank ? NLS::Localize(Tank->Description) : ""; }
Ref<Sprite> TankEntryViewModel::TankLevelIcon() const { return GetTankLevelIcon(Level); }

Command TankEntryViewModel::OnSelect() {
    return MakeCommand([this] {
        // The callback is looked up on execution, so it may be set after the command was made.
        if (SelectCallback) SelectCallback(Shared(this));
    });
}

void LeaveLockedTank(const IScreenViewModel& screen, std::string_view tankId) {
    // A new entry reads the account as it is now, not as the screen last saw it. The screen must
    // be active because Back() is not told which screen to leave.
    if (screen.IsActive() && TankEntryViewModel(tankId).Locked()) Screens().Back();
}

}  // namespace Vornholt::UI
