#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "drop/services/dropbox/game/v1/dropbox.client.h"
#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Manager.h"
#include "platform/notifications/PlayerFeed.h"

namespace economy {

struct DropboxSlot {
    bool IsActive = false;
    BrokerageListPtr BrokerageListAsset;
};

/// A row of goods that the server holds for the player. Immutable; each push creates a new object.
class DropboxWithState {
public:
    explicit DropboxWithState(const drop::services::dropbox::common::v1::Dropbox& message);

    const std::string& ID() const { return _id; }
    const std::vector<DropboxSlot>& Slots() const { return _slots; }
    /// Lists the first item of each active slot, for logs.
    std::string ToString() const;

private:
    const std::string _id;
    std::vector<DropboxSlot> _slots;
};

/// Manages the player's dropboxes. Main thread only.
class DropboxManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using BoxPtr = std::shared_ptr<const DropboxWithState>;
    using BoxList = std::vector<BoxPtr>;

    explicit DropboxManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The player's boxes, sorted by id.
    BoxList Boxes() const;
    /// Emits the current boxes and each change; nothing before the first login.
    base::Observable<BoxList> BoxesAsObservable() const { return _published; }
    base::Observable<BoxPtr> ObserveOne(const std::string& id) const;

    // For developers: creates a box, or picks an item from one. Return null if the root has no
    // `DebugBrokerageManager`.
    base::Task<ExchangeResultPtr> Debug_InitDropbox(std::string instanceId);
    base::Task<ExchangeResultPtr> Debug_PickDropbox(std::string instanceId);

private:
    const drop::services::dropbox::game::v1::DropboxServiceClient _client;
    std::map<std::string, BoxPtr> _boxes;
    const base::ReplaySubject<BoxList> _published;
    platform::PlayerFeed _feed{*this, [this] { _boxes.clear(); }};
};

}  // namespace economy
