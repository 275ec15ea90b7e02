#include "ui/hud/skill_button_manager.h"

#include "client/context/cached_prefs.h"
#include "engine/core/field_table.h"
#include "engine/ui/rectangle.h"
#include "ui/hud/attack_button.h"
#include "ui/hud/hud_context.h"
#include "ui/hud/skill_button.h"
#include "ui/hud/skill_button_view.h"
#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

/// The skill of an item: index 0 is the attachment, 1 the consumable.
class AccessorySkillButton : public SkillButton {
public:
    void OnPlayerTankCreated() override {
        if (AbilityIndex != 0 && AbilityIndex != 1) {
            throw std::out_of_range("Invalid AbilityIndex: " + std::to_string(AbilityIndex));
        }
        const auto type = AbilityIndex == 0 ? Common::ItemType::Attachment : Common::ItemType::Consumable;
        BindSlot(*RequirePlayerTank().Inventory().at(type).at(0));
    }

    /// No item is exempt from this lock.
    bool IsDisabled() const override { return RequirePlayerTank().AccessoriesDisabled(); }

    static void Fields(auto&& f) { f(Extends<AccessorySkillButton, SkillButton>); }
};

class SupplySkillButton final : public AccessorySkillButton {
public:
    void OnPlayerTankCreated() override {
        const auto& slots = RequirePlayerTank().Supplys();
        if (static_cast<size_t>(AbilityIndex) < slots.size()) BindSlot(*Engine::At(slots, AbilityIndex));
    }

    static void Fields(auto&& f) { f(Extends<SupplySkillButton, AccessorySkillButton>); }
};

class RecallSkillButton final : public SkillButton {
public:
    void OnPlayerTankCreated() override { SetSkill(RequirePlayerTank().RecallSkill()); }

    static void Fields(auto&& f) { f(Extends<RecallSkillButton, SkillButton>); }

private:
    bool IsLockedOn(const ClientTank& tank) const override { return tank.RecallDisabled(); }
};

namespace {

static_assert(Engine::Registered<SkillButtonManager, AccessorySkillButton, SupplySkillButton, RecallSkillButton>);

SkillButtonManager* FindSkillButtons() { return FindSceneSingleton<SkillButtonManager>("SkillButtons"); }

}  // namespace

SkillButtonManager& SkillButtonManager::Current() {
    return RequireSceneSingleton(FindSkillButtons(), "No skill button manager found");
}

bool SkillButtonManager::IsInstantiated() { return FindSkillButtons() != nullptr; }

void SkillButtonManager::OnStart() { SetControlMode(CachedPrefs::Controls::ControlType()); }

void SkillButtonManager::SetControlMode(Game::Client::ControlType controlType) {
    const auto& places = controlType == Game::Client::ControlType::Thumb ? ThumbPositions : TouchPositions;
    for (size_t i = 0; i < Buttons.size(); ++i) {
        Engine::Rectangle::Of(*Buttons[i])
            .SetAnchoredPosition(Engine::Rectangle::Of(*Engine::At(places, i)).AnchoredPosition());
    }
}

void SkillButtonManager::OnFrame() {
    for (const auto& button : {Accessory1Button, Accessory2Button, SupplyButton}) {
        button->Object()->SetActive(button->HasSkill());
    }
}

}  // namespace Vornholt::UI
