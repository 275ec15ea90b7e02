/*
 * Adds to a unit what a tank has beyond it: an inventory, a supply skill, credits, and a player
 * whose requests arrive as messages. Init binds the messages to their handlers, which check a
 * request and pass it on to skills, shop, research or the team's tanks. Going the other way,
 * OnNetworkSync sends the regular state, while the visibility and reconnect hooks bring clients up
 * to date that have missed some of it. The overrides call ServerUnit first, except where the tank
 * must act before it, as on removal.
 */
#include "game/server/objects/server_tank.h"

#include <cmath>

#include "game/core/items/item_configuration_specification.h"
#include "game/core/modifiers/modifier_specification.h"
#include "game/core/records/map_specification.h"
#include "game/core/scene/i_map.h"
#include "game/server/i_server_map_service.h"
#include "game/server/objectives/server_research.h"
#include "game/server/skills/server_user_triggered_skill.h"
#include "protocol/match/client_to_server/instance_messages.h"
#include "protocol/match/server_to_client/skills.h"
#include "protocol/match/server_to_client/tank_setup.h"
#include "protocol/match/server_to_client/units.h"

namespace Vornholt::Game::Server {

namespace {
// Like any object in an unnamed namespace that nothing uses, it matters only through its
// construction at program start.
const ServerObjectEntry<ServerTank, Core::TankSpecification> tankEntry;
}

// The inventory gets a reference to a tank that is still being built, so its constructor may keep
// it but must not call into the tank.
ServerTank::ServerTank(const Core::TankSpecification& specification, const ObjectOrigin& origin)
    : ServerUnit(specification, origin), base_(specification), inventory_(*this, specification.Inventory) {
    AddKind<ServerTank>();
}

ServerTank::~ServerTank() = default;

void ServerTank::Init() {
    ServerUnit::Init();
    BindMessages();
    WatchForStatistics();
    // Goes to all clients, whether they see the tank or not. OnNetworkVisibilityChanged sends the
    // same message again to those that gain sight of it.
    subscriptions_.push_back(
        supply_.OnSkillChanged.Subscribe([this](auto&, auto*) { MapService().SendToAll(SupplyMessage()); }));
}

void ServerTank::OnTick() {
    ServerUnit::OnTick();
    // Raised again in every tick in which the state holds, so a listener must bear being called
    // repeatedly.
    if (InterruptAccessories()) OnInterruptAccessories.Raise(*this);
    UpdateSurvivor();
}

void ServerTank::OnNetworkInstanceRemoved() {
    // The skills are detached before the base class takes the instance off the network, so they
    // still find the tank as it was. They stay in their slots; the local copy keeps one alive
    // should its slot be emptied meanwhile.
    for (ServerTankInventorySlot& slot : inventory_.Slots) {
        if (const auto skill = slot.Skill()) skill->OnDetach(*this);
    }
    if (const auto skill = supply_.Skill()) skill->OnDetach(*this);
    ServerUnit::OnNetworkInstanceRemoved();
}

// Matches the two enumerations by the names of their values. A role without a namesake gives None,
// so renaming a value on one side changes the result without any error.
Common::TankRole ServerTank::TankRole() const {
    return Engine::FromName<Common::TankRole>(Engine::NameOf(UnitRole())).value_or(Common::TankRole::None);
}

// Goes by the repair modifier of the map and not by position: the answer is true for as long as
// the tank carries that modifier, and false on a map that has none.
bool ServerTank::IsInBase() const {
    const auto& baseRepair = MapService().Map().MapSpecification().BaseRepairModifier;
    return baseRepair && HasModifier(baseRepair->Id);
}

// Looks among the skills of the unit, then in the supply slot, then in the inventory, and gives
// null if none holds it. The specification is compared by address, so an equal copy is not found.
UnitSkillSlot::SkillPtr ServerTank::FindUnitSkill(const Core::UserTriggeredSkillSpecification& specification) const {
    if (auto skill = ServerUnit::FindUnitSkill(specification)) return skill;
    const auto holdsIt = [&](const UnitSkillSlot& slot) {
        return slot.Skill() && &slot.Skill()->Specification() == &specification;
    };
    if (holdsIt(supply_)) return supply_.Skill();
    const auto slot = std::ranges::find_if(inventory_.Slots, holdsIt);
    return slot == inventory_.Slots.end() ? nullptr : slot->Skill();
}

// --- Its player

bool ServerTank::IsBot() const { return !Owner() || Owner()->IsBot(); }

void ServerTank::SetPlayerIsConnected(bool isConnected) {
    // A repeated report changes nothing and raises nothing. Below, the event comes before the
    // field is set, so a listener still finds the old state in the tank.
    if (isConnected == playerIsConnected_) return;
    (isConnected ? OnReconnect : OnDisconnect).Raise(*this);
    playerIsConnected_ = isConnected;
}

void ServerTank::StartChanneling(const std::string& description, uint32_t startTick, uint32_t endTick) {
    SendToOwner(std::make_shared<ToClient::StartTankChanneling>(InstanceId(), description, startTick, endTick));
    OnChannelingStatusChanged.Raise(*this);
}

void ServerTank::BindMessages() {
    using namespace FromClient;
    auto& actions = PlayerMessageActions;
    actions.SetAction<Buyback>([this](auto&, auto&) { OnBuyback(); });
    actions.SetAction<FromClient::BuySellItem>([this](auto&, auto& request) { OnClientBuySellItem(request); });
    actions.SetAction<ShopStatus>([this](auto&, auto& status) { OnShopStatus(status.IsOpen); });
    actions.SetAction<PurchaseResearch>([this](auto& player, auto& request) { OnPurchaseResearch(player, request); });
    actions.SetAction<SetAutobuyShopItems>([this](auto&, auto& wish) { AutobuyShopItems = wish.Autobuy; });
    actions.SetAction<TutorialResponseEvent>(
        [this](auto&, auto& response) { OnTutorialResponse.Raise(*this, response.ResponseEvent); });
    actions.SetAction<FromClient::SetCommanderOrder>([this](auto&, auto& order) { OnSetCommanderOrder(order); });
}

void ServerTank::TryToSetExternTargetingCommand(Core::MotorCommandPtr command) {
    // The command is dropped without an answer. Commands for other systems, such as aiming, still
    // get through while movement is disabled.
    if (command->System == Common::TargetingSystem::Movement && MovementUserInputDisabled()) return;
    ServerUnit::TryToSetExternTargetingCommand(std::move(command));
}

void ServerTank::OnClientActivateUnitSkill(const FromClient::ActivateUnitSkill& request) {
    ServerUnit::OnClientActivateUnitSkill(request);
    const auto isMeant = [&](const UnitSkillSlot& slot) {
        return slot.Skill() && slot.Skill()->Specification().Id == request.SkillId;
    };
    // The supply counts as an accessory, so AccessoriesDisabled inhibits it. A match ends the
    // search, and the inventory is not looked at.
    if (isMeant(supply_)) {
        ActivateUnlessInhibited(*supply_.Skill(), request, AccessoriesDisabled());
        return;
    }
    // Does not stop at the first match: if two slots hold a skill with this id, both get the
    // request. Only attachments and consumables are subject to AccessoriesDisabled.
    for (const ServerTankInventorySlot& slot : inventory_.Slots) {
        const bool isAccessory = slot.Type == Common::ItemType::Attachment || slot.Type == Common::ItemType::Consumable;
        if (isMeant(slot)) ActivateUnlessInhibited(*slot.Skill(), request, isAccessory && AccessoriesDisabled());
    }
}

void ServerTank::OnSetCommanderOrder(const FromClient::SetCommanderOrder& order) {
    const auto target = order.TargetId ? MapService().FindMapObject(*order.TargetId) : nullptr;
    // An order without a target is valid and passes null on. One that names an unknown target, or
    // whose value is infinite or not a number, is dropped as a whole.
    if ((order.TargetId && !target) || !std::isfinite(order.Value)) return;
    // Without a MapObjectId the order goes to all tanks of the team, otherwise to the one with
    // that id. The id of a tank of another team matches nothing here.
    for (const auto& tank : MapService().GetTanksOfTeam(Team())) {
        if (!order.MapObjectId || order.MapObjectId == tank->InstanceId())
            tank->SetCommanderOrder(target.get(), order.Value);
    }
}

void ServerTank::OnPurchaseResearch(ServerMapPlayer& player, const FromClient::PurchaseResearch& request) {
    if (const auto spot = Server::As<ServerResearchSpot>(MapService().FindMapObject(request.ResearchSpotInstanceId)))
        spot->PurchaseResearch(player, *this, request.ResearchSkillId.value_or(""));
}

// --- Keeping the clients up to date

MessageToClient ServerTank::SupplyMessage() const {
    // An empty slot is sent as an empty id with level -1, which sets it apart from a skill of
    // level 0.
    const auto& skill = supply_.Skill();
    return std::make_shared<ToClient::SetSkillSlotSkill>(InstanceId(), ToClient::SetSkillSlotSkill::Type::Supply, 0,
                                                         skill ? skill->Specification().Id : "",
                                                         skill ? skill->Level() : -1);
}

void ServerTank::OnNetworkSync() {
    ServerUnit::OnNetworkSync();
    if (!Owner()) return;

    // Credits, hideout and buyback go to the owner alone, whereas the score below goes to all
    // clients regardless of sight.
    auto own = NewMessage<ToClient::TankAttributes>();
    own->Credits = credits_;
    own->InHideout = IsInHideout();
    own->RespawnCooldownTick = buybackCooldownTick_;
    own->RespawnCost = buybackCost_;
    SendToOwner(own);

    auto score = NewMessage<ToClient::GlobalTankAttributes>();
    score->Connected = playerIsConnected_;
    score->AccumulatedCredits = AccumulatedCredits();
    score->Kills = Kills();
    score->Deaths = Deaths();
    score->Assists = Assists();
    score->IsBot = IsBot();
    MapService().SendToAll(score);

    // Skill states are sent just when they have changed, which is why a client that joins later
    // must get them from the hooks below.
    if (supply_.StateMessageChanged()) SendToOwner(supply_.StateMessage());
    for (const ServerTankInventorySlot& slot : inventory_.Slots) {
        if (slot.Skill() && slot.Skill()->StateMessageChanged()) SendToOwner(slot.Skill()->StateMessage());
    }
}

void ServerTank::OnNetworkVisibilityChanged(Clients clients, bool networkVisible) {
    ServerUnit::OnNetworkVisibilityChanged(clients, networkVisible);
    if (!networkVisible || Destroyed()) return;
    MapService().SendTo(clients, SupplyMessage());
    // That message makes a new skill on the client, which has all its charges.
    if (supply_.Skill() && std::ranges::count(clients, Owner())) SendToOwner(supply_.StateMessage());
}

void ServerTank::OnNetworkInstanceReconnect(ServerMapClient& client) {
    ServerUnit::OnNetworkInstanceReconnect(client);
    if (configuration_) MapService().SendTo(&client, configuration_);
    if (&client == Owner()) {
        SendToOwner(InventoryMessage());
        // A new client knows none of its cooldowns. Those of the other slots are sent together with their skills.
        if (RecallSkill()) SendToOwner(RecallSkill()->StateMessage());
        // Sent without asking StateMessageChanged, since the new client needs the states even if
        // nothing has changed on the server.
        for (const UnitSkillSlot& slot : inventory_.Slots) {
            if (slot.Skill()) SendToOwner(slot.Skill()->StateMessage());
        }
    }
    // Covers a tank that the client's team knows of but does not see at the moment, so that the
    // client learns of its death all the same.
    if (IsDead() && IsCreated(client.Team()) && !IsVisible(client.Team()))
        MapService().SendTo(&client, CreateDestructibleObjectState(true));
}

}  // namespace Vornholt::Game::Server
