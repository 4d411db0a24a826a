#pragma once

#include <atomic>
#include <mutex>
#include <vector>

#include "base/UtcTime.h"
#include "platform/core/Manager.h"
#include "zek/services/telemetry/common/v1/client_telemetry.client.h"

namespace platform {

class ClockManager;

/// Reports to the server what happens in the client: collects events and sends them in batches
/// while a player is logged in. What is left at the program's end is lost.
class ClientTelemetryManager : public Manager, public LoginCallbacks, public IUpdateable {
public:
    /// Servers refuse larger calls.
    static constexpr size_t MaxBatchBytes = 3'000'000;
    /// Beyond this the oldest events are dropped.
    static constexpr size_t MaxQueuedEvents = 20'000;

    explicit ClientTelemetryManager(platform::Root& root);
    ~ClientTelemetryManager() override;
    void Init() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    void Update() override;

    /// Queues an event of any type, whether somebody is logged in or not. Any thread.
    void SendEvent(const google::protobuf::Message& event);
    size_t EventCount() const;

    /// Sends now what is queued, unless a batch is under way; ends with the latest batch.
    base::Task<> Flush();

private:
    using EventWithTime = zek::services::telemetry::common::v1::EventWithTime;
    using Events = std::vector<EventWithTime>;

    void SendBatch();
    Events TakeBatch();
    base::Task<> Send(Events batch);
    void Enqueue(Events events);

    const zek::services::telemetry::common::v1::ClientTelemetryServiceClient _client;
    ClockManager* _clock = nullptr;
    bool _canSend = false;
    base::Task<> _flushTask = base::Task<>::FromResult();
    base::UtcTime _lastFlush;

    mutable std::mutex _lock;
    Events _events;
};

}  // namespace platform
