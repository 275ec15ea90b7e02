#include "engine/core/event.h"

#include "engine/core/engine_log.h"
#include "engine/core/failure_context.h"

namespace Engine {

void LogCaught(std::string_view where) {
    if (where.empty()) where = FailureContext::Current();
    try {
        throw;
    } catch (const std::exception& failure) {
        EngineLog::Write(failure, where);
    } catch (...) {
        EngineLog::Write(EngineLogType::Exception, "Unknown failure", where);
    }
}

}  // namespace Engine
