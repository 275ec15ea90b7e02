#pragma once

#include <cstddef>
#include <stdexcept>
#include <utility>

// Checked access to what may be absent. The failure is an exception, which the nearest barrier logs, never a crash.
namespace Engine {

struct NullReferenceError : std::logic_error {
    using logic_error::logic_error;
};

[[noreturn, gnu::cold]] void FailNullReference();
[[noreturn, gnu::cold]] void FailIndex(long long index, size_t size);

/// What a pointer, a smart pointer or an optional holds: `Require(unit.Owner()).Name`.
template <class Pointer>
decltype(auto) Require(Pointer&& pointer) {
    if (!pointer) FailNullReference();
    return *std::forward<Pointer>(pointer);
}

/// An element of a vector or an array, by an index that may be negative or too large.
template <class List, class Index>
decltype(auto) At(List&& list, Index index) {
    if (static_cast<size_t>(index) >= std::size(list)) FailIndex(static_cast<long long>(index), std::size(list));
    return list[static_cast<size_t>(index)];
}

}  // namespace Engine
