#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

struct NewsEntry {
    int64_t timestamp = 0;  // seconds since 1970
    std::string icon;       // the key of a news icon
    std::string headline, text;

    static void Fields(auto&& f) {
        f(Member<&NewsEntry::timestamp>);
        f(Member<&NewsEntry::icon>);
        f(Member<&NewsEntry::headline>);
        f(Member<&NewsEntry::text>);
    }
};

/// The news document, read from JSON.
struct News {
    std::vector<NewsEntry> entries;

    static void Fields(auto&& f) { f(Member<&News::entries>); }
};

}  // namespace Vornholt::Game::Client
