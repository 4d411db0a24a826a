#include "platform/services/ClientTelemetryManager.h"

#include "base/WorkerPool.h"
#include "platform/assets/Any.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "zek/assets/proto2any/common/any.pb.h"
#include "zek/services/telemetry/common/v1/client_telemetry.pb.h"

namespace platform {

using namespace std::chrono_literals;

ClientTelemetryManager::ClientTelemetryManager(platform::Root& root)
    : Manager(root, "player"), _client{root.CallInvoker()} {}
ClientTelemetryManager::~ClientTelemetryManager() = default;

void ClientTelemetryManager::Init() { _clock = &Root().MustGetManagerOfType<ClockManager>(); }

base::Task<> ClientTelemetryManager::OnLogin() {
    _canSend = true;
    co_return;
}

base::Task<> ClientTelemetryManager::OnLogout() {
    _canSend = false;
    co_return;
}

void ClientTelemetryManager::SendEvent(const google::protobuf::Message& event) {
    Events events(1);
    *events[0].mutable_time() = base::ToTimestamp(_clock->ServerNow());
    *events[0].mutable_event() = zek::assets::proto2any::common::Pack(event);
    if (events[0].ByteSizeLong() > MaxBatchBytes) {
        Logger().Logf(LogLevel::Error, "Dropping an event that is too large: {0}",
                      event.GetTypeName());
        return;
    }
    Enqueue(std::move(events));
}

size_t ClientTelemetryManager::EventCount() const {
    const std::lock_guard lock(_lock);
    return _events.size();
}

void ClientTelemetryManager::Update() {
    // The server's time may have stepped back since the last flush.
    const base::UtcTime now = _clock->ServerNow();
    if (now >= _lastFlush && now - _lastFlush <= 5s) return;
    _lastFlush = now;
    SendBatch();
}

base::Task<> ClientTelemetryManager::Flush() {
    _lastFlush = _clock->ServerNow();
    SendBatch();
    return _flushTask;
}

void ClientTelemetryManager::SendBatch() {
    if (!_canSend || !_flushTask.IsDone()) return;
    Events batch = TakeBatch();
    if (!batch.empty()) _flushTask = Send(std::move(batch));
}

ClientTelemetryManager::Events ClientTelemetryManager::TakeBatch() {
    const std::lock_guard lock(_lock);
    size_t bytes = 0;
    const auto end = std::ranges::find_if(_events, [&bytes](const EventWithTime& event) {
        return (bytes += event.ByteSizeLong()) > MaxBatchBytes;
    });
    Events batch(std::move_iterator(_events.begin()), std::move_iterator(end));
    _events.erase(_events.begin(), end);
    return batch;
}

base::Task<> ClientTelemetryManager::Send(Events batch) {
    const auto hold = Hold();
    co_await base::SwitchToWorker();
    zek::services::telemetry::common::v1::SendEventsRequest request;
    request.mutable_events()->Assign(batch.begin(), batch.end());
    try {
        co_await _client.SendEvents(std::move(request));
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Error, "Failed to send events: {0}", error);
        Enqueue(std::move(batch));
    }
}

void ClientTelemetryManager::Enqueue(Events events) {
    const std::lock_guard lock(_lock);
    std::ranges::move(events, std::back_inserter(_events));
    if (_events.size() <= MaxQueuedEvents) return;
    const size_t surplus = _events.size() - MaxQueuedEvents;
    // The events aren't sorted by time: a batch that failed is queued behind newer events.
    std::vector<base::UtcTime> times;
    times.reserve(_events.size());
    for (const EventWithTime& event : _events) times.push_back(base::ToUtcTime(event.time()));
    const auto last = times.begin() + static_cast<ptrdiff_t>(surplus) - 1;
    std::ranges::nth_element(times, last);
    size_t left = surplus;
    std::erase_if(_events, [&](const EventWithTime& event) {
        return left > 0 && base::ToUtcTime(event.time()) <= *last && left-- > 0;
    });
    Logger().Logf(LogLevel::Warn, "Dropped {0} events because the queue is full", surplus);
}

}  // namespace platform
