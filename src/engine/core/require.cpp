/*
 * Turns failed checks into exceptions: an absent object gives `NullReferenceError`, a bad index
 * `std::out_of_range` with index and size.
 */
#include "engine/core/require.h"

#include <string>

namespace Engine {

void FailNullReference() {
    throw NullReferenceError("null reference: an object that is needed is absent or destroyed");
}

void FailIndex(long long index, size_t size) {
    throw std::out_of_range("index " + std::to_string(index) + " is outside a list of " + std::to_string(size));
}

}  // namespace Engine
