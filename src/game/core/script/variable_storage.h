#pragma once

#include <memory>
#include <unordered_map>

#include "game/core/script/match_scripts.h"

namespace Vornholt::Game::Core {

struct IVariableContainer;

/// The variables of one scope: for each variable, under its specification, the container with its value.
/// Others may keep something under an address of their own.
class VariableStorage final : public MatchScripts::Member {
public:
    using Container = std::shared_ptr<IVariableContainer>;

    /// Null when there is none. Stays where it is until the match ends.
    const Container* Find(const void* key) const {
        const auto found = containers_.find(key);
        return found == containers_.end() ? nullptr : &found->second;
    }
    const Container& Add(const void* key, Container container, MatchScripts& scripts);
    bool Empty() const { return containers_.empty(); }

private:
    void Clear() override;

    std::unordered_map<const void*, Container> containers_;
};

}  // namespace Vornholt::Game::Core
