/*
 * Holds the task records with which a skill graph changes the phase of the match, the credits and
 * achievements of a tank, and the upgrades of a team. The records keep no state while they run:
 * Run is const, reads its variables through the task, and calls the match service or the object it
 * found. Tasks that work on an object do nothing when the variable yields none of the wanted type.
 * Upgrades are stored per team in the match, and the tank serves only to tell which team is meant.
 * Fields lists the base and the members of each record for whoever walks them.
 */
#include <algorithm>

#include "game/core/records/achievement_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/core/script/i_skill_manager.h"
#include "game/core/skill/skill_specification.h"
#include "game/server/objectives/server_base.h"
#include "game/server/objectives/server_control_point.h"
#include "game/server/objects/server_tank.h"
#include "game/server/skills/server_script.h"
#include "protocol/match/server_to_client/effects.h"

// Tasks that steer the match as a whole, and the economy of its teams.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;

// ---- Phases ----

struct SkillStartPreparationPhaseTaskSpecification final : InstantTaskSpecification {
    float PreparationPhaseDuration = 1;  // has no effect

    // The call takes no duration, so the length of the phase is decided by the match and not by
    // this record.
    void Run(SkillTask& task) const override { MatchOf(task).StartPreparationPhase(); }

    // Extends brings in the fields of the base, and each member follows on its own line. A new
    // member that is not listed here stays unknown to code that walks the fields.
    static void Fields(auto&& f) {
        f(Extends<SkillStartPreparationPhaseTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillStartPreparationPhaseTaskSpecification::PreparationPhaseDuration>);
    }
};
static_assert(Registered<SkillStartPreparationPhaseTaskSpecification>);

// Goes through the preparation phase within a single run, so that the match can begin at once. The
// order matters: started the other way round, the tanks would enter the match before they got
// their configurations.
struct SkillStartMatchTaskSpecification final : InstantTaskSpecification {
    void Run(SkillTask& task) const override {
        MatchOf(task).StartPreparationPhase();  // gives the tanks their configurations
        MatchOf(task).StartMatch();
    }

    static void Fields(auto&& f) { f(Extends<SkillStartMatchTaskSpecification, InstantTaskSpecification>); }
};
static_assert(Registered<SkillStartMatchTaskSpecification>);

struct SkillFinishMatchTaskSpecification final : InstantTaskSpecification {
    Common::MatchEndReason EndReason = Common::MatchEndReason::EndMatch;

    void Run(SkillTask& task) const override {
        const Common::ServerMapState state = MatchOf(task).GameState();
        // In any other state the task does nothing, so a graph may reach it before the preparation
        // phase or once the match is over without ending it again.
        if (state == Common::ServerMapState::PreparationPhase || state == Common::ServerMapState::InMatch) {
            MatchOf(task).FinishMatch(EndReason);
        }
    }

    static void Fields(auto&& f) {
        f(Extends<SkillFinishMatchTaskSpecification, InstantTaskSpecification>);
        f(Member<&SkillFinishMatchTaskSpecification::EndReason>);
    }
};
static_assert(Registered<SkillFinishMatchTaskSpecification>);

// Switches the creeps of one base on or off and sets the offset of their next spawn.
struct SkillEnableMarchingCreepsTaskSpecification final : UninterruptedTaskSpecification {
    MapObjectVariable serverBase;
    bool enable = false;
    float nextSpawnOffsetSec = 0;

    void Run(SkillTask& task) const override {
        const auto base = ReadObject<ServerBase>(task, serverBase);
        if (!base) return;
        base->EnableMarchingCreeps = enable;
        // The offset is handed over even when enable is false, so a task that switches the creeps
        // off also replaces an offset set earlier.
        base->SetNextMarchingCreepsSpawnOffset(nextSpawnOffsetSec);
    }

    static void Fields(auto&& f) {
        using Self = SkillEnableMarchingCreepsTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::serverBase>);
        f(Member<&Self::enable>);
        f(Member<&Self::nextSpawnOffsetSec>);
    }
};
static_assert(Registered<SkillEnableMarchingCreepsTaskSpecification>);

// ---- What a player earns ----

struct SkillAddCreditsTaskSpecification final : InstantTaskSpecification {
    // The three operations end in the same call with a signed change; they differ in how the
    // change is worked out and in whether the player is told.
    CLASS_ENUM(Operation, int32_t, Add, Remove, Set);

    MapObjectVariable mapObject;
    Variable<float> amount;
    Operation ManipulationOperation = Operation::Add;

    void Run(SkillTask& task) const override {
        const float credits = task.GetVariableValue(amount);
        const auto tank = ReadObject<ServerTank>(task, mapObject);
        if (!tank) return;
        // Credits change only through this helper, so each change is booked with the context Skill
        // and the name of the skill. Without a skill manager the name is empty.
        const auto add = [&](float change) {
            const auto& skill = task.Context()->SkillTaskManager();
            tank->AddCredits(change, CreditsChangeContext::Skill, skill ? skill->Specification().Name.ResourceId : "");
        };
        switch (ManipulationOperation) {
            case Operation::Add:
                add(credits);
                // The credits are already added at this point. Only the message is skipped when
                // nobody drives the tank.
                if (!tank->Driver()) return;
                // The message carries the amount asked for, not the new total. Remove and Set send
                // none from here.
                return tank->SendToOwner(std::make_shared<ToClient::CombatInfo>(
                    tank->InstanceId(), credits, ToClient::CombatMessageType::Credits, false));
            // The amount is expected to be positive: 50 becomes a change of -50, while -50 would
            // add credits.
            case Operation::Remove:
                return add(-credits);
            case Operation::Set:
                // Set is booked as the difference to what the tank has now. A target of 300 gives
                // a change of 180 for a tank with 120 credits, and of -200 for one with 500.
                return add(credits - tank->Credits());
        }
        // Each case above returns, so this is reached only with a value that is none of the
        // enumerators.
        throw std::logic_error("manipulation operation not implemented");
    }

    static void Fields(auto&& f) {
        using Self = SkillAddCreditsTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::mapObject>);
        f(Member<&Self::amount>);
        f(Member<&Self::ManipulationOperation>);
    }
};
static_assert(Registered<SkillAddCreditsTaskSpecification>);

struct SkillMapObjectAddAchievementTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable MapObject;
    Core::AchievementSpecificationLink Achievement;

    void Run(SkillTask& task) const override {
        // Without a tank nothing is awarded, and the task raises no error.
        if (const auto tank = ReadObject<ServerTank>(task, MapObject)) tank->AddAchievement(*Achievement);
    }

    static void Fields(auto&& f) {
        using Self = SkillMapObjectAddAchievementTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Achievement>);
    }
};
static_assert(Registered<SkillMapObjectAddAchievementTaskSpecification>);

// ---- Research, for the team of a tank ----

/// One step, as far as the map allows.
struct UpgradeSentriesTaskSpecification final : InstantTaskSpecification {
    // Count asks for one more sentry, Level for a better one. A run changes only one of the two.
    CLASS_ENUM(SentryUpgrade, int32_t, Count, Level);

    MapObjectVariable mapObject;
    SentryUpgrade Upgrade = SentryUpgrade::Count;

    void Run(SkillTask& task) const override {
        const auto tank = ReadObject<ServerTank>(task, mapObject);
        if (!tank) return;
        IServerMapService& match = MatchOf(task);
        const Core::MapSpecification& map = match.Map().MapSpecification();
        // The team is read when the task runs, so a tank that has changed sides upgrades its
        // present team.
        const Common::Team team = tank->Team();
        if (Upgrade == SentryUpgrade::Count) {
            // With a maximum of 3, a team with 2 sentries gets its third, and a further run
            // changes nothing.
            if (match.GetSentryCount(team) < map.MaxNumSentries) match.AddSentryCount(team, 1);
        } else if (match.GetSentryLevel(team) < std::ssize(map.SentryObjectTemplates) - 1) {
            // The highest level is one less than the number of templates. With 3 templates, level
            // 1 rises to 2 and stays there. The signed size matters for an empty list: the limit
            // is then -1, where an unsigned size would wrap round to a huge number.
            match.AddSentryLevel(team, 1);
        }
    }

    static void Fields(auto&& f) {
        using Self = UpgradeSentriesTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::mapObject>);
        f(Member<&Self::Upgrade>);
    }
};
static_assert(Registered<UpgradeSentriesTaskSpecification>);

// Raises the level that the tank's team has for one type of capturable object. The level belongs
// to the type and the team, not to a single object on the map.
struct UpgradeCapturableObjectTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable mapObject;
    Common::CapturableObjectType Type = Common::CapturableObjectType::ControlPoint;

    void Run(SkillTask& task) const override {
        const auto tank = ReadObject<ServerTank>(task, mapObject);
        if (!tank) return;
        IServerMapService& match = MatchOf(task);
        // The new level is the present one plus 1, so running the task twice raises it by two. No
        // upper limit is checked at this point, unlike for sentries.
        match.SetCapturableObjectLevel(Type, tank->Team(), match.GetCapturableObjectLevel(Type, tank->Team()) + 1);
    }

    static void Fields(auto&& f) {
        using Self = UpgradeCapturableObjectTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::mapObject>);
        f(Member<&Self::Type>);
    }
};
static_assert(Registered<UpgradeCapturableObjectTaskSpecification>);

// Takes the control point itself and not a tank, so no team is read here.
struct BuildSentryTaskSpecification final : InstantTaskSpecification {
    MapObjectVariable controlPoint;
    Common::CapturableObjectType Type = Common::CapturableObjectType::ControlPoint;  // has no effect

    void Run(SkillTask& task) const override {
        if (const auto point = ReadObject<ServerControlPoint>(task, controlPoint)) point->BuildSentryImmediately();
    }

    static void Fields(auto&& f) {
        using Self = BuildSentryTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::controlPoint>);
        f(Member<&Self::Type>);
    }
};
static_assert(Registered<BuildSentryTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
