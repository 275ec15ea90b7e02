#pragma once

#include <map>
#include <set>

#include "game/core/objects/i_tank.h"
#include "game/core/records/tank_specification.h"
#include "game/server/objects/currency_log.h"
#include "game/server/objects/server_unit.h"
#include "game/server/objects/tank_inventory.h"
#include "game/server/objects/tank_statistics.h"
#include "net/common/match.h"

namespace Vornholt::GameServerGameClientProtocol {
namespace GameClientToGameServer {
struct BuySellItem;
struct PurchaseResearch;
struct SetCommanderOrder;
}  // namespace GameClientToGameServer
namespace GameServerToGameClient {
struct TankConfiguration;
}
}  // namespace Vornholt::GameServerGameClientProtocol

namespace Vornholt::LobbyCoreGameServerProtocol::GameServerToLobbyCore {
struct MissionResults;
}

namespace Vornholt::Game::Server {

/// The tank of a player, human or bot, or one that a skill has made. Its subjects have a source file each:
/// tank_configuration.cpp, tank_shop.cpp, tank_respawn.cpp and tank_statistics.cpp.
class ServerTank final : public ServerUnit, public Core::ITank {
public:
    using Item = Core::ItemConfigurationSpecification;

    ServerTank(const Core::TankSpecification& specification, const ObjectOrigin& origin);
    ~ServerTank() override;
    void Init() override;

    /// With the target (may be none) and the value of the order.
    Engine::Event<ServerTank&, ServerMapObject*, float> OnCommanderOrder;
    /// Raised before `PlayerIsConnected` changes.
    Engine::Event<ServerTank&> OnDisconnect, OnReconnect;
    Engine::Event<ServerTank&> OnChannelingStatusChanged;
    Engine::Event<ServerTank&, Common::TutorialResponseEventType> OnTutorialResponse;
    /// In every tick in which `InterruptAccessories` holds.
    Engine::Event<ServerTank&> OnInterruptAccessories;

    /// The player's wish to have items bought for him.
    bool AutobuyShopItems = false;
    /// A bot's brain drives it.
    bool IsAIControlled = false;
    /// In place of those of its record.
    std::optional<std::vector<const Item*>> CustomRecommendedItems;
    TankStatistics Statistics;

    const Core::TankSpecification& Specification() const override { return base_; }

    // clang-format off
    float DriveSpeed() const override               { return std::max(ServerUnit::DriveSpeed(), base_.MinDriveSpeed); }
    bool AccessoriesDisabled() const override       { return mod_.AccessoriesDisabled; }
    bool InterruptAccessories() const override      { return mod_.InterruptAccessories; }
    bool MovementUserInputDisabled() const override { return mod_.MovementUserInputDisabled; }
    bool AttackUserInputDisabled() const override   { return mod_.AttackUserInputDisabled; }
    // clang-format on
    const std::string& TankId() const override { return base_.Id; }
    Common::TankRole TankRole() const override;
    /// Whether the tank has the map's repair modifier of the bases.
    bool IsInBase() const;

    // Its player
    /// True as well for a tank without an owner.
    bool IsBot() const override;
    bool PlayerIsConnected() const override { return playerIsConnected_; }
    void SetPlayerIsConnected(bool isConnected);
    /// Shows the player a bar that fills between the two ticks.
    void StartChanneling(const std::string& description, uint32_t startTick, uint32_t endTick);
    void StopChanneling() { StartChanneling({}, 0, 0); }
    void SetCommanderOrder(ServerMapObject* target, float value) { OnCommanderOrder.Raise(*this, target, value); }

    // What the player brought from the lobby
    /// Keeps a copy, with its own instance id. The skill slots are empty until the first one.
    void SetTankConfiguration(const ToClient::TankConfiguration& configuration);
    int32_t Level() const override { return level_; }
    const std::string& PlayerCountryCode() const override { return playerCountryCode_; }
    UnitSkillSlot& Supply() { return supply_; }
    const UnitSkillSlot& Supply() const { return supply_; }

    // Credits and the shop
    float Credits() const override { return credits_; }
    float AccumulatedCredits() const override { return Statistics.AccumulatedCredits; }
    /// Earnings: scaled for bots, counted and logged.
    void AddCredits(float amount, CreditsChangeContext context, std::string_view comment = {});
    void SetCredits(float credits) { credits_ = credits; }
    const TankInventory& Inventory() const { return inventory_; }
    /// Buys up to the level, or sells the level and all above it. Some refusals are told to the owner.
    bool BuySellItem(std::string_view itemId, int32_t level, bool buy);
    /// Buys recommended items while the credits last.
    void PerformAutobuyShopItems();
    bool HasHealingConsumable() const override;

    // Death
    uint32_t BuybackCooldowntick() const override { return buybackCooldownTick_; }
    uint32_t BuybackCost() const override { return buybackCost_; }
    float GetRemainingDeathPenaltySec() const;

    // Statistics
    int32_t Kills() const override { return Statistics.Kills; }
    int32_t Deaths() const override { return Statistics.Deaths; }
    int32_t Assists() const override { return Statistics.Assists; }
    /// Kills that followed each other quickly; 0 once the last one is too long ago.
    int32_t KillCombo() const;
    void AddKill(ServerTank& victim);
    void AddAchievement(const Core::AchievementSpecification& achievement);
    /// Ends its streak and its combo.
    void ResetTankKillValue();
    void AcquireMissionResults(ToLobbyCore::MissionResults& results) const;

    UnitSkillSlot::SkillPtr FindUnitSkill(const Core::UserTriggeredSkillSpecification& specification) const override;
    void TryToSetExternTargetingCommand(Core::MotorCommandPtr command) override;
    void OnNetworkInstanceReconnect(ServerMapClient& client) override;
    void OnNetworkInstanceRemoved() override;

private:
    struct Trade;

    void OnTick() override;
    void OnNetworkSync() override;
    void OnNetworkVisibilityChanged(Clients clients, bool networkVisible) override;
    void InternOnDeathEvent() override;
    void HandleRespawn() override;
    void InitSkills() override {}
    void OnClientActivateUnitSkill(const FromClient::ActivateUnitSkill& request) override;

    void BindMessages();
    void OnSetCommanderOrder(const FromClient::SetCommanderOrder& order);
    void OnPurchaseResearch(ServerMapPlayer& player, const FromClient::PurchaseResearch& request);
    MessageToClient SupplyMessage() const;

    void InstallSkills(const ToClient::TankConfiguration& configuration);
    void InstallModules(const ToClient::TankConfiguration& configuration);
    void InstallSupply(const std::string& supplyId);
    void CustomizeItems(const ToClient::TankConfiguration& configuration);
    const Core::ComponentSpecification* AllowedComponent(std::string_view itemId, std::string_view componentId) const;

    const Item* FindItemForSale(std::string_view itemId) const;
    std::optional<Trade> PlanTrade(const Item& item, int32_t level, bool buy);
    void CarryOut(const Trade& trade);
    void ChangeItemModifiers(const Item& item, int32_t firstLevel, int32_t lastLevel, int32_t stacks, bool add);
    void UpdateItemSkill(ServerTankInventorySlot& slot, bool levelChanged);
    void KeepCooldown(const ServerTankInventorySlot& slot);
    void Consume(ServerTankInventorySlot& slot);
    void ClearInventory();
    void OnClientBuySellItem(const FromClient::BuySellItem& request);
    void OnShopStatus(bool isOpen);
    std::vector<const Item*> ItemsToAutobuy() const;
    MessageToClient InventoryMessage() const;

    void OnBuyback();
    float MatchTimeSec() const;

    void WatchForStatistics();
    void UpdateSurvivor();

    const Core::TankSpecification& base_;
    bool playerIsConnected_ = false;

    std::shared_ptr<const ToClient::TankConfiguration> configuration_;
    int32_t level_ = 0;
    std::string playerCountryCode_;
    std::vector<std::string> installedModules_;
    UnitSkillSlot supply_{*this};

    float credits_ = 0;
    TankInventory inventory_;
    /// By the player himself, so they are not bought for him again.
    std::set<std::string, std::less<>> soldItems_;
    /// The ends of the cooldowns of skills that items have brought, by skill.
    std::map<std::string, uint32_t, std::less<>> itemCooldowns_;
    /// The tank's own copies of the items into which the player has built components, by id.
    std::map<std::string, std::unique_ptr<Item>, std::less<>> customItemConfigurations_;

    uint32_t buybackCost_ = 0, buybackCooldownTick_ = 0;

    int32_t killCombo_ = 0;
    uint32_t lastComboTick_ = 0;
    std::optional<uint32_t> lowHullSince_;

    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Vornholt::Game::Server
