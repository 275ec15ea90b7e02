/*
 * Defines the table that leads from a HUD element, as a tutorial script names it, to the scene
 * object that stands for it. The table is exposed as a field of the component, and `Resolve` reads
 * it on every call, so a changed entry takes effect at once. The elements carry no explicit
 * numbers; one inserted in the middle shifts those behind it.
 */
#pragma once

#include <vector>

#include "engine/core/component.h"
#include "engine/core/enum.h"
#include "ui/hud/hud_names.h"

namespace Vornholt::UI {

/// The parts of the HUD as tutorial scripts name them.
ENUM(HudElementType, int32_t, None, Minimap, InfoFrames, UnitFrames, VirtualJoystick, SkillButtons, MenuDrawer,
     MatchInfoBox, AttackButton, SkillButton1, SkillButton2, SkillButton3, SkillButton4, RecallButton, AccessoryButton1,
     AccessoryButton2, SupplyButton, TankPlayerController, InfoFrames_InfoFrame, InfoFrames_TargetFrame,
     InfoFrame_ModifierPanel, InfoFrame_Unit, InfoFrame_PlusIcon, InfoFrame_Modifier, InfoFrame_ShopBox,
     InfoFrame_ResearchList, ShopBox_AutoBuyBox, Shop_CloseButton, Shop_ItemListContent, Shop_BuyButton,
     Shop_TurretSlot, Shop_HullSlot, Shop_AmmoSlot, Shop_ElectronicsSlot, Shop_EngineSlot, Shop_AttachmentSlot,
     Shop_ConsumableSlot, Shop_BasicAbilityBox, Shop_Component1Box, Shop_Component2Box, Shop_Component3Box,
     Shop_SpecialAbilityBox, MatchInfo_ResearchDisplay, MatchInfo_DominationScore, MatchInfo_GameTimeDisplay, QuestText,
     CreditsBox, Shop_UpgradeButton, Autobuy_Box, StatusMessages, GameMessages, SystemMessages, SkipTutorialButton,
     FinishTutorialButton, CancelAttackRecallContainer, VirutalStickDeadzone, Narrator, InvisibleMatchStatsButton,
     QuickBuy1, QuickBuy2);

// One row of the table. A row left at `None` is found only by a search for `None`.
struct HudMappingEntry {
    HudElementType ElementType = HudElementType::None;
    Ref<SceneObject> WorldObject;

    static void Fields(auto&& f) {
        f(Member<&HudMappingEntry::ElementType>);
        f(Member<&HudMappingEntry::WorldObject>);
    }
};

/// Lies beside the `HudManager`.
class HudMapping final : public Component {
public:
    // Order matters only between rows of the same type: with Minimap to A before Minimap to B,
    // `Resolve` gives A.
    std::vector<HudMappingEntry> Mappings;

    /// Null when the HUD has no such element.
    SceneObject* Resolve(HudElementType elementType) const;

    static void Fields(auto&& f) { f(Member<&HudMapping::Mappings>); }
};

}  // namespace Vornholt::UI
