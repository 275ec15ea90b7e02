/*
 * Takes the player through installing a module in a drone, and through the lobby's question before
 * a module is installed or removed. InstallModulePopUpViewModel first asks for the attribute to
 * raise, then for the one to lower, finds a module with that pair and sends a request without
 * confirmation. If the lobby answers with a question, that answer is handed to a confirmation
 * pop-up, which sends the request again with IsConfirmed set. Both confirmations share
 * ModuleConfirmationPopUp, which copies the tank and slots from the answer, so that what is
 * confirmed is what was asked.
 */
#include "client/context/client_context.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/records/tank_specification.h"
#include "protocol/lobby/garage.h"
#include "ui/lobby/garage/tank_drone.h"
#include "ui/lobby/screen_helpers.h"
#include "ui/lobby/shop/purchase.h"
#include "ui/widgets/user_interface_helper.h"

namespace Vornholt::UI {

using Game::Core::AttributeType;
using Game::Core::FloatAttributeModifierEntry;
using Game::Core::ModuleSpecification;

namespace {

/// What modules raise and lower, and what tutorials call it.
constexpr std::pair<AttributeType, std::string_view> moduleAttributes[] = {
    {AttributeType::Armor, "Armor"},
    {AttributeType::Damage, "AttackDamage"},
    {AttributeType::AttackSpeed, "AttackSpeed"},
    {AttributeType::CooldownReduction, "CooldownReduction"},
    {AttributeType::EnergyPoints, "EnergyPoints"},
    {AttributeType::EnergyRecharge, "EnergyRecharge"},
    {AttributeType::HullPoints, "HullPoints"},
    {AttributeType::HullRepair, "HullRepair"},
};

// The attribute and the direction must both match: an entry that lowers armor isn't found when
// asking for one that raises it. Gives null if there is none. The pointer leads into the module's
// own list, so it is good only as long as that list is.
const FloatAttributeModifierEntry* ModuleEntryOf(const ModuleSpecification& module, AttributeType attribute,
                                                 bool negative) {
    for (const FloatAttributeModifierEntry& entry : module.GetFloatAttributeModifiers(0))
        if (entry.Attribute == attribute && entry.Negative == negative) return &entry;
    return nullptr;
}

/// The first with the pair. Without a lowered attribute any will do.
const ModuleSpecification* FindModuleWith(AttributeType raised, std::optional<AttributeType> lowered) {
    // A module that doesn't raise the attribute is passed over at once. The lowered one is looked
    // at only if the caller named it, and modules are tried in the order in which the resource
    // manager lists them.
    for (const auto* module : Context().ResourceManager().Modules()) {
        if (!module || !ModuleEntryOf(*module, raised, false)) continue;
        if (!lowered || ModuleEntryOf(*module, *lowered, true)) return module;
    }
    return nullptr;
}

}  // namespace

/// A button for one attribute, with the amount by which a module changes it.
struct ModuleAttributeViewModel final : GenericViewModel {
    ModuleAttributeViewModel(std::string name, const FloatAttributeModifierEntry& entry, bool selected, Command select)
        : Name(std::move(name)),
          Icon(UserInterfaceHelper::AttributeTypeToIcon(entry.Attribute)),
          Selected(selected),
          SelectCommand(std::move(select)) {
        // One call yields both texts, so they are assigned together here and not in the
        // initializer list. The entry is only read during construction; no reference to it is
        // kept.
        std::tie(Label, Value) =
            UserInterfaceHelper::FloatAttributeModifierToPair(entry.Attribute, entry.FixValue, entry.Negative);
    }

    std::string Name, Label, Value;
    Ref<Sprite> Icon;
    bool Selected;
    Command SelectCommand;

    static void Fields(auto&& f) {
        using Self = ModuleAttributeViewModel;
        f(Extends<Self, GenericViewModel>);
        f(Member<&Self::Name>);
        f(Member<&Self::Label>);
        f(Member<&Self::Value>);
        f(Member<&Self::Icon>);
        f(Member<&Self::Selected>);
        f(Member<&Self::SelectCommand>);
    }
};

/// The player chooses a module by what it raises, then by what it lowers. The lobby answers with the price.
class InstallModulePopUpViewModel final : public PopUp<PopUpId::InstallModule> {
public:
    using Attributes = std::vector<std::shared_ptr<ModuleAttributeViewModel>>;

    InstallModulePopUpViewModel(TankDrone drone, int32_t moduleSlot)
        : drone_(std::move(drone)), moduleSlot_(moduleSlot) {}

    // The two steps share this flag, with ShowNegativeSelection as its opposite, so exactly one of
    // them shows at a time.
    bool ShowPositiveSelection = true;
    bool ShowNegativeSelection() const { return !ShowPositiveSelection; }
    Attributes PositiveAttributes();
    /// The attributes that a module lowers for the one that the player has chosen.
    Attributes NegativeAttributes();

    /// Those of the chosen module; empty until both attributes are chosen.
    std::string ModuleName() const { return Module() ? NLS::Localize(Module()->Name) : ""; }
    std::string ModuleDescription() const { return Module() ? Module()->DescriptionString() : ""; }
    Command NextPositiveCommand() {
        return MakeCommand(
            [this] {
                ShowPositiveSelection = false;
                NotifyViewModelChanged();
            },
            [this] { return raised_.has_value(); });
    }
    Command NextNegativeCommand() {
        // Install uses Module() without a null check, so this condition has to ensure that there
        // is one. The pending check keeps a second request from going out before the first is
        // answered.
        return MakeCommand([this] { Install(); }, [this] { return IsActive() && Module() && !request_.IsPending(); });
    }

    static void Fields(auto&& f) {
        using Self = InstallModulePopUpViewModel;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::ShowPositiveSelection>);
        f(Member<&Self::ShowNegativeSelection>);
        f(Member<&Self::PositiveAttributes>);
        f(Member<&Self::NegativeAttributes>);
        f(Member<&Self::ModuleName>);
        f(Member<&Self::ModuleDescription>);
        f(Member<&Self::NextPositiveCommand>);
        f(Member<&Self::NextNegativeCommand>);
    }

private:
    const ModuleSpecification* Module() const {
        // Both must be chosen. With only the raised one, FindModuleWith would accept any module
        // that raises it, and a name would show before the player has decided.
        return raised_ && lowered_ ? FindModuleWith(*raised_, lowered_) : nullptr;
    }
    /// A tank that lives on tokens has no energy to lose.
    bool CanLower(AttributeType attribute) const {
        const auto* tank = Records().GetTankSpecification(drone_.TankId);
        const bool isEnergy = attribute == AttributeType::EnergyPoints || attribute == AttributeType::EnergyRecharge;
        // The raised attribute can't also be the lowered one. A tank without a specification keeps
        // its energy attributes in the list, as nothing says that it uses tokens.
        return attribute != raised_ && !(isEnergy && tank && tank->ShowTokenResource);
    }
    void Install();

    const TankDrone drone_;
    const int32_t moduleSlot_;
    // Empty until chosen. The lowered one has meaning only together with the raised one.
    std::optional<AttributeType> raised_, lowered_;
    PendingRequest request_{*this};
};

InstallModulePopUpViewModel::Attributes InstallModulePopUpViewModel::PositiveAttributes() {
    Attributes attributes;
    for (const auto& [type, name] : moduleAttributes) {
        // What the module lowers is left open here, so the amount on the button comes from the
        // first module that raises the attribute.
        const ModuleSpecification* module = FindModuleWith(type, {});
        // An attribute that no module raises gets no button.
        if (!module) continue;
        // The entry can't be null, because FindModuleWith has just matched the same attribute and
        // direction. Names follow the table, so Damage gives PositiveAttackDamage.
        attributes.push_back(std::make_shared<ModuleAttributeViewModel>(Engine::Format("Positive{0}", name),
                                                                        *ModuleEntryOf(*module, type, false),
                                                                        raised_ == type, MakeCommand([this, type] {
                                                                            raised_ = type;
                                                                            // The old lowered attribute may have no module
                                                                            // together with the new raised one, so the second
                                                                            // choice starts afresh.
                                                                            lowered_.reset();
                                                                            NotifyViewModelChanged();
                                                                        })));
    }
    return attributes;
}

InstallModulePopUpViewModel::Attributes InstallModulePopUpViewModel::NegativeAttributes() {
    Attributes attributes;
    for (const auto& [type, name] : moduleAttributes) {
        // raised_ is tested first because it is read through the pointer operator afterwards. Only
        // an attribute that some module lowers along with the raised one gets a button, so a
        // choice made here gives Module() something to find.
        const ModuleSpecification* module = raised_ && CanLower(type) ? FindModuleWith(*raised_, type) : nullptr;
        if (!module) continue;
        attributes.push_back(std::make_shared<ModuleAttributeViewModel>(Engine::Format("Negative{0}", name),
                                                                        *ModuleEntryOf(*module, type, true),
                                                                        lowered_ == type, MakeCommand([this, type] {
                                                                            lowered_ = type;
                                                                            NotifyViewModelChanged();
                                                                        })));
    }
    return attributes;
}

void InstallModulePopUpViewModel::Install() {
    ToLobby::InstallModule request;
    request.TankId = drone_.TankId;
    request.DroneSlotIndex = drone_.Slot;
    request.ModuleSlotIndex = moduleSlot_;
    // Relies on the condition of NextNegativeCommand, which is off while no module matches.
    request.ModuleId = Module()->Id;
    request_.Send(
        request, Data().InstallModuleResponse,
        [this](const auto& answer) {
            // The pop-up closes itself only in the first callback; the second opens the lobby's
            // question. The second captures the answer by reference, so it has to run before this
            // handler returns.
            AnswerPaidChange(
                answer->Result, [this] { Close(); },
                [&] { OpenPopUp(PopUpId::InstallModuleConfirmation, answer)->Execute(); });
        },
        [request](const auto& answer) { return IsAbout(request, answer); });
}

/// The lobby's question before a module comes or goes. It stays until the lobby has done it, or says why not.
template <PopUpId id, class Answer>
class ModuleConfirmationPopUp : public PopUp<id> {
public:
    explicit ModuleConfirmationPopUp(std::shared_ptr<Answer> answer) : answer_(std::move(answer)) {}

    // The module is looked up anew on each call and may be null, which leaves the icon and texts
    // empty.
    Ref<Sprite> ModuleIcon() const { return Module() ? Module()->Icon : Ref<Sprite>(); }
    std::string ModuleName() const { return Module() ? NLS::Localize(Module()->Name) : ""; }
    std::string ModuleDescription() const { return Module() ? Module()->DescriptionString() : ""; }
    Command ConfirmCommand() {
        // Off while a request is on its way, so a second click can't confirm the same change
        // twice.
        return this->MakeCommand([this] { Confirm(); }, [this] { return this->IsActive() && !request_.IsPending(); });
    }

    static void Fields(auto&& f) {
        using Self = ModuleConfirmationPopUp;
        f(Extends<Self, IPopUpViewModel>);
        f(Member<&Self::ModuleIcon>);
        f(Member<&Self::ModuleName>);
        f(Member<&Self::ModuleDescription>);
        f(Member<&Self::ConfirmCommand>);
    }

protected:
    virtual std::string ModuleId() const = 0;
    virtual void Confirm() = 0;
    /// Sends the request that the lobby has asked about.
    template <class Request>
    void SendConfirmed(Request request, Game::Client::Answer<Answer>& answered) {
        // Overwrites the tank, both slots and the confirmation flag. Whatever else the request
        // needs, such as ModuleId for an install, must be filled in by the caller beforehand.
        request.TankId = answer_->TankId;
        request.DroneSlotIndex = answer_->DroneSlotIndex;
        request.ModuleSlotIndex = answer_->ModuleSlotIndex;
        request.IsConfirmed = true;
        request_.Send(
            request, answered,
            [this](const auto& answer) {
                // Closing comes first, because the lobby may answer with another question, which
                // opens a pop-up of this same id with the new answer. Nothing after this line uses
                // the members of the closed one.
                this->Close();
                AnswerPaidChange(
                    answer->Result, [] {}, [&] { OpenPopUp(id, answer)->Execute(); });
            },
            [request](const auto& answer) { return IsAbout(request, answer); });
    }

    // The lobby's question as it arrived. The subclasses read the price and the module from it,
    // and SendConfirmed the tank and slots.
    const std::shared_ptr<Answer> answer_;

private:
    PendingRequest request_{*this};
    const ModuleSpecification* Module() const { return Context().ResourceManager().GetModuleSpecification(ModuleId()); }
};

// Adds the price to the shared confirmation, and takes the module from the answer, as it isn't in
// the drone yet.
class InstallModuleConfirmationPopUp final
    : public ModuleConfirmationPopUp<PopUpId::InstallModuleConfirmation, FromLobby::InstallModuleResponse> {
public:
    using ModuleConfirmationPopUp::ModuleConfirmationPopUp;

    int32_t InstallPriceBattlePoints() const { return answer_->BattlePointCost; }

    static void Fields(auto&& f) {
        f(Extends<InstallModuleConfirmationPopUp, ModuleConfirmationPopUp>);
        f(Member<&InstallModuleConfirmationPopUp::InstallPriceBattlePoints>);
    }

private:
    std::string ModuleId() const override { return answer_->ModuleId.value_or(""); }
    void Confirm() override {
        // A failed balance check ends here: no request goes out, and the pop-up stays open.
        if (!CheckBalance(answer_->BattlePointCost)) return;
        ToLobby::InstallModule request;
        request.ModuleId = answer_->ModuleId;
        SendConfirmed(request, Data().InstallModuleResponse);
    }
};

// Confirms a removal. It has no price of its own to show, and differs from the install in where it
// finds the module.
class RemoveModuleConfirmationPopUp final
    : public ModuleConfirmationPopUp<PopUpId::RemoveModuleConfirmation, FromLobby::RemoveModuleResponse> {
public:
    using ModuleConfirmationPopUp::ModuleConfirmationPopUp;

    static void Fields(auto&& f) { f(Extends<RemoveModuleConfirmationPopUp, ModuleConfirmationPopUp>); }

private:
    std::string ModuleId() const override {
        // The module is still in the drone while the question is open, so its id is read from
        // there, using the tank and slots of the answer.
        return TankDrone{answer_->TankId.value_or(""), answer_->DroneSlotIndex}.ModuleId(answer_->ModuleSlotIndex);
    }
    // SendConfirmed fills in the tank and slots, so a fresh request is enough.
    void Confirm() override { SendConfirmed(ToLobby::RemoveModule(), Data().RemoveModuleResponse); }
};

static_assert(PopUpEntry<InstallModulePopUpViewModel, TankDrone, int32_t>);
static_assert(PopUpEntry<InstallModuleConfirmationPopUp, std::shared_ptr<FromLobby::InstallModuleResponse>>);
static_assert(PopUpEntry<RemoveModuleConfirmationPopUp, std::shared_ptr<FromLobby::RemoveModuleResponse>>);
static_assert(Engine::Registered<ModuleAttributeViewModel>);

}  // namespace Vornholt::UI
