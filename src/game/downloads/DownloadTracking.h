#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/Stopwatch.h"
#include "base/Subscription.h"
#include "norvu_ui/telemetry/corvane/client/ask_for_download.pb.h"
#include "norvu_ui/telemetry/corvane/client/asset_download.pb.h"

namespace platform {
class Root;
}

// Telemetry about individual downloads. Main thread only.
namespace game {

using DownloadMetadata = std::vector<std::pair<std::string, std::string>>;

template <class Event>
void AddMetadata(Event& event, const DownloadMetadata& metadata) {
    for (const auto& [key, value] : metadata) {
        auto& entry = *event.add_metadata();
        entry.set_key(key);
        entry.set_value(value);
    }
}

// Data that all reports contain.
std::string CurrentGameStateName();
std::string InternetReachability();
/// Returns an empty string until the catalog is loaded.
std::string ContentCatalogId();

/// Measures a download and reports its start and its end.
class AssetDownloadTiming {
public:
    using Event = norvu_ui::telemetry::corvane::client::AssetDownloadEventData;

    /// Reports the start. `identity` holds the fields that both reports share.
    AssetDownloadTiming(std::weak_ptr<platform::Root> root, Event identity,
                        const DownloadMetadata& metadata);

    void Complete(bool succeeded, int64_t downloadedBytes, int retries,
                  const DownloadMetadata& metadata);

private:
    const std::weak_ptr<platform::Root> _root;
    const Event _identity;
    base::Stopwatch _stopwatch;
};

enum class AskForDownloadPrompt { First, Second };

/// Reports one run of the dialog that asks whether to download: the prompts, the player's answers,
/// and the time to decide, not counting the time in the background. A prompt that is still open
/// when the object is destroyed is reported as abandoned.
class AskForDownloadTracking {
public:
    using Event = norvu_ui::telemetry::corvane::client::AskForDownloadEventData;

    AskForDownloadTracking(std::weak_ptr<platform::Root> root, Event identity);
    ~AskForDownloadTracking();

    /// Reports a prompt. Each prompt is reported once, and only while no other one is open.
    void Ask(AskForDownloadPrompt prompt);
    void Answer(bool confirmed);
    /// Reports that the player wasn't asked, with a reason such as "too_small".
    void Skip(const std::string& reason);

private:
    void OnFocus(bool focused);
    void Send(const char* action, const std::string& skipReason = {}) const;

    const std::weak_ptr<platform::Root> _root;
    const Event _identity;
    base::Stopwatch _decision;
    std::set<AskForDownloadPrompt> _asked;
    std::optional<AskForDownloadPrompt> _open;
    bool _hasFocus = true;
    bool _isSkipped = false;
    base::Subscription _focus;
};

}  // namespace game
