#pragma once

#include <concepts>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "engine/core/enum.h"
#include "engine/core/time.h"

// Values as text. What ends in Local is for the eyes of players: it follows the current culture, and numbers have three
// decimals at most. Everything else is the same everywhere.
namespace Engine {

/// What `Format` can fill in: numbers, texts, "True" and "False", names of enum members, dates. What is absent is
/// empty.
class FormatValue {
public:
    FormatValue(bool value) : value_(std::string_view(value ? "True" : "False")) {}
    FormatValue(std::signed_integral auto value) : value_(int64_t{value}) {}
    FormatValue(std::unsigned_integral auto value) : value_(uint64_t{value}) {}
    FormatValue(float value) : value_(value) {}
    FormatValue(double value) : value_(value) {}
    FormatValue(std::string_view value) : value_(value) {}
    FormatValue(const std::string& value) : value_(std::string_view(value)) {}
    FormatValue(const char* value) : value_(std::string_view(value ? value : "")) {}
    FormatValue(DateTime value) : value_(value) {}
    template <ListedEnum E>
    FormatValue(E value) : value_(NameOf(value)) {
        if (NameOf(value).empty()) value_ = static_cast<int64_t>(value);
    }
    template <class T>
    FormatValue(const std::optional<T>& value) : FormatValue(value ? FormatValue(*value) : FormatValue("")) {}

    using Variant = std::variant<int64_t, uint64_t, float, double, std::string_view, DateTime>;
    const Variant& Get() const { return value_; }

private:
    Variant value_;
};

/// Fills the places `{0}`, `{1:F2}` of a format. Behind the colon stands, for a number, a pattern of zeros ("00",
/// "0.0") or a letter with digits (F fixed, N with groups, D integer, X hexadecimal); for a date one of d, D, t, T
/// (short and long date and time) or a pattern such as "yyyy-MM-dd HH:mm:ss". Double braces stand for single ones.
///
/// Formats are data: a place that makes no sense stays as it is, and nothing is ever thrown.
std::string Format(std::string_view format, std::initializer_list<FormatValue> values);
std::string FormatLocal(std::string_view format, std::initializer_list<FormatValue> values);

template <class... Values>
std::string Format(std::string_view format, const Values&... values) {
    return Format(format, std::initializer_list<FormatValue>{values...});
}
template <class... Values>
std::string FormatLocal(std::string_view format, const Values&... values) {
    return FormatLocal(format, std::initializer_list<FormatValue>{values...});
}

/// Numbers have at most 7 digits (15 for double) and no zeros at the end.
std::string ToText(FormatValue value);

/// "1, 2, 3"
template <class Values>
std::string Join(std::string_view separator, const Values& values) {
    std::string text;
    std::string_view between;
    for (const auto& value : values) {
        text.append(between).append(ToText(value));
        between = separator;
    }
    return text;
}

/// Case and order of UTF-8, in every alphabet.
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
std::string ToUpperLocal(std::string_view text);
std::string ToLowerLocal(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);
/// Below, equal to or above 0, as readers of the language expect it in a list.
int CompareLocal(std::string_view a, std::string_view b);

}  // namespace Engine
