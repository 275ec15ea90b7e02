/*
 * Builds a snapshot of a tank's attributes as rows and deals them out to two list views. A row
 * holds the present value beside the one from the tank's specification, both already in the unit
 * shown. Most rows come from one helper that converts by attribute type, while derived figures
 * such as damage reduction are put together by hand. The list items receive the rows as shared
 * pointers and work out the difference, its sign and its colour themselves.
 */
#include "ui/hud/attributes_pop_up.h"

#include <cmath>

#include "client/context/client_statics.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/core/scene/in_lobby.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "nls/static_string_resource.h"
#include "ui/framework/abstract_list_item.h"
#include "ui/framework/interface_resources.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/hud_manager.h"
#include "ui/widgets/list_view.h"
#include "ui/widgets/scene_singleton.h"
#include "ui/widgets/show_icon.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

using Game::Core::AttributeType;

namespace {

// The rows are filled by position, so the order of these fields must not change. A row that stops
// after Base is a plain number without a percent sign.
struct AttributesInfoItem {
    Ref<Engine::Sprite> Icon;
    std::string Name;
    float Current, Base;
    bool IsPercentage = false;
};

std::string UnitOf(const AttributesInfoItem& item) {
    return item.IsPercentage ? StaticStringResource::PercentageSign() : "";
}

std::string ValueOf(const AttributesInfoItem& item) {
    return StaticStringResource::AttributeValueFormat(item.Current) + UnitOf(item);
}

// Both numbers are converted against the same base, so their difference is in the shown unit as
// well. The name is looked up with the unconverted current value.
AttributesInfoItem Row(AttributeType type, float current, float base) {
    const auto shown = [&](float value) {
        return UserInterfaceHelper::FloatAttributeModifierCalculatePercentage(type, value, base);
    };
    return {UserInterfaceHelper::AttributeTypeToIcon(type),
            UserInterfaceHelper::AttributeTypeToLocalizedString(type, current), shown(current), shown(base),
            UserInterfaceHelper::FloatAttributeModifierIsPercentage(type)};
}

/// How many per cent of the damage so much armour or shield takes away.
float Reduction(float resistance) { return resistance / (resistance + 150) * 100; }

// The order here is the order on the screen, down the first column and then down the second.
// Derived rows follow the attribute they are computed from. Armour of 150 gives a reduction of 150
// / 300, shown as 50 per cent, and 450 gives 75, so each further point brings less. Attacks per
// second divide both speeds by the tank's base attack time: a speed of 1.2 at a time of 1.5 reads
// 0.8. Tokens take the place of the energy points, so the number of rows stays the same for every
// tank.
std::vector<AttributesInfoItem> RowsOf(const ClientTank& tank) {
    using enum AttributeType;
    const Game::Core::TankSpecification& base = tank.Specification();
    const auto& icons = UserInterfaceResources::Instance()->AttributeIcons;
    return {
        Row(Armor, tank.Armor(), base.Armor),
        {icons.BasicDamageReduction, StaticStringResource::AttributeModifierBasicDamageReduction(),
         Reduction(tank.Armor()), Reduction(base.Armor), true},
        Row(ArmorPenetration, tank.ArmorPenetration(), base.ArmorPenetration),
        Row(Damage, tank.Damage(), base.Damage),
        Row(AttackRange, tank.AttackRange(), base.AttackRange),
        Row(AttackSpeed, tank.AttackSpeed(), base.AttackSpeed),
        {icons.AttacksPerSecond, StaticStringResource::AttributesModifierAttacksPerSeconds(),
         tank.AttackSpeed() / tank.BaseAttackTime(), base.AttackSpeed / tank.BaseAttackTime()},
        Row(CooldownReduction, tank.CooldownReduction(), base.CooldownReduction),
        Row(CriticalDamage, tank.CriticalDamage() - 1, base.CriticalDamage),  // the tank counts the plain hit too
        Row(CriticalHitChance, tank.CriticalHitChance(), base.CriticalHitChance),
        Row(DriveSpeed, tank.DriveSpeed(), base.DriveSpeed),
        Row(EnergyDrain, tank.EnergyDrain(), base.EnergyDrain),
        base.ShowTokenResource
            ? AttributesInfoItem{base.TokenIcon, NLS::Localize(base.TokenName), tank.MaxTokens(), base.MaxTokens}
            : Row(EnergyPoints, tank.MaxEnergyPoints(), base.EnergyPoints),
        Row(EnergyRecharge, tank.EnergyRecharge(), base.EnergyRecharge),
        Row(HullDrain, tank.HullDrain(), base.HullDrain),
        Row(HullPoints, tank.MaxHullPoints(), base.MaxHullPoints),
        Row(HullRepair, tank.HullRepair(), base.HullRepair),
        Row(Ricochet, tank.Ricochet(), base.Ricochet),
        Row(Shield, tank.Shield(), base.Shield),
        {icons.AbilityDamageReduction, StaticStringResource::AttributeModifierAbilityDamageReduction(),
         Reduction(tank.Shield()), Reduction(base.Shield), true},
        Row(ShieldPentration, tank.ShieldPentration(), base.ShieldPentration),
        Row(SightRadius, tank.SightRadius(), base.SightRadius),
    };
}

}  // namespace

/// Shows a `std::shared_ptr<const AttributesInfoItem>`.
class AttributesInfoListItem final : public AbstractListItem {
public:
    Ref<Engine::Image> AttributeIcon;
    Ref<Engine::Text> AttributeName, AttributeValue, AttributeDetails;
    Ref<Engine::Image> Background;  // shown in every other row

    void PopulateUI(const std::any& data) override {
        // The cast to a reference copies neither the row nor its pointer; the item is only
        // borrowed for this call.
        const auto& item = *std::any_cast<const std::shared_ptr<const AttributesInfoItem>&>(data);
        // No difference counts as a gain: it takes the positive colour and a plus sign.
        const float difference = item.Current - item.Base;
        const Color& color =
            difference < 0 ? Configuration().AttributeValueNegative : Configuration().AttributeValueCurrentLevel;
        ShowIcon(*AttributeIcon, item.Icon);
        AttributeName->SetContent(item.Name);
        AttributeValue->SetContent(ValueOf(item));
        // The sign and the size are passed separately, hence the absolute value: 35 against a base
        // of 40 gives "-" and 5.
        AttributeDetails->SetContent(StaticStringResource::AttributeDetailsFormat(
            item.Base, difference >= 0 ? "+" : "-", Game::Client::ToHexString(color), std::abs(difference),
            UnitOf(item)));
        // The stripe follows the row's place under its parent, not its data, so each column starts
        // its own pattern.
        Background->SetEnabled(Object()->SiblingIndex() % 2 == 0);
    }

    // The rows are only for reading, so a selection changes nothing about them.
    void SetSelected(bool) override {}

    static void Fields(auto&& f) {
        f(Member<&AttributesInfoListItem::AttributeIcon>);
        f(Member<&AttributesInfoListItem::AttributeName>);
        f(Member<&AttributesInfoListItem::AttributeValue>);
        f(Member<&AttributesInfoListItem::AttributeDetails>);
        f(Member<&AttributesInfoListItem::Background>);
    }
};

AttributesPopUp& AttributesPopUp::Current() {
    return RequireSceneSingleton(FindSceneSingleton<AttributesPopUp>("AttributesPopUp"), "No AttributesPopUp found");
}

void AttributesPopUp::Show() {
    // An active background means that the pop-up is already open, and a further call then keeps
    // the rows it has. Without a tank nothing is filled, but the pop-up is shown all the same,
    // with whatever it held before.
    if (!Background->ActiveSelf() && FindPlayerTank()) Fill(*FindPlayerTank());
    SimplePopUp::Show();
}

void AttributesPopUp::OnCloseClicked() {
    // Closing is left to the manager, which picks the pop-up to close. In the lobby the click does
    // nothing.
    if (!Game::Core::IsInLobby()) HudManager::Current().CloseLastPopUp();
}

void AttributesPopUp::Fill(const ClientTank& tank) const {
    const auto& number = StaticStringResource::AttributeValueFormat;
    ShowIcon(*TankIcon, tank.IconTexture());
    TankName->SetContent(NLS::Localize(tank.Specification().Name));
    // The key is put together from the role's value, so a new role needs a text under "hud.role."
    // as well.
    RoleName->SetContent(NLS::Localize(Engine::Format("hud.role.{0}", tank.Specification().UnitRole)));
    DamageValue->SetContent(number(tank.Damage()));
    ArmorValue->SetContent(number(tank.Armor()));
    // Goes through Row to get the same conversion and unit as the list below, whereas damage and
    // armour are written as plain numbers.
    DriveSpeedValue->SetContent(
        ValueOf(Row(AttributeType::DriveSpeed, tank.DriveSpeed(), tank.Specification().DriveSpeed)));

    std::vector<ListObject> rows;
    for (auto& row : RowsOf(tank)) rows.emplace_back(std::make_shared<AttributesInfoItem>(std::move(row)));
    // The 22 rows split into 11 and 11; an odd count would put the extra row into the second
    // column. The iterators stay valid because the vector is not changed after this.
    const auto middle = rows.begin() + std::ssize(rows) / 2;
    Attributes1->SetObjects({rows.begin(), middle});
    Attributes2->SetObjects({middle, rows.end()});
}

namespace {
static_assert(Engine::Registered<AttributesPopUp, AttributesInfoListItem>);
const Engine::AnimationOperation closeClicked("OnCloseClicked", &AttributesPopUp::OnCloseClicked);
}  // namespace

}  // namespace Vornholt::UI
