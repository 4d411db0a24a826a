#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/Component.h"
#include "simulation/session/Relay.h"

namespace game {

using RelayClientPtr = std::shared_ptr<simulation::RelayClient>;

/// A job that needs the realtime relay, such as a duel. `MultiplayerManager` calls it on the main
/// thread, and never again after `OnDisconnected`.
class IMultiplayerHandler {
public:
    virtual ~IMultiplayerHandler() = default;

    /// Starts to connect. Returns false if that isn't possible or necessary, which ends the job.
    virtual bool Connect(const RelayClientPtr& client, simulation::RelaySettings settings) = 0;
    virtual void OnConnected() {}
    virtual void OnRegionListReceived(const std::vector<simulation::RelayRegion>&) {}
    virtual void OnJoinedRoom() {}
    virtual void OnJoinRoomFailed(const std::string& /*message*/) {}
    virtual void OnPlayerEnteredRoom() {}
    virtual void OnPlayerLeftRoom() {}
    /// Called when the job ends, even if it was never connected.
    virtual void OnDisconnected(simulation::DisconnectCause) {}
};

/// Owns the program's only connection to the realtime relay and runs one job at a time on it. Main
/// thread only.
class MultiplayerManager final : public engine::Component, private simulation::IRelayCallbacks {
public:
    /// Returns the instance, which is created on first use and outlives all scenes.
    static MultiplayerManager& Instance();
    static bool IsInitialized();

    /// Creates a client that isn't connected yet.
    std::function<RelayClientPtr()> CreateClient;
    simulation::RelaySettings AppSettings;

    /// Starts a job, or queues it behind the current ones.
    void Connect(std::shared_ptr<IMultiplayerHandler> handler);
    /// Ends the current job.
    void Disconnect();
    /// Drops the queued jobs.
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
