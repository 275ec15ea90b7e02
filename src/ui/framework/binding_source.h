#pragma once

#include <concepts>
#include <memory>
#include <string_view>

#include "client/context/generic_view_model.h"
#include "engine/core/value_type.h"

namespace Vornholt::UI {

/// An object whose fields bindings read by name: as a rule a view model, but also a record or a component. It keeps
/// what is shared alive.
class BindingSource {
public:
    BindingSource() = default;
    BindingSource(std::nullptr_t) {}
    explicit BindingSource(const Engine::Referable* object);
    template <std::derived_from<Engine::Referable> T>
    BindingSource(const std::shared_ptr<T>& object) : BindingSource(object.get()) {
        owner_ = object;
    }
    /// What a field of a pointer or reference type leads to; absent for other types.
    BindingSource(const Engine::ValueType& type, const void* value);

    explicit operator bool() const { return record_.Record && (!isReferable_ || referable_); }
    bool operator==(const BindingSource& other) const { return Record().Record == other.Record().Record; }

    /// Null when it is absent or of another class.
    template <class T>
    T* As() const {
        return dynamic_cast<T*>(referable_.Get());
    }
    template <class T>
    std::shared_ptr<T> Shared() const {
        T* object = As<T>();
        return object ? std::shared_ptr<T>(owner_, object) : nullptr;
    }

    /// Empty when it is absent; without fields when its class is not registered.
    Engine::RecordView Record() const { return *this ? record_ : Engine::RecordView(); }

private:
    Engine::RecordView record_;
    Ref<Engine::Referable> referable_;
    bool isReferable_ = false;
    std::shared_ptr<const void> owner_;
};

}  // namespace Vornholt::UI
