#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <map>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "base/PacketHost.h"
#include "base/UtcTime.h"
#include "localserver/relay.fwd.h"

namespace localserver {

/// The realtime relay, which forwards messages between the players in a room. Runs on its own
/// thread.
class RelayServer {
public:
    /// Returns the id of the player whom the token was issued to, or an empty string if it is
    /// invalid. Called on the relay's thread.
    using Authenticator = std::function<std::string(const std::string& token)>;

    /// Starts serving over UDP at these addresses of the machine; port 0 picks a free one.
    RelayServer(const std::vector<std::string>& addresses, int port, Authenticator authenticate);
    ~RelayServer();

    int Port() const { return _host.Port(); }

private:
    using Peer = base::PacketHost::Peer;
    struct Room;
    struct Client {
        Peer* Connection = nullptr;
        std::string PlayerId;  // empty until the login
        std::string AppVersion;
        std::string NickName;
        Room* In = nullptr;
        int Actor = 0;
        base::Ticks ConnectedAt{0};
        // Bytes sent recently, for limiting the rate. Decreases steadily over time.
        double Sent = 0;
        base::Ticks SentAt{0};
    };
    /// The reserved place of a player who has lost the connection.
    struct Seat {
        std::string PlayerId;
        int Actor;
        base::Ticks Until;
    };
    using RoomName = std::pair<std::string, std::string>;  // app version and name
    struct Room {
        RoomName Name;
        int MaxPlayers = 0;
        base::Ticks PlayerTtl{0}, EmptyTtl{0};
        int LastActor = 0;
        std::list<Client*> Clients;
        std::list<Seat> Lost;
        base::Ticks EmptySince{0};
    };

    void Run();
    void Take(Client& client, const std::string& packet, bool isReliable);
    /// Counts the bytes that the client sends. Returns false if it exceeds the rate limit.
    static bool MaySend(Client& client, size_t bytes);
    void Login(Client& client, const relay::Login& login);
    void Join(Client& client, const relay::Join& join);
    void Leave(Client& client, bool isLost);
    void End(Client& client, uint32_t reason);
    void Send(const Client& client, const relay::Notice& notice, bool isReliable = true);
    void SendToOthers(const Client& client, const relay::Notice& notice, bool isReliable = true);
    void EndBurdens();
    void DropEmptyRooms();

    base::PacketHost _host;
    const Authenticator _authenticate;
    std::map<Peer*, Client> _clients;
    std::map<RoomName, Room> _rooms;
    std::atomic<bool> _isStopping = false;
    std::thread _thread;
};

}  // namespace localserver
