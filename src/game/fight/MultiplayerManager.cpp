/*
 * Leads one job at a time from a token to its end. Connect asks the UI for a token, OnToken
 * creates a client and lets the handler connect, Update services the client, and EndJob releases
 * both and starts the next job in the queue. Events of the relay are logged and passed on to the
 * current handler. A set _handler means that a job is running, and a set _client that it has its
 * token. Callbacks can change both, so they are compared with earlier copies before a job is
 * ended.
 */
#include "game/fight/MultiplayerManager.h"

#include "base/MainThread.h"
#include "engine/core/CreateKept.h"
#include "engine/device/Log.h"
#include "engine/services/CrashReporter.h"
#include "game/client/ZEK.h"
#include "game/diagnostics/CrashBreadcrumbs.h"
#include "game/fight/MultiplayerUtil.h"
#include "modes/relay/FerroxManager.h"
#include "multiplayer/assets/ferrox/common/config.pb.h"
#include "platform/core/Root.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/store/GameUIManager.h"

namespace game {

using multiplayer::assets::ferrox::common::AUTH_METHOD_CUSTOM;
using simulation::DisconnectCause, simulation::RelayPlayer;

namespace {

engine::Ref<MultiplayerManager> instance;

void Log(const std::string& text) { engine::Log::Information("Multiplayer: " + text); }

}  // namespace

MultiplayerManager& MultiplayerManager::Instance() {
    if (instance) return *instance;
    // OnCreate stores the new component in instance, so later calls find it there.
    return engine::CreateKept<MultiplayerManager>("MultiplayerManager");
}

bool MultiplayerManager::IsInitialized() { return instance != nullptr; }

void MultiplayerManager::OnCreate() { instance = this; }

// A fight's configuration also holds the client, which may thus outlive this component and mustn't
// call it any more.
void MultiplayerManager::OnDestroy() {
    if (_client) _client->RemoveCallbacks(*this);
}

void MultiplayerManager::Connect(std::shared_ptr<IMultiplayerHandler> handler) {
    const auto* const relay = FindManager<modes::FerroxManager>();
    const std::string id = relay ? relay->AppId() : "";
    const std::string own = MultiplayerUtil::AppIdOverride();
    // The override wins over the manager's id. If both are empty, the id already in AppSettings
    // stays.
    if (!own.empty() || !id.empty()) AppSettings.AppId = own.empty() ? id : own;
    // A job counts as running from the moment _handler is set, even while it waits for its token.
    if (_handler) return _queue.push_back(std::move(handler));
    _handler = handler;
    const engine::Ref self(this);
    ui::GameUIManager::SendUIMessage(
        ui::GetMultiplayerTokenMessage([self, handler](const std::string& token) {
            if (self) self->OnToken(handler, token);
        }),
        nullptr, [self, handler](const auto&, std::exception_ptr) {
            // By the time this runs, the job may have been canceled or have got its client, and
            // then the error no longer concerns it.
            base::MainThread::Post([self, handler] {
                if (!self || self->_handler != handler || self->_client) return;
                self->OnDisconnected(DisconnectCause::CustomAuthenticationFailed);
            });
        });
}

void MultiplayerManager::OnToken(const std::shared_ptr<IMultiplayerHandler>& handler,
                                 const std::string& token) {
    // Ignore the token if the job has been canceled in the meantime or already has one.
    if (_handler != handler || _client) return;
    const auto* const relay = FindManager<modes::FerroxManager>();
    try {
        _client = CreateClient ? CreateClient() : nullptr;
        // A missing client takes the same way as a failed connection: the handler is told through
        // OnDisconnected, and the queue moves on.
        if (!_client) throw base::InvalidOperationError("There is no relay");
        _client->AddCallbacks(*this);
        simulation::RelayAuthentication authentication;
        const auto config = relay ? relay->Config() : nullptr;
        // The token is passed on only if the configuration asks for custom authentication.
        // Otherwise the defaults are used.
        if (config && config->auth().method() == AUTH_METHOD_CUSTOM) {
            authentication = {.IsCustom = true, .Parameters = {{"token", token}}};
        }
        _client->SetAuthentication(std::move(authentication));
        // False ends the job without OnDisconnected. The handler may already have ended it by
        // disconnecting, and another job may be current by now, which mustn't be ended in its
        // place.
        if (!handler->Connect(_client, AppSettings) && _handler == handler) EndJob();
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Multiplayer: can't connect");
        OnDisconnected(DisconnectCause::ExceptionOnConnect);
    }
}

void MultiplayerManager::EndJob() {
    // The callbacks are removed first, so that a late event of the old client can't reach the next
    // job.
    if (_client) _client->RemoveCallbacks(*this);
    _client = nullptr;
    _handler = nullptr;
    if (_queue.empty()) return;
    // _handler must be null by now, or Connect would put the job back into the queue.
    const auto next = std::move(_queue.front());
    _queue.pop_front();
    Connect(next);
}

void MultiplayerManager::Update() {
    const RelayClientPtr client = _client;  // a callback may reset `_client`
    if (!client) return;
    try {
        client->Service();
    } catch (...) {
        engine::Log::Exception(std::current_exception(), "Multiplayer: forcing disconnect");
        engine::CrashReporter::Current().RecordException(std::current_exception());
        // If the client has changed, the failed job is already over, and its error mustn't end the
        // new one.
        if (_client == client) OnDisconnected(DisconnectCause::Exception);
    }
}

void MultiplayerManager::Disconnect() {
    Log("Disconnect()");
    // A connected client is asked to close and reports the end itself. Before that, while waiting
    // for a token or connecting, the end is reported directly. Without a job nothing happens.
    if (_client && _client->IsConnected()) return _client->Disconnect();
    if (_handler) OnDisconnected(DisconnectCause::DisconnectByClientLogic);
}

void MultiplayerManager::Tell(const std::function<void(IMultiplayerHandler&)>& what) {
    // The copy keeps the handler alive if the call ends its job and clears _handler.
    const auto handler = _handler;
    if (handler) what(*handler);
}

void MultiplayerManager::OnConnectedToMaster() {
    Log("OnConnectedToMaster()");
    Tell([](auto& handler) { handler.OnConnected(); });
}

void MultiplayerManager::OnDisconnected(DisconnectCause cause) {
    const std::string name(base::TextOf(cause));
    // The summary is taken now because EndJob releases the client.
    const std::string summary = _client ? _client->ConnectionSummary() : "no client";
    if (cause == DisconnectCause::None || cause == DisconnectCause::DisconnectByClientLogic) {
        Log("OnDisconnected() " + name);
    } else {
        engine::Log::Error("Multiplayer: OnDisconnected() " + name + " " + summary);
    }
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::PvpDisconnected, {{"cause", name}});
    // A job that the handler starts during this call is queued, as _handler is still set, and
    // EndJob then starts it. The copy also keeps the old handler's address from being reused,
    // which makes the comparison reliable.
    const auto handler = _handler;
    Tell([&](auto& handler) { handler.OnDisconnected(cause); });
    if (_handler == handler) EndJob();  // unless the handler has already ended its job
}

void MultiplayerManager::OnRegionListReceived(const std::vector<simulation::RelayRegion>& regions) {
    Log("OnRegionListReceived() " + std::to_string(regions.size()));
    Tell([&](auto& handler) { handler.OnRegionListReceived(regions); });
}

void MultiplayerManager::OnJoinedRoom() {
    const std::string room = _client->CurrentRoom() ? _client->CurrentRoom()->Name : "";
    Log("OnJoinedRoom() Joined room. " + room);
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::PvpJoinedRoom, {{"room", room}});
    Tell([](auto& handler) { handler.OnJoinedRoom(); });
}

void MultiplayerManager::OnJoinRoomFailed(int, const std::string& message) {
    engine::Log::Error("Multiplayer: OnJoinRoomFailed() Failed to join room: " + message);
    Tell([&](auto& handler) { handler.OnJoinRoomFailed(message); });
}

// Handlers have no call for this. They learn of the end of a job from OnDisconnected.
void MultiplayerManager::OnLeftRoom() {
    Log("OnLeftRoom()");
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::PvpLeftRoom);
}

void MultiplayerManager::OnPlayerEnteredRoom(const RelayPlayer& player) {
    const std::string actor = std::to_string(player.ActorNumber);
    Log("OnPlayerEnteredRoom() Player " + actor + " entered the room.");
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::PvpPlayerEntered, {{"actor", actor}});
    // The handler isn't told who came. A duel counts the players in the room instead.
    Tell([](auto& handler) { handler.OnPlayerEnteredRoom(); });
}

void MultiplayerManager::OnPlayerLeftRoom(const RelayPlayer& player) {
    const std::string actor = std::to_string(player.ActorNumber);
    Log("OnPlayerLeftRoom() Player " + actor + " left the room.");
    CrashBreadcrumbs::LogEvent(CrashBreadcrumbs::PvpPlayerLeft, {{"actor", actor}});
    Tell([](auto& handler) { handler.OnPlayerLeftRoom(); });
}

}  // namespace game
