#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/Fields.h"
#include "base/UtcTime.h"

namespace simulation {

enum class DisconnectCause : int32_t {
    None,
    ExceptionOnConnect,
    DnsExceptionOnConnect,
    ServerAddressInvalid,
    Exception,
    ServerTimeout,
    ClientTimeout,
    DisconnectByServerLogic,
    DisconnectByServerReasonUnknown,
    InvalidAuthentication,
    CustomAuthenticationFailed,
    AuthenticationTicketExpired,
    MaxCcuReached,
    InvalidRegion,
    OperationNotAllowedInCurrentState,
    DisconnectByClientLogic,
    DisconnectByOperationLimit,
    DisconnectByDisconnectMessage,
    ApplicationQuit,
    ClientServiceInactivity,
};
ENUM_NAMES(DisconnectCause, None, ExceptionOnConnect, DnsExceptionOnConnect, ServerAddressInvalid,
           Exception, ServerTimeout, ClientTimeout, DisconnectByServerLogic,
           DisconnectByServerReasonUnknown, InvalidAuthentication, CustomAuthenticationFailed,
           AuthenticationTicketExpired, MaxCcuReached, InvalidRegion,
           OperationNotAllowedInCurrentState, DisconnectByClientLogic, DisconnectByOperationLimit,
           DisconnectByDisconnectMessage, ApplicationQuit, ClientServiceInactivity)

struct RelaySettings {
    std::string AppId;
    std::string AppVersion;
    std::string FixedRegion;  // empty: the one with the best ping
    int PlayerTtlSeconds = 0;
    int EmptyRoomTtlSeconds = 0;
};

struct RelayAuthentication {
    bool IsCustom = false;
    std::map<std::string, std::string> Parameters;
};

struct RelayRegion {
    std::string Code;
    int Ping = 0;  // in milliseconds
};

struct RelayRoomOptions {
    bool IsVisible = true;
    int MaxPlayers = 0;
    int PlayerTtl = 0;     // in milliseconds
    int EmptyRoomTtl = 0;  // in milliseconds
    std::vector<std::string> Plugins;
};

/// Who is in a room has a number, from 1, in the order of arrival.
struct RelayPlayer {
    int ActorNumber = 0;
    std::string NickName;
};

struct RelayRoom {
    std::string Name;
    int MaxPlayers = 0;
    std::vector<RelayPlayer> Players;
};

struct RelayTraffic {
    int ReliableSent = 0;
    int ReliableResent = 0;
    int64_t BytesIn = 0;
    int64_t BytesOut = 0;
    // Between this device and the relay, in milliseconds.
    double RoundTripTime = 0;
    double RoundTripVariance = 0;
};

/// What a connection is made to suffer, to try how the game bears it.
struct SimulatedNetwork {
    base::Ticks Delay{0};   // one way
    base::Ticks Jitter{0};  // added at random
    double Loss = 0;        // how many unreliable messages vanish, 0 to 1
};

class IRelayCallbacks {
public:
    virtual ~IRelayCallbacks() = default;
    virtual void OnConnected() {}
    virtual void OnConnectedToMaster() {}
    virtual void OnDisconnected(DisconnectCause) {}
    virtual void OnRegionListReceived(const std::vector<RelayRegion>&) {}
    virtual void OnCustomAuthenticationResponse() {}
    virtual void OnCustomAuthenticationFailed() {}
    virtual void OnCreatedRoom() {}
    virtual void OnCreateRoomFailed(int /*code*/, const std::string& /*message*/) {}
    virtual void OnJoinedRoom() {}
    virtual void OnJoinRoomFailed(int /*code*/, const std::string& /*message*/) {}
    virtual void OnLeftRoom() {}
    virtual void OnPlayerEnteredRoom(const RelayPlayer&) {}
    virtual void OnPlayerLeftRoom(const RelayPlayer&) {}
    /// The server's side of the room ends this client's part in it; it disconnects next.
    virtual void OnPluginDisconnect(const std::string& /*reason*/) {}
    virtual void OnMessage(int /*sender*/, std::span<const uint8_t> /*bytes*/) {}
};

/// A connection to the realtime relay, over which players in one room exchange messages. Main
/// thread: the callbacks come inside `Service`, which is called once a frame.
class RelayClient {
public:
    virtual ~RelayClient() = default;

    virtual void AddCallbacks(IRelayCallbacks& callbacks) = 0;
    virtual void RemoveCallbacks(IRelayCallbacks& callbacks) = 0;
    virtual void Service() = 0;

    /// These return false if the request makes no sense now; otherwise a callback tells how it
    /// went.
    virtual bool Connect(const RelaySettings& settings) = 0;
    virtual bool RequestRegions(const RelaySettings& settings) = 0;
    virtual bool JoinOrCreateRoom(const std::string& name, const RelayRoomOptions& options) = 0;
    /// The callbacks are told the cause.
    virtual void Disconnect(DisconnectCause cause = DisconnectCause::DisconnectByClientLogic) = 0;

    virtual void SetAuthentication(RelayAuthentication authentication) = 0;
    virtual void SetNickName(std::string name) = 0;
    virtual const std::string& NickName() const = 0;
    virtual bool IsConnected() const = 0;
    virtual const std::string& Region() const = 0;
    /// Null outside a room.
    virtual const RelayRoom* CurrentRoom() const = 0;
    /// -1 outside a room.
    virtual int ActorNumber() const = 0;
    /// One line for reports about lost connections.
    virtual std::string ConnectionSummary() const = 0;
    virtual RelayTraffic Traffic() const = 0;
    /// Null for a network as it is.
    virtual const SimulatedNetwork* Simulated() const { return nullptr; }

    /// Sends to the others in the room. An unreliable message may be lost or overtaken.
    virtual void Send(std::span<const uint8_t> bytes, bool isReliable) = 0;
};

}  // namespace simulation
