#pragma once

namespace Engine {

/// Makes heard what `AudibleWorld` tells of. Without a sound device there is silence and nothing else changes.
class Sound {
public:
    static void Open();
    static void Close();
};

}  // namespace Engine
