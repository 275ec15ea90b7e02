#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "client/context/data_context_service_impl.h"
#include "nls/static_string_resource.h"
#include "protocol/lobby/shop.h"
#include "ui/framework/screen_table.h"

namespace Vornholt::UI {

struct ShopEntryData;
struct ShopItem;

/// Where a thing stands in its department: by number, then by text.
struct ShopOrder {
    int64_t Place = 0;
    std::string Text;
};

/// What stands in the hangar while the player looks at a thing on sale.
struct HangarModel {
    std::string TankDesignId, DroneId;
};

/// A function that a table cannot leave out.
template <class Result, class... Arguments>
class Needed {
public:
    constexpr Needed(auto function) : function_(function) {}
    Result operator()(Arguments... arguments) const { return function_(std::forward<Arguments>(arguments)...); }

private:
    Result (*function_)(Arguments...);
};

/// All that differs between the kinds of things that the shop sells. A new kind is a row of the table in
/// shop_kinds.cpp, which does not compile without it.
struct ShopKind {
    Common::ShopCategory Category;

    /// The id of the tank, design, drone model and so on in the record of an offer; null in one of another kind.
    Needed<const std::string*, const ShopEntryData&> IdIn;
    /// Its name and what to say of it, in the player's language.
    Needed<Game::Client::StringResourceData, const ShopItem&> Texts;

    /// Of most kinds a player never has enough.
    bool (*IsOwned)(std::string_view id) = [](std::string_view) { return false; };
    /// What he could not use is not sold to him.
    bool (*IsLocked)(const std::string& id) = [](const std::string&) { return false; };

    // The department.
    /// The lobby may sell what this client has no record of.
    bool (*IsKnown)(const std::string& id) = [](const std::string&) { return true; };
    /// Things of the same order keep that of the lobby.
    ShopOrder (*Order)(const ShopItem& item) = [](const ShopItem&) { return ShopOrder(); };
    /// What a player wants to know before he looks closer.
    Needed<std::string, const ShopItem&> Summary;
    bool HasFilter = true;
    Common::FilterAttribute FirstFilter = Common::FilterAttribute::None;
    /// What the short list of its packages is called; null when there is none.
    const NLS::StaticString* PackagesTitle = nullptr;

    // The purchase.
    Needed<std::string, const ShopItem&> PurchaseTitle;
    /// What has a model is looked at in the hangar. All else has a smaller screen with its picture.
    HangarModel (*Model)(const std::string& id) = nullptr;
    /// A last line below the description.
    std::string (*Note)() = [] { return std::string(); };
    /// These are sold for Brask Points alone, and only after a question.
    bool AsksFirst = false;
    /// The button rests while the player cannot pay, and the screen says why.
    bool NeedsBalance = false;
    Needed<void, const FromLobby::ShopOfferData&, const ScreenTable::Maker&> Buy;
};

std::span<const ShopKind> ShopKinds();
/// Fails for a number that is no kind.
const ShopKind& KindOf(Common::ShopCategory category);

}  // namespace Vornholt::UI
