#include "engine/render/light.h"

#include "engine/core/field_table.h"

namespace Engine {

namespace {
const Register<Light> registered;
}

}  // namespace Engine
