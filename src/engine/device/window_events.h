#pragma once

struct SDL_Window;

namespace Engine {

/// Hands on what has happened to the window since the last call.
void ReadWindowEvents(SDL_Window* window);

/// Until the window loses it: some displays never tell.
bool HasFocus();

}  // namespace Engine
