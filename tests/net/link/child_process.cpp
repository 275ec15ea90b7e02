#include "net/link/child_process.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <stdexcept>

namespace Vornholt::Net::Test {

namespace {

constexpr auto childMark = "VORNHOLT_TEST_CHILD";

}  // namespace

ChildProcess::ChildProcess(const std::vector<std::string>& arguments) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    std::vector<char*> pointers{const_cast<char*>(program.c_str())};
    for (const std::string& argument : arguments) pointers.push_back(const_cast<char*>(argument.c_str()));
    pointers.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    setenv(childMark, "1", 1);
    const int error = posix_spawn(&process_, program.c_str(), &actions, nullptr, pointers.data(), environ);
    unsetenv(childMark);
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    output_ = fdopen(ends[0], "r");
    if (error != 0) throw std::runtime_error("cannot start " + program);
}

bool ChildProcess::IsChild() { return getenv(childMark); }

ChildProcess::~ChildProcess() {
    Kill();
    fclose(output_);
}

std::string ChildProcess::Read(const std::string& prefix) {
    char line[1024];
    while (fgets(line, sizeof line, output_)) {
        const std::string text(line);
        if (text.starts_with(prefix)) return text.substr(prefix.size(), text.find('\n') - prefix.size());
    }
    return {};
}

void ChildProcess::Kill() {
    if (process_ == -1) return;
    kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
    process_ = -1;
}

}  // namespace Vornholt::Net::Test
