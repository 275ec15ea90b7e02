#pragma once

namespace Engine {

/// For servers: lets the process open as many files and connections as the system allows it.
void RaiseDescriptorLimit();

}  // namespace Engine
