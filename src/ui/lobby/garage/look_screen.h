#pragma once

#include "nls/nls_string_resource.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

/// A design of a tank, or a model of a drone.
struct LookEntryViewModel final : GenericViewModel {
    std::string SkinId, Name, Description;
    Ref<Sprite> Icon;
    bool Owned = false, Equipped = false, Selected = false;
    /// How to earn it.
    std::string UnlockMessage;
    int32_t Notifications = 0;
    Command SelectCommand;

    static void Fields(auto&& f) {
        using Self = LookEntryViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::SkinId>);
        f(Member<&Self::Name>);
        f(Member<&Self::Description>);
        f(Member<&Self::Icon>);
        f(Member<&Self::Owned>);
        f(Member<&Self::Equipped>);
        f(Member<&Self::Selected>);
        f(Member<&Self::Notifications>);
        f(Member<&Self::SelectCommand>);
    }
};
using LookList = std::vector<std::shared_ptr<LookEntryViewModel>>;

/// A screen that shows a tank or a drone in one of its looks. The player can put that on, buy it, or read how to earn
/// it.
template <Common::ShopCategory kind, class Base>
class LookScreen : public Base {
public:
    LookList Skins() {
        LookList looks = MakeLooks();
        for (const auto& look : looks) {
            look->Selected = look->SkinId == selected_;
            look->SelectCommand = this->MakeCommand([this, id = look->SkinId] { SelectSkin(id); });
        }
        return looks;
    }
    /// The first one, which the player always has, while none is selected or the selected one is gone.
    std::shared_ptr<LookEntryViewModel> SelectedSkin() const {
        const LookList looks = MakeLooks();
        const auto selected =
            std::ranges::find_if(looks, [this](const auto& look) { return look->SkinId == selected_; });
        return selected == looks.end() ? looks.at(0) : *selected;
    }
    std::string SkinId() const { return SelectedSkin()->SkinId; }

    Command OnBuy() const { return OpenPurchaseScreenCommand(kind, SkinId()); }
    bool ShowBuyButton() const { return !SelectedSkin()->Owned && OnBuy()->CanExecute(); }
    int32_t SkinPrice() const {
        const auto item = OfferOf(kind, SkinId());
        return item ? item->Offer.PriceValue : 0;
    }
    /// Looks are sold for nothing else.
    Common::ShopCurrency SkinCurrency() const { return Common::ShopCurrency::BraskPoints; }
    Command OnEquip() {
        return this->MakeCommand([this] { Equip(SkinId()); },
                                 [this] { return SelectedSkin()->Owned && !SelectedSkin()->Equipped; });
    }
    bool ShowEquipButton() { return OnEquip()->CanExecute(); }
    /// Empty for a look that the player has or can buy.
    std::string SkinUnlockMessage() const {
        return SelectedSkin()->Owned || ShowBuyButton() ? "" : SelectedSkin()->UnlockMessage;
    }
    bool ShowSkinUnlockMessage() const { return !SkinUnlockMessage().empty(); }

    static void Fields(auto&& f) {
        using Self = LookScreen;
        f(Extends<Self, Base>);
        f(Member<&Self::Skins>);
        f(Member<&Self::SelectedSkin>);
        f(Member<&Self::SkinId>);
        f(Member<&Self::OnBuy>);
        f(Member<&Self::ShowBuyButton>);
        f(Member<&Self::SkinPrice>);
        f(Member<&Self::SkinCurrency>);
        f(Member<&Self::OnEquip>);
        f(Member<&Self::ShowEquipButton>);
        f(Member<&Self::SkinUnlockMessage>);
        f(Member<&Self::ShowSkinUnlockMessage>);
    }

protected:
    virtual LookList MakeLooks() const = 0;
    virtual void Equip(const std::string& skinId) = 0;

    virtual void SelectSkin(const std::string& id) {
        selected_ = id;
        this->NotifyViewModelChanged();
    }

private:
    std::string selected_;
};

}  // namespace Vornholt::UI
