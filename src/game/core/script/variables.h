#pragma once

#include "game/core/script/variable_specification.h"

namespace Vornholt::Game::Core {

struct SkillSpecification;

/// A text that may be absent.
using Text = std::optional<std::string>;
/// Shared, so that reading one copies nothing; writers put in another one. May be absent.
using FloatList = std::shared_ptr<const std::vector<float>>;

struct FloatListVariableSpecification final : GenericVariableSpecification<FloatList> {
    FloatListVariableSpecification() { SetNumbers({}); }

    const std::vector<float>& Numbers() const { return *initialValue; }
    void SetNumbers(const std::vector<float>& numbers) {
        initialValue = std::make_shared<const std::vector<float>>(numbers);
    }

    static void Fields(auto&& f) {
        f(Extends<FloatListVariableSpecification, GenericVariableSpecification<FloatList>>);
        f("initialValue", &FloatListVariableSpecification::Numbers, &FloatListVariableSpecification::SetNumbers);
    }
};

/// Stands for another variable, but in a scope of its own. In a chain of links the one next to the variable decides.
template <class T>
struct VariableLink final : GenericVariableSpecification<T> {
    using Container = VariableSpecification::Container;

    Variable<T> SourceVariableSpecification;

    const Container& GetBase(const Asker& asker, std::optional<VariableContext>, IVariableContext*) const override {
        return this->GetThrough(SourceVariableSpecification.Get(), asker);
    }

    static void Fields(auto&& f) {
        f(Extends<VariableLink, GenericVariableSpecification<T>>);
        f(Member<&VariableLink::SourceVariableSpecification>);
    }
};

}  // namespace Vornholt::Game::Core
