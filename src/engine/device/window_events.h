#pragma once

struct SDL_Window;
union SDL_Event;

namespace Engine {

/// Hands on what has happened to the window since the last call.
void ReadWindowEvents(SDL_Window* window);
/// Hands on a single event.
void ReadWindowEvent(SDL_Window* window, const SDL_Event& event);

/// Looks what stands on the keys. Another layout comes as an event.
void ReadKeyLabels();

/// Until the window loses it: some displays never tell.
bool HasFocus();
/// Whether anything has happened to the window since the last call: a part of its picture may then be gone.
bool HasLostPicture();

}  // namespace Engine
