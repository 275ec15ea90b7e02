#pragma once

namespace Engine {

class Collider;

/// Finds out after each fixed step which colliders touch, and tells their objects.
class Contacts {
public:
    static void Step();
    /// For a collider that is switched off: whatever it touches ends with the next step, though it may be on again by
    /// then, as pooled ones are.
    static void Interrupt(const Collider& collider);
    /// For a collider that is being destroyed: what touches it hears of the end while it can still be read.
    static void End(const Collider& collider);
};

bool IsController(const Collider& collider);
/// Whether both belong to one thing: they stand on the same object or below the same body.
bool IsSameBody(const Collider& a, const Collider& b);

}  // namespace Engine
