#pragma once

#include <array>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/time.h"

namespace Vornholt::Common {

struct Util {
    static Engine::DateTime UnixTimestampToDateTime(int64_t seconds);
    /// Rounded to the nearest second, halves to the even one.
    static int64_t DateTimeToUnixTimestamp(Engine::DateTime utc);
    /// "12.045": whole seconds and three digits of milliseconds, both cut off.
    static std::string DateTimeToUnixTimestampWithMilliseconds(Engine::DateTime utc);

    static void AddOrUpdate(auto& dictionary, auto&& key, auto&& value) {
        dictionary.insert_or_assign(std::forward<decltype(key)>(key), std::forward<decltype(value)>(value));
    }
    /// Whether both are absent or hold equal elements.
    template <class Array>
    static bool CompareArray(const Array* first, const Array* second) {
        return first == second || (first && second && *first == *second);
    }
};

struct Extensions {
    /// The object itself; throws when it is absent.
    template <class T>
    static T* NotNull(T* object, const char* name) {
        if (!name) throw std::invalid_argument("nameOf");
        if (!object) throw std::invalid_argument(name);
        return object;
    }
    template <class T, class Action>
    static void IfNotNull(T* object, const Action& action) {
        if (!object) return;
        if constexpr (std::is_constructible_v<bool, const Action&>) NotNull(action ? &action : nullptr, "action");
        action(*object);
    }
    /// Without white space of any kind that Unicode knows.
    static std::string RemoveWhitespace(std::string_view text);
};

/// Versions such as "1.10.2". Whatever follows the third number does not count.
struct VersionHelper {
    /// Major, minor, revision. Throws when one of them is missing or no number.
    static std::array<int32_t, 3> ParseVersion(std::string_view text);
    static bool IsVersionGreaterOrEqual(std::string_view left, std::string_view right) {
        return ParseVersion(left) >= ParseVersion(right);
    }
    static bool IsVersionGreater(std::string_view left, std::string_view right) {
        return ParseVersion(left) > ParseVersion(right);
    }
};

}  // namespace Vornholt::Common
