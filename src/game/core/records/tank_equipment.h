#pragma once

#include <string>
#include <vector>

#include "engine/core/enum.h"
#include "game/core/records/catalogue_record.h"
#include "game/core/records/links.h"
#include "game/core/records/nls_resource.h"
#include "game/core/skill/i_tooltip_provider.h"

namespace Engine {
struct Material;
class Sprite;
}  // namespace Engine

namespace Vornholt::Game::Core {

/// How a drone keeps up with its tank.
struct TankDroneConfiguration {
    float ActivationOffset = 4;    // metres from its place beside the tank before it moves
    float TeleportThreshold = 40;  // metres, beyond which it jumps there
    float Speed = 0.05f;
    float TurnSpeed = 0.2f;
    NLSStaticStringResource NameResource;

    static void Fields(auto&& f) {
        f(Member<&TankDroneConfiguration::ActivationOffset>);
        f(Member<&TankDroneConfiguration::TeleportThreshold>);
        f(Member<&TankDroneConfiguration::Speed>);
        f(Member<&TankDroneConfiguration::TurnSpeed>);
        f(Member<&TankDroneConfiguration::NameResource>);
    }
};

ENUM(DroneTier, int32_t, Tier01, Tier02, Tier03);

/// A drone that accompanies a tank.
struct TankDroneSpecification final : CatalogueRecord, UI::ITooltipProvider {
    bool Buyable = false;
    Ref<Engine::Sprite> icon;
    /// Its own place and rotation are those beside the `DroneSpawnPoint` of the tank.
    Ref<SceneObject> Model;
    DroneTier Tier = DroneTier::Tier01;
    std::string DroneName = "Drone";
    TankDroneConfiguration Configuration;
    NLSStaticStringResource UnlockMessage;

    /// The picture of that name from the bundles, else the one of the record.
    Ref<Engine::Sprite> Icon() const;

    Engine::Sprite* TooltipIcon() const override { return Icon().Get(); }
    std::string NameString() const override;
    std::string DescriptionString() const override;

    static void Fields(auto&& f) {
        f(Extends<TankDroneSpecification, CatalogueRecord>);
        f(Member<&TankDroneSpecification::Buyable>);
        f(Member<&TankDroneSpecification::icon>);
        f(Member<&TankDroneSpecification::Model>);
        f(Member<&TankDroneSpecification::Tier>);
        f(Member<&TankDroneSpecification::DroneName>);
        f(Member<&TankDroneSpecification::Configuration>);
        f(Member<&TankDroneSpecification::UnlockMessage>);
    }
};

struct MaterialReplacementEntry {
    Ref<Engine::Material> OriginalMaterial, ReplacementMaterial;

    static void Fields(auto&& f) {
        f(Member<&MaterialReplacementEntry::OriginalMaterial>);
        f(Member<&MaterialReplacementEntry::ReplacementMaterial>);
    }
};

/// A skin of a tank.
struct TankDesignSpecification final : CatalogueRecord, UI::ITooltipProvider {
    std::string Name;  // the id of the text
    bool IsDefaultSkin = false;
    int32_t SortIndex = 0;
    TankSpecificationLink Tank;
    Ref<SceneObject> ReplacementModel;
    std::vector<MaterialReplacementEntry> MaterialReplacements;
    NLSStaticStringResource Description;
    Ref<Engine::Sprite> Icon;
    NLSStaticStringResource UnlockMessage, UnlockTitel;

    Engine::Sprite* TooltipIcon() const override { return Icon.Get(); }
    std::string NameString() const override;
    std::string DescriptionString() const override;

    static void Fields(auto&& f) {
        f(Extends<TankDesignSpecification, CatalogueRecord>);
        f(Member<&TankDesignSpecification::Name>);
        f(Member<&TankDesignSpecification::IsDefaultSkin>);
        f(Member<&TankDesignSpecification::SortIndex>);
        f(Member<&TankDesignSpecification::Tank>);
        f(Member<&TankDesignSpecification::ReplacementModel>);
        f(Member<&TankDesignSpecification::MaterialReplacements>);
        f(Member<&TankDesignSpecification::Description>);
        f(Member<&TankDesignSpecification::Icon>);
        f(Member<&TankDesignSpecification::UnlockMessage>);
        f(Member<&TankDesignSpecification::UnlockTitel>);
    }
};

}  // namespace Vornholt::Game::Core
