#pragma once

#include <map>

#include "game/client/objects/client_unit.h"
#include "game/core/items/recommended_item_finder.h"
#include "game/core/objects/i_tank.h"
#include "game/core/records/tank_specification.h"
#include "net/common/match.h"

namespace Engine {
class Collider;
}

namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient {
struct ConsumableSkillState;
struct GlobalTankAttributes;
struct InteractionRequest;
struct InventorySlot;
struct SetSkillSlotSkill;
struct StartTankChanneling;
struct TankAttributes;
struct TankConfiguration;
struct TankItems;
struct TutorialEvent;
}  // namespace Vornholt::GameServerGameClientProtocol::GameServerToGameClient

namespace Vornholt::Game::Client {

class InteractionScript;

/// The tank of a player or a bot: its score, its set-up and its items, and the requests that its player can make.
class ClientTank final : public ClientUnit,
                         public virtual Core::ITank,
                         public IMiniMapInstance,
                         public Common::IInventoryAccess {
public:
    using Item = Core::ItemConfigurationSpecification;
    using InventorySlots = std::vector<std::shared_ptr<ClientTankInventorySlot>>;
    using ResearchList = std::vector<const Core::ResearchSkillSpecification*>;

    ClientTank(ClientMapService& mapService, const Core::TankSpecification& specification);
    ~ClientTank() override;

    Engine::Event<ClientTank&> OnChannelingStatusChanged, OnInventoryChanged, OnConfigurationChanged;
    Engine::Event<const ResearchList&> OnAvailableResearchChanged;
    Engine::Event<ClientTank&, const Core::InteractionScriptSpecification&> OnTutorialEvent;
    Engine::Event<ClientTank&, const std::string&> OnInteractionRequest;  // with the id of the request

    const Core::TankSpecification& Specification() const override { return specification_; }
    const std::string& TankId() const override { return specification_.Id; }
    std::string TankName() const { return SpecificationName(); }
    Common::TankRole TankRole() const override;
    Engine::Sprite* MiniMapIconTexture() const override { return specification_.MiniMapIcon.Get(); }
    /// Its place among the tanks of its team, from 0. The player's own tank is the first of his team.
    int32_t TankTeamIndex() const;
    Engine::Collider* AudioCollider() const;

    // The score board.
    bool PlayerIsConnected() const override { return playerIsConnected_; }
    /// True as well for a tank that nobody owns, such as a tutorial's enemy: the server sends no score for it.
    bool IsBot() const override { return isBot_ || Owner() == 0; }
    float AccumulatedCredits() const override { return accumulatedCredits_; }
    int32_t Kills() const override { return kills_; }
    int32_t Deaths() const override { return deaths_; }
    int32_t Assists() const override { return assists_; }

    // What only its own player is told.
    float Credits() const override { return credits_; }
    bool InHideout() const { return inHideout_; }
    uint32_t BuybackCooldowntick() const override { return respawnCooldownTick_; }
    uint32_t BuybackCost() const override { return respawnCost_; }
    /// The last one; none before the first.
    const FromServer::StartTankChanneling* ChannelingStatus() const { return channelingStatus_.get(); }

    // The set-up that its player brought into the match.
    int32_t Level() const override { return level_; }
    const std::string& PlayerCountryCode() const override { return playerCountryCode_; }
    std::string SupplyName;
    const std::string& TankDroneName() const { return tankDroneName_; }
    const Core::TankDroneSpecification* TankDroneSpecification() const { return droneSpecification_; }
    /// Up to three; none in the place of an empty id.
    const std::vector<const Core::ModuleSpecification*>& Modules() const { return modules_; }
    /// The items with the player's own components, by id. They live as long as the tank.
    const std::map<std::string, const Item*, std::less<>>& CustomItemConfigurations() const { return customItems_; }
    const std::vector<const Item*>& CustomRecommendations() const { return customRecommendations_; }

    const std::map<Common::ItemType, InventorySlots>& Inventory() const { return inventory_; }
    /// Exactly one slot.
    const std::vector<std::shared_ptr<ClientUnitSkillSlot>>& Supplys() const { return supplys_; }
    int32_t GetItemLevel(Common::ItemType type, std::string_view itemId) const override;
    int32_t GetItemQuantity(Common::ItemType type, std::string_view itemId) const override;

    bool IsInBase() const;
    std::shared_ptr<ClientResearchSpot> CurrentResearchSpot() const { return currentResearchSpot_.lock(); }
    void SetCurrentResearchSpot(const std::shared_ptr<ClientResearchSpot>& spot);

    // Requests to the server.
    void BuyItem(const std::string& itemId, int32_t level);
    void SellItem(const std::string& itemId, int32_t level);
    /// Does nothing away from a research spot.
    void BuyResearch(const std::string& researchId);
    void SendTutorialResponse(Common::TutorialResponseEventType response);

    float DriveSpeed() const override { return std::max(ClientUnit::DriveSpeed(), specification_.MinDriveSpeed); }
    bool AccessoriesDisabled() const override { return modified_.AccessoriesDisabled; }
    bool InterruptAccessories() const override { return modified_.InterruptAccessories; }
    bool MovementUserInputDisabled() const override { return modified_.MovementUserInputDisabled; }
    bool AttackUserInputDisabled() const override { return modified_.AttackUserInputDisabled; }

private:
    void InitSkills() override {}  // they come with the configuration
    bool LooksCloaked() const override { return Cloaked() || (inHideout_ && !Unhidden()); }
    void InternChangeModel(SceneObject* modelTemplate) override;
    void ReleaseModel() override;
    void InternOnDestroyEvent() override;

    void OnTankAttributes(const FromServer::TankAttributes& message);
    void OnGlobalTankAttributes(const FromServer::GlobalTankAttributes& message);
    void OnStartTankChanneling(const FromServer::StartTankChanneling& message);
    void OnInteractionRequested(const FromServer::InteractionRequest& message);
    void OnTutorialEventReceived(const FromServer::TutorialEvent& message);
    void OnUnitSkillState(const FromServer::UnitSkillState& message) override;
    void OnConsumableSkillState(const FromServer::ConsumableSkillState& message);
    void OnSetSkillSlotSkill(const FromServer::SetSkillSlotSkill& message);
    void SendBuySell(const std::string& itemId, int32_t level, bool buy);

    // client_tank_setup.cpp
    void OnTankConfiguration(const FromServer::TankConfiguration& message);
    void SetDrone(const Core::TankDroneSpecification* drone);
    void ShareLooksWithDrone(bool share);
    void SetSkillLevels(const std::vector<int32_t>& levels);
    void CustomizeItems(const FromServer::TankConfiguration& message);
    void OnTankItems(const FromServer::TankItems& message);
    void UpdateSlot(ClientTankInventorySlot& slot, const FromServer::InventorySlot& onServer);
    const ClientTankInventorySlot* FindSlot(Common::ItemType type, std::string_view itemId) const;

    const Core::TankSpecification& specification_;
    bool playerIsConnected_ = false, isBot_ = false, inHideout_ = false;
    float accumulatedCredits_ = 0, credits_ = 0;
    int32_t kills_ = 0, deaths_ = 0, assists_ = 0, level_ = 0;
    uint32_t respawnCooldownTick_ = 0, respawnCost_ = 0;
    std::unique_ptr<FromServer::StartTankChanneling> channelingStatus_;

    std::string playerCountryCode_, tankDroneName_;
    const Core::TankDroneSpecification* droneSpecification_ = nullptr;
    Ref<SceneObject> drone_;
    const Core::TankDesignSpecification* tankDesign_ = nullptr;
    std::vector<const Core::ModuleSpecification*> modules_;
    std::vector<std::unique_ptr<Item>> customizedCopies_;  // also those of earlier set-ups, which slots may still show
    std::map<std::string, const Item*, std::less<>> customItems_;
    std::vector<const Item*> customRecommendations_;

    std::map<Common::ItemType, InventorySlots> inventory_;
    std::vector<std::shared_ptr<ClientUnitSkillSlot>> supplys_;
    std::weak_ptr<ClientResearchSpot> currentResearchSpot_;
    std::shared_ptr<InteractionScript> interactionScript_;
};

}  // namespace Vornholt::Game::Client
