#include "dev/devlobby/sessions.h"

#include <algorithm>

#include "dev/devlobby/settings.h"
#include "engine/core/text.h"
#include "engine/core/time.h"

namespace Vornholt::Dev {

namespace {

constexpr double longestSilence = 60;
/// A client introduces itself at once.
constexpr double longestSilenceOfStrangers = 10;
/// For a client that begins anew to log in again.
constexpr double longestRestart = 15;
constexpr size_t placesForStrangers = 64;
/// The others wait, so nobody can keep the lobby busy alone.
constexpr int32_t messagesPerStep = 8;
/// No player's client has so much to say.
constexpr int32_t messagesPerSecond = 200;
/// A client with more messages under way does not read them.
constexpr int32_t mostPendingMessages = 200;

bool SaysTooMuch(Session& session) {
    if (Engine::Clock::Steady() >= session.CountedSince + 1) {
        session.CountedSince = Engine::Clock::Steady();
        session.RecentMessages = 0;
    }
    return ++session.RecentMessages > messagesPerSecond;
}

}  // namespace

void ExpectListening(const Net::BaseServer& server) {
    if (server.IsListening()) return;
    throw std::runtime_error(Engine::Format("Cannot listen at {0}: {1}", server.LocalEndPoint().ToString(),
                                            Net::TextOf(server.OpeningFailure())));
}

Sessions::Sessions(const DevLobbySettings& settings)
    : server_({FromClient::BaseMessage::Protocol, ToClient::BaseMessage::Protocol, ClientFrameLimit}) {
    // Who never ends his handshake is a stranger of his address like those who never say a word.
    subscriptions_.push_back(
        server_.OnClientAccepted.Subscribe([this](const Server::Client& session, const auto& link) {
            session->ClientAddress = link.RemoteEndPoint().Address;
            session->ConnectedAt = Engine::Clock::Steady();
            sessions_.push_back(session);
            MakeRoomForStrangers();
        }));
    subscriptions_.push_back(
        server_.OnClientLost.Subscribe([this](const Server::Client& session, const auto&) { Close(*session); }));
    subscriptions_.push_back(
        server_.OnClientMessageReceived.Subscribe([this](const Server::Client& session, const auto& message) {
            if (SaysTooMuch(*session)) return Close(*session);
            session->LastHeard = Engine::Clock::Steady();
            OnMessage.Raise(*session, *message);
        }));

    std::shared_ptr<const Net::Certificate> certificate;
    if (!settings.Certificate.empty()) certificate = Net::Certificate::Load(settings.Certificate, settings.PrivateKey);
    server_.MessagesPerStep = messagesPerStep;
    server_.Start({settings.AgentAddress, settings.AgentPort}, certificate);
    ExpectListening(server_);
}

void Sessions::Step() {
    server_.ProcessEvents();
    for (const Server::Client& session : std::vector(sessions_)) {
        const double silence = Engine::Clock::Steady() - session->LastHeard.value_or(session->ConnectedAt);
        if (silence > (session->LastHeard ? longestSilence : longestSilenceOfStrangers)) Close(*session);
    }
}

void Sessions::MakeRoomForStrangers() {
    std::map<std::string, std::vector<Session*>> strangers;
    size_t count = 0;
    for (const Server::Client& session : sessions_) {
        if (session->AccountId) continue;
        strangers[session->ClientAddress].push_back(session.get());
        ++count;
    }
    if (count <= placesForStrangers) return;
    const auto most = std::ranges::max_element(strangers, {}, [](const auto& entry) { return entry.second.size(); });
    Close(*most->second.front());
}

Session* Sessions::Find(int64_t accountId) const {
    const auto found = std::ranges::find(sessions_, accountId, &Session::AccountId);
    return found == sessions_.end() ? nullptr : found->get();
}

bool Sessions::HasLeft(int64_t accountId) const {
    const auto found = loggedOutAt_.find(accountId);
    return !Find(accountId) && found != loggedOutAt_.end() && Engine::Clock::Steady() >= found->second + longestRestart;
}

std::vector<int64_t> Sessions::Ready() const {
    std::vector<int64_t> accountIds;
    for (const Server::Client& session : sessions_)
        if (session->AccountId && session->IsReady) accountIds.push_back(*session->AccountId);
    return accountIds;
}

bool Sessions::KeepsUp(int64_t accountId) const {
    Session* session = Find(accountId);
    const auto link = session ? server_.LinkOf(session->shared_from_this()) : nullptr;
    return link && link->PendingMessageToSend() < mostPendingMessages;
}

bool Sessions::MayLog(const Session& session) {
    return (!session.AccountId || logLines_.Take(Deed::CauseLogLine, *session.AccountId)) &&
           logLines_.Take(Deed::CauseLogLineFromAddress, session.ClientAddress);
}

void Sessions::LogOut(Session& session) {
    session.IsReady = false;
    session.Withheld.clear();
    const auto accountId = std::exchange(session.AccountId, std::nullopt);
    if (!accountId) return;
    loggedOutAt_[*accountId] = Engine::Clock::Steady();
    OnLoggedOut.Raise(*accountId);
}

void Sessions::Close(Session& session) {
    const Server::Client client = session.shared_from_this();
    LogOut(session);
    server_.RemoveClient(client);
    std::erase(sessions_, client);
}

void Sessions::Send(Session& session, std::shared_ptr<const Net::Message> message) {
    answers_.emplace_back(session.shared_from_this(), std::move(message));
}

void Sessions::SendAnswers() {
    for (auto& [client, message] : std::exchange(answers_, {})) server_.Send(client, std::move(message));
}

void Sessions::Notify(int64_t accountId, std::shared_ptr<const Net::Message> message) {
    Session* session = Find(accountId);
    if (!session) return;
    session->IsReady ? Send(*session, std::move(message)) : session->Withheld.push_back(std::move(message));
}

void Sessions::NotifyAll(const std::shared_ptr<const Net::Message>& message) {
    for (const Server::Client& session : sessions_)
        if (session->AccountId) Notify(*session->AccountId, message);
}

void Sessions::SetReady(Session& session) {
    session.IsReady = true;
    for (auto& message : std::exchange(session.Withheld, {})) Send(session, std::move(message));
}

}  // namespace Vornholt::Dev
