/*
 * Keeps the client's picture of one tank, and sends the wishes of its player to the server.
 * Handlers registered in the constructor copy server messages into fields and skill slots, then
 * raise events where listeners need to know. Requests such as buying change nothing locally:
 * credits and slots follow when the server answers with new attributes or items. The inventory
 * slots are made once, in the constructor, and later messages fill them by index.
 */
#include "game/client/objects/client_tank.h"

#include "engine/core/require.h"
#include "engine/physics/collider.h"
#include "game/client/client_map_service.h"
#include "game/client/objects/client_objectives.h"
#include "game/client/objects/interaction_script.h"
#include "game/core/items/item_configuration_specification.h"
#include "game/core/modifiers/modifier_specification.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "protocol/match/server_to_client/tutorial.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Client {

ClientTank::ClientTank(ClientMapService& mapService, const Core::TankSpecification& specification)
    : ClientUnit(mapService, specification),
      specification_(specification),
      supplys_{std::make_shared<ClientUnitSkillSlot>()} {
    // Ties each message type to its handler, by the parameter of the method. OnUnitSkillState is
    // not in the list because it overrides a method of ClientUnit.
    Handle(&ClientTank::OnTankAttributes);
    Handle(&ClientTank::OnGlobalTankAttributes);
    Handle(&ClientTank::OnTankConfiguration);
    Handle(&ClientTank::OnConsumableSkillState);
    Handle(&ClientTank::OnSetSkillSlotSkill);
    Handle(&ClientTank::OnTankItems);
    Handle(&ClientTank::OnStartTankChanneling);
    Handle(&ClientTank::OnTutorialEventReceived);
    Handle(&ClientTank::OnInteractionRequested);

    // The specification fixes how many slots a type has. A type with none gets no entry in
    // inventory_ at all, so a lookup by type has to allow for a missing key.
    for (const Engine::EnumMember& member : Engine::MembersOf<Common::ItemType>) {
        const auto type = static_cast<Common::ItemType>(member.Value);
        for (int32_t slot = 0; slot < specification.Inventory.Of(type); ++slot) {
            inventory_[type].push_back(std::make_shared<ClientTankInventorySlot>());
        }
    }
}

ClientTank::~ClientTank() = default;

// --- What others ask

Common::TankRole ClientTank::TankRole() const {
    using enum Common::TankRole;
    // The conversion goes from tank role to unit role, so the way back is found by trying each
    // tank role in turn.
    for (const Common::TankRole role : {HighTech, Predator, Support, Titan}) {
        if (Core::UnitSpecification::TankRoleAsRole(role) == specification_.UnitRole) return role;
    }
    return None;
}

int32_t ClientTank::TankTeamIndex() const {
    const ClientTank* own = mapService_.PlayerTank().get();
    if (own == this) return 0;
    // Place 0 in the player's team is reserved for his own tank, so his team mates count from 1
    // and other teams from 0. If AllTanks() holds A, own and B of one team, own gets 0, A gets 1
    // and B gets 2.
    int32_t index = own && own->Team() == Team() ? 1 : 0;
    for (const auto& tank : mapService_.AllTanks()) {
        if (tank.get() == this) break;
        // The own tank is left out because the starting value has already counted it.
        if (tank.get() != own && tank->Team() == Team()) ++index;
    }
    return index;
}

Engine::Collider* ClientTank::AudioCollider() const {
    return unitObject_ ? unitObject_->GetComponentInChildren<Engine::Collider>(Engine::Include::Inactive) : nullptr;
}

bool ClientTank::IsInBase() const {
    // Being in the base is read from the repair modifier that the base gives. On a map without
    // such a modifier the answer is false.
    const auto& repair = mapService_.Map().MapSpecification().BaseRepairModifier;
    return repair && HasModifier(repair->Id);
}

void ClientTank::SetCurrentResearchSpot(const std::shared_ptr<ClientResearchSpot>& spot) {
    // Held weakly, so the tank does not keep a spot alive. Passing null means that the tank has
    // left: listeners then get an empty list.
    currentResearchSpot_ = spot;
    OnAvailableResearchChanged.Raise(spot ? spot->Research() : ResearchList());
}

// --- Requests

void ClientTank::BuyItem(const std::string& itemId, int32_t level) { SendBuySell(itemId, level, true); }

void ClientTank::SellItem(const std::string& itemId, int32_t level) { SendBuySell(itemId, level, false); }

// Buying and selling share one message and differ in its Buy flag.
void ClientTank::SendBuySell(const std::string& itemId, int32_t level, bool buy) {
    auto request = std::make_shared<ToServer::BuySellItem>();
    request->InstanceId = InstanceId();
    request->ItemId = itemId;
    request->Level = level;
    request->Buy = buy;
    mapService_.Send(std::move(request));
}

void ClientTank::BuyResearch(const std::string& researchId) {
    // The spot sends the request. The local shared pointer keeps it alive during the call.
    if (const auto spot = CurrentResearchSpot()) spot->BuyResearch(*this, researchId);
}

void ClientTank::SendTutorialResponse(Common::TutorialResponseEventType response) {
    auto answer = std::make_shared<ToServer::TutorialResponseEvent>();
    answer->InstanceId = InstanceId();
    answer->ResponseEvent = response;
    mapService_.Send(std::move(answer));
}

// --- What the server tells

void ClientTank::OnTankAttributes(const FromServer::TankAttributes& message) {
    credits_ = message.Credits;
    respawnCooldownTick_ = message.RespawnCooldownTick;
    respawnCost_ = message.RespawnCost;
    // The exchange stores the new value before LooksCloaked() reads inHideout_. The material is
    // touched just when the flag flips, not on each message.
    if (std::exchange(inHideout_, message.InHideout) != message.InHideout) SwitchCloakedMaterial(LooksCloaked());
}

void ClientTank::OnGlobalTankAttributes(const FromServer::GlobalTankAttributes& message) {
    playerIsConnected_ = message.Connected;
    accumulatedCredits_ = message.AccumulatedCredits;
    kills_ = message.Kills;
    deaths_ = message.Deaths;
    assists_ = message.Assists;
    isBot_ = message.IsBot;
}

void ClientTank::OnStartTankChanneling(const FromServer::StartTankChanneling& message) {
    // A copy of its own, so that ChannelingStatus() stays valid after the handler returns. The
    // next message replaces it, and a pointer obtained earlier must not be used after that.
    channelingStatus_ = std::make_unique<FromServer::StartTankChanneling>(
        message.InstanceId, message.ChannelingDescription, message.StartTick, message.EndTick);
    OnChannelingStatusChanged.Raise(*this);
}

void ClientTank::OnInteractionRequested(const FromServer::InteractionRequest& message) {
    OnInteractionRequest.Raise(*this, message.RequestId.value_or(""));
}

void ClientTank::OnTutorialEventReceived(const FromServer::TutorialEvent& message) {
    const auto* script = dynamic_cast<const Core::InteractionScriptSpecification*>(
        mapService_.Map().GetSkillSpecification(message.InteractionScriptId.value_or("")));
    // For a record that is no interaction script nothing happens, and a script that is already
    // running goes on.
    if (!script) return;
    // The old script must end before the new one starts, as the tank holds one at a time.
    // Listeners hear of the new one after OnStart has run.
    if (interactionScript_) interactionScript_->OnTerminate();
    interactionScript_ = std::make_shared<InteractionScript>(Shared(*this), *script);
    interactionScript_->OnStart();
    OnTutorialEvent.Raise(*this, *script);
}

void ClientTank::OnUnitSkillState(const FromServer::UnitSkillState& message) {
    for (const auto& [type, slots] : inventory_) {
        for (const auto& slot : slots) {
            // The break leaves the slots of this item type; the other types are still searched.
            // Within a type, the first slot whose skill has the id takes the state.
            if (slot->Skill() && slot->Skill()->TakeState(message)) break;
        }
    }
    // The base class gets the message whether or not an inventory slot took it.
    ClientUnit::OnUnitSkillState(message);
}

void ClientTank::OnConsumableSkillState(const FromServer::ConsumableSkillState& message) {
    for (const auto& slot : supplys_) {
        auto* supply = dynamic_cast<ClientConsumableSkillManager*>(slot->Skill().get());
        // TakeState checks the id and stores state, cooldown and level before the stacks are set,
        // so listeners to the stacks find the rest up to date.
        if (supply && supply->TakeState(message)) return supply->SetStacksLeft(static_cast<float>(message.StacksLeft));
    }
}

void ClientTank::OnSetSkillSlotSkill(const FromServer::SetSkillSlotSkill& message) {
    using Type = FromServer::SetSkillSlotSkill::Type;
    // Each message puts a skill into the slot anew, even for the same id, and SetSkill detaches
    // the one before. A slot type other than the two below is ignored.
    const std::string id = message.SkillId.value_or("");
    if (message.SlotType == Type::Supply) {
        Engine::At(supplys_, message.SlotIndex)
            ->SetSkill(CreateSkill(mapService_.FindSupplySpecifcation(id), message.Level));
    } else if (message.SlotType == Type::TankSkills) {
        Engine::At(Skills(), message.SlotIndex)
            ->SetSkill(CreateSkill(mapService_.FindUserTriggeredSkillSpecification(id), message.Level));
    }
}

}  // namespace Vornholt::Game::Client
