/*
 * Keeps typed values by key in one store for the process, read from a JSON file and written back
 * on demand. Getters and setters touch only the map in memory; a real change raises a flag, and
 * Flush writes the whole map when the flag is set and a path is known. Open begins with an empty
 * store, so changes that were not flushed before it are gone.
 */
#include "engine/services/preferences.h"

#include <cerrno>
#include <cstring>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <variant>

#include "engine/core/log.h"
#include "engine/services/private_file.h"

namespace Engine {

namespace {

using Preference = std::variant<int32_t, float, std::string>;

const Logger preferencesLog = Logger::Get("Preferences");

struct Store {
    std::string Path;
    std::map<std::string, Preference, std::less<>> Values;
    bool Changed = false;
};

Store& TheStore() {
    static Store store;
    return store;
}

template <class T>
T Get(std::string_view key, T fallback) {
    const auto& values = TheStore().Values;
    const auto found = values.find(key);
    // A value of another kind gives null here, so a stored integer 1 read as a float yields the
    // fallback, not 1.0.
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : fallback;
}

void Change(std::string_view key, Preference value) {
    Store& store = TheStore();
    // A new key starts as the integer 0. Without isNew, a first Set of 0 would look like no change
    // and never reach the file.
    const auto [place, isNew] = store.Values.try_emplace(std::string(key));
    if (!isNew && place->second == value) return;
    place->second = std::move(value);
    store.Changed = true;
}

/// Integers, floats and texts differ in the file as well: 1, 1.0, "1".
void ReadStore(Store& store) {
    std::ifstream file(store.Path);
    if (!file) return;
    const auto json = nlohmann::json::parse(file, nullptr, false);
    if (!json.is_object()) {
        preferencesLog.Error("The preferences in " + store.Path + " are damaged and start anew.");
        return;
    }
    for (const auto& [key, value] : json.items()) {
        if (value.is_string()) store.Values[key] = value.get<std::string>();
        if (value.is_number_integer()) store.Values[key] = value.get<int32_t>();
        if (value.is_number_float()) store.Values[key] = value.get<float>();
    }
}

}  // namespace

void Preferences::Open(const std::string& path) {
    Close();
    TheStore().Path = path;
    ReadStore(TheStore());
}

// The path goes with the values, so Flush writes nothing until the next Open.
void Preferences::Close() { TheStore() = {}; }

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) { return Get(key, fallback); }
float Preferences::GetFloat(std::string_view key, float fallback) { return Get(key, fallback); }
std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
    return Get(key, std::string(fallback));
}

void Preferences::Set(std::string_view key, int32_t value) { Change(key, value); }
void Preferences::Set(std::string_view key, float value) { Change(key, value); }
void Preferences::Set(std::string_view key, std::string_view value) { Change(key, std::string(value)); }

void Preferences::Remove(std::string_view key) {
    if (TheStore().Values.erase(std::string(key)) > 0) TheStore().Changed = true;
}

void Preferences::Flush() {
    Store& store = TheStore();
    if (!store.Changed || store.Path.empty()) return;

    nlohmann::json json = nlohmann::json::object();
    for (const auto& [key, value] : store.Values) std::visit([&](const auto& v) { json[key] = v; }, value);
    // Texts that are not valid UTF-8 would make dump throw; their bad bytes are replaced instead.
    const std::string text = json.dump(2, ' ', false, nlohmann::json::error_handler_t::replace);

    // After a failure the flag stays up, so the next Flush tries again.
    store.Changed = !ReplacePrivateFile(store.Path, text);
    if (store.Changed)
        preferencesLog.Error("The preferences cannot be written to " + store.Path + ": " + std::strerror(errno));
}

}  // namespace Engine
