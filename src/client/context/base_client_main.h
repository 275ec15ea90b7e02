#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/scene_object.h"
#include "game/core/engine_names.h"

namespace Vornholt::Game::Client {

/// What the main components of the launcher, the lobby and the match share: frame rate, quality level, the scene's
/// atlases, and forwarding of errors to the lobby. A class that overrides a hook calls the one here.
class ClientMain : public Component {
public:
    static constexpr int Order = -100;

    /// Each names the resources "NAME.hd" and "NAME.sd".
    std::vector<std::string> commonAtlasNames;

    /// Starts all over, with the launcher.
    static void ReconnectConnections();
    virtual void OnLowMemory() {}

    void OnWake() override;
    void OnStart() override;
    void OnDestroy() override;
    void OnPause(bool paused) override;

    static void Fields(auto&& f) { f(Member<&ClientMain::commonAtlasNames>); }

protected:
    /// "hd" or "sd", by the quality level.
    std::string assetQualitySuffix = "sd";

private:
    Engine::Subscription atlasRequests_, lowMemory_;
    std::shared_ptr<void> logForwarding_;
};

/// `class ClientMapMain : public BaseClientMain<ClientMapMain>`, with `Extends<ClientMapMain, ClientMain>` in its
/// fields.
template <class Main>
class BaseClientMain : public ClientMain {
public:
    /// Null when no loaded scene has one.
    static Main* Find() {
        static Ref<Main> current;
        if (!current) current = SceneObject::FindComponent<Main>();
        return current.Get();
    }

    static Main& Current() {
        if (Main* main = Find()) return *main;
        throw std::runtime_error("no main component found: " + std::string(Engine::TypeOf<Main>().Name));
    }
};

}  // namespace Vornholt::Game::Client
