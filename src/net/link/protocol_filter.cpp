/*
 * Writes protocol messages to a logger of their own, one line each, and makes filters that
 * separate these lines from the rest of the log by the logger's name.
 */
#include "net/link/protocol_filter.h"

namespace Vornholt::Net {

namespace {

constexpr auto loggerName = "protocol";

void Write(const std::string& source, const std::string& target, const char* direction, std::string message) {
    static const Engine::Logger log = Engine::Logger::Get(loggerName);
    if (!ProtocolFilter::IsEnabled) return;
    // What a player has written in it shall not look like a line of ours.
    for (char& letter : message)
        if (letter == '\n' || letter == '\r') letter = ' ';
    // A message "hi" from a to b reads "a;b;IN;hi".
    log.Info(source + ";" + target + direction + message);
}

}  // namespace

void ProtocolFilter::LogIncoming(const std::string& source, const std::string& target, const std::string& message) {
    Write(source, target, ";IN;", message);
}

void ProtocolFilter::LogOutgoing(const std::string& source, const std::string& target, const std::string& message) {
    Write(source, target, ";OUT;", message);
}

Engine::LogFilter ProtocolFilter::Create(FilterOption option) {
    return [option](const Engine::LogEvent& event) {
        const bool isProtocol = event.Logger == loggerName;
        // With ProtocolPassThrough only protocol lines are accepted; with another option
        // isProtocol must be false, so exactly the other lines are.
        return isProtocol == (option == ProtocolPassThrough) ? Engine::LogDecision::Accept : Engine::LogDecision::Deny;
    };
}

}  // namespace Vornholt::Net
