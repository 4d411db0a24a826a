#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/Component.h"
#include "simulation/session/Relay.h"

namespace game {

using RelayClientPtr = std::shared_ptr<simulation::RelayClient>;

/// What the realtime relay is needed for: a job of `MultiplayerManager`. It is called on the main
/// thread, and never after `OnDisconnected`.
class IMultiplayerHandler {
public:
    virtual ~IMultiplayerHandler() = default;

    /// Begins to connect. False when that makes no sense; then the job is over.
    virtual bool Connect(const RelayClientPtr& client, simulation::RelaySettings settings) = 0;
    virtual void OnConnected() {}
    virtual void OnRegionListReceived(const std::vector<simulation::RelayRegion>&) {}
    virtual void OnJoinedRoom() {}
    virtual void OnJoinRoomFailed(const std::string& /*message*/) {}
    virtual void OnPlayerEnteredRoom() {}
    virtual void OnPlayerLeftRoom() {}
    /// Called at the end, also when it has never come to a connection.
    virtual void OnDisconnected(simulation::DisconnectCause) {}
};

/// Has the program's one connection to the realtime relay, and lends it to one job after the other.
/// Main thread.
class MultiplayerManager final : public engine::Component, private simulation::IRelayCallbacks {
public:
    /// Made on first use; it outlives all scenes.
    static MultiplayerManager& Instance();
    static bool IsInitialized();

    /// Makes a client that isn't connected yet.
    std::function<RelayClientPtr()> CreateClient;
    simulation::RelaySettings AppSettings;

    /// Begins the job, or lets it wait until those before it are over.
    void Connect(std::shared_ptr<IMultiplayerHandler> handler);
    /// Ends the present job.
    void Disconnect();
    /// Forgets the jobs that haven't begun.
    void DropWaiting() { (void)std::exchange(_queue, {}); }

    const std::shared_ptr<IMultiplayerHandler>& CurrentHandler() const { return _handler; }

    void OnCreate() override;
    void OnDestroy() override;
    void Update() override;

private:
    void OnToken(const std::shared_ptr<IMultiplayerHandler>& handler, const std::string& token);
    void EndJob();
    void Tell(const std::function<void(IMultiplayerHandler&)>& what);

    void OnConnectedToMaster() override;
    void OnDisconnected(simulation::DisconnectCause cause) override;
    void OnRegionListReceived(const std::vector<simulation::RelayRegion>& regions) override;
    void OnJoinedRoom() override;
    void OnJoinRoomFailed(int code, const std::string& message) override;
    void OnLeftRoom() override;
    void OnPlayerEnteredRoom(const simulation::RelayPlayer& player) override;
    void OnPlayerLeftRoom(const simulation::RelayPlayer& player) override;

    RelayClientPtr _client;
    std::shared_ptr<IMultiplayerHandler> _handler;
    std::deque<std::shared_ptr<IMultiplayerHandler>> _queue;
};

}  // namespace game
