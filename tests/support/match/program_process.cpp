#include "support/match/program_process.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <thread>
#include <utility>

namespace Vornholt {

ProgramProcess::ProgramProcess(std::string name, std::vector<std::string> arguments,
                               const std::map<std::string, std::string>& files, int input)
    : name_(std::move(name)) {
    static int started = 0;
    folder_ = std::filesystem::path(testing::TempDir()) /
              (name_ + std::to_string(getpid()) + "-" + std::to_string(++started));
    std::filesystem::create_directories(folder_);
    for (const auto& [file, text] : files) std::ofstream(folder_ / file) << text;

    arguments.insert(arguments.begin(), std::filesystem::read_symlink("/proc/self/exe").replace_filename(name_));
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);

    setenv("EVENT_LOG_FOLDER", ".", 1);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addchdir_np(&actions, folder_.c_str());
    posix_spawn_file_actions_adddup2(&actions, input, STDIN_FILENO);
    posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "console.log", O_WRONLY | O_CREAT, 0600);
    posix_spawn_file_actions_adddup2(&actions, STDERR_FILENO, STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    const int error = posix_spawn(&process_, pointers[0], &actions, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0) throw std::runtime_error("cannot start " + arguments[0]);
}

ProgramProcess::~ProgramProcess() {
    if (testing::Test::HasFailure() || std::uncaught_exceptions() > 0)
        std::cerr << "The " << name_ << " wrote:\n" << Log();
    Kill();
    std::filesystem::remove_all(folder_);
}

std::string ProgramProcess::File(const std::string& name) const {
    std::ostringstream text;
    text << std::ifstream(folder_ / name).rdbuf();
    return text.str();
}

bool ProgramProcess::WaitForLog(std::string_view words, double seconds) const {
    for (; Log().find(words) == std::string::npos; seconds -= 0.01) {
        if (seconds <= 0) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return true;
}

void ProgramProcess::Terminate() const {
    if (process_ != -1) kill(process_, SIGTERM);
}

void ProgramProcess::Kill() {
    if (process_ == -1) return;
    kill(process_, SIGKILL);
    waitpid(std::exchange(process_, -1), nullptr, 0);
}

void ProgramProcess::Suspend() const { kill(process_, SIGSTOP); }
void ProgramProcess::Resume() const { kill(process_, SIGCONT); }

int ProgramProcess::Wait(double seconds) {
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

ptrdiff_t ProgramProcess::OpenDescriptors() const {
    return std::distance(std::filesystem::directory_iterator("/proc/" + std::to_string(process_) + "/fd"),
                         std::filesystem::directory_iterator());
}

double ProgramProcess::ResidentMegabytes() const {
    double pages = 0, resident = 0;
    std::ifstream("/proc/" + std::to_string(process_) + "/statm") >> pages >> resident;
    return resident * static_cast<double>(getpagesize()) / (1024 * 1024);
}

}  // namespace Vornholt
