#pragma once

#include <functional>

namespace Vornholt::Game::Core {

struct IMapService;
struct IResourceLoader;

/// What a map scene asks of the side whose match runs on it. The layers of the server and of the client fill in theirs
/// before a map is loaded; a program without one of them leaves it empty.
struct MatchSide {
    std::function<IResourceLoader&()> ResourceManager;
    std::function<IMapService&()> MapService;

    static MatchSide Server, Client;

    /// Whether the client's match runs in this process, and what prepares the server for it. Both are the client's.
    static inline std::function<bool()> RunLocal = [] { return false; };
    static inline std::function<void()> PrepareLocalServer = [] {};
};

// Inline, so that they exist before the static objects that fill them in.
inline MatchSide MatchSide::Server, MatchSide::Client;

}  // namespace Vornholt::Game::Core
