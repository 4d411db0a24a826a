#pragma once

#include "base/Observable.h"
#include "game/fight/MultiplayerManager.h"
#include "platform/core/Errors.h"
#include "simulation/setup/FightData.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"

namespace game {

/// Empty while nobody is logged in.
std::string LocalPlayerId();

/// A duel that the server has arranged: where the players meet, and the fight as its host has it.
struct DuelSetup {
    std::string RoomID, Region, HostID, GuestID;
    simulation::FightData Fight;
    /// The fight as the server has it; null for one of which it doesn't know.
    std::shared_ptr<const trov::services::fighting::common::v1::FightSetup> Setup;
};

/// Leads two players into one room and from there into their fight. Each of them has his own team
/// on the left.
class DuelMultiplayerHandler final : public IMultiplayerHandler {
public:
    /// `onFailed` is called once if the players don't meet: it can't connect, loses the connection
    /// or has waited for too long.
    explicit DuelMultiplayerHandler(DuelSetup setup, std::function<void()> onFailed = {});

    bool HasStartedGameplay() const { return _hasStartedGameplay; }
    /// Gives the duel up if it hasn't started after this span.
    static void GiveUpAfter(base::Ticks span, const std::shared_ptr<DuelMultiplayerHandler>& duel);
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

/// Nobody could tell how far away the relay's regions are.
class MultiplayerPingException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    MultiplayerPingException() : CustomException("Failed to measure Ferrox region pings") {}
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
    base::Subscription _patience;
};

}  // namespace game
