#include "client/context/client_context.h"
#include "client/context/news.h"
#include "engine/animation/animation_operation.h"
#include "engine/core/component.h"
#include "engine/core/engine_log.h"
#include "engine/core/field_table.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "engine/services/device.h"
#include "engine/services/http_request.h"
#include "engine/services/json.h"

namespace Vornholt::Game::Client {

/// Leaves the news document in `ClientContext::GameNews`.
class NewsDownloader final : public Component {
public:
    /// Detached, since the launcher is often done before the news have come.
    void OnStart() override { Engine::StartDetached(DownloadGameNews(ClientContext::Current().NewsUrl)); }

    static void Fields(auto&&) {}

private:
    static Engine::Routine DownloadGameNews(std::string address) {
        if (address.empty()) co_return;
        const auto request = std::make_shared<Engine::HttpRequest>(address);
        co_await request;

        auto news = std::make_shared<News>();
        try {
            Engine::FromJson(request->Body(), *news);
        } catch (const std::exception& failure) {
            constexpr size_t mostLogged = 2000;
            Logger::Get("NewsDownloader")
                .Error(Engine::Format("Cannot parse game news: {0} requested from host {1}",
                                      request->Body().substr(0, mostLogged), address),
                       failure);
            news = nullptr;
        }
        ClientContext::Current().GameNews = news;
    }
};

/// Stands where a phone would check the expansion files of its store, and goes straight on to the next scene.
struct ObbDownloader final : Component {
    std::string followUpScene;
    Ref<SceneObject> downloadNowButton;

    /// There is never anything to download.
    void DownloadNow() {}

    void OnWake() override {
        if (Engine::Device::Current().Platform == Engine::RuntimePlatform::Android)
            Engine::EngineLog::Write(Engine::EngineLogType::Error, "Not checking OBBs!");
        Engine::Scenes::Load(followUpScene);
    }

    static void Fields(auto&& f) {
        f(Member<&ObbDownloader::followUpScene>);
        f(Member<&ObbDownloader::downloadNowButton>);
    }
};

namespace {
static_assert(Engine::Registered<NewsDownloader, ObbDownloader>);
const Engine::AnimationOperation downloadNow("DownloadNow", &ObbDownloader::DownloadNow);
}  // namespace

}  // namespace Vornholt::Game::Client
