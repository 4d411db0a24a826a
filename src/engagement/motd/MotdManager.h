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

/// An item of the home screen's banner. Texts are empty where there are none.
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
    /// The key of the picture behind it.
    const std::string& Image() const;
    /// Where a tap leads.
    const std::string& Link() const;
    /// Smaller ones come first.
    int32_t Priority() const;
    /// How long the banner shows it.
    base::Ticks Duration() const;

    const std::optional<base::UtcTime> EndDate;

    /// Whether both have the same contents.
    bool operator==(const MotdMessage& other) const;

protected:
    const PresentablesContainer* PresentablesContainerFrom() const override;

private:
    const std::shared_ptr<const Message> _asset;
};

using MotdMessagePtr = std::shared_ptr<const MotdMessage>;

/// The messages of the day, as the config data have them. Main thread.
class MotdManager : public platform::Manager {
public:
    explicit MotdManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;

    base::Observable<std::vector<MotdMessagePtr>> MessagesAsObservable() const { return _messages; }
    /// How many this device should show at once; 0 for any number.
    int32_t MaximumActive() const { return _maximumActive.Value(); }
    base::Observable<int32_t> MaximumActiveAsObservable() const { return _maximumActive; }

private:
    const base::ReplaySubject<std::vector<MotdMessagePtr>> _messages;
    const base::BehaviorSubject<int32_t> _maximumActive;
    std::optional<platform::TypedAssetBehaviorSubject<MotdMessage::Message>> _assets;
    base::DisposableCollection _subs;
};

/// The first `maxActive` by their priority; all for 0.
std::vector<MotdMessagePtr> Prioritized(std::vector<MotdMessagePtr> messages, size_t maxActive);

}  // namespace engagement
