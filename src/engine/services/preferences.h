#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {

/// What a device remembers between two runs: numbers and texts by key. Main thread only.
class Preferences {
public:
    /// Reads the file and from then on keeps it. Until a file is opened, everything lives in memory only.
    static void Open(const std::string& path);
    /// Forgets the file and all values.
    static void Close();

    // The fallback also answers for a value of another kind.
    static int32_t GetInt(std::string_view key, int32_t fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static std::string GetText(std::string_view key, std::string_view fallback = {});

    static void Set(std::string_view key, int32_t value);
    static void Set(std::string_view key, float value);
    static void Set(std::string_view key, std::string_view value);
    static void Set(std::string_view key, const char* value) { Set(key, std::string_view(value)); }
    static void Remove(std::string_view key);

    /// Writes the file if something changed. It is replaced in one step, so that a crash leaves the old or the new one,
    /// and only its owner can read it. Call it before the program ends, too.
    static void Flush();
};

}  // namespace Engine
