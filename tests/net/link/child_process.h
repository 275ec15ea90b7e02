#pragma once

#include <sys/types.h>

#include <cstdio>
#include <string>
#include <vector>

namespace Vornholt::Net::Test {

/// This program once more, as another process.
class ChildProcess {
public:
    explicit ChildProcess(const std::vector<std::string>& arguments);
    ~ChildProcess();

    /// Whether this process was started by another one with this class.
    static bool IsChild();

    /// The rest of the first line of its output that begins so; empty when there is none.
    std::string Read(const std::string& prefix);
    pid_t Id() const { return process_; }
    /// At once, without a chance to say good bye.
    void Kill();

private:
    pid_t process_ = -1;
    FILE* output_ = nullptr;
};

}  // namespace Vornholt::Net::Test
