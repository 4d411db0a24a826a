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

// What the server is told about single downloads. Main thread.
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

// What all reports say of the moment.
std::string CurrentGameStateName();
std::string InternetReachability();
/// Empty before the catalog is there.
std::string ContentCatalogId();

/// A download from its start to its end.
class AssetDownloadTiming {
public:
    using Event = norvu_ui::telemetry::corvane::client::AssetDownloadEventData;

    /// Reports the start. `identity` is what both reports say.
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

/// One pass through the question whether to download: what the player was asked and answered, and
/// how long that took while the player was in the app. A prompt that is still open at the end
/// counts as abandoned.
class AskForDownloadTracking {
public:
    using Event = norvu_ui::telemetry::corvane::client::AskForDownloadEventData;

    AskForDownloadTracking(std::weak_ptr<platform::Root> root, Event identity);
    ~AskForDownloadTracking();

    /// Each prompt counts once, and only while no other is open.
    void Ask(AskForDownloadPrompt prompt);
    void Answer(bool confirmed);
    /// Nobody was asked, for a reason such as "too_small".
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
