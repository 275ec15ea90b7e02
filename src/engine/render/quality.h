#pragma once

#include <string_view>

namespace Engine {

/// How much the pictures may cost. Levels are counted from 0 to 8; 6 is the server's, 7 and 8 are the client's.
class Quality {
public:
    static constexpr int Levels = 9;

    static int Level();
    /// Other numbers are clamped.
    static void SetLevel(int level);
    static std::string_view Name(int level);
};

}  // namespace Engine
