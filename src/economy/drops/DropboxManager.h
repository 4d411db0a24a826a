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

/// A row of goods that the server holds for the player. Never changes: each push brings a new one.
class DropboxWithState {
public:
    explicit DropboxWithState(const drop::services::dropbox::common::v1::Dropbox& message);

    const std::string& ID() const { return _id; }
    const std::vector<DropboxSlot>& Slots() const { return _slots; }
    /// Names the first thing in each active slot, for logs.
    std::string ToString() const;

private:
    const std::string _id;
    std::vector<DropboxSlot> _slots;
};

/// The player's dropboxes. Main thread.
class DropboxManager : public platform::Manager, public platform::LoginCallbacks {
public:
    using BoxPtr = std::shared_ptr<const DropboxWithState>;
    using BoxList = std::vector<BoxPtr>;

    explicit DropboxManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The boxes that the player has, in the order of their ids.
    BoxList Boxes() const;
    /// Now and after each change; nothing before the first login.
    base::Observable<BoxList> BoxesAsObservable() const { return _published; }
    base::Observable<BoxPtr> ObserveOne(const std::string& id) const;

    // For developers: a new box, and what is in one. Null where the server has no such service.
    base::Task<ExchangeResultPtr> Debug_InitDropbox(std::string instanceId);
    base::Task<ExchangeResultPtr> Debug_PickDropbox(std::string instanceId);

private:
    const drop::services::dropbox::game::v1::DropboxServiceClient _client;
    std::map<std::string, BoxPtr> _boxes;
    const base::ReplaySubject<BoxList> _published;
    platform::PlayerFeed _feed{*this, [this] { _boxes.clear(); }};
};

}  // namespace economy
