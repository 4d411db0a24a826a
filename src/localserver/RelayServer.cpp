/*
 * Forwards packets between clients that share a room. `Run` receives the events one by one and
 * hands packets to `Take`, which insists on the order login, join, messages. Clients and rooms
 * point to each other, so `Leave` has to undo both links before either is erased. Except for the
 * stop flag, the relay's thread alone touches this state while it runs, so there are no locks.
 */
#include "localserver/RelayServer.h"

#include <algorithm>

#include "base/Clock.h"
#include "localserver/DuelRegions.h"
#include "localserver/relay.pb.h"

namespace localserver {

namespace {

constexpr int MostClients = 256;
constexpr size_t LongestName = 256;
constexpr int MostPlayers = 16;
// In milliseconds, so five minutes.
constexpr int LongestTtl = 300'000;
constexpr base::Ticks TimeToLogIn = std::chrono::seconds(10);
// Limits per client, in bytes. A duel uses 15,000 per second. Each packet costs a bit more than its
// size.
constexpr double MostASecond = 256 << 10;
constexpr double MostAtOnce = 1 << 20;
constexpr double CostOfAPacket = 200;
constexpr size_t MostUnacknowledged = 512 << 10;  // per client, in bytes

// 0 is valid for each number; for `max_players` it means no limit. Negative values are refused.
bool IsSound(const relay::Join& join) {
    const auto isWithin = [](int value, int most) { return value >= 0 && value <= most; };
    return !join.room().empty() && join.room().size() <= LongestName &&
           isWithin(join.max_players(), MostPlayers) && isWithin(join.player_ttl(), LongestTtl) &&
           isWithin(join.empty_room_ttl(), LongestTtl);
}

}  // namespace

// `_thread` is the last member, so the others are ready when `Run` starts to use them.
RelayServer::RelayServer(const std::vector<std::string>& addresses, int port,
                         Authenticator authenticate)
    : _host(addresses, port, MostClients),
      _authenticate(std::move(authenticate)),
      _thread([this] { Run(); }) {}

RelayServer::~RelayServer() {
    _isStopping = true;
    // The clients may be touched here only after the thread has ended.
    _thread.join();
    for (const auto& [peer, client] : _clients) _host.Disconnect(*peer, relay::CLOSING);
}

void RelayServer::Run() {
    using enum base::PacketHost::EventKinds;
    // Limits how long a quiet relay takes to notice that it should stop, and how late it cleans
    // up.
    constexpr std::chrono::milliseconds patience(50);
    while (!_isStopping) {
        EndBurdens();
        DropEmptyRooms();
        const auto event = _host.Receive(patience);
        if (!event) continue;
        if (event->Kind == Connected) {
            _clients[event->From] = {.Connection = event->From,
                                     .ConnectedAt = base::Clock::Uptime()};
            continue;
        }
        const auto found = _clients.find(event->From);
        // `End` erases a client at once, so events from its peer can find nothing here.
        if (found == _clients.end()) continue;
        if (event->Kind == Received) {
            // This may erase the client, so `found` must not be used afterwards.
            Take(found->second, event->Packet, event->IsReliable);
        } else {
            // Only a client that says it is leaving gives up its seat; after any other reason the
            // seat is reserved for a while.
            Leave(found->second, event->Reason != relay::LEAVING);
            _clients.erase(found);
        }
    }
}

// Works like a leaking bucket: `Sent` drains by 256 KiB per second, never below 0, and each packet
// adds its size plus 200. More than 1 MiB in the bucket is too much.
bool RelayServer::MaySend(Client& client, size_t bytes) {
    const base::Ticks now = base::Clock::Uptime();
    const std::chrono::duration<double> passed = now - std::exchange(client.SentAt, now);
    client.Sent = std::max(0.0, client.Sent - passed.count() * MostASecond);
    client.Sent += static_cast<double>(bytes) + CostOfAPacket;
    return client.Sent <= MostAtOnce;
}

void RelayServer::Take(Client& client, const std::string& packet, bool isReliable) {
    if (!MaySend(client, packet.size())) return End(client, relay::TOO_MUCH);
    relay::Request request;
    const bool isRead = request.ParseFromString(packet);
    const bool isKnown = !client.PlayerId.empty();
    if (isRead && request.has_login() && !isKnown) {
        Login(client, request.login());
    } else if (isRead && request.has_join() && isKnown && !client.In && IsSound(request.join())) {
        Join(client, request.join());
    } else if (isRead && request.kind_case() == relay::Request::kMessage && isKnown) {
        // Messages can already be on their way when the refusal is sent, so they are dropped
        // rather than punished.
        if (!client.In) return;  // the client was refused
        relay::Notice notice;
        notice.mutable_message()->set_sender(client.Actor);
        notice.mutable_message()->set_bytes(std::move(*request.mutable_message()));
        SendToOthers(client, notice, isReliable);
    } else {
        End(client, relay::NONSENSE);
    }
}

void RelayServer::Login(Client& client, const relay::Login& login) {
    client.PlayerId = _authenticate(login.token());
    if (client.PlayerId.empty()) return End(client, relay::UNKNOWN_TOKEN);
    if (std::max(login.nick_name().size(), login.app_version().size()) > LongestName) {
        return End(client, relay::NONSENSE);
    }
    client.AppVersion = login.app_version();
    client.NickName = login.nick_name();
    relay::Notice notice;
    notice.set_region(DuelRegions::DefaultRegion);
    Send(client, notice);
}

void RelayServer::Join(Client& client, const relay::Join& join) {
    // Clients with different app versions never meet, even if their rooms have the same name.
    const RoomName name(client.AppVersion, join.room());
    const auto [found, isNew] = _rooms.try_emplace(name);
    Room& room = found->second;
    // The first player's settings hold; those of later players are ignored.
    if (isNew) {
        room.Name = name;
        room.MaxPlayers = join.max_players();
        room.PlayerTtl = std::chrono::milliseconds(join.player_ttl());
        room.EmptyTtl = std::chrono::milliseconds(join.empty_room_ttl());
    }
    const base::Ticks now = base::Clock::Uptime();
    std::erase_if(room.Lost, [now](const Seat& seat) { return seat.Until <= now; });
    relay::Notice notice;
    // A player who returns in time gets the old number back and needs no free place. Reserved
    // seats count as taken for the others: with a limit of 2, one client and one lost player make
    // the room full.
    const auto seat = std::ranges::find(room.Lost, client.PlayerId, &Seat::PlayerId);
    if (seat != room.Lost.end()) {
        client.Actor = seat->Actor;
        room.Lost.erase(seat);
    } else if (room.MaxPlayers &&
               std::ssize(room.Clients) + std::ssize(room.Lost) >= room.MaxPlayers) {
        notice.set_refusal("The room is full");
        return Send(client, notice);
    } else {
        // Numbers start at 1 and aren't given to anybody else while the room exists.
        client.Actor = ++room.LastActor;
    }
    // These pointers stay valid because the elements of a `std::map` don't move when others are
    // added or erased.
    room.Clients.push_back(&client);
    client.In = &room;

    relay::Joined& joined = *notice.mutable_joined();
    joined.set_actor(client.Actor);
    joined.set_max_players(room.MaxPlayers);
    joined.set_is_new(isNew);
    for (const Client* const each : room.Clients) {
        relay::Player& player = *joined.add_players();
        player.set_actor(each->Actor);
        player.set_nick_name(each->NickName);
    }
    Send(client, notice);
    // The newcomer was added at the end of the list, so the last player is the right one.
    relay::Notice entered;
    *entered.mutable_entered() = *joined.players().rbegin();
    SendToOthers(client, entered);
}

void RelayServer::Leave(Client& client, bool isLost) {
    if (!client.In) return;
    relay::Notice notice;
    notice.set_left(client.Actor);
    // Has to come before `In` is cleared, because the recipients are found through it.
    SendToOthers(client, notice);
    Room& room = *std::exchange(client.In, nullptr);
    room.Clients.remove(&client);
    const base::Ticks now = base::Clock::Uptime();
    if (isLost) room.Lost.push_back({client.PlayerId, client.Actor, now + room.PlayerTtl});
    room.EmptySince = now;
}

void RelayServer::End(Client& client, uint32_t reason) {
    Leave(client, false);
    // `client` is destroyed by the erasure below, so the key is copied first. Callers must not use
    // the client after this call, either.
    Peer* const peer = client.Connection;
    _host.Disconnect(*peer, reason);
    _clients.erase(peer);
}

void RelayServer::Send(const Client& client, const relay::Notice& notice, bool isReliable) {
    _host.Send(*client.Connection, notice.SerializeAsString(), isReliable);
}

void RelayServer::SendToOthers(const Client& client, const relay::Notice& notice, bool isReliable) {
    for (const Client* const other : client.In->Clients) {
        if (other != &client) Send(*other, notice, isReliable);
    }
}

/// Disconnects clients that don't log in, because they take up places, and clients that don't
/// acknowledge packets, because they fill the memory.
void RelayServer::EndBurdens() {
    const base::Ticks latest = base::Clock::Uptime() - TimeToLogIn;
    for (auto next = _clients.begin(); next != _clients.end();) {
        // Moves on before `End` can erase the element, which would make the iterator invalid.
        Client& client = (next++)->second;
        if (client.PlayerId.empty() && client.ConnectedAt <= latest) {
            End(client, relay::UNKNOWN_TOKEN);
        } else if (_host.Unacknowledged(*client.Connection) > MostUnacknowledged) {
            End(client, relay::TOO_MUCH);
        }
    }
}

void RelayServer::DropEmptyRooms() {
    const base::Ticks now = base::Clock::Uptime();
    std::erase_if(_rooms, [now](const auto& each) {
        const Room& room = each.second;
        // Reserved seats don't keep a room alive; they vanish with it if its own time ends first.
        return room.Clients.empty() && now >= room.EmptySince + room.EmptyTtl;
    });
}

}  // namespace localserver
