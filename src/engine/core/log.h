#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// Named loggers and the engine log. Any thread may log.
namespace Engine {

enum class LogLevel { Debug, Info, Warn, Error };

/// One logger per class, named after it: `const Logger matchLog = Logger::Get("MatchService");`
/// Several files are compiled as one, where two loggers called `log` would clash.
///
/// A line below the log level costs only what composing its text costs: ask `IsEnabled` first where that is much.
class Logger {
public:
    static Logger Get(std::string_view name);

    bool IsEnabled(LogLevel level) const;
    void Log(LogLevel level, std::string_view message, const std::exception* attached = nullptr) const;

    void Debug(std::string_view message) const { Log(LogLevel::Debug, message); }
    void Info(std::string_view message) const { Log(LogLevel::Info, message); }
    void Warn(std::string_view message) const { Log(LogLevel::Warn, message); }
    void Error(std::string_view message) const { Log(LogLevel::Error, message); }
    void Warn(std::string_view message, const std::exception& attached) const {
        Log(LogLevel::Warn, message, &attached);
    }
    void Error(std::string_view message, const std::exception& attached) const {
        Log(LogLevel::Error, message, &attached);
    }

    const std::string& Name() const { return *name_; }

private:
    std::shared_ptr<const std::string> name_;
    void* implementation_ = nullptr;
};

}  // namespace Engine
