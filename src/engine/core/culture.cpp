/*
 * Keeps one process-wide culture built from ICU and does the work that depends on language: texts
 * for numbers and dates, case mapping and sorting. Make fills a Culture together with the locale
 * and collator that belong to it, so the three change as one when SetCurrent replaces them. The
 * Local functions read that shared state. ToUpper, ToLower and EqualIgnoringCase use the root
 * locale instead, so their results don't depend on the display language.
 */
#include "engine/core/culture.h"

#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/dcfmtsym.h>
#include <unicode/dtfmtsym.h>
#include <unicode/smpdtfmt.h>

#include <memory>

#include "engine/core/text.h"

namespace Engine {

namespace {

struct CurrentCulture {
    Culture Data;
    icu::Locale Locale = icu::Locale::getRoot();
    std::unique_ptr<icu::Collator> Order;
};

std::string Utf8(const icu::UnicodeString& text) {
    std::string result;
    text.toUTF8String(result);
    return result;
}

/// The library's date pattern with our letters, and always the whole year.
std::string Pattern(const icu::Locale& locale, icu::DateFormat::EStyle date, icu::DateFormat::EStyle time) {
    const std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateTimeInstance(date, time, locale));
    // A format that could not be created is null, and the cast also gives null for one that has no
    // pattern. Either way the result is empty and replaces the default text in Culture.
    const auto* simple = dynamic_cast<const icu::SimpleDateFormat*>(format.get());
    if (!simple) return {};
    icu::UnicodeString pattern;
    simple->toPattern(pattern);
    // Everything from the first to the last y becomes yyyy, so "M/d/yy" turns into "M/d/yyyy". A
    // pattern without a year, as for times, skips this.
    if (const int32_t year = pattern.indexOf('y'); year >= 0)
        pattern.replaceBetween(year, pattern.lastIndexOf('y') + 1, u"yyyy");
    // "EEEE, MMMM d" becomes "dddd, MMMM d", and "h:mm a" becomes "h:mm tt". The last pair turns a
    // narrow no-break space into an ordinary one.
    const char* const letters[][2] = {{"EEEE", "dddd"}, {"a", "tt"}, {"\u202f", " "}};
    for (const auto& [theirs, ours] : letters)
        pattern.findAndReplace(icu::UnicodeString::fromUTF8(theirs), icu::UnicodeString::fromUTF8(ours));
    return Utf8(pattern);
}

// Takes the last N names. Weekdays come as 8 entries with an unused first one, so 8 - 7 + 0 starts
// at index 1, Sunday; 12 months start at index 0. The count must not be less than N, or the index
// would lie before the array.
template <size_t N>
void CopyNames(const icu::UnicodeString* names, int count, std::array<std::string, N>& target) {
    // The library counts days from 1.
    for (size_t i = 0; i < N; ++i) target[i] = Utf8(names[count - N + i]);
}

CurrentCulture Make(const icu::Locale& locale, std::string_view name) {
    using Style = icu::DateFormat;
    UErrorCode status = U_ZERO_ERROR;
    CurrentCulture culture;
    culture.Locale = locale;
    culture.Order.reset(icu::Collator::createInstance(locale, status));

    Culture& data = culture.Data;
    data.Name = name;
    data.RoundsNumbers = true;
    const icu::DecimalFormatSymbols numbers(locale, status);
    data.DecimalSeparator = Utf8(numbers.getSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
    data.GroupSeparator = Utf8(numbers.getSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol));
    data.Infinity = Utf8(numbers.getSymbol(icu::DecimalFormatSymbols::kInfinitySymbol));
    data.ShortDate = Pattern(locale, Style::kShort, Style::kNone);
    data.LongDate = Pattern(locale, Style::kFull, Style::kNone);
    data.ShortTime = Pattern(locale, Style::kNone, Style::kShort);
    data.LongTime = Pattern(locale, Style::kNone, Style::kMedium);

    const icu::DateFormatSymbols dates(locale, status);
    int count = 0;
    // This array and the ones below belong to `dates`, so their texts are copied out before it
    // goes away.
    const icu::UnicodeString* names = dates.getAmPmStrings(count);
    data.Morning = Utf8(names[0]);
    data.Afternoon = Utf8(names[1]);
    names = dates.getWeekdays(count);
    CopyNames(names, count, data.Days);
    names = dates.getMonths(count);
    CopyNames(names, count, data.Months);
    return culture;
}

// Built as US English on first use and later assigned in place: a reference from
// Culture::Current() stays valid across SetCurrent, but its contents change.
CurrentCulture& TheCurrent() {
    static CurrentCulture current = Make(icu::Locale::getUS(), "en-US");
    return current;
}

using MapCase = void (*)(const char* locale, uint32_t options, icu::StringPiece source, icu::ByteSink& sink,
                         icu::Edits* edits, UErrorCode& status);

// The sink appends to the result, whose length may differ from the input's: "ß" becomes "SS" in
// upper case.
std::string WithCase(MapCase map, const icu::Locale& locale, std::string_view text) {
    std::string result;
    icu::StringByteSink sink(&result);
    UErrorCode status = U_ZERO_ERROR;
    map(locale.getName(), 0, icu::StringPiece(text.data(), static_cast<int32_t>(text.size())), sink, nullptr, status);
    return result;
}

}  // namespace

const Culture& Culture::Invariant() {
    static const Culture culture;
    return culture;
}

const Culture& Culture::Current() { return TheCurrent().Data; }

// Canonical form lets "en-US" match ICU's en_US. The name is stored as the caller spelled it.
bool Culture::SetCurrent(std::string_view name) {
    const icu::Locale wanted = icu::Locale::createCanonical(std::string(name).c_str());
    int32_t count = 0;
    const icu::Locale* known = icu::Locale::getAvailableLocales(count);
    for (int32_t i = 0; i < count; ++i) {
        if (known[i] != wanted) continue;
        TheCurrent() = Make(wanted, name);
        return true;
    }
    return false;
}

// By root rules "i" becomes "I" even when the display language is Turkish; ToUpperLocal would then
// give a dotted capital.
std::string ToUpper(std::string_view text) { return WithCase(icu::CaseMap::utf8ToUpper, icu::Locale::getRoot(), text); }

std::string ToLower(std::string_view text) { return WithCase(icu::CaseMap::utf8ToLower, icu::Locale::getRoot(), text); }

std::string ToUpperLocal(std::string_view text) {
    return WithCase(icu::CaseMap::utf8ToUpper, TheCurrent().Locale, text);
}

std::string ToLowerLocal(std::string_view text) {
    return WithCase(icu::CaseMap::utf8ToLower, TheCurrent().Locale, text);
}

// Equal bytes skip both mappings. Only lower case is compared, so "STRASSE" and "Straße" stay
// different.
bool EqualIgnoringCase(std::string_view a, std::string_view b) { return a == b || ToLower(a) == ToLower(b); }

// Negative, zero or positive, as `a` sorts before, level with or after `b` by the current
// collator, not by byte values.
int CompareLocal(std::string_view a, std::string_view b) {
    const icu::StringPiece left(a.data(), static_cast<int32_t>(a.size()));
    const icu::StringPiece right(b.data(), static_cast<int32_t>(b.size()));
    UErrorCode status = U_ZERO_ERROR;
    return TheCurrent().Order->compareUTF8(left, right, status);
}

}  // namespace Engine
