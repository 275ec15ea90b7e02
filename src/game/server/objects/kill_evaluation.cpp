/*
 * Works out from a victim's combat history who gets the kill and who assisted, and turns the same
 * history into the death recap. The first guess for the killer is the source of the last damage.
 * For a tank, the last enemy tank involved usually takes its place, and the tanks that supported
 * that enemy join the assistants. Towers and configured creeps give assists but leave the killer
 * as it is, and other victims have no assistants.
 */
#include "game/server/objects/kill_evaluation.h"

#include <ranges>

#include "game/core/skill/skill_specification.h"
#include "game/server/i_server_map_service.h"
#include "game/server/npcs/server_npc.h"
#include "game/server/objects/debug_log.h"
#include "game/server/objects/server_tank.h"
#include "game/server/server_context.h"
#include "protocol/match/server_to_client/death_recap.h"

namespace Vornholt::Game::Server {

using ToClient::DeathRecap;

namespace {

const Logger evaluationLog = Logger::Get("KillHandler");

using Tanks = std::vector<std::shared_ptr<ServerTank>>;

/// The tanks that did such things to the object, in the order of its history and as often as they stand there.
Tanks TanksInHistory(const ServerDestructibleObject& object, CombatInteractionType interaction) {
    Tanks tanks;
    for (const CombatHistoryEntry& entry : object.CombatHistory()) {
        // Discharges and hostile modifiers count as hostile too, so a tank can be involved without
        // having done damage.
        if (entry.InteractionType() != interaction) continue;
        if (auto tank = As<ServerTank>(entry.SourceMapObject)) tanks.push_back(std::move(tank));
    }
    return tanks;
}

// The creep types that give assists come from the server configuration; control towers always do.
bool IsNpcWithAssist(const ServerDestructibleObject& victim) {
    const auto& types = ServerContext::Current().ServerConfigurationFixed->CreepTypesWithMissionAssist;
    const auto* creep = victim.As<ServerCreep>();
    return victim.Is<ServerControlTower>() || (creep && std::ranges::count(types, creep->Type()) > 0);
}

// Fills in only the amount. DeathRecapMessage adds the time and the source, which all kinds share.
template <class Entry>
std::shared_ptr<Entry> RecapEntry(const CombatHistoryEntry& entry) {
    auto recap = std::make_shared<Entry>();
    recap->Amount = entry.Amount;
    return recap;
}

/// None for what the recap does not list.
std::shared_ptr<DeathRecap::DeathRecapEntry> RecapEntryByKind(const CombatHistoryEntry& entry) {
    using enum CombatHistoryEntry::Kind;
    switch (entry.What) {
        case Damage: {
            auto damage = RecapEntry<DeathRecap::DeathRecapDamageEntry>(entry);
            damage->DamageType = entry.DamageType;
            damage->IsCritical = entry.IsCritical;
            damage->IsAutoAttack = entry.IsAutoAttack;
            return damage;
        }
        case Repair:
            return RecapEntry<DeathRecap::DeathRecapRepairEntry>(entry);
        case Recharge:
            return RecapEntry<DeathRecap::DeathRecapRechargeEntry>(entry);
        case Discharge:
            return RecapEntry<DeathRecap::DeathRecapDischargeEntry>(entry);
        // Modifiers end here, friendly and hostile alike.
        default:
            return nullptr;
    }
}

/// Who dealt the last damage among those that pass the test. What else was done to the victim, such as a modifier in
/// answer to the fatal hit, kills nobody.
template <class Test>
std::shared_ptr<ServerMapObject> LastToDamage(const ServerDestructibleObject& victim, const Test& test) {
    // Searches from the newest entry back. The source handed to the test may be null, and a null
    // source that passes is returned as it is, without a look at older damage.
    for (const CombatHistoryEntry& entry : std::views::reverse(victim.CombatHistory())) {
        if (entry.What == CombatHistoryEntry::Kind::Damage && test(entry.SourceMapObject)) return entry.SourceMapObject;
    }
    return nullptr;
}

std::string SourceName(const ServerMapObject& source) {
    return source.Is<ServerTank>() && source.Owner() ? source.Owner()->PlayerName : source.Name();
}

}  // namespace

KillEvaluation EvaluateKill(ServerDestructibleObject& victim) {
    KillEvaluation kill{LastToDamage(victim, [](const auto&) { return true; }), {}};
    // Damage without a source, or no damage at all, makes the victim its own killer.
    if (!kill.Killer) kill.Killer = victim.Shared();

    Tanks involved;
    if (victim.Is<ServerTank>()) {
        involved = TanksInHistory(victim, CombatInteractionType::Hostile);
        // Leaves only enemy player teams, so damage from the victim's own side earns neither the
        // kill nor an assist.
        std::erase_if(involved, [&](const auto& tank) {
            return !Common::TeamExtensions::IsEnemyPlayerTeam(victim.Team(), tank->Team());
        });
        if (!involved.empty()) {
            // The last enemy who damaged the tank gets the kill, whatever hit last. Only a tower keeps its own.
            auto last = As<ServerTank>(
                LastToDamage(victim, [&](const auto& source) { return std::ranges::count(involved, source) > 0; }));
            // Happens when the enemies only drained the victim or put modifiers on it. The latest
            // of them then counts.
            if (!last) last = involved.back();
            // If tanks A and B and then a creep damage the victim, B becomes the killer and A
            // assists. If a tower lands the last hit instead, it stays the killer and both A and B
            // assist.
            if (!kill.Killer->Is<ServerControlTower>()) kill.Killer = last;
            // Read from the history of the last enemy, not of the victim: whoever repaired,
            // recharged or strengthened that tank shares in the kill.
            Tanks supporters = TanksInHistory(*last, CombatInteractionType::Support);
            std::erase_if(supporters, [&](const auto& tank) { return tank->Team() != last->Team(); });
            LogDebug(evaluationLog, "{0} supporters for killer {1}", supporters.size(), kill.Killer->Name());
            involved.insert(involved.end(), supporters.begin(), supporters.end());
        }
    } else if (IsNpcWithAssist(victim)) {
        // No filter by team here, and the killer remains whoever did the last damage, be it a tank
        // or not.
        involved = TanksInHistory(victim, CombatInteractionType::Hostile);
    }
    for (const auto& tank : involved) {
        // The list repeats a tank for each of its entries, and a tank that supported itself stands
        // in it too. This keeps each assistant once and leaves out the killer.
        if (tank != kill.Killer && !std::ranges::count(kill.Assistants, tank)) kill.Assistants.push_back(tank);
    }
    return kill;
}

MessageToClient DeathRecapMessage(const ServerDestructibleObject& victim) {
    const IServerMapService& match = victim.MapService();
    auto message = std::make_shared<DeathRecap>();
    for (const CombatHistoryEntry& entry : victim.CombatHistory()) {
        const auto recap = entry.ShowEntry ? RecapEntryByKind(entry) : nullptr;
        if (!recap) continue;
        const ServerMapObject* source = entry.SourceMapObject.get();
        // Seconds since the phase began. Entries from before its start would be negative and are
        // shown as 0.
        recap->Timestamp = std::max(0.f, match.ConvertDeltaTicksToSeconds(entry.Tick, match.GetPhaseStartTick()));
        // An entry without a source still goes into the recap, with an empty name and an invalid
        // team.
        recap->SourceName = source ? SourceName(*source) : "";
        recap->SourceTeam = source ? source->Team() : Common::Team::TeamInvalid;
        recap->SourceSkill = entry.SourceSkill ? entry.SourceSkill->Name.ResourceString : "";
        message->CombatHistory.push_back(recap);
    }
    return message;
}

}  // namespace Vornholt::Game::Server
