#include <fcntl.h>
#include <sys/file.h>

#include <algorithm>
#include <cerrno>
#include <charconv>
#include <filesystem>
#include <iostream>
#include <mutex>

#include "client/context/cached_prefs.h"
#include "client/context/client_context.h"
#include "client/context/logging_client_config.h"
#include "engine/core/engine_log.h"
#include "engine/core/log_outputs.h"
#include "engine/core/loop.h"
#include "engine/core/scenes.h"
#include "engine/core/text.h"
#include "engine/device/sound.h"
#include "engine/device/window.h"
#include "engine/services/device.h"
#include "engine/services/preferences.h"
#include "engine/services/secret_store.h"
#include "net/common/global_statics.h"
#include "nls/nls_adapter.h"

using Vornholt::Common::GlobalStatics;
using namespace Vornholt::Game::Client;

namespace {

constexpr const char* usage = R"(client [OPTION...]
  --lobby=HOST[:PORT]  the lobby to play at, in place of the one in ClientConfigurationFixed
  --data=FOLDER        for accounts, preferences and logs; with two folders one machine has two players
  --fullscreen
  --developer          also draws what the code notes down for debugging
)";

struct Options {
    std::string Lobby;
    bool FullScreen = false;
};

/// What concerns the device goes there at once.
Options ReadOptions(Engine::Device& device) {
    Options options;
    for (size_t index = 1; index < device.Arguments.size(); ++index) {
        const std::string& argument = device.Arguments[index];
        const std::string value = argument.substr(argument.find('=') + 1);
        if (argument.starts_with("--lobby=")) {
            options.Lobby = value;
        } else if (argument.starts_with("--data=")) {
            device.PersistentDataFolder = value;
        } else if (argument == "--fullscreen") {
            options.FullScreen = true;
        } else if (argument == "--developer") {
            device.RunsInEditor = true;
        } else {
            throw std::invalid_argument("Unknown option " + argument + "\n" + usage);
        }
    }
    return options;
}

void UseLobby(ClientContext& context, const std::string& address) {
    // An address with several colons is one of IPv6, without port.
    const size_t colon = std::ranges::count(address, ':') == 1 ? address.find(':') : address.npos;
    context.LobbyAgentHost = address.substr(0, colon);
    if (colon == address.npos) return;
    uint16_t port = 0;
    const char* end = address.data() + address.size();
    if (std::from_chars(address.data() + colon + 1, end, port).ptr != end || port == 0)
        throw std::invalid_argument("No port in " + address);
    context.LobbyAgentPort = port;
}

/// For the names of files. Each lobby has its own: the token of a guest account is known to one lobby only.
std::string NameOfLobby(const ClientContext& context) {
    std::string host = Engine::ToLower(context.LobbyAgentHost);
    std::ranges::replace(host, '/', '_');
    return Engine::Format("{0}-{1}", host == "localhost" ? "127.0.0.1" : host, context.LobbyAgentPort);
}

/// Two windows of one account would undo each other's settings, and the lobby lets only one of them in.
void ExpectNoOtherWindow(const std::string& lockFile) {
    std::error_code ignored;  // a folder that cannot be made has no other window either
    std::filesystem::create_directories(std::filesystem::path(lockFile).parent_path(), ignored);
    static const int file = open(lockFile.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw std::runtime_error(Vornholt::NLS::Localize("launcher.playing"));
}

}  // namespace

int main(int count, char** arguments) try {
    if (count > 1 && std::string_view(arguments[1]) == "--help") {
        std::cout << usage;
        return 0;
    }
    Engine::Device& device = Engine::Device::Current();
    const Options options = ReadOptions(device);

    LoggingClientConfig::Install();
    ClientContext& context = ClientContext::Current();
    if (!options.Lobby.empty()) UseLobby(context, options.Lobby);
    const std::string& folder = device.PersistentDataFolder;
    const std::string lobby = NameOfLobby(context);
    // Before the log begins anew: it is the other window's, too.
    ExpectNoOtherWindow(folder + "/lock-" + lobby);
    // The engine log has all: the loggers' lines, and the failures that barriers caught.
    const auto logging = Engine::EngineLog::Subscribe(
        [write = Engine::LogFile(folder + "/logs/client.log", Engine::LogFileMode::Overwrite),
         mutex = std::make_shared<std::mutex>()](const std::string& text, const std::string& trace,
                                                 Engine::EngineLogType) {
            const std::lock_guard lock(*mutex);
            write(text + (text.ends_with('\n') ? "" : "\n") + (trace.empty() ? "" : trace + '\n'));
        });

    Engine::Preferences::Open(folder + "/preferences-" + lobby);
    Engine::SecretStore::Install(std::make_unique<Engine::SecretStore>(folder + "/secrets-" + lobby));

    Engine::Window::Open(
        {.Title = std::string(GlobalStatics::ProductName), .FullScreen = options.FullScreen, .SparesProcessor = true});
    Engine::Sound::Open();
    Engine::Scenes::Load(GlobalStatics::SceneNameLauncher);
    Engine::Loop::Run();
    CachedPrefs::Save();
    ClientContext::Reset();
    Engine::Sound::Close();
    Engine::Window::Close();
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
