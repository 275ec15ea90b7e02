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
    static std::function<bool()> RunLocal;
    static std::function<void()> PrepareLocalServer;
};

}  // namespace Vornholt::Game::Core
