#pragma once

namespace Engine {

class Collider;

/// Finds out after each fixed step which colliders touch, and tells their objects.
class Contacts {
public:
    static void Step();
    /// For a collider that is being destroyed: whoever touches it hears of the end while it can still be read.
    static void End(Collider& collider);
};

bool IsController(const Collider& collider);
/// Whether both belong to one thing: they stand on the same object or below the same body.
bool IsSameBody(const Collider& a, const Collider& b);

}  // namespace Engine
