#pragma once

#include "ui/lobby/garage/look_screen.h"
#include "ui/lobby/matchmaking/tank_info_screen.h"

namespace Vornholt::UI {

/// The default one first, then as in the catalogue.
LookList DesignsOf(std::string_view tankId);
/// It can only be earned, with the last level of its tank.
bool IsRewardDesign(const LookEntryViewModel& design);

/// A screen about one of the player's tanks, as the lobby told of it last.
class GarageTankScreen : public LookScreen<Common::ShopCategory::TankDesigns, TankInfoScreen> {
public:
    explicit GarageTankScreen(std::string tankId) : tankId_(std::move(tankId)) {}

    const std::string& TankId() const { return tankId_; }
    std::shared_ptr<TankEntryViewModel> SelectedTank() const override {
        return std::make_shared<TankEntryViewModel>(tankId_);
    }

    static void Fields(auto&& f) { f(Extends<GarageTankScreen, LookScreen>); }

protected:
    void SelectSkin(const std::string& id) override;
    /// The choice goes to the lobby with the player's other settings.
    void Equip(const std::string& skinId) override;

private:
    LookList MakeLooks() const override { return DesignsOf(tankId_); }

    const std::string tankId_;
};

}  // namespace Vornholt::UI
