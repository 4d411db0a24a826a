#pragma once

#include <atomic>
#include <mutex>
#include <vector>

#include "base/UtcTime.h"
#include "platform/core/Manager.h"
#include "zek/services/telemetry/common/v1/client_telemetry.client.h"

namespace platform {

class ClockManager;

/// Collects events that happen in the client and sends them to the server in batches while a player
/// is logged in. Unsent events are lost when the program ends.
class ClientTelemetryManager : public Manager, public LoginCallbacks, public IUpdateable {
public:
    /// Servers reject larger calls.
    static constexpr size_t MaxBatchBytes = 3'000'000;
    /// If there are more events, the oldest ones are dropped.
    static constexpr size_t MaxQueuedEvents = 20'000;

    explicit ClientTelemetryManager(platform::Root& root);
    ~ClientTelemetryManager() override;
    void Init() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;
    void Update() override;

    /// Queues an event of any type, even if nobody is logged in. Thread-safe.
    void SendEvent(const google::protobuf::Message& event);
    size_t EventCount() const;

    /// Sends the queued events now, unless a batch is already being sent. Completes when the latest
    /// batch has been sent.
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
