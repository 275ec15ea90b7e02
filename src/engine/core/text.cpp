/*
 * Builds text from a format string with numbered places such as {0:F2}. Format walks through the
 * string and hands the value and code of a place to Value, which copies strings and sends dates to
 * Date and the rest to Number. Both use Fixed for padded digits, and the culture passed down
 * supplies separators and names. An empty result means that the code does not suit the value, and
 * the place is then treated as plain text.
 */
#include "engine/core/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

#include "engine/core/culture.h"

namespace Engine {

namespace {

// Replaces the first point only, so it has to run before group separators go in, which may be
// points themselves.
std::string WithCulture(std::string text, const Culture& culture) {
    if (const size_t point = text.find('.'); point != text.npos) text.replace(point, 1, culture.DecimalSeparator);
    return text;
}

std::string NotFinite(double value, const Culture& culture) {
    if (std::isnan(value)) return "NaN";
    return (value < 0 ? "-" : "") + culture.Infinity;
}

template <class T>
std::string General(T value, const Culture& culture) {
    if constexpr (std::is_floating_point_v<T>) {
        if (!std::isfinite(value)) return NotFinite(value, culture);
        // Further decimals would show the rounding of single precision: 0.079f * 100 is 7.900001.
        if (culture.RoundsNumbers) value = static_cast<T>(std::round(value * 1000.) / 1000);
        // Comes after the rounding: -0.0004 becomes a negative zero there, which would print as
        // "-0".
        if (value == 0) return "0";
        char text[32];
        // Seven significant digits for single precision and fifteen for double hide the binary
        // error: 0.1f gives 0.1. A float of 100000000 comes out as 1e+08, which the loop below
        // makes 1E+08.
        const auto end =
            std::to_chars(text, std::end(text), value, std::chars_format::general, sizeof(T) == 4 ? 7 : 15);
        for (char* c = text; c != end.ptr; ++c)
            if (*c == 'e') *c = 'E';
        return WithCulture({text, end.ptr}, culture);
    } else {
        return std::to_string(value);
    }
}

struct NumberStyle {
    int Digits = 1;  // before the separator, at least
    int Decimals = 0;
    bool Groups = false;
};

// Writes the digits first, takes the sign off so that padding and grouping count digits only, and
// puts it back at the end. With two decimals and groups, -1234567.891 becomes 1234567.89, then
// -1,234,567.89 where the group separator is a comma.
template <class T>
std::string Fixed(T value, const NumberStyle& style, const Culture& culture) {
    std::string text;
    if constexpr (std::is_floating_point_v<T>) {
        if (!std::isfinite(value)) return NotFinite(value, culture);
        // With a sign, a point and the 99 decimals that Number allows at most, that makes 410
        // characters.
        char digits[512];  // the largest double has 309 of them
        text.assign(digits,
                    std::to_chars(digits, std::end(digits), value, std::chars_format::fixed, style.Decimals).ptr);
    } else {
        text = std::to_string(value);
        if (style.Decimals > 0) text += '.' + std::string(style.Decimals, '0');
    }
    bool negative = text.starts_with('-');
    if (negative) text.erase(0, 1);
    if (text.find_first_not_of("0.") == text.npos) negative = false;  // rounded to nothing

    int whole = static_cast<int>(std::min(text.find('.'), text.size()));
    if (whole < style.Digits) {
        text.insert(0, style.Digits - whole, '0');
        whole = style.Digits;
    }
    text = WithCulture(std::move(text), culture);
    if (style.Groups)
        for (int at = whole - 3; at > 0; at -= 3) text.insert(at, culture.GroupSeparator);
    return (negative ? "-" : "") + text;
}

/// Nothing when the code is not one for numbers.
template <class T>
std::optional<std::string> Number(T value, std::string_view code, const Culture& culture) {
    if (code.empty()) return General(value, culture);

    // A pattern such as 0.0##: zeros are required digits, each # at the end a decimal that may go.
    // With it 2.5 is first written as 2.500 and then loses two zeros; 3 with 0.## becomes 3.00,
    // then loses both zeros and the separator.
    if (code[0] == '0') {
        const size_t digits = std::min(code.find('.'), code.size());
        const std::string_view decimals = code.substr(std::min(digits + 1, code.size()));
        const size_t required = code.find_last_not_of('#') + 1;
        // Refuses a # before a zero, a second point, and patterns too long for the buffer in
        // Fixed.
        if (code.find_first_not_of("0.") < required || decimals.find('.') != code.npos || code.size() > 100) return {};
        if (decimals.empty() && required < code.size()) return {};
        std::string text = Fixed(value, {.Digits = int(digits), .Decimals = int(decimals.size())}, culture);
        for (size_t optional = code.size() - required; optional > 0 && text.ends_with('0'); --optional) text.pop_back();
        if (text.ends_with(culture.DecimalSeparator)) text.resize(text.size() - culture.DecimalSeparator.size());
        return text;
    }

    int digits = -1;
    if (code.size() > 1) {
        const auto [end, error] = std::from_chars(code.data() + 1, code.data() + code.size(), digits);
        // The whole rest has to be a count from 0 to 99: F2x and F100 are refused.
        if (error != std::errc() || end != code.data() + code.size() || digits < 0 || digits > 99) return {};
    }
    switch (code[0]) {
        case 'F':
        case 'f':
            return Fixed(value, {.Decimals = digits < 0 ? 2 : digits}, culture);
        case 'N':
        case 'n':
            return Fixed(value, {.Decimals = digits < 0 ? 2 : digits, .Groups = true}, culture);
        case 'D':
        case 'd':
            if (std::is_floating_point_v<T>) return {};
            return Fixed(value, {.Digits = std::max(digits, 1)}, culture);
        case 'X':
        case 'x':
            if constexpr (std::is_integral_v<T>) {
                char text[16];
                // Negative values are widened to 64 bits, so -1 gives sixteen f, the most that the
                // array can hold.
                const auto end = std::to_chars(text, std::end(text), static_cast<uint64_t>(value), 16);
                std::string hexadecimal(text, end.ptr);
                if (code[0] == 'X')
                    for (char& c : hexadecimal) c = c >= 'a' ? c - 'a' + 'A' : c;
                const int missing = digits - static_cast<int>(hexadecimal.size());
                return std::string(std::max(missing, 0), '0') + hexadecimal;
            }
    }
    return {};
}

std::string Date(DateTime date, std::string_view pattern, const Culture& culture) {
    if (pattern.empty()) return Date(date, culture.ShortDate + ' ' + culture.LongTime, culture);
    if (pattern == "d") pattern = culture.ShortDate;
    if (pattern == "D") pattern = culture.LongDate;
    if (pattern == "t") pattern = culture.ShortTime;
    if (pattern == "T") pattern = culture.LongTime;

    const DateTime::Parts parts = date.Split();
    // The term for h maps 0 to 12 and 13 to 1, as a clock of twelve hours has no zero.
    const std::pair<char, int> numbers[] = {{'y', parts.Year},  {'M', parts.Month},  {'d', parts.Day},
                                            {'H', parts.Hour},  {'m', parts.Minute}, {'h', (parts.Hour + 11) % 12 + 1},
                                            {'s', parts.Second}};
    std::string text;
    for (size_t at = 0; at < pattern.size();) {
        const char letter = pattern[at];
        // For numbers, the length of a run of equal letters is the least count of digits: at nine
        // o'clock HH gives 09 and H gives 9.
        const size_t count = std::min(pattern.find_first_not_of(letter, at), pattern.size()) - at;
        const size_t begin = std::exchange(at, at + count);
        const auto number =
            std::find_if(std::begin(numbers), std::end(numbers), [=](auto n) { return n.first == letter; });
        if (letter == '\'') {  // plain text up to the next one
            // Replaces the end of the run: in d 'de' M the quote at 2 closes at 5, so the two
            // characters from 3 on are copied and the walk goes on at 6.
            at = std::min(pattern.find('\'', begin + 1), pattern.size() - 1) + 1;
            text += pattern.substr(begin + 1, at - begin - 2);
        } else if (letter == 'M' && count > 2) {
            text += culture.Months[parts.Month - 1];
        } else if (letter == 'd' && count > 2) {
            text += culture.Days[parts.DayOfWeek];
        } else if (letter == 't') {
            text += parts.Hour < 12 ? culture.Morning : culture.Afternoon;
        } else if (number != std::end(numbers)) {
            text += Fixed(number->second, {.Digits = static_cast<int>(count)}, culture);
        } else {
            text += pattern.substr(begin, count);
        }
    }
    return text;
}

std::optional<std::string> Value(const FormatValue& value, std::string_view code, const Culture& culture) {
    return std::visit(
        [&]<class T>(const T& v) -> std::optional<std::string> {
            if constexpr (std::is_same_v<T, std::string_view>)
                return std::string(v);
            else if constexpr (std::is_same_v<T, DateTime>)
                return Date(v, code, culture);
            else
                return Number(v, code, culture);
        },
        value.Get());
}

std::string Format(std::string_view format, std::initializer_list<FormatValue> values, const Culture& culture) {
    std::string text;
    for (size_t at = 0; at < format.size();) {
        const char c = format[at++];
        // A doubled brace stands for one: the second is skipped here and the first is added below.
        if ((c == '{' || c == '}') && format.substr(at).starts_with(c)) {
            ++at;
        } else if (const size_t end = format.find('}', at); c == '{' && end != format.npos) {
            const std::string_view place = format.substr(at, end - at);
            // Begins at the colon, or is empty at the end of the place; either way its start is
            // where the index has to end.
            const std::string_view code = place.substr(std::min(place.find(':'), place.size()));
            size_t index = 0;
            const char* const indexEnd = code.data();
            const auto parsed = std::from_chars(place.data(), indexEnd, index);
            if (parsed.ec == std::errc() && parsed.ptr == indexEnd && index < values.size()) {
                if (auto value = Value(values.begin()[index], code.substr(!code.empty()), culture)) {
                    text += *value;
                    at = end + 1;
                    continue;
                }
            }
        }
        // Adds only this one character, so after a place that failed the walk goes on right behind
        // its brace: {a{0} with the value 5 gives {a5.
        text += c;
    }
    return text;
}

}  // namespace

std::string Format(std::string_view format, std::initializer_list<FormatValue> values) {
    return Format(format, values, Culture::Invariant());
}

std::string FormatLocal(std::string_view format, std::initializer_list<FormatValue> values) {
    return Format(format, values, Culture::Current());
}

// An empty code suits all types that Value handles, so there is a result to take.
std::string ToText(FormatValue value) { return *Value(value, {}, Culture::Invariant()); }

}  // namespace Engine
