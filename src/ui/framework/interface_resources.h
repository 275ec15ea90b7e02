/*
 * Declares the assets from which interface code takes its sprites, colours, shop tables and
 * templates. Each asset type names itself as the argument of `InterfaceAsset` and so gets its own
 * `Instance`, bundle and cache. Callers go through `Instance()` and read the public fields of the
 * const object it gives, or call the lookup methods, which hide how the tables are laid out.
 * Beside them, each type's static `Fields` hands its members to a visitor one at a time.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/context/interface_settings.h"
#include "engine/core/asset.h"
#include "net/common/match.h"
#include "net/common/rewards.h"
#include "net/common/social.h"
#include "ui/framework/shop_entry_data.h"

namespace Engine {
class Bundle;
}

// The pictures, colours and small tables that code needs of the user interface.
namespace Vornholt::UI {

// The fixed underlying type makes these enums complete without their values, so they can be passed
// by value below. The full definitions must keep `int32_t`, or they no longer match.
enum class ScreenId : int32_t;
enum class PopUpId : int32_t;
enum class HighlightId : int32_t;

/// The one asset of a class, named after it: in the bundle `ClientResources` when start-up has set one, else in the
/// folder UserInterface/.
template <class Self>
struct InterfaceAsset : Asset {
    /// None when it is missing, so `Instance()->Field` then throws.
    static Ref<const Self> Instance();

    // There is one such variable for each `Self`: a bundle set for `UserInterfaceResources` leaves
    // that of `BadgeInterfaceResources` as it was.
    static inline Ref<Engine::Bundle> ClientResources;
    /// While it is on, `Instance` looks the asset up only once.
    static void SetCacheEnabled(bool enabled);

private:
    // Starts off and, like `cached_`, exists once per asset class, so caching has to be switched
    // on for each class by itself.
    static inline bool cacheEnabled_ = false;
    static inline Ref<const Self> cached_;
};

// The argument must be the type itself. With another asset's name here, `Instance` would return
// that other type and the two would share one bundle and one cache.
struct UserInterfaceResources final : InterfaceAsset<UserInterfaceResources> {
    Ref<Engine::Sprite> GenericAvatarSprite, TankInfoIcon;
    Game::Client::InterfaceSettings Interface;
    Game::Client::MarkerSettings Marker;
    Game::Client::AttributeIconSettings AttributeIcons;
    Game::Client::TankRoleIconSettings TankRoleIcons;
    Game::Client::SkillTargetingTypeIconSettings SkillTargetingTypeIcons;

    static void Fields(auto&& f) {
        using Self = UserInterfaceResources;
        f(Member<&Self::GenericAvatarSprite>);
        f(Member<&Self::TankInfoIcon>);
        f(Member<&Self::Interface>);
        f(Member<&Self::Marker>);
        f(Member<&Self::AttributeIcons>);
        f(Member<&Self::TankRoleIcons>);
        f(Member<&Self::SkillTargetingTypeIcons>);
    }
};

// Being an asset of its own, it is looked up, bundled and cached independently of the other
// interface assets.
struct BadgeInterfaceResources final : InterfaceAsset<BadgeInterfaceResources> {
    Game::Client::BadgeIconsSettings BadgeIcons;

    static void Fields(auto&& f) { f(Member<&BadgeInterfaceResources::BadgeIcons>); }
};

struct NewsIcon {
    std::string iconKey;
    Ref<Engine::Sprite> icon;

    static void Fields(auto&& f) {
        f(Member<&NewsIcon::iconKey>);
        f(Member<&NewsIcon::icon>);
    }
};

struct RewardItemBackground {
    // The member has the same name as its type, so the type is written with its namespace in both
    // places.
    Common::RewardType RewardType = Common::RewardType::None;
    Ref<Engine::Sprite> Background;

    static void Fields(auto&& f) {
        f(Member<&RewardItemBackground::RewardType>);
        f(Member<&RewardItemBackground::Background>);
    }
};

struct LoginSprites {
    Ref<Engine::Sprite> GuestIcon, FacebookIcon, GoogleIcon, GameCenterIcon;

    static void Fields(auto&& f) {
        f(Member<&LoginSprites::GuestIcon>);
        f(Member<&LoginSprites::FacebookIcon>);
        f(Member<&LoginSprites::GoogleIcon>);
        f(Member<&LoginSprites::GameCenterIcon>);
    }
};

struct LeagueTabResources {
    Ref<Engine::Sprite> Rank1Image, Rank2Image, Rank3Image;

    static void Fields(auto&& f) {
        using Self = LeagueTabResources;
        f(Member<&Self::Rank1Image>);
        f(Member<&Self::Rank2Image>);
        f(Member<&Self::Rank3Image>);
    }
};

struct MetaGameInterfaceResources final : InterfaceAsset<MetaGameInterfaceResources> {
    Ref<Engine::Sprite> battlePointsIconSprite, braskPointsIconSprite, profilePointsIconSprite, premiumPointsIconSprite,
        activityPointsIconSprite, premiumTimeIcon;
    Ref<Engine::Sprite> PredatorIcon, HighTechIcon, SupportIcon, TitanIcon;
    Ref<SceneObject> AutomaticView;  // stands in for a layout that is not drawn yet
    std::vector<ShopCategoryData> shopCategories;
    std::vector<Ref<const ShopEntryData>> ShopEntries;
    std::vector<RewardItemBackground> RewardItemBackgrounds;
    Game::Client::GameModeIconSettings GameModeIcons;
    std::vector<NewsIcon> NewsIcons;
    // Position alone gives an icon its meaning: busy is index 2 and invited is index 3. An icon
    // inserted earlier shifts all that follow.
    std::vector<Ref<Engine::Sprite>> friendStatusIcons;     // offline, online, busy, invited
    std::vector<Ref<Engine::Sprite>> tankProgressionIcons;  // drone pending, reached; tech pending, reached
    LoginSprites LoginIcons;
    // The `UI::` is needed, as the member hides the type of the same name inside this struct.
    UI::LeagueTabResources LeagueTabResources;
    std::string LegalURL;
    std::string StoreApplicationId;

    // The file UserInterface/Screens/<id>, …/PopUps/<id> or …/Highlights/<id>; null when there is none.
    const SceneObject* TemplateOf(ScreenId id) const;
    // The type of the id picks the folder, so equal numbers in a `ScreenId` and a `PopUpId` still
    // lead to different files.
    const SceneObject* TemplateOf(PopUpId id) const;
    const SceneObject* TemplateOf(HighlightId id) const;

    // None where there is no such icon.
    Ref<Engine::Sprite> GetFriendStatusIcon(Common::UserOnlineStatus onlineStatus, bool isInQueueOrMatch) const;
    Ref<Engine::Sprite> GetCurrencyImage(Common::ShopCurrency currency) const;
    Ref<Engine::Sprite> GetNewsIcon(std::string_view iconKey) const;
    Ref<Engine::Sprite> GetGameModeIcon(Common::GameMode gameMode) const;

    // A new member needs a line here as well, since the visitor learns only of what is passed to
    // it.
    static void Fields(auto&& f) {
        using Self = MetaGameInterfaceResources;
        f(Member<&Self::battlePointsIconSprite>);
        f(Member<&Self::braskPointsIconSprite>);
        f(Member<&Self::profilePointsIconSprite>);
        f(Member<&Self::premiumPointsIconSprite>);
        f(Member<&Self::activityPointsIconSprite>);
        f(Member<&Self::premiumTimeIcon>);
        f(Member<&Self::PredatorIcon>);
        f(Member<&Self::HighTechIcon>);
        f(Member<&Self::SupportIcon>);
        f(Member<&Self::TitanIcon>);
        f(Member<&Self::AutomaticView>);
        f(Member<&Self::shopCategories>);
        f(Member<&Self::ShopEntries>);
        f(Member<&Self::RewardItemBackgrounds>);
        f(Member<&Self::GameModeIcons>);
        f(Member<&Self::NewsIcons>);
        f(Member<&Self::friendStatusIcons>);
        f(Member<&Self::tankProgressionIcons>);
        f(Member<&Self::LoginIcons>);
        f(Member<&Self::LeagueTabResources>);
        f(Member<&Self::LegalURL>);
        f(Member<&Self::StoreApplicationId>);
    }
};

}  // namespace Vornholt::UI
