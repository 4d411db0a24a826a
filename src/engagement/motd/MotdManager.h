#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/UtcTime.h"
#include "landing/assets/motd/client/motd.fwd.h"
#include "platform/assets/Presentables.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"

namespace engagement {

/// A message in the home screen's banner. Texts are empty if they are missing.
class MotdMessage : public platform::WithPresentablesContainer {
public:
    using Message = landing::assets::motd::client::MotdMessage;

    explicit MotdMessage(const platform::TypedAsset<Message>& asset)
        : EndDate(asset.Metadata.EndDate), _asset(asset.Value) {}

    const std::string& ID() const;
    const std::string& Title() const;
    const std::string& Subtitle() const;
    const std::string& Text() const;
    const std::string& Style() const;
    /// The key of the background image.
    const std::string& Image() const;
    /// The link opened by a tap.
    const std::string& Link() const;
    /// Messages with lower values come first.
    int32_t Priority() const;
    /// How long the banner shows the message.
    base::Ticks Duration() const;

    const std::optional<base::UtcTime> EndDate;

    /// True if both messages have the same content.
    bool operator==(const MotdMessage& other) const;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _asset;
};

using MotdMessagePtr = std::shared_ptr<const MotdMessage>;

/// The messages of the day from the config data. Main thread.
class MotdManager : public platform::Manager {
public:
    explicit MotdManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    base::Observable<std::vector<MotdMessagePtr>> MessagesAsObservable() const { return _messages; }
    /// The maximum number of messages to show on this device; 0 for no limit.
    int32_t MaximumActive() const { return _maximumActive.Value(); }
    base::Observable<int32_t> MaximumActiveAsObservable() const { return _maximumActive; }

private:
    const base::ReplaySubject<std::vector<MotdMessagePtr>> _messages;
    const base::BehaviorSubject<int32_t> _maximumActive;
    std::optional<platform::TypedAssetBehaviorSubject<MotdMessage::Message>> _assets;
    base::DisposableCollection _subs;
};

/// Returns the first `maxActive` messages by priority. 0 stands for all messages.
std::vector<MotdMessagePtr> Prioritized(std::vector<MotdMessagePtr> messages, size_t maxActive);

}  // namespace engagement
