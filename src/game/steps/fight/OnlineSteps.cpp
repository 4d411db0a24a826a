/*
 * Starts a networked fight session and sends telemetry when the start fails or the session breaks.
 * DoTask hands the behaviour's shared pointers to the Start coroutine, which loads the content,
 * both players and the views before it builds the session's arguments and starts the session.
 * ReportShutdown leaves a handler behind that outlives the coroutine and watches the session to
 * its end. Errors in Start are rethrown, so the task fails as well as being reported.
 */
#include "game/steps/fight/OnlineSteps.h"

#include "base/CompositeFormat.h"
#include "base/Exception.h"
#include "base/Guid.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/fight/LattixDisconnectTelemetry.h"
#include "game/flow/GameStateContext.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "simulation/session/Relay.h"
#include "simulation/session/Runners.h"

namespace game {
namespace {

using simulation::Runners;
using simulation::ShutdownCause;

// A client outside a room is reported with an empty room ID; the region and the connection summary
// come from the client itself.
void Report(const simulation::FightData& fight, const simulation::RelayClient& client,
            LattixDisconnectSource source, const std::string& reason,
            LattixDisconnectMatchPhase phase) {
    const simulation::RelayRoom* const room = client.CurrentRoom();
    LattixDisconnectTelemetry::SendEvent({.Source = source,
                                          .FightId = fight.FightID,
                                          .RoomId = room ? room->Name : "",
                                          .Region = client.Region(),
                                          .MatchPhase = phase,
                                          .Reason = reason,
                                          .SystemConnectionSummary = client.ConnectionSummary()});
}

/// Sends telemetry if the fight's session ends with an error. The subscription ends with the
/// session.
void ReportShutdown(const FightDataPtr& fight, const RelayClientPtr& client) {
    // The handler captures this pointer, so the subscription keeps itself alive after the function
    // returns, until the fight's own runner ends. The end of a runner with another ID leaves it in
    // place.
    const auto subscription = std::make_shared<base::Subscription>();
    *subscription = Runners::Instance().GameDestroyed().Subscribe([=](const Runners::Ended& ended) {
        if (ended.Of->Id() != FIGHT_RUNNER) return;
        const std::string cause = base::TextOf(ended.Cause);
        engine::Log::Information("OnRunnerShutdown " + cause + " " + ended.Of->Id());
        // Other causes are logged but send no telemetry.
        if (ended.Cause == ShutdownCause::SessionError ||
            ended.Cause == ShutdownCause::NetworkError) {
            Report(*fight, *client, LattixDisconnectSource::Shutdown, cause,
                   LattixDisconnectMatchPhase::Unspecified);
        }
        // Ending the subscription may destroy this handler along with its captures, so a local
        // copy keeps the subscription alive until End() returns.
        const auto hold = subscription;
        hold->End();
    });
}

}  // namespace

Behaviour_InitLattixMultiplayer::Behaviour_InitLattixMultiplayer(FightDataPtr fight,
                                                                 RelayClientPtr client)
    : Behaviour_InitLattixBase("Behaviour_InitLattixMultiplayer", std::move(fight)),
      _client(std::move(client)) {}

base::AnyTask Behaviour_InitLattixMultiplayer::DoTask(GameStateContext& context) {
    return Start(_fight, _client, _preloader, context.CurrentState());
}

// The shared pointers are passed by value, so the coroutine's frame owns them across every
// suspension. The state is a plain reference and must outlive the task.
base::Task<> Behaviour_InitLattixMultiplayer::Start(FightDataPtr fight, RelayClientPtr client,
                                                    PreloaderPtr preloader, GameState& state) {
    const std::string map = MapOfScene();
    const simulation::RelayRoom* const room = client->CurrentRoom();
    if (!room) throw base::InvalidOperationError("Ferrox.Realtime Client not in a room");
    const int playerCount = room->MaxPlayers;

    const ContentPtr content = co_await SimulationContent::Load();
    const auto config = CreateConfig(*content, map);
    config->PlayerCount = static_cast<int32_t>(room->Players.size());
    config->GameMode = simulation::TrovGameMode::PvP;
    co_await PreloadConfig(preloader, content, config->SimulationConfig.Id);
    co_await PreloadPlayer(preloader, content, fight->Left);
    co_await PreloadPlayer(preloader, content, fight->Right);
    co_await LoadViews(preloader, state);

    simulation::SessionArguments arguments = SimulationContent::ArgumentsFor(content, FIGHT_RUNNER);
    if (fight->ChecksumInterval) {
        const int32_t wanted = *fight->ChecksumInterval;
        // Values below 1 pass through unchanged and positive ones are raised to the minimum: 0
        // stays 0, 30 becomes 60 and 120 stays 120.
        const int32_t applied = wanted < 1 ? wanted : std::max(MinChecksumInterval, wanted);
        arguments.Settings.ChecksumInterval = applied;
        engine::Log::Information(base::CompositeFormat(
            "Multiplayer: checksum interval override from fight setup — {0} (applied {1})", wanted,
            applied));
    }
    arguments.Mode = simulation::SessionMode::Multiplayer;
    arguments.RuntimeConfig = config;
    // This is the room's capacity, while the config's count is of the players present: with one
    // player in a room for two, the config says 1 and this says 2.
    arguments.PlayerCount = playerCount;
    arguments.Relay = client;
    arguments.Opponent = std::make_shared<simulation::RuntimePlayer>(fight->Right);
    if (const auto* const login = FindManager<platform::LoginManager>()) {
        arguments.ClientId = login->LocalPlayerID();
    }

    const auto reason = std::make_shared<std::string>();
    // Subscribed before the start, so that a disconnect during it leaves its text here; a later
    // text replaces an earlier one.
    const auto disconnects = Runners::Instance().PluginDisconnects().Subscribe(
        [reason](const std::string& text) { *reason = text; });
    InitLogStream();
    ReportShutdown(fight, client);
    try {
        const auto session = co_await Runners::Instance().StartAsync(std::move(arguments));
        // Only the copy gets the new GUID as its names; the fight's data stays as it was.
        simulation::RuntimePlayer player = fight->Left;
        player.NickName = player.PlayerNickname = base::NewGuid();
        session->AddPlayer(0, player);
    } catch (const std::exception&) {
        if (!reason->empty()) {
            engine::Log::Error("Multiplayer: Lattix plugin disconnect during start — " + *reason);
        }
        // A text from the plugin decides the source. Without one, the failure counts as a failed
        // start and its reason is empty.
        Report(*fight, *client,
               reason->empty() ? LattixDisconnectSource::StartFailed
                               : LattixDisconnectSource::PluginDisconnect,
               *reason, LattixDisconnectMatchPhase::PreFight);
        throw;
    }
}

}  // namespace game
