/*
 * Builds the telemetry events for downloads and for the dialog that asks about them. Each report
 * starts as a copy of the tracker's identity fields, gets the values of the moment and goes out
 * through SendEvent. The trackers hold the platform root weakly, so they don't extend its life; a
 * report made after the root is gone ends as a warning in the log. Focus changes stop and restart
 * the decision clock while a prompt is open.
 */
#include "game/downloads/DownloadTracking.h"

#include "engine/assets/AddressableManager.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/flow/GameStateManager.h"
#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"

namespace game {
namespace {

void SendEvent(const std::weak_ptr<platform::Root>& weak, const google::protobuf::Message& event) {
    const auto root = weak.lock();
    auto* const telemetry =
        root ? root->GetManagerOfType<platform::ClientTelemetryManager>() : nullptr;
    if (telemetry) return telemetry->SendEvent(event);
    engine::Log::Warning(
        "Cannot send download telemetry: no ClientTelemetryManager is registered.");
}

int64_t Milliseconds(const base::Stopwatch& stopwatch) {
    // The result is cut to whole milliseconds, so 1.9 ms is reported as 1.
    return stopwatch.Elapsed() / std::chrono::milliseconds(1);
}

}  // namespace

std::string CurrentGameStateName() {
    const auto* const manager = GameStateManager::Instance();
    return manager ? manager->CurrentStateName() : "";
}

std::string InternetReachability() {
    return base::TextOf(engine::Device::Current().GetReachability());
}

std::string ContentCatalogId() {
    const auto& stats = engine::AddressableManager::Instance().InitStats();
    return stats ? stats->CatalogHash : "";
}

AssetDownloadTiming::AssetDownloadTiming(std::weak_ptr<platform::Root> root, Event identity,
                                         const DownloadMetadata& metadata)
    : _root(std::move(root)), _identity(std::move(identity)) {
    _stopwatch.Start();
    Event event = _identity;
    event.set_phase("start");
    AddMetadata(event, metadata);
    SendEvent(_root, event);
}

void AssetDownloadTiming::Complete(bool succeeded, int64_t downloadedBytes, int retries,
                                   const DownloadMetadata& metadata) {
    Event event = _identity;
    event.set_phase("complete");
    event.set_succeeded(succeeded);
    event.set_downloaded_bytes(downloadedBytes);
    event.set_retries(retries);
    event.set_duration_ms(Milliseconds(_stopwatch));
    AddMetadata(event, metadata);
    SendEvent(_root, event);
}

AskForDownloadTracking::AskForDownloadTracking(std::weak_ptr<platform::Root> root, Event identity)
    : _root(std::move(root)), _identity(std::move(identity)) {
    // _focus is the last member, so it is destroyed before the fields that OnFocus uses through
    // the captured pointer.
    _focus =
        engine::Device::Current().HasFocus.Subscribe([this](bool focused) { OnFocus(focused); });
}

AskForDownloadTracking::~AskForDownloadTracking() {
    if (_open) Send("abandon");
}

void AskForDownloadTracking::Ask(AskForDownloadPrompt prompt) {
    // The insert comes last, so a prompt that is refused because another one is open isn't marked
    // as asked and can still be asked later.
    if (_isSkipped || _open || !_asked.insert(prompt).second) return;
    _open = prompt;
    // Reset before sending, so that the ask event carries no time from an earlier prompt.
    _decision.Reset();
    Send("ask");
    if (_hasFocus) _decision.Start();
}

void AskForDownloadTracking::Answer(bool confirmed) {
    if (!_open) return;
    // Send reads _open for the prompt's name, so it has to run before the reset.
    Send(confirmed ? "confirm" : "decline");
    _open.reset();
}

void AskForDownloadTracking::Skip(const std::string& reason) {
    if (_isSkipped || !_asked.empty()) return;
    _isSkipped = true;
    Send("skip", reason);
}

void AskForDownloadTracking::OnFocus(bool focused) {
    // The exchange stores the new state even when no prompt is open, because Ask reads it to
    // decide whether the clock may start. A repeated notification of the same state changes
    // nothing.
    if (std::exchange(_hasFocus, focused) == focused || !_open) return;
    if (focused) {
        _decision.Start();
    } else {
        _decision.Stop();
        Send("background");
    }
}

void AskForDownloadTracking::Send(const char* action, const std::string& skipReason) const {
    Event event = _identity;
    event.set_action(action);
    if (_open) event.set_prompt(*_open == AskForDownloadPrompt::First ? "first" : "second");
    event.set_decision_ms(Milliseconds(_decision));
    event.set_internet_reachability(InternetReachability());
    event.set_skip_reason(skipReason);
    SendEvent(_root, event);
}

}  // namespace game
