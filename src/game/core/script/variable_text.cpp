/*
 * Writes plain values as text: numbers and booleans through the engine's `ToText`, strings
 * unchanged, and vectors, rotations and colours as their components in brackets.
 */
#include "game/core/script/variable_text.h"

#include "engine/core/text.h"
#include "engine/math/color.h"
#include "engine/math/quaternion.h"
#include "engine/math/vector.h"

namespace Vornholt::Game::Core {

std::string VariableText(bool value) { return Engine::ToText(value); }
std::string VariableText(int32_t value) { return Engine::ToText(value); }
std::string VariableText(uint32_t value) { return Engine::ToText(value); }
std::string VariableText(float value) { return Engine::ToText(value); }
std::string VariableText(const std::string& value) { return value; }

std::string VariableText(const Vector3& value) { return Engine::Format("({0}, {1}, {2})", value.X, value.Y, value.Z); }
// The components as they are stored, not angles: a rotation that turns nothing has 0, 0, 0 and a W
// of 1.
std::string VariableText(const Quaternion& value) {
    return Engine::Format("({0}, {1}, {2}, {3})", value.X, value.Y, value.Z, value.W);
}
std::string VariableText(const Color& value) {
    return Engine::Format("({0}, {1}, {2}, {3})", value.R, value.G, value.B, value.A);
}

}  // namespace Vornholt::Game::Core
