#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

// Enums that know their members. One list gives the enum, the names and the test whether a number is a member:
//
//     ENUM(Team, int32_t, TeamInvalid = -1, TeamNeutral, TeamAI, Team01, Team02);
//     FLAGS(DevelopmentRights, int32_t, None = 0, EnableLog = 8, EnableDevelopmentItems = 32);
//
//     NameOf(Team::Team01)              "Team01"; empty for a number that is no member
//     FromName<Team>("Team01")          std::optional<Team>; exact, case-sensitive
//     IsDeclared(static_cast<Team>(7))  false
//     MembersOf<Team>                   all members, name and number, in the order of the list
//
// All of it works at compile time as well. FLAGS adds the operators | and &. Inside a class write CLASS_ENUM and
// CLASS_FLAGS. Values are decimal numbers; a member without one follows its predecessor.
//
// Generic code takes any enum with `ListedEnum<E>`. What it finds there, by argument-dependent lookup, is the function
// `EnumList(E)`: the text of the list, parsed by the compiler where somebody asks for the members.

#define ENUM(Name, Type, ...) LISTED_ENUM(, NO_OPERATORS, Name, Type, __VA_ARGS__)
#define FLAGS(Name, Type, ...) LISTED_ENUM(, FLAG_OPERATORS, Name, Type, __VA_ARGS__)
#define CLASS_ENUM(Name, Type, ...) LISTED_ENUM(friend, NO_OPERATORS, Name, Type, __VA_ARGS__)
#define CLASS_FLAGS(Name, Type, ...) LISTED_ENUM(friend, FLAG_OPERATORS, Name, Type, __VA_ARGS__)

#define LISTED_ENUM(Friend, Operators, Name, Type, ...)                       \
    enum class Name : Type;                                                   \
    Friend constexpr std::string_view EnumList(Name) { return #__VA_ARGS__; } \
    Operators(Friend, Name, Type) enum class Name : Type { __VA_ARGS__ }

#define NO_OPERATORS(Friend, Name, Type)
#define FLAG_OPERATORS(Friend, Name, Type)                                                    \
    Friend constexpr Name operator|(Name a, Name b) { return Name(Type(Type(a) | Type(b))); } \
    Friend constexpr Name operator&(Name a, Name b) { return Name(Type(Type(a) & Type(b))); }

namespace Engine {

struct EnumMember {
    std::string_view Name;
    int64_t Value = 0;
};

template <class E>
concept ListedEnum = requires(E value) {
    EnumList(value);
};

template <class E>
concept FlagEnum = ListedEnum<E> && requires(E value) {
    value | value;
};

namespace EnumDetail {

constexpr std::string_view Trim(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

constexpr int64_t ParseNumber(std::string_view text) {
    const bool negative = text.starts_with('-');
    int64_t value = 0;
    for (char digit : text.substr(negative)) {
        if (digit < '0' || digit > '9') throw "the value of a listed enum is a decimal number";
        value = value * 10 + (digit - '0');
    }
    return negative ? -value : value;
}

/// Calls `add` with each member of a list such as "A = 1, B, C = 7".
constexpr void ParseList(std::string_view list, auto&& add) {
    int64_t next = 0;
    while (!Trim(list).empty()) {
        const std::string_view entry = list.substr(0, list.find(','));
        list.remove_prefix(entry.size() < list.size() ? entry.size() + 1 : list.size());
        const size_t equals = entry.find('=');
        if (equals != entry.npos) next = ParseNumber(Trim(entry.substr(equals + 1)));
        add(EnumMember{Trim(entry.substr(0, equals)), next++});
    }
}

template <class E>
constexpr auto ParseMembers() {
    constexpr size_t count = [] {
        size_t n = 0;
        ParseList(EnumList(E{}), [&](EnumMember) { ++n; });
        return n;
    }();
    std::array<EnumMember, count> members;
    ParseList(EnumList(E{}), [&, i = size_t{0}](EnumMember member) mutable { members[i++] = member; });
    return members;
}

}  // namespace EnumDetail

template <ListedEnum E>
inline constexpr auto MembersOf = EnumDetail::ParseMembers<E>();

template <ListedEnum E>
constexpr std::string_view NameOf(E value) {
    for (const EnumMember& member : MembersOf<E>)
        if (member.Value == static_cast<int64_t>(value)) return member.Name;
    return {};
}

template <ListedEnum E>
constexpr std::optional<E> FromName(std::string_view name) {
    for (const EnumMember& member : MembersOf<E>)
        if (member.Name == name) return static_cast<E>(member.Value);
    return {};
}

template <ListedEnum E>
constexpr bool IsDeclared(E value) {
    // Nearly every list counts up without a gap: then two comparisons do.
    constexpr const auto& members = MembersOf<E>;
    constexpr bool hasGaps = [&] {
        for (size_t i = 1; i < members.size(); ++i)
            if (members[i].Value != members[i - 1].Value + 1) return true;
        return false;
    }();
    const auto number = static_cast<int64_t>(value);
    if constexpr (hasGaps)
        return !NameOf(value).empty();
    else
        return members.front().Value <= number && number <= members.back().Value;
}

/// For a table that is indexed by an enum: whether it has one row for each member, in their order.
///     static_assert(RowsFollowEnum(attributes, &Attribute::Type));
template <class Rows, class Row, ListedEnum E>
constexpr bool RowsFollowEnum(const Rows& rows, E Row::*key) {
    if (std::size(rows) != MembersOf<E>.size()) return false;
    for (size_t i = 0; i < std::size(rows); ++i)
        if (static_cast<int64_t>(rows[i].*key) != MembersOf<E>[i].Value) return false;
    return true;
}

}  // namespace Engine
