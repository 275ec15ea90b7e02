#pragma once

#include <vector>

#include "engine/render/draw_list.h"

namespace Engine {

/// Draws every `TextMesh`. Lists of texts that have not changed stay as they are.
void ShowWorldTexts(std::vector<const DrawList*>& shown);

}  // namespace Engine
