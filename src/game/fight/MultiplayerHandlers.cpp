/*
 * Implements two kinds of relay jobs: bringing the players of a duel together, and measuring the
 * latencies of the regions. A duel passes through Connect and OnConnected to EnterGameplay, which
 * runs both when this player joins and when the other one arrives, since either can be first. The
 * flags for started, ended and failed then decide what a lost connection means: a duel that never
 * began, a broken match, or nothing worth reporting.
 */
#include "game/fight/MultiplayerHandlers.h"

#include "base/Clock.h"
#include "base/MainThread.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/fight/FightStart.h"
#include "game/fight/LattixDisconnectTelemetry.h"
#include "game/flow/GameStateManager.h"
#include "game/flow/StateNames.h"
#include "modes/fighting/FightingManager.h"
#include "modes/relay/FerroxManager.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "simulation/model/Events.h"
#include "simulation/session/Runners.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/modals/ModalUtils.h"

namespace game {

using simulation::DisconnectCause;

namespace {

constexpr int PlayersOfADuel = 2;
constexpr base::Ticks RegionsTimeout = std::chrono::seconds(30);

}  // namespace

// The result is also empty if there is no login manager.
std::string LocalPlayerId() {
    const auto* const login = FindManager<platform::LoginManager>();
    return login ? login->LocalPlayerID() : "";
}

// The end of the game on the fight runner sets _gameplayEnded, by which OnDisconnected tells a
// broken match from a finished one.
DuelMultiplayerHandler::DuelMultiplayerHandler(DuelSetup setup, std::function<void()> onFailed)
    : _setup(std::move(setup)),
      _onFailed(std::move(onFailed)),
      _gameOver(simulation::Runners::Instance().OnEvent<simulation::EventGameOver>(
          [this](const auto&, const auto&) { _gameplayEnded = true; }, simulation::FIGHT_RUNNER)) {}

// The duel owns the timer, so the timer refers to it weakly. A strong reference would be a cycle
// that keeps the duel alive until the time is up.
void DuelMultiplayerHandler::GiveUpAfter(base::Ticks span,
                                         const std::shared_ptr<DuelMultiplayerHandler>& duel) {
    duel->_startTimeout = base::Clock::After(span, [weak = std::weak_ptr(duel)] {
        // The duel and the manager belong to the main thread, so the check is made there. The duel
        // may start or vanish before the posted call runs.
        base::MainThread::Post([weak] {
            const auto late = weak.lock();
            if (!late || late->_hasStartedGameplay) return;
            // Fail must be called here because OnDisconnected ignores a disconnect made by the
            // program. A duel that is still queued leaves the current job's connection alone, and
            // Connect refuses it later because it has failed.
            late->Fail();
            auto& relay = MultiplayerManager::Instance();
            if (relay.CurrentHandler() == late) relay.Disconnect();
        });
    });
}

// IsInitialized is asked first because Instance would create the manager just to find no duel in
// it.
void DuelMultiplayerHandler::CancelWaiting() {
    if (!MultiplayerManager::IsInitialized()) return;
    auto& relay = MultiplayerManager::Instance();
    const auto duel = std::dynamic_pointer_cast<DuelMultiplayerHandler>(relay.CurrentHandler());
    if (duel && !duel->_hasStartedGameplay) relay.Disconnect();
}

// The exchange lets the first failure through and swallows later ones, for example a timeout
// followed by a connection error. Once gameplay has started, nothing is reported.
void DuelMultiplayerHandler::Fail() {
    if (!_hasStartedGameplay && !std::exchange(_hasFailed, true) && _onFailed) _onFailed();
}

bool DuelMultiplayerHandler::Connect(const RelayClientPtr& client,
                                     simulation::RelaySettings settings) {
    if (_hasFailed) return false;  // timed out while waiting in the queue
    if (_setup.Region.empty()) {
        engine::Log::Error("Multiplayer: RoomSetup has no region.");
        Fail();
        return false;
    }
    // The settings are a copy, so the region doesn't carry over to later jobs. OnConnected needs
    // the client and the settings, so they are stored before connecting.
    settings.FixedRegion = _setup.Region;
    _client = client;
    _settings = settings;
    if (client->Connect(settings)) return true;
    engine::Log::Error("Multiplayer: Failed to connect to Ferrox server.");
    Fail();
    return false;
}

void DuelMultiplayerHandler::OnConnected() {
    // The settings are in seconds and the room options in milliseconds, so 10 becomes 10000.
    constexpr int msPerSecond = 1000;
    const bool isAsked = _client->JoinOrCreateRoom(
        _setup.RoomID, {.IsVisible = false,
                        .MaxPlayers = PlayersOfADuel,
                        .PlayerTtl = _settings.PlayerTtlSeconds * msPerSecond,
                        .EmptyRoomTtl = _settings.EmptyRoomTtlSeconds * msPerSecond});
    if (!isAsked) engine::Log::Error("Multiplayer: Failed to join room.");
}

// Starts the fight once the room holds both players. For the first one to join, the count is 1 and
// the call returns; the arrival of the second one calls it again.
void DuelMultiplayerHandler::EnterGameplay() {
    using trov::services::fighting::common::v1::FightSetup;
    const simulation::RelayRoom* const room = _client->CurrentRoom();
    // A player who rejoins after a lost connection mustn't start the fight again.
    if (!room || room->Players.size() != PlayersOfADuel || _hasStartedGameplay) return;
    if (IsFighting()) {  // the player has started another fight in the meantime
        // Disconnect may end the job at once, but Tell still holds the handler, so Fail can run
        // afterwards.
        MultiplayerManager::Instance().Disconnect();
        return Fail();
    }
    // The flag is set before the fight is entered, so that further room events return early, and
    // the start timeout is no longer needed.
    _hasStartedGameplay = true;
    _startTimeout = {};
    // _setup is constant and keeps the host's point of view, so the teams are swapped in a copy.
    const auto fight = std::make_shared<simulation::FightData>(_setup.Fight);
    const auto config = std::make_shared<GameplayGameStateConfig>();
    config->Setup = _setup.Setup;
    // If the host is on the left and the guest on the right, the guest gets himself on the left.
    // The server's setup is shared and constant, so it is copied before its sides are swapped too.
    if (LocalPlayerId() == _setup.GuestID) {
        std::swap(fight->Left, fight->Right);
        if (_setup.Setup) {
            const auto setup = std::make_shared<FightSetup>(*_setup.Setup);
            setup->mutable_left()->Swap(setup->mutable_right());
            config->Setup = setup;
        }
    }
    config->Scene = fight->Arena;
    config->Fight = fight;
    config->Client = _client;
    if (_setup.Setup) ManagerOf<modes::FightingManager>().OnDuelStarted(fight->FightID);
    EnterFight(config);
}

// Leaving before the start or after the end says nothing about a broken match, so it isn't
// recorded.
void DuelMultiplayerHandler::OnPlayerLeftRoom() {
    if (_hasStartedGameplay && !_gameplayEnded) _opponentLeftMatch = true;
}

void DuelMultiplayerHandler::OnDisconnected(DisconnectCause cause) {
    // The program itself has closed the connection.
    if (cause == DisconnectCause::DisconnectByClientLogic ||
        cause == DisconnectCause::ApplicationQuit) {
        return;
    }
    // A connection lost after the end of the game isn't reported, so the phase here is either
    // PreFight or MidFight.
    if (!_gameplayEnded) {
        using enum LattixDisconnectMatchPhase;
        LattixDisconnectTelemetry::SendEvent(
            {.Source = LattixDisconnectSource::Realtime,
             .FightId = _setup.Fight.FightID,
             .RoomId = _setup.RoomID,
             .Region = _setup.Region,
             .MatchPhase = _hasStartedGameplay ? MidFight : PreFight,
             .Reason = std::string(base::TextOf(cause)),
             .OpponentLeft = _opponentLeftMatch,
             .IsHost = LocalPlayerId() == _setup.HostID,
             .SystemConnectionSummary = _client ? _client->ConnectionSummary() : ""});
    }
    auto* const fighting = FindManager<modes::FightingManager>();
    if (!_gameplayEnded && fighting) fighting->DropFight(_setup.Fight.FightID);
    // The result screen of a server's fight stays open without a connection.
    if (!_gameplayEnded || !IsInServersFight()) ReturnToMenus(cause);
    // Has an effect only if the fight hadn't started, in which case the players never met.
    Fail();
}

// Acts only while gameplay is the settled state. During a transition, or in a menu, there is no
// fight to leave.
void DuelMultiplayerHandler::ReturnToMenus(DisconnectCause cause) const {
    const auto* const states = GameStateManager::Instance();
    if (!states || states->IsTransitioning() ||
        states->CurrentStateName() != StateNames::Gameplay) {
        return;
    }
    // A dialog already asks the player to log in. The home state would do that without asking, and
    // so end the session of the device that has replaced this one.
    if (LocalPlayerId().empty()) return;
    // The lambda copies the cause and the flag instead of capturing the handler, whose job ends
    // right after OnDisconnected.
    const auto tell = [cause, isTold = _hasStartedGameplay] {
        using namespace ui::DuelsStrings;
        if (!isTold) return;
        // Both kinds of timeout share one text, while other causes are named in the message.
        const bool isTimeout =
            cause == DisconnectCause::ServerTimeout || cause == DisconnectCause::ClientTimeout;
        ui::ModalUtils::Inform(ConnectionLostTitle,
                               isTimeout
                                   ? std::string(ConnectionLostTimeoutDescription)
                                   : ui::StringUtils::Format(ConnectionLostDescription,
                                                             std::string(base::TextOf(cause))));
    };
    ReturnFromFight(tell);
}

// If the regions are known or can't be requested, the job completes here and returns false, which
// ends it without a call to OnDisconnected. Otherwise OnDisconnected completes it, so the callback
// runs once either way.
bool PingMultiplayerHandler::Connect(const RelayClientPtr& client,
                                     simulation::RelaySettings settings) {
    settings.FixedRegion.clear();
    const auto* const relay = FindManager<modes::FerroxManager>();
    if (!relay || !relay->Regions()) {
        if (client->RequestRegions(settings)) {
            // A silent relay would hold up the queue, so the job ends after 30 seconds. The
            // callback disconnects whichever job is current, so this subscription mustn't outlive
            // its own job.
            _patience = base::Timer(RegionsTimeout).ObserveOnMainThread().Subscribe([] {
                MultiplayerManager::Instance().Disconnect();
            });
            return true;
        }
        engine::Log::Error("Multiplayer: Failed to connect to Ferrox name server.");
    }
    _onComplete();
    return false;
}

// Storing the latencies doesn't complete the job. That happens when the connection closes.
void PingMultiplayerHandler::OnRegionListReceived(
    const std::vector<simulation::RelayRegion>& regions) {
    std::vector<modes::Region> measured;
    for (const auto& region : regions) measured.push_back({region.Code, region.Ping});
    if (auto* const relay = FindManager<modes::FerroxManager>())
        relay->SetRegions(std::move(measured));
}

}  // namespace game
