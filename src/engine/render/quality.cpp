/*
 * Keeps one quality level for the whole program; 12 is stored as 8, and -1 as 0.
 */
#include "engine/render/quality.h"

#include <algorithm>

namespace Engine {

namespace {
constexpr std::string_view names[Quality::Levels] = {"Minimal", "Low",    "Medium",        "High",           "VeryHigh",
                                                     "Highest", "Server", "ClientFastest", "ClientFantastic"};
int level = 7;
}  // namespace

int Quality::Level() { return level; }

void Quality::SetLevel(int newLevel) { level = std::clamp(newLevel, 0, Levels - 1); }

// The number need not be a valid level: one out of range gives an empty name.
std::string_view Quality::Name(int level) { return 0 <= level && level < Levels ? names[level] : std::string_view(); }

}  // namespace Engine
