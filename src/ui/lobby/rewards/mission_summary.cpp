/*
 * Translates mission and reward data into the texts and icons shown by the lobby screens. One
 * table links each known mission type to its text format, its icon and, where something is to be
 * destroyed, the name of the target; the summary and the icon are both looked up there. Reward
 * icons come from a shared set of resources or, for components and supplies, from the item itself.
 * The functions keep no state between calls.
 */
#include "ui/lobby/rewards/mission_summary.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "nls/nls_adapter.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"
#include "ui/lobby/rewards/reward_item_view_model.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

using Common::MissionMode;
using Common::MissionType;
using Common::RewardType;

namespace {

const Engine::Logger missionLog = Engine::Logger::Get("MissionScreen");

// A new mission type needs a row here. A row with a target must use a format that takes the target
// first and the restriction second; a row without one passes the restriction alone. Lookups go by
// type and take the first match, so the order of rows does not matter while types are unique.
constexpr struct {
    MissionType Type;
    NLS::StaticString Format;
    const char* Icon;
    /// The text of what is to be destroyed.
    const char* Target = nullptr;
} summaries[] = {
    {MissionType::LogIns, Strings::MissionSummaryLoginFormat, "Calendar"},
    {MissionType::KillsOrAssists, Strings::MissionSummaryKillOrAssistFormat, "Assist"},
    {MissionType::MatchesPlayed, Strings::MissionSummaryPlayMatchesFormat, "Play"},
    {MissionType::MatchesWon, Strings::MissionSummaryWinMatchesFormat, "Trophy"},
    {MissionType::TowersDestroyed, Strings::MissionSummaryDestroyNpcsFormat, "Tower", "ui.missions.towers"},
    {MissionType::MarchingCreepsDestroyed, Strings::MissionSummaryDestroyNpcsFormat, "Bot", "ui.missions.crawlers"},
    {MissionType::SentinelsDestroyed, Strings::MissionSummaryDestroyNpcsFormat, "Shield", "ui.missions.sentinels"},
    {MissionType::CreditsSpent, Strings::MissionSummarySpendCreditsFormat, "Shop"},
    {MissionType::DamageDealt, Strings::MissionSummaryDealDamageFormat, "Damage"},
    {MissionType::ItemFullyUpgraded, Strings::MissionSummaryUpgradeItemFormat, "Upgrade"},
    {MissionType::MaraudersDestroyed, Strings::MissionSummaryDestroyNpcsFormat, "Target", "ui.missions.marauders"},
    {MissionType::HullPointsHealed, Strings::MissionSummaryHealFormat, "Wrench"},
    {MissionType::ReaperDestroyed, Strings::MissionSummaryDestroyNpcsFormat, "Skull", "ui.missions.reaper"},
};

// Builds the tail of a summary: the tank restriction first, then the mode. Either may be absent,
// and with neither the result is empty. No separator is added here, so the localized pieces must
// bring their own spacing.
std::string RestrictionOf(const FromLobby::MissionStatus& mission) {
    std::string text;
    // The two role enums are matched by the names of their values, not by their numbers. A name
    // that Role lacks counts as no restriction.
    const Role role = Engine::FromName<Role>(Engine::NameOf(mission.TankRoleRestriction)).value_or(Role::None);
    if (role != Role::None) text += Strings::MissionSummaryTankRestrictionFormat(NameOfRole(role));
    if (mission.GameModeRestriction == MissionMode::BotMatch) text += Strings::MissionSummaryBotsRestriction();
    if (mission.GameModeRestriction == MissionMode::Pvp) text += Strings::MissionSummaryPvPRestriction();
    return text;
}

}  // namespace

std::string MissionSummaryOf(const FromLobby::MissionStatus& mission) {
    for (const auto& [type, format, icon, target] : summaries) {
        if (type != mission.MissionType) continue;
        // A tower mission for Pvp passes the localized towers text and the Pvp restriction; a
        // mission for matches won passes only the restriction.
        return target ? format(NLS::Localize(target), RestrictionOf(mission)) : format(RestrictionOf(mission));
    }
    missionLog.Error(Engine::Format("Unexpected Mission Type: {0}", mission.MissionType));
    return {};
}

Ref<Sprite> IconOf(const FromLobby::MissionStatus& mission) {
    const auto* row = std::ranges::find(summaries, mission.MissionType, [](const auto& one) { return one.Type; });
    // An unknown type falls back to a general icon without logging; MissionSummaryOf is the one
    // that reports it. A known type such as TowersDestroyed gives "UserInterface/Icons#Tower".
    const char* icon = row == std::end(summaries) ? "Mission" : row->Icon;
    return Engine::Resources::Load<Sprite>(Engine::Format("UserInterface/Icons#{0}", icon));
}

std::string ProgressLabelOf(const FromLobby::MissionStatus& mission) {
    return Engine::Format("{0}/{1}", mission.Progress, mission.Goal);
}

// The item id matters only for components and supplies; for the other known types it is ignored,
// so callers may pass an empty one.
Ref<Sprite> RewardTypeIcon(RewardType type, const std::string& itemId) {
    const auto resources = MetaGameInterfaceResources::Instance();
    switch (type) {
        case RewardType::BattlePoints:
            return resources->battlePointsIconSprite;
        case RewardType::BraskPoints:
            return resources->braskPointsIconSprite;
        case RewardType::ProfilePoints:
            return resources->profilePointsIconSprite;
        case RewardType::PremiumDays:
            return resources->premiumPointsIconSprite;
        case RewardType::Components:
        case RewardType::Supplies:
            // These types have no common icon, so the item supplies its own. An id that finds no
            // item is logged and gives an empty reference, which callers must expect.
            if (const ITooltipProvider* item = FindRewardedItem(type, itemId)) return item->TooltipIcon();
            missionLog.Error(Engine::Format("Unexpected item id: {0} for Reward Type {1}", itemId, type));
            return {};
        default:
            missionLog.Error(Engine::Format("Unexpected Reward Type: {0}", type));
            return {};
    }
}

}  // namespace Vornholt::UI
