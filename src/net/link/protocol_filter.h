#pragma once

#include <atomic>
#include <string>

#include "engine/core/log_outputs.h"

namespace Vornholt::Net {

/// The protocol log: one line for every message that a connection sends or gets, on a logger of its own.
class ProtocolFilter {
public:
    enum FilterOption {
        ProtocolPassThrough = 0,    // the output takes protocol lines alone
        NoProtocolPassThrough = 1,  // it takes everything else
    };

    static inline std::atomic<bool> IsEnabled = Engine::IsVerbose();

    static void LogIncoming(const std::string& source, const std::string& target, const std::string& message);
    static void LogOutgoing(const std::string& source, const std::string& target, const std::string& message);

    /// A filter for a log output. It decides about every event, so later filters of the output are never asked.
    static Engine::LogFilter Create(FilterOption option);
};

}  // namespace Vornholt::Net
