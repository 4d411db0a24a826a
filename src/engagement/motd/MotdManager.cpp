/*
 * Supplies the messages of the day and the device's limit for them. Each update of the config data
 * is wrapped into new `MotdMessage` objects and emitted unsorted, while the limit comes separately
 * from the performance profile. The manager doesn't combine the two: `Prioritized` sorts and cuts
 * a list for a caller who passes both.
 */
#include "engagement/motd/MotdManager.h"

#include <algorithm>

#include "base/Equal.h"
#include "landing/assets/motd/client/motd.pb.h"
#include "platform/core/Root.h"
#include "platform/services/DevicePerformanceManager.h"

namespace engagement {

// The getters return references into the asset, which are valid as long as it lives. Protobuf
// returns a default instance for an unset submessage, hence the empty texts.
const std::string& MotdMessage::ID() const { return _asset->i_d(); }
const std::string& MotdMessage::Title() const { return _asset->title_localized().translated(); }
const std::string& MotdMessage::Subtitle() const {
    return _asset->subtitle_localized().translated();
}
const std::string& MotdMessage::Text() const { return _asset->message_localized().translated(); }
const std::string& MotdMessage::Style() const { return _asset->style(); }
const std::string& MotdMessage::Image() const { return _asset->image(); }
const std::string& MotdMessage::Link() const { return _asset->call_to_action().url(); }
int32_t MotdMessage::Priority() const { return _asset->priority(); }

base::Ticks MotdMessage::Duration() const {
    // The default of 10 seconds applies only if the field is unset; an explicit zero is returned
    // as zero.
    return _asset->has_duration() ? base::ToTicks(_asset->duration()) : std::chrono::seconds(10);
}

bool MotdMessage::operator==(const MotdMessage& other) const {
    // The end date comes from the asset's metadata, not its content, so it needs its own
    // comparison.
    return EndDate == other.EndDate && base::Equal(_asset, other._asset);
}

const MotdMessage::PresentablesContainer* MotdMessage::PresentablesContainerFrom() const {
    return &_asset->presentables();
}

std::vector<MotdMessagePtr> Prioritized(std::vector<MotdMessagePtr> messages, size_t maxActive) {
    // Works on its own copy of the list. Messages with equal priority keep their order, so the cut
    // at `maxActive` is predictable.
    std::ranges::stable_sort(messages, {},
                             [](const MotdMessagePtr& message) { return message->Priority(); });
    if (maxActive > 0 && messages.size() > maxActive) messages.resize(maxActive);
    return messages;
}

MotdManager::MotdManager(platform::Root& root) : Manager(root, "motd") {}

void MotdManager::Init() {
    _assets.emplace(*this);
    // Uses `All` rather than just the values, because a message needs the metadata for its end
    // date.
    _subs.Add(_assets->All().Subscribe([this](const auto& assets) {
        std::vector<MotdMessagePtr> messages;
        for (const auto& asset : assets) {
            messages.push_back(std::make_shared<const MotdMessage>(asset));
        }
        _messages.OnNext(std::move(messages));
    }));

    using platform::DevicePerformanceManager;
    const auto* const performance = Root().GetManagerOfType<DevicePerformanceManager>();
    // Without this manager the limit keeps its initial value; the messages are already subscribed.
    if (!performance) return;
    _subs.Add(performance->PerformanceProfileAsObservable().Subscribe(
        [this](const DevicePerformanceManager::ProfilePtr& profile) {
            using landing::assets::motd::client::MotdPerformance;
            // A null profile leaves the last limit in place, whereas a profile without data for
            // messages resets it to 0, no limit.
            if (!profile) return;
            const auto data = profile->TryGetPerformanceData<MotdPerformance>();
            _maximumActive.OnNext(data ? data->max_active() : 0);
        }));
}

base::Task<> MotdManager::Shut() {
    _subs.Clear();
    co_return;
}

}  // namespace engagement
