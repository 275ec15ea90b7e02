/*
 * Computes variables whose value is a list of map objects, or a count, a yes or no, or a single
 * object taken from such a list. Each specification binds its source variables when its container
 * is created and computes the answer afresh when the container is read. Resulting lists are built
 * in new vectors, so no source list is reordered or shortened. Membership is tested by pointer:
 * two entries are equal if they point to the same object.
 */
#include <algorithm>

#include "game/core/script/operators.h"
#include "game/server/skills/server_script.h"

// Variables computed from lists of map objects. Each read of a list gives a new one.
namespace Vornholt::Game::Server {

namespace {

using Common::Team;
using Core::Asker;
using Core::Bind;
using Core::Computed;
using Core::VariableContext;
using Engine::Register;
using Engine::Registered;
using Engine::Require;
using Objects = std::vector<MapObjectPtr>;
using ListSpecification = Core::GenericVariableSpecification<MapObjectList>;

bool Contains(const Objects& objects, const MapObjectPtr& object) { return std::ranges::count(objects, object) > 0; }

/// Equally distant objects keep their order.
void SortByDistance(Objects& objects, const Vector3& from, bool farthestFirst = false) {
    // The key is the squared distance, which orders like the distance without a root. For the
    // farthest first the key is negated, because reversing the result would also reverse ties:
    // objects at 3 and 5 get the keys -9 and -25, so the one at 5 comes first. A null entry fails
    // in Require.
    std::ranges::stable_sort(objects, {}, [&](const MapObjectPtr& object) {
        const float distance = (Require(object).Position() - from).SqrMagnitude();
        return farthestFirst ? -distance : distance;
    });
}

// ---- Choosing and ordering ----

/// Groups of objects, that of the highest priority first. An object stands in the first group whose tests it all
/// passes.
struct MapObjectListFilterSpecification final : ListSpecification {
    CLASS_ENUM(FilterType, int32_t, None, Self, NotSelf, Enemy, Friendly, Neutral, Tanks, Units, DestructibleObjects,
               Projectiles, SkillUnits, PlayerTeam, NonPlayerTeam);
    CLASS_ENUM(SortType, int32_t, None, Distance);

    struct FilterEntry {
        // An object must pass every test listed here. With an empty list there is nothing to fail,
        // so the entry takes whatever the earlier groups have left.
        std::vector<FilterType> Types;
        int32_t Priority = 0;

        static void Fields(auto&& f) {
            f(Member<&FilterEntry::Types>);
            f(Member<&FilterEntry::Priority>);
        }
    };

    std::vector<FilterEntry> Filters;
    SortType SortBy = SortType::None;  // within each group
    Variable<MapObjectList> SourceVariableSpecification;
    /// From whose point of view. It is read once, when the variable is first used.
    MapObjectVariable MapObjectVariableSpecification;

    // AddGroup gives an object to the first entry that accepts it, so the order fixed here decides
    // the groups. Entries of equal priority stay as written: priorities 1, 5, 5 become 5, 5, 1
    // with the two fives in their old order.
    void OnLoaded() override { std::ranges::stable_sort(Filters, std::greater(), &FilterEntry::Priority); }

    static void Fields(auto&& f) {
        using Self = MapObjectListFilterSpecification;
        f(Extends<Self, ListSpecification>);
        f(Member<&Self::Filters>);
        f(Member<&Self::SortBy>);
        f(Member<&Self::SourceVariableSpecification>);
        f(Member<&Self::MapObjectVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<MapObjectList>([this, source = Core::BindOptional(SourceVariableSpecification, asker),
                                        reference = Bind(MapObjectVariableSpecification, asker)->Variable()] {
            const auto result = std::make_shared<Objects>();
            // A missing source and missing filters both give an empty list, not a null one. Once
            // there are filters, a source whose list is null fails in Require.
            if (!source || Filters.empty()) return result;
            const MapObjectList objects = source->Variable();
            for (const FilterEntry& filter : Filters) AddGroup(filter, Require(objects), reference.get(), *result);
            return result;
        });
    }

private:
    void AddGroup(const FilterEntry& filter, const Objects& objects, const ServerMapObject* reference,
                  Objects& result) const {
        Objects group;
        for (const MapObjectPtr& object : objects) {
            const auto passes = [&](FilterType type) { return Passes(type, Require(object), reference); };
            // Skips what an earlier group holds and what this group already has, so a source of A,
            // B, A puts A into the whole result at most once.
            if (Contains(result, object) || Contains(group, object)) continue;
            if (std::ranges::all_of(filter.Types, passes)) group.push_back(object);
        }
        // Sorts within this group only, so a distant object of a high priority still precedes a
        // near one of a lower priority. Without a reference the group keeps the order of the
        // source.
        if (SortBy == SortType::Distance && reference) SortByDistance(group, reference->Position());
        result.insert(result.end(), group.begin(), group.end());
    }

    static bool Passes(FilterType type, const ServerMapObject& object, const ServerMapObject* reference) {
        // With no reference the own team is TeamInvalid. Enemy then accepts an object of any valid
        // team but the neutral one, and Friendly only an object whose team is TeamInvalid.
        const Team team = object.Team(), ownTeam = reference ? reference->Team() : Team::TeamInvalid;
        // clang-format off
        switch (type) {
            // An entry that lists None accepts nothing, since one failed test is enough.
            case FilterType::None:                return false;
            case FilterType::Self:                return &object == reference;
            case FilterType::NotSelf:             return &object != reference;
            case FilterType::Enemy:               return team != ownTeam && team != Team::TeamNeutral;
            case FilterType::Friendly:            return team == ownTeam;
            case FilterType::Neutral:             return team == Team::TeamNeutral;
            case FilterType::Tanks:               return object.Is<ServerTank>();
            case FilterType::Units:               return object.Is<ServerUnit>();
            case FilterType::DestructibleObjects: return object.Is<ServerDestructibleObject>();
            case FilterType::Projectiles:         return object.Is<ServerProjectile>();
            case FilterType::SkillUnits:          return object.Is<ServerSkillUnit>();
            case FilterType::PlayerTeam:          return Common::Teams::IsPlayerTeam(team);
            case FilterType::NonPlayerTeam:       return !Common::Teams::IsPlayerTeam(team);
        }
        // clang-format on
        return false;
    }
};
static_assert(Registered<MapObjectListFilterSpecification>);

struct MapObjectListSortSpecification final : ListSpecification {
    CLASS_ENUM(OrderByType, int32_t, DistanceAsc, DistanceDesc);

    OrderByType OrderBy = OrderByType::DistanceAsc;
    Variable<MapObjectList> SourceVariableSpecification;
    Variable<Vector3> ReferencePosition;  // read once, when the variable is first used

    static void Fields(auto&& f) {
        using Self = MapObjectListSortSpecification;
        f(Extends<Self, ListSpecification>);
        f(Member<&Self::OrderBy>);
        f(Member<&Self::SourceVariableSpecification>);
        f(Member<&Self::ReferencePosition>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        std::optional<Vector3> from;
        if (ReferencePosition) from = ReferencePosition->Get(asker).Variable();
        return Computed<MapObjectList>([this, from, source = Core::BindOptional(SourceVariableSpecification, asker)] {
            const auto sorted = std::make_shared<Objects>(source ? Require(source->Variable()) : Objects());
            // The sort works in place, hence on a copy of the source's list. The test for an empty
            // list comes first, so a missing position fails only when there are objects, even if
            // there is just one.
            if (!sorted->empty()) SortByDistance(*sorted, Require(from), OrderBy == OrderByType::DistanceDesc);
            return sorted;
        });
    }
};
static_assert(Registered<MapObjectListSortSpecification>);

// ---- Two lists ----

MapObjectList Copy(const MapObjectList& list) { return list ? std::make_shared<Objects>(*list) : nullptr; }

/// Repeats are dropped only where there are two lists.
MapObjectList Merge(MapObjectList left, MapObjectList right) {
    // With one list missing the other is copied, repeats included, and with both missing the
    // answer is null. So A, A merged with no list stays A, A, but merged with an empty list it
    // becomes A.
    if (!left || !right) return Copy(left ? left : right);
    const auto merged = std::make_shared<Objects>();
    for (const MapObjectList& list : {left, right}) {
        for (const MapObjectPtr& object : *list) {
            if (!Contains(*merged, object)) merged->push_back(object);
        }
    }
    return merged;
}

/// Keeps what of the left list is in the right one, or what is not.
template <bool inRight>
MapObjectList Keep(MapObjectList left, MapObjectList right) {
    // A missing right list excludes nothing, so Exclude copies the left one, while Include has
    // nothing to go by and answers null. A missing left list gives null for both.
    if (!left || !right) return inRight ? nullptr : Copy(left);
    const MapObjectList kept = Copy(left);
    // Erases an object if its presence in the right list differs from what is asked for. With A,
    // B, B on the left and B on the right, Include leaves B, B and Exclude leaves A.
    std::erase_if(*kept, [&](const MapObjectPtr& object) { return Contains(*right, object) != inRight; });
    return kept;
}

constexpr Core::CalculationRow<MapObjectList, MapObjectList> operationRows[] = {
    {"Merge", Merge},
    {"Exclude", Keep<false>},
    {"Include", Keep<true>},
};
const Register<Core::Operator<operationRows>> operation("MapObjectListOperationSpecification");

// ---- Questions ----

int32_t CountOf(const MapObjectList& list) { return list ? static_cast<int32_t>(list->size()) : 0; }

constexpr Core::ConverterRow<int32_t, MapObjectList> listIntRows[] = {
    {"Count", [](auto& v) { return CountOf(v.Variable()); }},
};
const Register<Core::Operator<listIntRows>> listIntConverter("MapObjectListIntConverterSpecification");

struct BoolRow {
    std::string_view Name;
    bool (*Read)(const MapObjectList& list, const MapObjectPtr& object);
};
// A null list counts as 0, so it is Empty and not NotEmpty, but Contains fails for it.
constexpr BoolRow listBoolRows[] = {
    {"Empty", [](auto& list, auto&) { return CountOf(list) == 0; }},
    {"NotEmpty", [](auto& list, auto&) { return CountOf(list) > 0; }},
    {"Contains", [](auto& list, auto& object) { return Contains(Require(list), object); }},
};

struct MapObjectListBoolConverterSpecification final : Core::OperatorSpecification<bool, BoolRow> {
    Variable<MapObjectList> SourceVariableSpecification;
    MapObjectVariable MapObjectVariableSpecification;

    MapObjectListBoolConverterSpecification() : OperatorSpecification(listBoolRows) {}

    static void Fields(auto&& f) {
        using Self = MapObjectListBoolConverterSpecification;
        f(Extends<Self, OperatorSpecification>);
        f(Member<&Self::SourceVariableSpecification>);
        f(Member<&Self::MapObjectVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<bool>([read = row->Read, source = Bind(SourceVariableSpecification, asker),
                               object = Core::BindOptional(MapObjectVariableSpecification, asker)] {
            const MapObjectList list = source->Variable();
            // With no object variable the search is for a null pointer, so Contains is true only
            // if the list has a null entry.
            return read(list, object ? object->Variable() : nullptr);
        });
    }
};
static_assert(Registered<MapObjectListBoolConverterSpecification>);

constexpr Core::OnlyRow getRows[] = {{"Get"}};

/// None without a list; fails for an index beyond it.
struct MapObjectListMapObjectConverterSpecification final
    : Core::OperatorSpecification<ServerMapObject, Core::OnlyRow> {
    Variable<MapObjectList> SourceVariableSpecification;
    Variable<int32_t> IndexVariableSpecification;

    MapObjectListMapObjectConverterSpecification() : OperatorSpecification(getRows) {}

    static void Fields(auto&& f) {
        using Self = MapObjectListMapObjectConverterSpecification;
        f(Extends<Self, OperatorSpecification>);
        f(Member<&Self::SourceVariableSpecification>);
        f(Member<&Self::IndexVariableSpecification>);
    }

protected:
    Container CreateContainer(const Asker& asker, VariableContext) const override {
        return Computed<MapObjectPtr>(
            [source = Bind(SourceVariableSpecification, asker), index = Bind(IndexVariableSpecification, asker)] {
                // Kept in a local because a second read would compute another list, which need not
                // be the one tested for null. The index is read only when there is a list.
                const MapObjectList list = source->Variable();
                return list ? Engine::At(*list, index->Variable()) : nullptr;
            });
    }
};
static_assert(Registered<MapObjectListMapObjectConverterSpecification>);

}  // namespace

}  // namespace Vornholt::Game::Server
