#pragma once

#include <cstdint>
#include <limits>
#include <mutex>

#include "engine/core/log.h"

namespace Engine {

/// For lines that somebody outside can cause as often as he likes: lets so many a second through. The next one tells
/// how many were held back. Any thread may use it.
class LogThrottle {
public:
    explicit LogThrottle(int32_t linesPerSecond = 1) : linesPerSecond_(linesPerSecond) {}

    void Log(const Logger& logger, LogLevel level, std::string line, const std::exception* attached = nullptr);

private:
    const int32_t linesPerSecond_;
    std::mutex mutex_;
    double secondEnds_ = -std::numeric_limits<double>::infinity();
    int32_t linesOfSecond_ = 0;
    int64_t held_ = 0;
};

}  // namespace Engine
