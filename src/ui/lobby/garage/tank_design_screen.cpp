#include "ui/lobby/garage/garage_tank_screen.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

/// Shows a tank alone in the hangar, in one design after another.
class TankDesignPickingViewModel final : public Screen<ScreenId::TankDesignPickingScreen, GarageTankScreen> {
public:
    using Screen::Screen;

    std::string Title() const override { return Strings::TankDesignPickingScreenTitle(); }
    bool ShowBackButton() const override { return false; }
    bool CanBeLeft() const override { return true; }
    bool ShowTitle() const override { return false; }
    bool ShowCurrencyPanel() const override { return false; }
    bool ShowChatButton() const override { return false; }
    bool Fullscreen() const override { return true; }

    Command OnClose() const { return std::make_shared<CloseScreenCommand>(); }

    static void Fields(auto&& f) {
        f(Extends<TankDesignPickingViewModel, GarageTankScreen>);
        f(Member<&TankDesignPickingViewModel::OnClose>);
    }

private:
    void OnActivate() override {
        RefreshOn(Data().UserAcquisitionClientData, Data().FreeTankRoster);
        if (!std::exchange(hasBeenShown_, true)) return SelectSkin(DesignOf(TankId()));
        // A player who comes back from buying a design wants to wear it. The first one is not for sale.
        if (SkinId() != Skins().front()->SkinId) OnEquip()->Execute();
    }
    void Equip(const std::string& skinId) override {
        GarageTankScreen::Equip(skinId);
        Screens().Back();
    }

    bool hasBeenShown_ = false;
};

static_assert(ScreenEntry<TankDesignPickingViewModel, std::string>);

}  // namespace Vornholt::UI
