#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

#include "engine/core/require.h"

namespace Engine {

class Referable;

/// Loads what a reference leads to when it is first used.
class LateTarget {
public:
    struct Result {
        Referable* Target = nullptr;  // null when it cannot be had
        void* Pointer = nullptr;      // the same as what the reference points to
    };
    virtual ~LateTarget() = default;
    virtual Result Find() = 0;
};

namespace Detail {
struct Handle {
    Referable* Target;  // null once the target expired, and for a late one
    uint32_t Count;
    std::unique_ptr<LateTarget> Late;
    // What the late target turned out to be, for the copies that have not asked yet.
    bool Searched = false;
    Handle* Found = nullptr;
    void* Pointer = nullptr;
};
void Free(Handle* handle);
inline void Acquire(Handle* handle) {
    if (handle) ++handle->Count;
}
inline void Release(Handle* handle) {
    if (handle && --handle->Count == 0) Free(handle);
}
}  // namespace Detail

/// What a `Ref` can point to: scene objects, components, assets. Main thread only.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}  // a copy is another object, with handles of its own
    Referable& operator=(const Referable&) { return *this; }
    virtual ~Referable() {
        if (handle_) handle_->Target = nullptr;
        Detail::Release(handle_);
    }

    bool IsExpired() const { return handle_ && !handle_->Target; }
    /// Whether any `Ref` leads here.
    bool IsReferred() const { return handle_ && handle_->Count > 1; }

protected:
    /// From now on every handle to this object reads none, also those made later.
    void Expire() { HandleOf(*this)->Target = nullptr; }

private:
    friend class AnyRef;

    static Detail::Handle* HandleOf(const Referable& target) {
        return target.handle_ ? target.handle_ : MakeHandle(target);
    }
    static Detail::Handle* MakeHandle(const Referable& target);

    mutable Detail::Handle* handle_ = nullptr;
};

/// What all references share, whatever they lead to.
class AnyRef {
public:
    AnyRef() = default;
    AnyRef(const AnyRef& other) : pointer_(other.pointer_), handle_(other.handle_) { Detail::Acquire(handle_); }
    AnyRef(AnyRef&& other) noexcept
        : pointer_(std::exchange(other.pointer_, nullptr)), handle_(std::exchange(other.handle_, nullptr)) {}
    AnyRef& operator=(AnyRef other) noexcept {
        std::swap(pointer_, other.pointer_);
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~AnyRef() { Detail::Release(handle_); }

    /// Nobody has asked for its target yet.
    bool IsLate() const { return handle_ && handle_->Late; }
    /// Led somewhere once, whether or not that still lives.
    bool WasSet() const { return handle_; }
    explicit operator bool() const { return Pointer() != nullptr; }

    /// Stable for the life of the handle; equal for all handles to one object.
    const void* Identity() const {
        if (IsLate()) Load();
        return handle_;
    }

protected:
    friend class ReferenceType;

    // For an empty reference. The pointer leads to the target as the class that the reference names.
    void Lead(const Referable& target, const void* pointer) {
        pointer_ = const_cast<void*>(pointer);
        handle_ = Referable::HandleOf(target);
        Detail::Acquire(handle_);
    }
    void Lead(std::unique_ptr<LateTarget> target);

    void* Pointer() const {
        if (!handle_) return nullptr;
        if (handle_->Target) return pointer_;
        return handle_->Late ? Load() : nullptr;
    }

private:
    /// From now on the handle is the one of the target.
    void* Load() const;

    mutable void* pointer_ = nullptr;
    mutable Detail::Handle* handle_ = nullptr;
};

/// A handle that reads as none from the moment its object is destroyed. It keeps its identity for comparing and
/// hashing, also after that. T may be incomplete where handles are only kept, and may be an interface.
template <class T>
class Ref : public AnyRef {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) {
        if (!target) return;
        if constexpr (std::is_base_of_v<Referable, T>) {
            Lead(*target, target);
        } else {
            Lead(dynamic_cast<const Referable&>(*target), target);  // an interface of a component
        }
    }
    template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(U* target) {
        if (target) Lead(*target, static_cast<T*>(target));
    }
    template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& other) : Ref(other.Get()) {}

    static Ref Late(std::unique_ptr<LateTarget> target) {
        Ref ref;
        ref.Lead(std::move(target));
        return ref;
    }

    T* Get() const { return static_cast<T*>(Pointer()); }
    /// Both throw a `NullReferenceError` when there is none.
    T* operator->() const {
        T* target = Get();
        if (!target) FailNullReference();
        return target;
    }
    T& operator*() const { return *operator->(); }

    bool operator==(const Ref& other) const { return Identity() == other.Identity(); }
    /// True for an empty handle and for one whose object was destroyed.
    bool operator==(std::nullptr_t) const { return Get() == nullptr; }
    bool operator==(const T* other) const { return Get() == other; }
};

}  // namespace Engine

template <class T>
struct std::hash<Engine::Ref<T>> {
    size_t operator()(const Engine::Ref<T>& ref) const { return std::hash<const void*>()(ref.Identity()); }
};
