/*
 * Stands between a client and a server and holds back what each sends. Take accepts a client if
 * there is none, reads both sockets and gives each piece to Hold, which loses it or files it under
 * its time of arrival; Deliver sends what is due. The two ways share two sockets, each reading
 * from the one that the other writes to. Nothing moves by itself: the owner has to call Take and
 * Deliver again and again.
 */
#include "support/player/loopback_relay.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

#include "engine/core/time.h"

namespace Vornholt {

namespace {

struct Address : sockaddr_in {
    explicit Address(int32_t port = 0) : sockaddr_in{AF_INET, htons(uint16_t(port)), {htonl(INADDR_LOOPBACK)}, {}} {}
    sockaddr* Generic() { return reinterpret_cast<sockaddr*>(this); }

    // Calls such as getsockname write the real length back here, so it cannot be a constant.
    socklen_t Size = sizeof(sockaddr_in);
};

int Checked(int result) {
    if (result < 0) throw std::system_error(errno, std::generic_category(), "the relay");
    return result;
}

}  // namespace

LoopbackRelay::LoopbackRelay(Transport transport, int32_t serverPort)
    : isTcp_(transport == Transport::Tcp),
      serverPort_(serverPort),
      entrance_(Checked(socket(AF_INET, (isTcp_ ? SOCK_STREAM : SOCK_DGRAM) | SOCK_NONBLOCK, 0))) {
    // Port 0 lets the system choose a free one, which Port() then reads back.
    Address any;
    Checked(bind(entrance_, any.Generic(), any.Size));
    if (isTcp_) Checked(listen(entrance_, 1));
}

LoopbackRelay::~LoopbackRelay() {
    Cut();
    close(entrance_);
}

int32_t LoopbackRelay::Port() const {
    Address own;
    Checked(getsockname(entrance_, own.Generic(), &own.Size));
    return ntohs(own.sin_port);
}

void LoopbackRelay::AcceptClient() {
    Address client, server(serverPort_);
    if (isTcp_) {
        up_.From = accept(entrance_, nullptr, nullptr);
    } else if (char first; recvfrom(entrance_, &first, 1, MSG_PEEK, client.Generic(), &client.Size) >= 0) {
        Checked(connect(entrance_, client.Generic(), client.Size));
        up_.From = dup(entrance_);
    }
    if (up_.From < 0) return;
    down_.To = up_.From;
    down_.From = up_.To = Checked(socket(AF_INET, isTcp_ ? SOCK_STREAM : SOCK_DGRAM, 0));
    Checked(connect(up_.To, server.Generic(), server.Size));
    const int on = 1;
    for (const int end : {up_.To, down_.To}) {
        // Otherwise the system could hold back small pieces and add delays of its own.
        if (isTcp_) Checked(setsockopt(end, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on));
    }
}

void LoopbackRelay::Take() {
    if (up_.From < 0) AcceptClient();
    char bytes[65536];
    for (Way* way : {&up_, &down_}) {
        // The socket to the server is a blocking one, hence the flag. Without a client the
        // descriptor is -1, recv fails and the loop ends at once.
        for (ssize_t size; (size = recv(way->From, bytes, sizeof bytes, MSG_DONTWAIT)) > 0;)
            Hold(*way, {bytes, size_t(size)});
    }
}

void LoopbackRelay::Hold(Way& way, std::string bytes) {
    way.Counted.Taken += std::ssize(bytes);
    std::uniform_real_distribution<> draw;
    if (!isTcp_ && draw(Random) < Loss) {
        ++way.Counted.Lost;
        return;
    }
    // A round trip of 0.1 and a jitter of 0.02 give a delay between 0.03 and 0.07 seconds.
    double arrival = Engine::Clock::Steady() + RoundTrip / 2 + Jitter * (2 * draw(Random) - 1);
    // A TCP stream must keep its order, so no piece arrives before the last one waiting. Equal
    // times are fine: a multimap keeps them in the order of insertion.
    if (isTcp_ && !way.Waiting.empty()) arrival = std::max(arrival, way.Waiting.rbegin()->first);
    way.Waiting.emplace(arrival, std::move(bytes));
}

void LoopbackRelay::Deliver(double seconds) {
    for (Way* way : {&up_, &down_}) {
        auto& waiting = way->Waiting;
        for (; !waiting.empty() && waiting.begin()->first <= Engine::Clock::Steady() + seconds;
             waiting.erase(waiting.begin())) {
            const std::string& bytes = waiting.begin()->second;
            // A failed send returns -1 and must not lower the count; its bytes are dropped.
            way->Counted.Delivered += std::max<ssize_t>(send(way->To, bytes.data(), bytes.size(), MSG_NOSIGNAL), 0);
        }
    }
}

void LoopbackRelay::Cut() {
    for (Way* way : {&up_, &down_}) {
        // Closing From on both ways closes both sockets once, since each To is the From of the
        // other way. The reset also discards what is waiting and the counts.
        if (way->From >= 0) close(way->From);
        *way = {};
    }
}

}  // namespace Vornholt
