#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "net/transport/end_point.h"

namespace Vornholt::Net {

enum class DatagramError : uint8_t {
    Ok = 0,
    WrongHost = 1,
    WrongConnection = 2,
    NoResources = 4,  // the connection's queue is full; there is room again once the peer has acknowledged
    MessageTooLong = 5,
    Timeout = 6,
};
const char* NameOf(DatagramError error);

struct DatagramEvent {
    enum class Kind { Nothing, Connect, Data, Disconnect };

    Kind Type = Kind::Nothing;
    int32_t HostId = -1;
    int32_t ConnectionId = -1;
    DatagramError Error = DatagramError::Ok;
    std::vector<uint8_t> Data;
};

/// Messages over UDP, delivered once, complete and in order. It has no thread: everything happens inside `Send` and
/// `Receive`, which are to be called many times a second, on one thread.
///
/// A host is a socket with up to 64 connections, one for each remote address and port. Ids are never negative and never
/// used again.
class DatagramTransport {
public:
    static constexpr size_t MaxMessageSize = 480;

    DatagramTransport();
    ~DatagramTransport();

    /// Throws when the socket cannot open.
    int32_t AddHost(const EndPoint& local);
    /// Its connections end without a word to the peers: `Disconnect` them first.
    void RemoveHost(int32_t hostId);
    EndPoint LocalEndPoint(int32_t hostId) const;

    /// Reported by a connect event once the peer has answered. Throws for an unknown host or what is no address.
    int32_t Connect(int32_t hostId, const EndPoint& remote);
    void Disconnect(int32_t hostId, int32_t connectionId);

    DatagramError Send(int32_t hostId, int32_t connectionId, std::span<const uint8_t> message);
    /// The next event, or nothing at the end of what has arrived by now.
    DatagramEvent Receive();

    /// While paused, the messages of the peer are not taken, and it sends them again later.
    void SetPaused(int32_t hostId, int32_t connectionId, bool paused);

    /// Empty for an unknown connection.
    EndPoint RemoteEndPoint(int32_t hostId, int32_t connectionId) const;
    std::optional<int32_t> RoundTripMs(int32_t hostId, int32_t connectionId) const;

private:
    class Host;
    class Connection;

    Connection* Find(int32_t hostId, int32_t connectionId) const;

    std::map<int32_t, std::unique_ptr<Host>> hosts_;
    std::vector<DatagramEvent> events_;
    size_t nextEvent_ = 0;
    int32_t lastId_ = 0;
};

}  // namespace Vornholt::Net
