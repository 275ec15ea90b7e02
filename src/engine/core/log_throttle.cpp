/*
 * Counts lines in windows of one second, under a mutex, and passes on only as many as the limit
 * allows.
 */
#include "engine/core/log_throttle.h"

#include <utility>

#include "engine/core/text.h"
#include "engine/core/time.h"

namespace Engine {

void LogThrottle::Log(const Logger& logger, LogLevel level, std::string line, const std::exception* attached) {
    {
        const std::lock_guard lock(mutex_);
        if (Clock::Steady() >= secondEnds_) {
            secondEnds_ = Clock::Steady() + 1;
            linesOfSecond_ = 0;
        }
        if (linesOfSecond_ == linesPerSecond_) {
            ++held_;
            return;
        }
        ++linesOfSecond_;
        // With a limit of 1, three lines in one second and a fourth later, the fourth reports 2.
        if (const int64_t held = std::exchange(held_, 0)) line += Format(", like {0} before", held);
    }
    logger.Log(level, line, attached);
}

}  // namespace Engine
