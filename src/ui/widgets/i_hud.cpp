/*
 * Finds the HUD of the scene through the shared singleton helpers; `Current` builds on `Find`.
 */
#include "ui/widgets/i_hud.h"

#include "ui/widgets/scene_singleton.h"

namespace Vornholt::UI {

IHud* IHud::Find() { return FindSceneSingleton<IHud>("HudManager"); }

IHud& IHud::Current() { return RequireSceneSingleton(Find(), "No HudManager found"); }

}  // namespace Vornholt::UI
