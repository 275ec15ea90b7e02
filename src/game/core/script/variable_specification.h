#pragma once

#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "engine/core/value_type.h"
#include "engine/math/color.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "game/core/script/variable_container.h"
#include "game/core/script/variable_context.h"
#include "game/core/script/variable_storage.h"

namespace Engine {
template <class V>
const ValueType& ValueTypeOf();  // field_table.h
}

namespace Vornholt::Game::Core {

class ScriptTask;
class SkillTaskContext;
template <class T>
struct GenericVariableSpecification;

/// A field of a record that leads to a variable: `Variable<float> Damage;`. In a file it takes the id of a variable, a
/// record that computes the value, or the value itself: `Damage="#damage"`, `Damage="120"`.
///
/// T is the type of its value. For what has an identity name the class: a `Variable<IMapObject>` holds a
/// `std::shared_ptr<IMapObject>`, a `Variable<const SkillSpecification>` a `Ref` to that record.
template <class T>
using Variable = Ref<const GenericVariableSpecification<T>>;

namespace Detail {
template <class T>
struct ValueOf {
    using Type = T;
};
template <class T>
requires std::is_polymorphic_v<T>
struct ValueOf<T> {
    using Type = std::conditional_t<std::is_base_of_v<Engine::Referable, T>, Ref<T>, std::shared_ptr<T>>;
};
}  // namespace Detail
template <class T>
using ValueOf = typename Detail::ValueOf<T>::Type;

/// Who asks for a variable: a task, or nobody, within a context.
struct Asker {
    ScriptTask* Task;
    SkillTaskContext& Context;
};

/// Thrown by an operator whose record leaves out a variable that it reads. `GetBase` names record and field.
struct MissingInput : std::logic_error {
    explicit MissingInput(const void* field) : logic_error("an input of an operator is not set"), Field(field) {}
    const void* Field;
};

/// Declares a variable. The record itself is its identity: a scope keeps its value under this address.
struct VariableSpecification : Asset {
    using Container = VariableStorage::Container;

    VariableContext Context = VariableContext::Task;
    /// Holds what remembers the variable when its scope is `Custom`.
    Variable<IVariableContext> CustomVariableContext;

    /// The container that the scope leads to, a new one at the first call. Only links override the scope.
    virtual const Container& GetBase(const Asker& asker, std::optional<VariableContext> overrideContext,
                                     IVariableContext* overrideCustomVariableContext) const;
    const Container& GetBase(const Asker& asker) const { return GetBase(asker, {}, nullptr); }

    static void Fields(auto&& f) {
        f(Member<&VariableSpecification::Context>);
        f(Member<&VariableSpecification::CustomVariableContext>);
    }

protected:
    /// For a scope that has no container yet. Containers of other variables that it needs are taken now and
    /// kept, wherever they live.
    virtual Container CreateContainer(const Asker&, VariableContext /*scope*/) const { throw NotSupportedError(); }

    /// For links: the container of another variable in the scope of this one.
    const Container& GetThrough(const VariableSpecification* source, const Asker& asker) const;
};

template <class T>
struct GenericVariableSpecification : VariableSpecification {
    using Value = ValueOf<T>;
    /// Whether a file can tell the value.
    static constexpr bool IsAuthored = !requires(Value value) { value.use_count(); };

    Value initialValue{};

    IGenericVariableContainer<Value>& Get(const Asker& asker) const {
        return static_cast<IGenericVariableContainer<Value>&>(*GetBase(asker));
    }
    /// Like `Get`, for a caller that keeps the container.
    std::shared_ptr<IGenericVariableContainer<Value>> Share(const Asker& asker) const {
        return std::static_pointer_cast<IGenericVariableContainer<Value>>(GetBase(asker));
    }

    static void Fields(auto&& f) {
        f(Extends<GenericVariableSpecification, VariableSpecification>);
        if constexpr (IsAuthored) f(Member<&GenericVariableSpecification::initialValue>);
    }
    /// For the asset reader: the record of a value that stands in a file in place of a variable's name.
    static Asset* MakeFrom(std::string_view text);

protected:
    Container CreateContainer(const Asker&, VariableContext) const override {
        return std::make_shared<GenericVariableContainer<Value>>(initialValue);
    }
};

/// What a value in a file becomes: the same in every scope, and read-only.
template <class T>
struct ConstantVariableSpecification final : GenericVariableSpecification<T> {
    using Container = VariableSpecification::Container;

    explicit ConstantVariableSpecification(ValueOf<T> value)
        : container_(Computed<ValueOf<T>>([value = std::move(value)] { return value; })) {}

    const Container& GetBase(const Asker&, std::optional<VariableContext>, IVariableContext*) const override {
        return container_;
    }

private:
    const Container container_;
};

template <class T>
Asset* GenericVariableSpecification<T>::MakeFrom([[maybe_unused]] std::string_view text) {
    if constexpr (IsAuthored) {
        Value value{};
        if (Engine::ValueTypeOf<Value>().Parse(text, &value))
            return new ConstantVariableSpecification<T>(std::move(value));
    }
    return nullptr;
}

// What nearly every file with tasks uses is compiled once, in variables.cpp.
extern template struct GenericVariableSpecification<bool>;
extern template struct GenericVariableSpecification<int32_t>;
extern template struct GenericVariableSpecification<float>;
extern template struct GenericVariableSpecification<Vector3>;
extern template struct GenericVariableSpecification<std::optional<Vector3>>;
extern template struct GenericVariableSpecification<Quaternion>;

}  // namespace Vornholt::Game::Core
