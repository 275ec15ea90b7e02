/*
 * Shows the drones of one tank and the module slots of the selected one, and lets the player buy,
 * rename, restyle and refit them. The tank and slot number in selected_ are the only choice the
 * screen keeps; lists, names and commands are worked out from it and the lobby's data on each
 * call. Selecting a slot that isn't owned leads straight to an offer to buy it, and a refusal or a
 * failed check leads back to slot 0. Module removal is requested here, and the lobby's question
 * about it opens as a pop-up.
 */
#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "net/common/ability_points.h"
#include "net/common/global_statics.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/garage.h"
#include "ui/lobby/garage/tank_drone.h"
#include "ui/lobby/matchmaking/tank_entry_view_model.h"
#include "ui/lobby/own_pop_up.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"

namespace Vornholt::UI {

/// A drone of the tank, or the place for the next one, which is for sale.
struct DroneSlotViewModel final : GenericViewModel {
    // Not listed in Fields: a view sees it only through the getters below, which ask it anew on
    // each call.
    TankDrone Drone;
    bool Selected = false;
    Command ClickCommand;

    std::string Name() const { return Drone.Name(); }
    // Slots count from 0 and world objects from 1, so slot 0 gives DroneSlot1WorldObject.
    std::string RenameWorldObjectTo() const { return Engine::Format("DroneSlot{0}WorldObject", Drone.Slot + 1); }
    Ref<Sprite> Icon() const { return IconOfDroneModel(Drone.ModelId()); }
    bool Owned() const { return Drone.IsOwned(); }

    static void Fields(auto&& f) {
        using Self = DroneSlotViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Selected>);
        f(Member<&Self::ClickCommand>);
        f(Member<&Self::Name>);
        f(Member<&Self::RenameWorldObjectTo>);
        f(Member<&Self::Icon>);
        f(Member<&Self::Owned>);
    }
};

/// A place in a drone for one module.
struct ModuleSlotViewModel final : GenericViewModel {
    /// Empty while there is none.
    Ref<const Game::Core::ModuleSpecification> Module;
    bool Locked = false;
    /// The level of the tank that opens the slot, counted from 1.
    int32_t UnlockLevel = 0;
    Command InstallCommand, RemoveCommand;
    /// For the tutorial.
    std::string InstallButtonName;

    // Filled and Empty are both false for a locked slot, so Locked, Filled and Empty are three
    // states of which exactly one holds.
    bool Filled() const { return !Locked && Module; }
    bool Empty() const { return !Locked && !Module; }
    // Module may be null, so this getter and the two after it fall back to an empty text or icon.
    std::string Name() const { return Module ? NLS::Localize(Module->Name) : ""; }
    std::string Description() const { return Module ? Module->DescriptionString() : ""; }
    Ref<Sprite> Icon() const { return Module ? Module->Icon : Ref<Sprite>(); }

    static void Fields(auto&& f) {
        using Self = ModuleSlotViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Locked>);
        f(Member<&Self::UnlockLevel>);
        f(Member<&Self::InstallCommand>);
        f(Member<&Self::RemoveCommand>);
        f(Member<&Self::InstallButtonName>);
        f(Member<&Self::Filled>);
        f(Member<&Self::Empty>);
        f(Member<&Self::Name>);
        f(Member<&Self::Description>);
        f(Member<&Self::Icon>);
    }
};

/// The drones of a tank: their looks, names and modules. In a match the player takes one of them with him.
class DroneConfigScreenViewModel final : public Screen<ScreenId::DroneConfigScreen> {
public:
    explicit DroneConfigScreenViewModel(std::string tankId) : selected_{std::move(tankId), 0} {}

    std::string Title() const override { return Strings::DroneConfigurationTitleLabel(); }
    bool ShowChatButton() const override { return false; }

    /// The slots that the player has, and the next one to buy.
    std::vector<std::shared_ptr<DroneSlotViewModel>> DroneSlots();
    Command SelectNextDroneCommand() { return StepCommand(1); }
    Command SelectPreviousDroneCommand() { return StepCommand(-1); }

    std::string DroneName() const { return selected_.Name(); }
    std::string DroneSkinId() const { return selected_.ModelId(); }
    std::vector<std::shared_ptr<ModuleSlotViewModel>> ModuleSlots();
    // Both change commands go through IfOwned, because a slot that is still for sale has no drone
    // to restyle or rename.
    Command ChangeDroneModelCommand() const {
        return IfOwned(OpenScreen(ScreenId::DroneModelPickingScreen, selected_));
    }
    Command ChangeDroneNameCommand() const { return IfOwned(OpenPopUp(PopUpId::ChangeDroneName, selected_)); }

    static void Fields(auto&& f) {
        using Self = DroneConfigScreenViewModel;
        f(Extends<Self, IScreenViewModel>);
        f(Member<&Self::DroneSlots>);
        f(Member<&Self::SelectNextDroneCommand>);
        f(Member<&Self::SelectPreviousDroneCommand>);
        f(Member<&Self::DroneName>);
        f(Member<&Self::DroneSkinId>);
        f(Member<&Self::ModuleSlots>);
        f(Member<&Self::ChangeDroneModelCommand>);
        f(Member<&Self::ChangeDroneNameCommand>);
    }

private:
    void OnActivate() override;
    void OnDeactivate() override {
        // These are the pop-ups that concern a drone of this screen, opened from it directly or
        // after an answer of the lobby, so they go when the screen does.
        CloseOwnPopUp({PopUpId::InstallModule, PopUpId::InstallModuleConfirmation, PopUpId::RemoveModuleConfirmation,
                       PopUpId::ChangeDroneName});
    }

    int32_t CountSlots() const;
    int32_t CountOwnedSlots() const;
    void Select(int32_t slot);
    void OfferSelectedSlot();
    Command StepCommand(int32_t step);
    /// The slot for sale stays selected when something else takes the place of its question.
    Command IfOwned(Command command) const;
    void RemoveModule(int32_t moduleSlot);

    TankDrone selected_;
    PendingRequest request_{*this};
};

static_assert(ScreenEntry<DroneConfigScreenViewModel, std::string>);
static_assert(Engine::Registered<DroneSlotViewModel, ModuleSlotViewModel>);

void DroneConfigScreenViewModel::OnActivate() {
    RefreshOn(Data().UserDrones, Data().UserAcquisitionClientData);
    // Each activation starts at the first drone, whatever slot was selected before.
    Select(0);
    // The lobby may have no record of the drone that every tank has.
    if (!selected_.Record()) selected_.Save(selected_.ModelId(), "");
    // This handler covers changes of the free roster while the screen is open. The call after it
    // checks the tank on entry, without waiting for such a change.
    WhileActive(Data().FreeTankRoster, [this] { LeaveLockedTank(*this, selected_.TankId); });
    LeaveLockedTank(*this, selected_.TankId);
}

// ---- Drones ----

int32_t DroneConfigScreenViewModel::CountSlots() const {
    // One slot for each record of the tank, plus one for sale if the tank is owned, held between 1
    // and MaxDrones. An owned tank with one record gets 2 slots if MaxDrones allows it. A free
    // tank without records would get 0, and is raised to 1 so that its default drone still shows.
    // At the limit the place for sale falls away.
    const auto& drones = Data().UserDrones;
    const auto count = drones ? std::ranges::count(drones->Drones, selected_.TankId, &FromLobby::UserDrone::TankId) : 0;
    const auto* tank = Data().FindUserTankData(selected_.TankId);
    // The lobby sells none for a tank that is free this week.
    const int32_t forSale = tank && tank->IsOwned ? 1 : 0;
    return std::clamp(int32_t(count) + forSale, 1, TankDrone::MaxDrones);
}

// Only the last slot can be the one for sale, so it is the only one to check. Of 3 slots with the
// last not owned, 2 are left; if the last is owned, all 3 count. The result can be 0 when the
// single slot isn't owned, which callers must allow for.
int32_t DroneConfigScreenViewModel::CountOwnedSlots() const {
    const int32_t count = CountSlots();
    return TankDrone{selected_.TankId, count - 1}.IsOwned() ? count : count - 1;
}

std::vector<std::shared_ptr<DroneSlotViewModel>> DroneConfigScreenViewModel::DroneSlots() {
    std::vector<std::shared_ptr<DroneSlotViewModel>> slots;
    for (int32_t slot = 0; slot < CountSlots(); ++slot) {
        DroneSlotViewModel& drone = *slots.emplace_back(std::make_shared<DroneSlotViewModel>());
        drone.Drone = {selected_.TankId, slot};
        drone.Selected = slot == selected_.Slot;
        // The slot is captured by value, since the loop variable is gone by the time of the click.
        drone.ClickCommand = MakeCommand([this, slot] { Select(slot); });
    }
    return slots;
}

// The slot is set before the notification, as the getters read it from selected_. Its range isn't
// checked here: callers pass 0, an index below CountSlots, or a result of StepCommand's modulo.
void DroneConfigScreenViewModel::Select(int32_t slot) {
    selected_.Slot = slot;
    NotifyViewModelChanged();
    if (!selected_.IsOwned()) OfferSelectedSlot();
}

void DroneConfigScreenViewModel::OfferSelectedSlot() {
    // The pop-ups may outlive the screen, so the callback holds it weakly and does nothing once it
    // is gone.
    const auto selectFirst = [weak = std::weak_ptr(Shared(this))] {
        if (const auto self = weak.lock()) self->Select(0);
    };
    // An entry of any tank will do: all pay the same for their next slot.
    const auto& offers = Data().UserAcquisitionClientData->AdditionalDroneSlots;
    // Offers name their slot with the text of a DroneSlotIndex value, so the slot number is turned
    // into that text before comparing.
    const auto found = std::ranges::find_if(offers, [name = Engine::NameOf(Common::DroneSlotIndex(selected_.Slot))](
                                                        const auto& offer) { return offer.DroneSlotId == name; });
    if (found == offers.end())
        return ShowError(Strings::FailureHeader, Strings::FailureServiceNotAvailable, selectFirst);
    // A copy, because the purchase callback runs later, when the acquisition data that the
    // iterator points into may have been replaced.
    const FromLobby::DroneSlotData offer = *found;
    if (!CanAfford(offer.PriceBattlePoints, Common::ShopCurrency::BattlePoints))
        return ShowError(Strings::FailureHeader, Strings::FailureInsufficientBattlePoints, selectFirst);
    // The drone is captured by value too, so a yes buys the slot that was asked about even if the
    // selection has moved on. The new drone then gets a record with its current model and no name
    // of its own.
    AskYesOrNo(
        Strings::TankInventoryBuySlotPopUpHeading, Strings::TankInventoryBuySlotPopUpContent(offer.PriceBattlePoints),
        [drone = selected_, offer] {
            Lobby().PurchaseDroneSlot(offer.OfferIdBattlePoints, offer.PriceBattlePoints, drone.TankId);
            drone.Save(drone.ModelId(), "");
        },
        selectFirst);
}

/// Round the drones that the player has, past the one for sale.
Command DroneConfigScreenViewModel::StepCommand(int32_t step) {
    // The condition does more than hide a useless button: with no owned drone the modulo would
    // divide by zero, and with one it would lead back to the same drone.
    return MakeCommand(
        [this, step] {
            const int32_t owned = CountOwnedSlots();
            // Adding owned keeps the left side from going negative. With 3 owned drones, a step of
            // -1 from slot 0 gives (0 - 1 + 3) % 3 = 2, the last one.
            Select((selected_.Slot + step + owned) % owned);
        },
        [this] { return CountOwnedSlots() > 1; });
}

// Adds ownership to the command's own condition. The drone is copied when the command is made, so
// a later change of selection doesn't alter which slot is checked.
Command DroneConfigScreenViewModel::IfOwned(Command command) const {
    return MakeCommand([command] { command->Execute(); },
                       [command, drone = selected_] { return drone.IsOwned() && command->CanExecute(); });
}

// ---- Modules ----

std::vector<std::shared_ptr<ModuleSlotViewModel>> DroneConfigScreenViewModel::ModuleSlots() {
    const auto* tank = Data().FindUserTankData(selected_.TankId);
    // A tank without data counts as drone level 0, which locks all the module slots.
    const int32_t droneLevel = tank ? DroneLevelFromTankLevel(tank->TankLevel) : 0;
    const auto& thresholds = Engine::Require(Context().AbilityPointsCalculator()).DroneLevelThresholds;
    std::vector<std::shared_ptr<ModuleSlotViewModel>> slots;
    for (int32_t index = 0; index < TankDrone::ModuleSlots; ++index) {
        const auto slot = slots.emplace_back(std::make_shared<ModuleSlotViewModel>());
        // An id that finds no module leaves this null, and the slot then shows as empty unless it
        // is locked.
        slot->Module = Context().ResourceManager().GetModuleSpecification(selected_.ModuleId(index));
        // Each drone level opens one more slot: at level 2, indexes 0 and 1 are open and index 2
        // is locked.
        slot->Locked = droneLevel <= index;
        // The table may have fewer entries than there are slots; UnlockLevel then stays 0.
        if (index < int32_t(thresholds.size()))
            slot->UnlockLevel = Common::GlobalStatics::DisplayedTankLevel(thresholds[size_t(index)]);
        slot->InstallButtonName = Engine::Format("InstallModule{0}Button", index + 1);
        slot->InstallCommand = IfOwned(OpenPopUp(PopUpId::InstallModule, selected_, index));
        slot->RemoveCommand = IfOwned(MakeCommand([this, index] { RemoveModule(index); }));
    }
    return slots;
}

/// The lobby answers with a question.
void DroneConfigScreenViewModel::RemoveModule(int32_t moduleSlot) {
    // IsConfirmed isn't set here. The confirmation pop-up sends the same kind of request again
    // with it set to true.
    ToLobby::RemoveModule request;
    request.TankId = selected_.TankId;
    request.DroneSlotIndex = selected_.Slot;
    request.ModuleSlotIndex = moduleSlot;
    // The confirmation pop-up waits on this same response, so IsAbout has to match an answer with
    // the request it belongs to.
    request_.Send(
        request, Data().RemoveModuleResponse,
        [](const auto& answer) {
            AnswerPaidChange(
                answer->Result, [] {}, [&] { OpenPopUp(PopUpId::RemoveModuleConfirmation, answer)->Execute(); });
        },
        [request](const auto& answer) { return IsAbout(request, answer); });
}

}  // namespace Vornholt::UI
