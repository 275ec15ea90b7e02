#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "client/context/lobby_messages.h"
#include "engine/core/event.h"
#include "game/core/engine_names.h"
#include "game/core/records/links.h"
#include "net/common/shop.h"
#include "net/common/tank.h"

namespace Engine {
class Sprite;
}

namespace Vornholt::Game::Client {

class ClientContext;

struct StringResourceData {
    std::string Title, DescriptionText;
};

/// Look-ups of screens and widgets in the records and the data context. An id that names nothing, or a record of
/// another kind, gives null or the empty text; nothing here fails for it.
class DataContextServiceImpl {
public:
    explicit DataContextServiceImpl(ClientContext& context);

    Engine::Event<> ResearchProgressDataChanged, ControlPointProgressDataChanged;

    std::vector<FromLobby::ShopOfferData> GetShopOffers(Common::ShopCategory category) const;

    // Tanks and other units
    const Core::TankSpecification* GetTankSpecification(std::string_view tankId) const;
    const Core::MarchingCreepSpecification* GetMarchingCreepSpecification(std::string_view id) const;
    const Core::CreepSpecification* GetCreepSpecification(std::string_view id) const;
    const Core::BaseDefenseSpecification* GetBaseDefenseSpecification(std::string_view id) const;
    std::string GetTankNameId(std::string_view tankId) const;
    std::string GetTankDescriptionId(std::string_view tankId) const;
    Ref<Engine::Sprite> GetUnknownTankIcon() const;

    // Skills
    const Core::SkillSpecification* GetSkillSpecification(std::string_view tankId, int32_t skillIndex) const;
    Ref<Engine::Sprite> GetTankSkillIcon(std::string_view tankId, int32_t skillIndex) const;
    int32_t GetTankSkillLevel(std::string_view tankId, int32_t skillIndex) const;

    // Designs, which are also called skins
    const Core::TankDesignSpecification* GetTankDesignSpecification(std::string_view skinId) const;
    std::string GetSkinNameId(std::string_view skinId) const;
    std::string GetTankForSkin(std::string_view skinId) const;
    std::string GetDefaultSkinForTank(std::string_view tankId) const;
    Ref<SceneObject> GetTankObjectTemplate(std::string_view skinId) const;
    void ApplySkin(SceneObject& tank, std::string_view skinId) const;

    // Drones
    Ref<Engine::Sprite> GetTankDroneIcon(std::string_view tankId) const;
    std::string GetDroneNameId(std::string_view droneId) const;
    std::string GetDroneName(std::string_view droneId) const;
    Ref<SceneObject> GetDroneObjectTemplate(std::string_view droneId) const;

    // The player
    Ref<Engine::Sprite> GetProfileLevelIcon(int32_t profileLevel) const;
    /// "2y", "4d", "24h", "1m", rounded up; "0d" without premium.
    std::string GetPremiumTimeString() const;
    int32_t GetBattlePointsBalance() const;
    int32_t GetBraskPointsBalance() const;
    /// The stock of the components of the first tier.
    std::map<Common::ComponentId, int32_t> GetComponentInventory() const;

    StringResourceData GetSupplyStringResources(std::string_view supplyId) const;
    StringResourceData GetComponentStringResources(std::string_view componentId) const;
    StringResourceData GetModuleStringResources(std::string_view moduleId) const;

private:
    ClientContext& context_;
    Engine::Subscription research_, controlPoints_;
};

}  // namespace Vornholt::Game::Client
