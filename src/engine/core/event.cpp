#include "engine/core/event.h"

#include "engine/core/engine_log.h"

namespace Engine {

void Detail::LogCaught() {
    try {
        throw;
    } catch (const std::exception& failure) {
        EngineLog::Write(failure);
    } catch (...) {
        EngineLog::Write(EngineLogType::Exception, "Unknown failure");
    }
}

}  // namespace Engine
