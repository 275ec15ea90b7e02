#pragma once

#include <string>

namespace Vornholt::Game::Core {

/// A text that the player reads in his language: its id among the translations, and the English text. Written as
/// `<Name Id="Tank024.Name" Text="Behemoth"/>`.
struct NLSStaticStringResource {
    std::string ResourceId;  // empty when there is no text
    std::string ResourceString;

    explicit operator bool() const { return !ResourceId.empty(); }

    static void Fields(auto&& f) {
        f("Id", &NLSStaticStringResource::ResourceId);
        f("Text", &NLSStaticStringResource::ResourceString);
    }
};

}  // namespace Vornholt::Game::Core
