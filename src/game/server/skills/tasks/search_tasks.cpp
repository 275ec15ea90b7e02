/*
 * Gathers map objects for a skill, judges them one at a time and keeps them in variables. A search
 * hands on its finds in two ways, as a list and as one event for each object with that object as
 * Target. The filter and the comparisons answer with a bool that they both return and write to
 * Result. Lists are held by shared pointer, so two variables can hold the very same list, and a
 * change made in place shows through both. Whether a task copies a list or passes it on is
 * therefore part of what it does.
 */
#include <algorithm>
#include <cmath>

#include "engine/physics/physics.h"
#include "game/core/common_statics.h"
#include "game/server/objectives/server_power_up_spot.h"
#include "game/server/skills/skill_signals.h"

// Finding objects, telling them apart, and keeping them in lists.
namespace Vornholt::Game::Server {

namespace {

using Engine::Registered;
using Objects = std::vector<MapObjectPtr>;

// ---- Searching ----

/// Finds each object with a hit collider in the sphere once, whatever its team and state.
struct SearchTaskSpecification : InstantTaskSpecification {
    Variable<Vector3> SourcePosition;
    Variable<MapObjectList> FoundMapObjects;
    Variable<SkillCollisionEvent> FoundMapObjectEvent;

    // The radius is an argument because the derived tasks store it differently, one as a plain
    // number and the other as a variable.
    Objects Search(SkillTask& task, float radius) const {
        std::vector<Engine::Collider*> colliders;
        Engine::Physics::OverlapSphere(task.GetVariableValue(SourcePosition, {}), radius,
                                       Core::CommonStatics::UnitHitLayerMask, colliders);
        Objects found;
        for (const Engine::Collider* collider : colliders) {
            ServerMapObject* object = GetServerMapObject(*collider);
            // An object can own several colliders: hits on A, A and B give the list A, B, in the
            // order of the first hits. Colliders that belong to no map object are passed over.
            if (object && !std::ranges::count(found, object->Shared())) found.push_back(object->Shared());
        }
        return found;
    }

    void Report(SkillTask& task, const Objects& found) const {
        // Read once before the loop, so a handler that changes the variable does not redirect the
        // events still to come.
        const auto event = task.GetVariableValue(FoundMapObjectEvent, nullptr);
        for (const MapObjectPtr& object : found) Fire(event, task, {.Target = object});
    }

    static void Fields(auto&& f) {
        using Self = SearchTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::SourcePosition>);
        f(Member<&Self::FoundMapObjects>);
        f(Member<&Self::FoundMapObjectEvent>);
    }
};

/// Writes the list, then fires the events.
struct SkillSearchTargetsTaskSpecification final : SearchTaskSpecification {
    float SearchRadius = 0;

    void Run(SkillTask& task) const override {
        const Objects found = Search(task, SearchRadius);
        // The variable gets a copy of its own. Handlers called by Report can already read the full
        // list, and may change it without disturbing the loop, which runs over found.
        task.SetVariableValue(FoundMapObjects, std::make_shared<Objects>(found));
        Report(task, found);
    }

    static void Fields(auto&& f) {
        f(Extends<SkillSearchTargetsTaskSpecification, SearchTaskSpecification>);
        f(Member<&SkillSearchTargetsTaskSpecification::SearchRadius>);
    }
};
static_assert(Registered<SkillSearchTargetsTaskSpecification>);

/// Fires the events, then writes the list.
struct SkillSearchTargetsVariableTaskSpecification final : SearchTaskSpecification {
    Variable<float> SearchRadius;  // infinite: all objects of the match, also those without colliders

    void Run(SkillTask& task) const override {
        // An unset radius counts as 0, not as infinite.
        const float radius = task.GetVariableValue(SearchRadius, 0);
        const auto all = MatchOf(task).MapObjects();
        // An infinite radius skips the physics query, and SourcePosition with it. The match's
        // objects are copied, so the loop in Report does not run over a collection that its
        // handlers might change by adding or removing objects.
        Objects found = std::isinf(radius) ? Objects(all.begin(), all.end()) : Search(task, radius);
        // While the events run, FoundMapObjects still holds its earlier value. The move in the
        // next line empties found, so it cannot come before the report.
        Report(task, found);
        task.SetVariableValue(FoundMapObjects, std::make_shared<Objects>(std::move(found)));
    }

    static void Fields(auto&& f) {
        f(Extends<SkillSearchTargetsVariableTaskSpecification, SearchTaskSpecification>);
        f(Member<&SkillSearchTargetsVariableTaskSpecification::SearchRadius>);
    }
};
static_assert(Registered<SkillSearchTargetsVariableTaskSpecification>);

// ---- Telling apart ----

/// Whether the object is of a kind that is switched on. Every other team than that of the source is an enemy.
struct SkillUnitFilterTaskSpecification final : ConditionalTaskSpecification {
    MapObjectVariable SourceObject, Object;
    Variable<bool> Result;
    bool Source = false;  // the only one that counts for the source itself
    bool FriendlyTanks = false, FriendlySentries = false, FriendlySkillUnits = false, FriendlyNonTanks = false,
         FriendlyMarchingCreeps = false;
    bool EnemyTanks = false, EnemySentries = false, EnemySkillUnits = false, EnemyNonTanks = false,
         EnemyMarchingCreeps = false, EnemyCreeps = false;
    bool NeutralBuildings = false, Hideout = false, UncollectedPowerUp = false;

    bool Test(SkillTask& task) const override {
        const MapObjectPtr object = ReadObject(task, Object), source = ReadObject(task, SourceObject);
        // Without an object or a source the answer is false, whatever the switches say. The source
        // itself is settled by Source alone: a tank with FriendlyTanks on and Source off does not
        // accept itself.
        const bool result = object && source && (object == source ? Source : Accepts(*object, source->Team()));
        task.SetVariableValue(Result, result);
        return result;
    }

    // Pairs what the object is with the switch for that kind; one pair with both sides true is
    // enough. The kinds overlap, as everything but a tank also falls under the second pair: an
    // enemy sentry passes with EnemyNonTanks on even when EnemySentries is off.
    bool Accepts(const ServerMapObject& object, Common::Team team) const {
        // Equal teams are friendly, and that includes neutral with neutral: a neutral source finds
        // neutral objects friendly.
        const bool friendly = object.Team() == team;
        const auto* spot = object.As<ServerPowerUpSpot>();
        // Some rows do not follow the pattern of a friendly and an enemy switch. Creeps have only
        // an enemy one, neutral buildings go by their own team and not by the source's, and
        // hideouts pass for either side. A power-up spot counts only while it holds a power-up and
        // shares the source's team.
        const std::pair<bool, bool> kinds[] = {
            {object.Is<ServerTank>(), friendly ? FriendlyTanks : EnemyTanks},
            {!object.Is<ServerTank>(), friendly ? FriendlyNonTanks : EnemyNonTanks},
            {object.Is<ServerSentry>(), friendly ? FriendlySentries : EnemySentries},
            {object.Is<ServerSkillUnit>(), friendly ? FriendlySkillUnits : EnemySkillUnits},
            {object.Is<ServerMarchingCreep>(), friendly ? FriendlyMarchingCreeps : EnemyMarchingCreeps},
            {object.Is<ServerCreep>(), !friendly && EnemyCreeps},
            {object.Is<ServerDestructibleBuilding>(), object.Team() == Common::Team::TeamNeutral && NeutralBuildings},
            {object.Is<ServerHideout>(), Hideout},
            {spot && spot->HasPowerUp(), friendly && UncollectedPowerUp},
        };
        return std::ranges::any_of(kinds, [](const auto& kind) { return kind.first && kind.second; });
    }

    static void Fields(auto&& f) {
        using Self = SkillUnitFilterTaskSpecification;
        f(Extends<Self, ConditionalTaskSpecification>);
        f(Member<&Self::SourceObject>);
        f(Member<&Self::Object>);
        f(Member<&Self::Result>);
        f(Member<&Self::Source>);
        f(Member<&Self::FriendlyTanks>);
        f(Member<&Self::FriendlySentries>);
        f(Member<&Self::FriendlySkillUnits>);
        f(Member<&Self::FriendlyNonTanks>);
        f(Member<&Self::FriendlyMarchingCreeps>);
        f(Member<&Self::EnemyTanks>);
        f(Member<&Self::EnemySentries>);
        f(Member<&Self::EnemySkillUnits>);
        f(Member<&Self::EnemyNonTanks>);
        f(Member<&Self::EnemyMarchingCreeps>);
        f(Member<&Self::EnemyCreeps>);
        f(Member<&Self::NeutralBuildings>);
        f(Member<&Self::Hideout>);
        f(Member<&Self::UncollectedPowerUp>);
    }
};
static_assert(Registered<SkillUnitFilterTaskSpecification>);

struct SkillServerMapObjectCompareTaskSpecification final : ConditionalTaskSpecification {
    CLASS_ENUM(CompareOperation, int32_t, Equal, Unequal);

    MapObjectVariable Left, Right;
    Variable<bool> Result;
    CompareOperation Operation = CompareOperation::Equal;

    bool Test(SkillTask& task) const override {
        // Two empty variables count as equal. The outer comparison turns the answer round for
        // Unequal: with two different objects the left side is false, Operation == Equal is false
        // too, and false == false gives true.
        const bool result =
            (ReadObject(task, Left) == ReadObject(task, Right)) == (Operation == CompareOperation::Equal);
        task.SetVariableValue(Result, result);
        return result;
    }

    static void Fields(auto&& f) {
        using Self = SkillServerMapObjectCompareTaskSpecification;
        f(Extends<Self, ConditionalTaskSpecification>);
        f(Member<&Self::Left>);
        f(Member<&Self::Right>);
        f(Member<&Self::Result>);
        f(Member<&Self::Operation>);
    }
};
static_assert(Registered<SkillServerMapObjectCompareTaskSpecification>);

/// Whether the object was made from that record.
struct SkillMapObjectSpecificationCompareTaskSpecification final : ConditionalTaskSpecification {
    MapObjectVariable MapObject;
    Core::MapObjectSpecificationLink MapObjectSpecification;
    Variable<bool> Result;

    bool Test(SkillTask& task) const override {
        const MapObjectPtr object = ReadObject(task, MapObject);
        // Compares ids, so different objects made from one record all match. If either side is
        // missing the answer is false; two empty values do not match here, unlike in the
        // comparison of objects above.
        const bool result = object && MapObjectSpecification && object->SpecificationId() == MapObjectSpecification->Id;
        task.SetVariableValue(Result, result);
        return result;
    }

    static void Fields(auto&& f) {
        using Self = SkillMapObjectSpecificationCompareTaskSpecification;
        f(Extends<Self, ConditionalTaskSpecification>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::MapObjectSpecification>);
        f(Member<&Self::Result>);
    }
};
static_assert(Registered<SkillMapObjectSpecificationCompareTaskSpecification>);

// ---- Remembering ----

struct SkillSetMapObjectTaskSpecification final : UninterruptedTaskSpecification {
    MapObjectVariable mapObjectIn, mapObjectOut;

    // An empty input is written as well, so the output does not keep an older object.
    void Run(SkillTask& task) const override { task.SetVariableValue(mapObjectOut, ReadObject(task, mapObjectIn)); }

    static void Fields(auto&& f) {
        using Self = SkillSetMapObjectTaskSpecification;
        f(Extends<Self, UninterruptedTaskSpecification>);
        f(Member<&Self::mapObjectIn>);
        f(Member<&Self::mapObjectOut>);
    }
};
static_assert(Registered<SkillSetMapObjectTaskSpecification>);

/// Both variables hold the same list afterwards; a new one when `SetValue` is left out.
struct SkillMapObjectListSetTaskSpecification final : InstantTaskSpecification {
    Variable<MapObjectList> SetValue, Result;

    void Run(SkillTask& task) const override {
        // Only the pointer is handed on, so a later change in place through one variable shows in
        // the other. The fallback is made anew in each run, so two runs without SetValue do not
        // end up sharing a list.
        task.SetVariableValue(Result, task.GetVariableValue(SetValue, std::make_shared<Objects>()));
    }

    static void Fields(auto&& f) {
        using Self = SkillMapObjectListSetTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::SetValue>);
        f(Member<&Self::Result>);
    }
};
static_assert(Registered<SkillMapObjectListSetTaskSpecification>);

/// Changes a copy of the list, unless the result holds that very list.
struct SkillMapObjectListAddMapObjectTaskSpecification final : InstantTaskSpecification {
    CLASS_ENUM(Operation, int32_t, Add, AddFirst, AddIndex, Remove, RemoveFirst, RemoveIndex, Clear);

    // The type needs its namespace here because the first member has the same name.
    Variable<Server::MapObjectList> MapObjectList, MapObjectListResult;
    MapObjectVariable MapObject;
    Variable<int32_t> Index;
    Operation OperationParameter = Operation::Add;

    void Run(SkillTask& task) const override {
        // Without a result variable there is nowhere to put a list, so the task ends before
        // anything is read.
        if (!MapObjectListResult) return;
        const MapObjectPtr object = ReadObject(task, MapObject);
        const int32_t index = task.GetVariableValue(Index, 0);
        auto list = task.GetVariableValue(MapObjectListResult);
        const auto input = task.GetVariableValue(MapObjectList, nullptr);
        // If the input holds A, B and the result another list, adding C gives the result a new
        // list A, B, C and leaves the input as it was. Run again, it starts from A, B once more
        // and yields A, B, C, not A, B, C, C. To gather objects over several runs, input and
        // result must hold the same list, which is then changed in place. Without an input, each
        // run starts from an empty list and the result's former content is dropped.
        if (!input || list != input) list = std::make_shared<Objects>(input ? *input : Objects());
        Change(*list, object, index);
        // Needed after a copy was made; after a change in place it writes back the pointer that
        // was already there.
        task.SetVariableValue(MapObjectListResult, list);
    }

    void Change(Objects& list, const MapObjectPtr& object, int32_t index) const {
        // Takes out only the first match and does nothing without one: removing A from A, B, A
        // leaves B, A. The search is over before the erase, so unwanted may refer to an entry of
        // the list itself, as it may for RemoveIndex.
        const auto removeFirstEqual = [&](const MapObjectPtr& unwanted) {
            if (const auto found = std::ranges::find(list, unwanted); found != list.end()) list.erase(found);
        };
        switch (OperationParameter) {
            case Operation::Add:
                return list.push_back(object);
            case Operation::AddFirst:
                return void(list.insert(list.begin(), object));
            case Operation::AddIndex:
                // An index equal to the size is accepted and appends: with 3 entries, 0 to 3 are
                // valid, while 4 and -1 fail.
                if (index < 0 || index > std::ssize(list)) Engine::FailIndex(index, list.size());
                return void(list.insert(list.begin() + index, object));
            case Operation::Remove:
                return removeFirstEqual(object);
            case Operation::RemoveFirst:
                // Erasing at the start of an empty vector is undefined, so an empty list is left
                // alone.
                if (!list.empty()) list.erase(list.begin());
                return;
            case Operation::RemoveIndex:
                // Past the end nothing happens, whereas AddIndex fails there. The index only picks
                // the object, which is then removed by value: in A, B, A the index 2 picks A, and
                // the entry at 0 is the one that goes.
                if (index < std::ssize(list)) removeFirstEqual(Engine::At(list, index));
                return;
            case Operation::Clear:
                // Empties whichever list Run has chosen: a copy leaves the input its objects,
                // while a shared list is emptied for every variable that holds it.
                return list.clear();
        }
    }

    static void Fields(auto&& f) {
        using Self = SkillMapObjectListAddMapObjectTaskSpecification;
        f(Extends<Self, InstantTaskSpecification>);
        f(Member<&Self::MapObjectList>);
        f(Member<&Self::MapObjectListResult>);
        f(Member<&Self::MapObject>);
        f(Member<&Self::Index>);
        f(Member<&Self::OperationParameter>);
    }
};
static_assert(Registered<SkillMapObjectListAddMapObjectTaskSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
