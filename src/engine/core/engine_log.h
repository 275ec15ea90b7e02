#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

enum class EngineLogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 };

/// What the process shows of itself: standard error and everyone who listens. Failures caught by a barrier go here
/// directly, loggers through an output (log_outputs.h).
class EngineLog {
public:
    /// Called on the thread that logs. Whatever a listener logs itself does not come here again.
    using Listener = std::function<void(const std::string& text, const std::string& trace, EngineLogType type)>;

    static void Write(EngineLogType type, std::string_view text, std::string_view trace = {});
    /// An exception entry; `trace` tells where it was caught.
    static void Write(const std::exception& failure, std::string_view trace = {});

    /// Listens until the returned object dies.
    [[nodiscard]] static std::shared_ptr<void> Subscribe(Listener listener);
};

/// "TypeName: message", as logs show a failure.
std::string Describe(const std::exception& failure);

}  // namespace Engine
