#pragma once

#include "engine/core/fields.h"

// The engine's names that game code uses in every other line, so that it can say `Ref` and `Vector3`.
namespace Engine {
template <class T>
class Ref;
struct Vector2;
struct Vector3;
struct Quaternion;
struct Color;
struct Curve;
struct Gradient;
class SceneObject;
class Component;
struct Asset;
class Logger;
}  // namespace Engine

namespace Vornholt {
using Engine::Asset;
using Engine::Color;
using Engine::Component;
using Engine::Curve;
using Engine::Extends;
using Engine::Gradient;
using Engine::Logger;
using Engine::Member;
using Engine::Quaternion;
using Engine::Ref;
using Engine::SceneObject;
using Engine::Vector2;
using Engine::Vector3;
}  // namespace Vornholt
