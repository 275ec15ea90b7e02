#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/asset.h"

namespace Engine {

class AssetStore;
class SceneObject;
struct TargetClass;

/// What an authored file became, and the owner of it.
struct LoadedFile {
    Referable* Main = nullptr;                    // the record or the template that the file is about
    std::vector<std::unique_ptr<Asset>> Records;  // all that are referred to, not owned by others
    std::vector<SceneObject*> Templates;          // their roots
    std::unordered_map<std::string, Referable*> Ids;

    LoadedFile() = default;
    LoadedFile(LoadedFile&&) = default;
    ~LoadedFile();
};

/// Makes the objects that a file describes. `file` holds them already when their `OnLoaded` is called, since that may
/// lead back to them. Throws an `AssetError` with all mistakes and leaves nothing behind.
///
/// References to other files are checked for a file of that name; what they lead to is loaded at the first use.
void ReadAsset(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file);

/// Reads a scene; answers its root objects, which are in no scene yet.
std::vector<SceneObject*> ReadScene(AssetStore& store, std::string_view id, std::unique_ptr<LoadedFile>& file);

/// Reads a file of any kind and follows its references at once, which finds also what is missing behind them or of
/// another class. Keeps nothing.
void CheckFile(AssetStore& store, std::string_view id);

/// Follows "turret/muzzle" from an object down; the last name may be that of a component's class.
Referable* FindPart(Referable* whole, std::string_view path);

/// The object itself, or the first of its components that is of the class wanted.
LateTarget::Result Fitting(Referable* found, const TargetClass& wanted);

}  // namespace Engine
