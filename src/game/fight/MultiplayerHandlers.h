#pragma once

#include "base/Observable.h"
#include "game/fight/MultiplayerManager.h"
#include "platform/core/Errors.h"
#include "simulation/setup/FightData.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

namespace game {

/// Returns an empty string if nobody is logged in.
std::string LocalPlayerId();

/// A duel arranged by the server: the room in which the players meet, and the fight from the host's
/// point of view.
struct DuelSetup {
    std::string RoomID, Region, HostID, GuestID;
    simulation::FightData Fight;
    /// The server's setup of the fight; null if the server doesn't know the duel.
    std::shared_ptr<const trov::services::fighting::common::v1::FightSetup> Setup;
};

/// Connects both players of a duel to one room and starts their fight. Each player sees his own
/// team on the left.
class DuelMultiplayerHandler final : public IMultiplayerHandler {
public:
    /// `onFailed` is called once if the players don't meet, because of a connection error or a
    /// timeout.
    explicit DuelMultiplayerHandler(DuelSetup setup, std::function<void()> onFailed = {});

    bool HasStartedGameplay() const { return _hasStartedGameplay; }
    /// Cancels the duel if it hasn't started after `span`.
    static void GiveUpAfter(base::Ticks span, const std::shared_ptr<DuelMultiplayerHandler>& duel);
    /// Cancels the current duel if it is still waiting for the opponent. `onFailed` isn't called.
    static void CancelWaiting();
    bool OpponentLeftMatch() const { return _opponentLeftMatch; }

    bool Connect(const RelayClientPtr& client, simulation::RelaySettings settings) override;
    void OnConnected() override;
    void OnJoinedRoom() override { EnterGameplay(); }
    void OnPlayerEnteredRoom() override { EnterGameplay(); }
    void OnPlayerLeftRoom() override;
    void OnDisconnected(simulation::DisconnectCause cause) override;

private:
    void EnterGameplay();
    void Fail();
    void ReturnToMenus(simulation::DisconnectCause cause) const;

    const DuelSetup _setup;
    RelayClientPtr _client;
    simulation::RelaySettings _settings;
    bool _hasStartedGameplay = false;
    bool _gameplayEnded = false;
    bool _opponentLeftMatch = false;
    bool _hasFailed = false;
    const std::function<void()> _onFailed;
    base::Subscription _startTimeout;
    base::Subscription _gameOver;
};

/// The latencies of the relay's regions couldn't be measured.
class MultiplayerPingException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    MultiplayerPingException() : CustomException("Failed to measure Ferrox region pings") {}
};

/// Measures the latencies of the relay's regions and passes them to `FerroxManager`, unless it
/// already has them.
class PingMultiplayerHandler final : public IMultiplayerHandler {
public:
    /// `onComplete` is called once, even after a failure. `FerroxManager` then still has no
    /// regions.
    explicit PingMultiplayerHandler(std::function<void()> onComplete)
        : _onComplete(std::move(onComplete)) {}

    bool Connect(const RelayClientPtr& client, simulation::RelaySettings settings) override;
    void OnRegionListReceived(const std::vector<simulation::RelayRegion>& regions) override;
    void OnDisconnected(simulation::DisconnectCause) override { _onComplete(); }

private:
    const std::function<void()> _onComplete;
    base::Subscription _patience;
};

}  // namespace game
