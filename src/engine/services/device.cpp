/*
 * Gathers what the system tells about the machine, the user and the start of the process into one
 * Device. The first call of Device::Current fills it through ReadDevice; later calls return the
 * same object, with whatever callers have changed in it. A text file that cannot be opened yields
 * an empty text, not an error.
 */
#include "engine/services/device.h"

#include <pwd.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <functional>
#include <iterator>
#include <sstream>
#include <thread>

#include "engine/assets/resources.h"
#include "engine/core/text.h"

namespace Engine {

namespace {

std::string FirstLine(const char* path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

/// What follows "name" and the separators in a file of such lines.
std::string ValueIn(const char* path, std::string_view name) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(name)) continue;
        // From PRETTY_NAME="Some Linux" this leaves Some Linux, and from "model name : Some CPU"
        // it leaves Some CPU. If nothing but separators follows the name, the result is empty.
        const size_t begin = line.find_first_not_of(" \t:=\"", name.size());
        const size_t end = line.find_last_not_of(" \t\"");
        return begin == line.npos ? "" : line.substr(begin, end + 1 - begin);
    }
    return {};
}

// A variable that is set but empty counts as unset, so the fallback applies to it too.
std::string Environment(const char* name, std::string fallback = {}) {
    const char* value = std::getenv(name);
    return value && *value ? value : std::move(fallback);
}

SystemLanguage LanguageOf(std::string_view locale) {
    using enum SystemLanguage;
    // Chinese is told apart by region, which the table below ignores: "zh_TW.UTF-8" is
    // traditional, "zh_SG" plain Chinese.
    if (locale.starts_with("zh"))
        return locale.starts_with("zh_CN")                                  ? ChineseSimplified
               : locale.starts_with("zh_TW") || locale.starts_with("zh_HK") ? ChineseTraditional
                                                                            : Chinese;
    constexpr std::pair<std::string_view, SystemLanguage> languages[] = {
        {"af", Afrikaans},     {"ar", Arabic},    {"be", Belarusian},    {"bg", Bulgarian}, {"ca", Catalan},
        {"cs", Czech},         {"da", Danish},    {"de", German},        {"el", Greek},     {"en", English},
        {"es", Spanish},       {"et", Estonian},  {"eu", Basque},        {"fi", Finnish},   {"fo", Faroese},
        {"fr", French},        {"he", Hebrew},    {"hr", SerboCroatian}, {"hu", Hungarian}, {"id", Indonesian},
        {"is", Icelandic},     {"it", Italian},   {"ja", Japanese},      {"ko", Korean},    {"lt", Lithuanian},
        {"lv", Latvian},       {"nb", Norwegian}, {"nl", Dutch},         {"nn", Norwegian}, {"pl", Polish},
        {"pt", Portuguese},    {"ro", Romanian},  {"ru", Russian},       {"sk", Slovak},    {"sl", Slovenian},
        {"sr", SerboCroatian}, {"sv", Swedish},   {"th", Thai},          {"tr", Turkish},   {"uk", Ukrainian},
        {"vi", Vietnamese}};
    // Compares the part before the region, encoding or modifier: "de_AT.UTF-8" becomes "de". A
    // locale such as "C" matches no entry.
    for (const auto& [code, language] : languages)
        if (locale.substr(0, locale.find_first_of("_.@")) == code) return language;
    return Unknown;
}

Device ReadDevice() {
    Device device;
    // The outermost variable that is set wins: LC_ALL, then LC_MESSAGES, then LANG.
    device.Language = LanguageOf(Environment("LC_ALL", Environment("LC_MESSAGES", Environment("LANG"))));

    utsname kernel{};
    uname(&kernel);
    device.HostName = kernel.nodename;
    // Null when the user id has no entry, so both uses below have a fallback. The entry belongs to
    // the C library, and a later lookup may overwrite it.
    const passwd* user = getpwuid(getuid());
    device.UserName = user ? user->pw_name : Environment("USER");

    SystemInfo& system = device.System;
    system.deviceName = device.HostName;
    system.deviceModel = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    // Without a product name the architecture stands in, such as "x86_64".
    if (system.deviceModel.empty()) system.deviceModel = kernel.machine;
    // The machine's id is confidential, a number made from it is not.
    system.deviceUniqueIdentifier =
        Format("{0:x16}", std::hash<std::string>()("vornholt" + FirstLine("/etc/machine-id")));
    system.operatingSystem =
        Format("{0} {1} {2}", kernel.sysname, kernel.release, ValueIn("/etc/os-release", "PRETTY_NAME"));
    system.processorCount = static_cast<int32_t>(std::thread::hardware_concurrency());
    system.processorType = ValueIn("/proc/cpuinfo", "model name");
    // Pages times bytes per page, in megabytes: 4194304 pages of 4096 bytes make 16384.
    system.systemMemorySize = static_cast<int32_t>(sysconf(_SC_PHYS_PAGES) * sysconf(_SC_PAGESIZE) / (1024 * 1024));

    std::ifstream commandLine("/proc/self/cmdline");
    // The kernel ends the arguments with zero bytes, so those with spaces or line breaks stay
    // whole.
    for (std::string argument; std::getline(commandLine, argument, '\0');) device.Arguments.push_back(argument);
    // XDG_DATA_HOME comes first, then .local/share in the home folder, which is HOME, else the one
    // in the user's entry, else the current folder.
    device.PersistentDataFolder =
        Environment("XDG_DATA_HOME", Environment("HOME", user ? user->pw_dir : ".") + "/.local/share") + "/vornholt";
    device.ShippedFilesFolder = Resources::Folder();
    return device;
}

}  // namespace

Device& Device::Current() {
    static Device device = ReadDevice();
    return device;
}

}  // namespace Engine
