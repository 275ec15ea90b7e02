#pragma once

#include <memory>
#include <string>

#include "engine/core/ref.h"

namespace Engine {

/// A record, material, animation set or whatever else is authored below assets/. It belongs to the file that holds it,
/// is shared by `Ref` and compared by identity, never copied; after loading it stays as it is.
struct Asset : Referable {
    /// "GameData/Skills/Recall", or with a part of the file "GameData/Skills/Recall#channel"; its name in logs.
    std::string AssetName;

    /// After the file's fields and references are set.
    virtual void OnLoaded() {}
};

/// A plain record inside a component or asset, copied with its owner.
template <class T>
using Owned = std::unique_ptr<T>;

}  // namespace Engine
