#pragma once

#include <string>

namespace Vornholt::UI {

/// What a purchase screen says of an offer: the title in bold, and the text below it.
inline std::string ShopEntryDescription(const std::string& title, const std::string& text) {
    return "<b>" + title + "</b>\n" + text;
}

}  // namespace Vornholt::UI
