#pragma once

#include <sys/types.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Vornholt {

/// One of the real programs, which lie beside the test's own. It works in a folder of its own, and is killed with this
/// object.
class ProgramProcess {
public:
    /// The files are texts by name, which it finds in its folder. It gets a copy of the descriptor as standard input.
    ProgramProcess(std::string name, std::vector<std::string> arguments,
                   const std::map<std::string, std::string>& files = {}, int input = STDIN_FILENO);
    ~ProgramProcess();
    ProgramProcess(const ProgramProcess&) = delete;

    /// All that it has written so far.
    std::string Log() const { return File("console.log"); }
    /// The text of a file in its folder.
    std::string File(const std::string& name) const;
    /// False when it has not written these words after so many seconds.
    bool WaitForLog(std::string_view words, double seconds) const;
    void Terminate() const;
    /// Gives it no chance to tidy up.
    void Kill();
    /// Stands still until `Resume`, as on a laptop that sleeps.
    void Suspend() const;
    void Resume() const;
    /// Its exit code; -1 when it was killed, or still runs after so many seconds.
    int Wait(double seconds);
    double ResidentMegabytes() const;
    /// Its files and connections.
    ptrdiff_t OpenDescriptors() const;

private:
    const std::string name_;
    std::filesystem::path folder_;
    pid_t process_ = -1;
};

}  // namespace Vornholt
