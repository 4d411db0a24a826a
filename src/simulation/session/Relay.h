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
    std::string FixedRegion;  // if empty, the region with the best ping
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

/// A participant in a room. Actor numbers start at 1 and are assigned in order of arrival.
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

/// The properties of a simulated bad network, for testing how the game copes with it.
struct SimulatedNetwork {
    base::Ticks Delay{0};   // one way
    base::Ticks Jitter{0};  // the maximum that is randomly added to the delay
    double Loss = 0;        // the share of unreliable messages that are lost, 0 to 1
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
    /// Called when the server removes this client from the room. The client is disconnected next.
    virtual void OnPluginDisconnect(const std::string& /*reason*/) {}
    virtual void OnMessage(int /*sender*/, std::span<const uint8_t> /*bytes*/) {}
};

/// A connection to the realtime relay, through which the players in a room exchange messages. Must
/// be used on the main thread. Callbacks are called from within `Service`, which must be called
/// once per frame.
class RelayClient {
public:
    virtual ~RelayClient() = default;

    virtual void AddCallbacks(IRelayCallbacks& callbacks) = 0;
    virtual void RemoveCallbacks(IRelayCallbacks& callbacks) = 0;
    virtual void Service() = 0;

    /// These functions return false if the request isn't possible in the current state. Otherwise a
    /// callback reports the result.
    virtual bool Connect(const RelaySettings& settings) = 0;
    virtual bool RequestRegions(const RelaySettings& settings) = 0;
    virtual bool JoinOrCreateRoom(const std::string& name, const RelayRoomOptions& options) = 0;
    /// The cause is passed to the callbacks.
    virtual void Disconnect(DisconnectCause cause = DisconnectCause::DisconnectByClientLogic) = 0;

    virtual void SetAuthentication(RelayAuthentication authentication) = 0;
    virtual void SetNickName(std::string name) = 0;
    virtual const std::string& NickName() const = 0;
    virtual bool IsConnected() const = 0;
    virtual const std::string& Region() const = 0;
    /// Returns null outside a room.
    virtual const RelayRoom* CurrentRoom() const = 0;
    /// Returns -1 outside a room.
    virtual int ActorNumber() const = 0;
    /// Describes the connection in one line, for reports about lost connections.
    virtual std::string ConnectionSummary() const = 0;
    virtual RelayTraffic Traffic() const = 0;
    /// Returns null if no bad network is simulated.
    virtual const SimulatedNetwork* Simulated() const { return nullptr; }

    /// Sends a message to the others in the room. An unreliable message may be lost or arrive out
    /// of order.
    virtual void Send(std::span<const uint8_t> bytes, bool isReliable) = 0;
};

}  // namespace simulation
