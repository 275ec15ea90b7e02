#pragma once

#include <array>
#include <string>
#include <string_view>

namespace Engine {

/// How a language writes numbers, dates and times. The default is the invariant culture, in which logs and stored texts
/// are written.
struct Culture {
    std::string Name;  // "en-US"
    std::string DecimalSeparator = ".", GroupSeparator = ",", Infinity = "Infinity";
    std::string ShortDate = "MM/dd/yyyy", LongDate = "dddd, dd MMMM yyyy", ShortTime = "HH:mm", LongTime = "HH:mm:ss";
    std::string Morning = "AM", Afternoon = "PM";
    /// Players read three decimals at most, machines all of them.
    bool RoundsNumbers = false;
    std::array<std::string, 7> Days = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    std::array<std::string, 12> Months = {"January", "February", "March",     "April",   "May",      "June",
                                          "July",    "August",   "September", "October", "November", "December"};

    static const Culture& Invariant();
    /// The one of the display language, for the whole process; used on the main thread only.
    static const Culture& Current();
    /// False when the culture is not known; then nothing changes.
    static bool SetCurrent(std::string_view name);
};

}  // namespace Engine
