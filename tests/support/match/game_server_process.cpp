#include "support/match/game_server_process.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "support/match/scripted_lobby_core.h"

namespace Vornholt::Game::Server {

GameServerProcess::GameServerProcess(const std::string& configuration, int32_t port) {
    static int started = 0;
    folder_ = std::filesystem::path(testing::TempDir()) /
              ("gameserver" + std::to_string(getpid()) + "-" + std::to_string(++started));
    std::filesystem::create_directories(folder_);
    std::ofstream(folder_ / "config.json") << configuration;
    std::ofstream(folder_ / "public_interface.json") << R"({"PublicIP": "arena.example", "LocalIP": "127.0.0.1"})";

    std::string arguments[] = {std::filesystem::read_symlink("/proc/self/exe").replace_filename("gameserver"),
                               "config.json", std::to_string(port), "instance-7", "moon-1"};
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);

    setenv("EVENT_LOG_FOLDER", ".", 1);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addchdir_np(&actions, folder_.c_str());
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "console.log", O_WRONLY | O_CREAT, 0600);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    const int error = posix_spawn(&process_, pointers[0], &actions, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0) throw std::runtime_error("cannot start " + arguments[0]);
}

GameServerProcess::~GameServerProcess() {
    if (testing::Test::HasFailure()) std::cerr << "The game server wrote:\n" << Log();
    if (process_ != -1) {
        kill(process_, SIGKILL);
        waitpid(process_, nullptr, 0);
    }
    std::filesystem::remove_all(folder_);
}

std::string GameServerProcess::ConfigurationFor(int32_t lobbyCorePort) {
    return R"({"lobbycore": {"address": "127.0.0.1", "listeningport": )" + std::to_string(lobbyCorePort) + "}}";
}

int32_t GameServerProcess::FreePort() { return ScriptedLobbyCore().Port(); }

std::string GameServerProcess::File(const std::string& name) const {
    std::ostringstream text;
    text << std::ifstream(folder_ / name).rdbuf();
    return text.str();
}

void GameServerProcess::Terminate() const {
    if (process_ != -1) kill(process_, SIGTERM);
}

int GameServerProcess::Wait(double seconds) {
    for (; seconds > 0 && process_ != -1; seconds -= 0.01) {
        int status = 0;
        if (waitpid(process_, &status, WNOHANG) == process_) {
            process_ = -1;
            return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return -1;
}

double GameServerProcess::ResidentMegabytes() const {
    double pages = 0, resident = 0;
    std::ifstream("/proc/" + std::to_string(process_) + "/statm") >> pages >> resident;
    return resident * static_cast<double>(getpagesize()) / (1024 * 1024);
}

}  // namespace Vornholt::Game::Server
