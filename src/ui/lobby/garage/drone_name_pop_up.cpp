#include "ui/lobby/garage/tank_drone.h"
#include "ui/lobby/screen_helpers.h"

namespace Vornholt::UI {

/// A new name for a drone. With an empty one it is called by its number again.
class ChangeDroneNamePopUpViewModel final : public PopUp<PopUpId::ChangeDroneName> {
public:
    explicit ChangeDroneNamePopUpViewModel(TankDrone drone) : drone_(std::move(drone)) {}

    std::string NewDroneName;
    Command ChangeDroneNameCommand() {
        return MakeCommand(
            [this] {
                drone_.Save(drone_.ModelId(), NewDroneName);
                Close();
            },
            [this] { return IsActive(); });
    }

    static void Fields(auto&& f) {
        f(Extends<ChangeDroneNamePopUpViewModel, IPopUpViewModel>);
        f(Member<&ChangeDroneNamePopUpViewModel::NewDroneName>);
        f(Member<&ChangeDroneNamePopUpViewModel::ChangeDroneNameCommand>);
    }

private:
    const TankDrone drone_;
};

static_assert(PopUpEntry<ChangeDroneNamePopUpViewModel, TankDrone>);

}  // namespace Vornholt::UI
