#pragma once

#include "base/Observable.h"
#include "game/fight/MultiplayerManager.h"
#include "simulation/model/FightData.h"

namespace game {

/// A duel that the server has arranged: where the players meet, and the fight as its host has it.
struct DuelSetup {
    std::string RoomID, Region, HostID, GuestID;
    simulation::FightData Fight;
};

/// Leads two players into one room and from there into their fight. Each of them has his own team
/// on the left.
class DuelMultiplayerHandler final : public IMultiplayerHandler {
public:
    explicit DuelMultiplayerHandler(DuelSetup setup);

    bool HasStartedGameplay() const { return _hasStartedGameplay; }
    bool OpponentLeftMatch() const { return _opponentLeftMatch; }

    bool Connect(const RelayClientPtr& client, simulation::RelaySettings settings) override;
    void OnConnected() override;
    void OnJoinedRoom() override { EnterGameplay(); }
    void OnPlayerEnteredRoom() override { EnterGameplay(); }
    void OnPlayerLeftRoom() override;
    void OnDisconnected(simulation::DisconnectCause cause) override;

private:
    void EnterGameplay();
    void ReturnToMenus(simulation::DisconnectCause cause) const;

    const DuelSetup _setup;
    RelayClientPtr _client;
    simulation::RelaySettings _settings;
    bool _hasStartedGameplay = false;
    bool _gameplayEnded = false;
    bool _opponentLeftMatch = false;
    base::Subscription _gameOver;
};

/// Asks the relay how far away its regions are, unless the platform's client knows it already, and
/// tells that.
class PingMultiplayerHandler final : public IMultiplayerHandler {
public:
    /// `onComplete` is called once. There are still no regions after a failure.
    explicit PingMultiplayerHandler(std::function<void()> onComplete)
        : _onComplete(std::move(onComplete)) {}

    bool Connect(const RelayClientPtr& client, simulation::RelaySettings settings) override;
    void OnRegionListReceived(const std::vector<simulation::RelayRegion>& regions) override;
    void OnDisconnected(simulation::DisconnectCause) override { _onComplete(); }

private:
    const std::function<void()> _onComplete;
};

}  // namespace game
