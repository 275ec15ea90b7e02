/*
 * Serves asset files from a map of paths to texts, so that tests and benchmarks need no folder on
 * a disk.
 */
#pragma once

#include <map>

#include "engine/assets/asset_error.h"
#include "engine/assets/asset_store.h"

namespace Engine {

/// Files written by a test.
class MemoryStore final : public AssetStore {
public:
    explicit MemoryStore(std::map<std::string, std::string> files) : files_(std::move(files)) {
        for (const auto& [path, text] : files_) AddFile(path);
    }

    template <class T>
    T* Load(std::string_view reference) {
        return static_cast<T*>(Find(reference, TargetClassOf<T>).Pointer);
    }
    /// What is wrong with a file; empty when nothing.
    std::vector<std::string> MistakesIn(std::string_view id) {
        try {
            // Load throws the mistakes of a file as an AssetError, so loading it as a plain
            // Referable is enough to collect them.
            Load<Referable>(id);
            return {};
        } catch (const AssetError& error) {
            return error.Mistakes;
        }
    }

    std::string Read(const std::string& path) const override { return files_.at(path); }

private:
    const std::map<std::string, std::string> files_;
};

}  // namespace Engine
