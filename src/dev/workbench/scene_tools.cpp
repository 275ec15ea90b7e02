// Three components for development scenes.
#include <algorithm>

#include "client/context/client_configuration.h"
#include "client/context/client_context.h"
#include "client/launcher/asset_bundle_initializer.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/field_table.h"
#include "engine/core/layers.h"
#include "engine/core/log.h"
#include "engine/core/require.h"
#include "engine/core/scene_object.h"
#include "engine/ui/raycaster.h"
#include "engine/ui/text.h"
#include "game/core/loading/common_context.h"
#include "nls/localization_manager.h"
#include "nls/nls_adapter.h"
#include "ui/widgets/asset_bundle_texture_setter.h"

namespace Vornholt {

using Engine::Member;

/// Loads the asset bundles of a scene that is opened without the launcher.
class DevSceneMain final : public Component {
public:
    void OnStart() override {
        if (Game::Core::CommonContext::Current().AssetBundlesLoaded() ||
            Game::Client::Context().ForceIgnoreAssetBundles)
            return;
        StartRoutine(InitializeAssetBundles());
    }

    static void Fields(auto&&) {}

private:
    Engine::Routine InitializeAssetBundles() {
        using Game::Core::CommonStatics;
        const bool isHd = Game::Client::Configuration().FixQualityLevel == CommonStatics::ClientFantastic;
        auto& bundles = Engine::Require(Object()->GetComponent<Game::Client::AssetBundleInitializer>());
        if (isHd) co_await bundles.DownloadAssetBundles({});
        co_await bundles.UpdateAssetBundles({});
        co_await bundles.LoadAssetBundles(isHd ? "hd" : "sd");
        for (auto* setter : SceneObject::FindComponents<Client::UI::AssetBundleTextureSetter>())
            setter->ReloadTextures();
    }
};

/// Changes between English and Russian once a second, so that one sees which texts follow.
class LanguagePingPong final : public Component {
public:
    void OnStart() override { StartRoutine(PlayPingPong()); }
    void StopPingPong() { playPingPong_ = false; }

    static void Fields(auto&&) {}

private:
    Engine::Routine PlayPingPong() {
        while (true) {
            for (const char* code : {"en", "ru"}) {
                if (!playPingPong_) co_return;
                NLS::NLSAdapter::LocalizationManager().SetPrimaryLanguageCode(code);
                co_await Engine::Seconds(1);
            }
        }
    }

    bool playPingPong_ = true;
};

/// Warns of every collider below a pointer that stands in the way of those that are meant to be touched.
class DebugPhysicsRaycaster final : public Engine::ColliderRaycaster {
public:
    void Raycast(const Engine::PointerEvent& event, std::vector<Engine::PointerHit>& hits) override {
        const size_t first = hits.size();
        ColliderRaycaster::Raycast(event, hits);
        std::vector<const SceneObject*> strangers;
        for (size_t i = first; i < hits.size(); ++i)
            if (hits[i].Object->Layer() != Engine::Layers::Interactive) strangers.push_back(hits[i].Object.Get());
        // The event system asks in every frame.
        if (strangers == known_) return;
        known_ = strangers;
        for (const SceneObject* stranger : strangers) {
            Engine::Logger::Get("DebugPhysicsRaycaster")
                .Warn("PhysicsRaycaster hit something that is not in Interactive layer: " + stranger->Name());
        }
    }

    static void Fields(auto&& f) { f(Engine::Extends<DebugPhysicsRaycaster, ColliderRaycaster>); }

private:
    /// Only to be compared.
    std::vector<const SceneObject*> known_;
};

namespace {
static_assert(Engine::Registered<DevSceneMain, LanguagePingPong, DebugPhysicsRaycaster>);
const Engine::AnimationOperation stopPingPong("StopPingPong", &LanguagePingPong::StopPingPong);
}  // namespace

}  // namespace Vornholt
