/*
 * Answers the questions of screens about units, skills, designs, drones, offers and balances. It
 * draws on two sources: the records of the resource manager and the latest lobby messages in the
 * data context. Record look-ups by id go through Lookup, which turns a failed one into null, and
 * the getters pass that on as null or empty text. Nothing is cached, so a call sees the state of
 * that moment. Two events of the data context are raised again as its own. The ClientContext is
 * held by reference and must outlive this object.
 */
#include "client/context/data_context_service_impl.h"

#include <cmath>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/context/levels.h"
#include "engine/core/scene_object.h"
#include "engine/core/text.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "game/core/items/permanent_modifier_specification.h"
#include "game/core/loading/cached_resource_loader.h"
#include "game/core/models/unit_material_manager.h"
#include "game/core/records/npc_specifications.h"
#include "game/core/records/tank_equipment.h"
#include "game/core/records/tank_specification.h"
#include "game/core/skill/skill_specification.h"
#include "nls/nls_adapter.h"
#include "nls/nls_string_resource.h"
#include "protocol/lobby/account_information.h"
#include "protocol/lobby/acquisitions.h"
#include "protocol/lobby/shop.h"
#include "protocol/lobby/tanks.h"

namespace Vornholt::Game::Client {

using Core::IResourceLoader;
using Services = DataContextServiceImpl;

namespace {

/// Ids come from the lobby, which may know records that this client lacks.
template <class Record>
const Record* Lookup(const ClientContext& context, const Record* (IResourceLoader::*get)(std::string_view),
                     std::string_view id) {
    // Only std::runtime_error and its descendants count as a missing record; any other exception
    // still reaches the caller.
    try {
        return (context.ResourceManager().*get)(id);
    } catch (const std::runtime_error&) {
        return nullptr;
    }
}

template <class Kind>
const Kind* MapObject(const ClientContext& context, std::string_view id) {
    // A dynamic_cast of null is null, so an unknown id and a record of another kind end alike: a
    // base defense asked for as a tank gives null.
    return dynamic_cast<const Kind*>(Lookup(context, &IResourceLoader::GetMapObjectSpecification, id));
}

const Core::TankDroneSpecification* Drone(const ClientContext& context, std::string_view id) {
    return Lookup(context, &IResourceLoader::GetTankDroneSpecification, id);
}

// Fits any record with a Name and a DescriptionString(). The title is localized here, while the
// description is taken as the record returns it.
template <class Record>
StringResourceData TextsOf(const Record* record) {
    return record ? StringResourceData{NLS::Localize(record->Name), record->DescriptionString()} : StringResourceData{};
}

}  // namespace

// Both lambdas capture this, so the object must stay where it was built. The subscriptions are
// declared after the events they raise, and are therefore destroyed before them.
Services::DataContextServiceImpl(ClientContext& context)
    : context_(context),
      research_(context.DataContext.ResearchStateChanged.Subscribe([this] { ResearchProgressDataChanged.Raise(); })),
      controlPoints_(
          context.DataContext.ControlPointStateChanged.Subscribe([this] { ControlPointProgressDataChanged.Raise(); })) {
}

std::vector<FromLobby::ShopOfferData> Services::GetShopOffers(Common::ShopCategory category) const {
    const auto& shop = context_.DataContext.ShopData;
    if (!shop) return {};
    // The list is copied first, because erasing from the message itself would take the other
    // categories away from everyone who shares it.
    auto offers = shop->OfferData;
    std::erase_if(offers, [&](const auto& offer) { return offer.ShopCategory != category; });
    return offers;
}

const Core::TankSpecification* Services::GetTankSpecification(std::string_view tankId) const {
    return MapObject<Core::TankSpecification>(context_, tankId);
}

const Core::MarchingCreepSpecification* Services::GetMarchingCreepSpecification(std::string_view id) const {
    return MapObject<Core::MarchingCreepSpecification>(context_, id);
}

const Core::CreepSpecification* Services::GetCreepSpecification(std::string_view id) const {
    return MapObject<Core::CreepSpecification>(context_, id);
}

const Core::BaseDefenseSpecification* Services::GetBaseDefenseSpecification(std::string_view id) const {
    return MapObject<Core::BaseDefenseSpecification>(context_, id);
}

// Gives the resource id and not the localized text; the caller has to translate it.
std::string Services::GetTankNameId(std::string_view tankId) const {
    const auto* tank = GetTankSpecification(tankId);
    return tank ? tank->Name.ResourceId : "";
}

std::string Services::GetTankDescriptionId(std::string_view tankId) const {
    const auto* tank = GetTankSpecification(tankId);
    return tank ? tank->Description.ResourceId : "";
}

Ref<Engine::Sprite> Services::GetUnknownTankIcon() const {
    return context_.ClientConfigurationFixed->PlaceholderTankIcon;
}

const Core::SkillSpecification* Services::GetSkillSpecification(std::string_view tankId, int32_t skillIndex) const {
    const auto* tank = GetTankSpecification(tankId);
    // The sign is tested before the cast to size_t, which would turn -1 into a huge index. With
    // four skills, 0 to 3 are valid, and -1 and 4 give null.
    if (!tank || skillIndex < 0 || skillIndex >= std::ssize(tank->SkillIds)) return nullptr;
    return Lookup(context_, &IResourceLoader::GetSkillSpecification, tank->SkillIds[static_cast<size_t>(skillIndex)]);
}

Ref<Engine::Sprite> Services::GetTankSkillIcon(std::string_view tankId, int32_t skillIndex) const {
    // Only skills that the user triggers carry an icon here. The cast gives null for other kinds,
    // and for the null of a bad tank or index.
    const auto* skill =
        dynamic_cast<const Core::UserTriggeredSkillSpecification*>(GetSkillSpecification(tankId, skillIndex));
    return skill ? skill->Icon : nullptr;
}

// Reads the player's own record, not the specification. Zero also stands for a tank that the
// account does not list and for an index without a level.
int32_t Services::GetTankSkillLevel(std::string_view tankId, int32_t skillIndex) const {
    const auto* tank = context_.DataContext.FindUserTankData(tankId);
    if (!tank || skillIndex < 0 || skillIndex >= std::ssize(tank->AbilityLevels)) return 0;
    return static_cast<int32_t>(tank->AbilityLevels[static_cast<size_t>(skillIndex)]);
}

const Core::TankDesignSpecification* Services::GetTankDesignSpecification(std::string_view skinId) const {
    return Lookup(context_, &IResourceLoader::GetTankDesignSpecification, skinId);
}

std::string Services::GetSkinNameId(std::string_view skinId) const {
    const auto* design = GetTankDesignSpecification(skinId);
    return design ? design->Name : "";
}

std::string Services::GetTankForSkin(std::string_view skinId) const {
    const auto* design = GetTankDesignSpecification(skinId);
    // A design need not be linked to a tank, so the link is tested as well as the record.
    return design && design->Tank ? design->Tank->Id : "";
}

std::string Services::GetDefaultSkinForTank(std::string_view tankId) const {
    // Walks all designs on every call, and the first match wins if several are marked as default
    // for the same tank.
    for (const auto* design : context_.ResourceManager().TankDesigns())
        if (design && design->IsDefaultSkin && design->Tank && design->Tank->Id == tankId) return design->Id;
    return {};
}

Ref<SceneObject> Services::GetTankObjectTemplate(std::string_view skinId) const {
    const auto* design = GetTankDesignSpecification(skinId);
    if (!design) return nullptr;
    // The design's own model goes before that of the tank. Testing for a missing tank in the same
    // condition keeps the last branch from dereferencing null; with neither model nor tank the
    // result is null.
    return design->ReplacementModel || !design->Tank ? design->ReplacementModel : design->Tank->Model;
}

// Changes materials only; the model for a skin comes from GetTankObjectTemplate. An unknown skin
// or an object without a material manager is left as it is. Both materials of an entry are
// dereferenced, so design records must fill in both.
void Services::ApplySkin(SceneObject& tank, std::string_view skinId) const {
    const auto* design = GetTankDesignSpecification(skinId);
    auto* materials = tank.GetComponent<Core::UnitMaterialManager>();
    if (!design || !materials) return;
    for (const auto& entry : design->MaterialReplacements)
        materials->ReplaceMaterial(*entry.OriginalMaterial, *entry.ReplacementMaterial);
}

Ref<Engine::Sprite> Services::GetTankDroneIcon(std::string_view tankId) const {
    const auto* tank = GetTankSpecification(tankId);
    return tank && tank->Drone ? tank->Drone->Icon() : nullptr;
}

std::string Services::GetDroneNameId(std::string_view droneId) const {
    const auto* drone = Drone(context_, droneId);
    return drone ? drone->Configuration.NameResource.ResourceId : "";
}

std::string Services::GetDroneName(std::string_view droneId) const {
    const auto* drone = Drone(context_, droneId);
    return drone ? NLS::Localize(drone->Configuration.NameResource) : "";
}

Ref<SceneObject> Services::GetDroneObjectTemplate(std::string_view droneId) const {
    const auto* drone = Drone(context_, droneId);
    return drone ? drone->Model : nullptr;
}

Ref<Engine::Sprite> Services::GetProfileLevelIcon(int32_t profileLevel) const {
    // The qualifier picks the free function. Without it the name would find this method, which
    // would call itself without end.
    return Client::GetProfileLevelIcon(profileLevel);
}

std::string Services::GetPremiumTimeString() const {
    constexpr double minute = 60, hour = 60 * minute, day = 24 * hour, year = 365 * day;
    const auto& account = context_.DataContext.AccountInformation;
    // Missing account information counts as expired.
    const double left = account ? account->PremiumExpirationDate.Utc.SecondsSince(Engine::Clock::UtcNow()) : 0;
    if (left <= 0) return Engine::Format(NLS::Localize("ui.days"), 0);
    // The units must run from the largest to the smallest, as the first that fits is taken. The
    // comparison is strict: exactly 24 hours is not more than a day and shows as 24 hours, while
    // 25 hours shows as 2 days, since 25 / 24 is rounded up.
    for (const auto& [unit, textId] : {std::pair{year, "ui.years"}, {day, "ui.days"}, {hour, "ui.hours"}})
        if (left > unit) return Engine::Format(NLS::Localize(textId), std::ceil(left / unit));
    // Reached with an hour or less: 3600 seconds give 60 minutes. Rounding up keeps the last
    // seconds at 1 instead of 0.
    return Engine::Format(NLS::Localize("ui.minutes"), std::ceil(left / minute));
}

// Zero before the lobby has sent balances, which a caller cannot tell from a balance that is
// spent.
int32_t Services::GetBattlePointsBalance() const {
    const auto& balances = context_.DataContext.UserCurrency;
    return balances ? balances->BattlePoints : 0;
}

int32_t Services::GetBraskPointsBalance() const {
    const auto& balances = context_.DataContext.UserCurrency;
    return balances ? balances->BraskPoints : 0;
}

std::map<Common::ComponentId, int32_t> Services::GetComponentInventory() const {
    std::map<Common::ComponentId, int32_t> inventory;
    // Needs no null test, because LobbyData starts this answer with an empty record.
    for (const auto& component : context_.DataContext.UserAcquisitionClientData->CraftingComponents) {
        // Names that ComponentId lacks are left out. As emplace does not overwrite, stocks of 3
        // and then 5 for one id leave 3.
        if (const auto id = Engine::FromName<Common::ComponentId>(component.CraftingComponentId.value_or("")))
            inventory.emplace(*id, component.Stock);
    }
    return inventory;
}

StringResourceData Services::GetSupplyStringResources(std::string_view supplyId) const {
    return TextsOf(Lookup(context_, &IResourceLoader::GetSupplySpecification, supplyId));
}

StringResourceData Services::GetComponentStringResources(std::string_view componentId) const {
    return TextsOf(Lookup(context_, &IResourceLoader::GetComponentSpecification, componentId));
}

StringResourceData Services::GetModuleStringResources(std::string_view moduleId) const {
    return TextsOf(Lookup(context_, &IResourceLoader::GetModuleSpecification, moduleId));
}

}  // namespace Vornholt::Game::Client
