/*
 * Keeps a local copy of the player's dropboxes in step with the server. `Init` registers a handler
 * for pushed boxes, `OnLogin` fetches the full set, and both store new `DropboxWithState` objects
 * in `_boxes` and then publish the whole list. Observers of one box filter that list by id. The
 * debug methods go through `DebugBrokerageManager` and don't touch `_boxes`, so their effect is
 * seen once the server pushes it.
 */
#include "economy/drops/DropboxManager.h"

#include <algorithm>

#include "drop/services/dropbox/common/v1/dropbox.pb.h"
#include "drop/services/dropbox/game/v1/dropbox.pb.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "platform/core/Root.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace economy {

using drop::services::dropbox::common::v1::Dropbox;
using drop::services::dropbox::game::v1::QueryDropboxResponse;
using zek::assets::brokerage::common::NewBrokerageEntry;

DropboxWithState::DropboxWithState(const Dropbox& message) : _id(message.instance_i_d()) {
    for (const auto& slot : message.slots()) {
        // The slot's goods are copied out of the message, so the box doesn't depend on the
        // message's lifetime.
        _slots.push_back({slot.is_active(), std::make_shared<const BrokerageListAsset>(
                                                std::make_shared<const BrokerageListAsset::Message>(
                                                    slot.brokerage_list()))});
    }
}

std::string DropboxWithState::ToString() const {
    std::string goods;
    int count = 0;
    for (const DropboxSlot& slot : _slots) {
        const auto& entries = slot.BrokerageListAsset->BrokerageEntries();
        // A slot that is active but empty isn't counted either.
        if (!slot.IsActive || entries.empty()) continue;
        ++count;
        goods += entries.front()->ID() + ", ";
    }
    return _id + " Active Slots = " + std::to_string(count) + ": " + goods;
}

DropboxManager::DropboxManager(platform::Root& root)
    : Manager(root, "dropbox"), _client{root.CallInvoker()} {}

void DropboxManager::Init() {
    _feed.Follow<Dropbox>([this](const Dropbox& box) {
        // Replaces the box as a whole, so holders of the previous object keep an unchanged
        // snapshot.
        _boxes[box.instance_i_d()] = std::make_shared<const DropboxWithState>(box);
        _published.OnNext(Boxes());
    });
}

base::Task<> DropboxManager::Shut() { return OnLogout(); }

base::Task<> DropboxManager::OnLogin() {
    return _feed.Fetch(_client.QueryDropboxes({}).Response(),
                       [this](const QueryDropboxResponse& response) {
                           // Boxes that the server no longer reports must not remain, so the map
                           // is rebuilt from the response.
                           _boxes.clear();
                           for (const Dropbox& box : response.boxes()) {
                               _boxes.try_emplace(box.instance_i_d(),
                                                  std::make_shared<const DropboxWithState>(box));
                           }
                           _published.OnNext(Boxes());
                       });
}

base::Task<> DropboxManager::OnLogout() {
    // The callback given to `_feed` in the header clears `_boxes`.
    _feed.End();
    co_return;
}

DropboxManager::BoxList DropboxManager::Boxes() const {
    BoxList boxes;
    for (const auto& [id, box] : _boxes) boxes.push_back(box);
    return boxes;
}

base::Observable<DropboxManager::BoxPtr> DropboxManager::ObserveOne(const std::string& id) const {
    // While no box has this id the selector returns null and observers get nothing. `boxes` must
    // be taken by reference, because the returned pointer points into it.
    return _published.SelectNotNull([id](const BoxList& boxes) {
        const auto found = std::ranges::find(boxes, id, &DropboxWithState::ID);
        return found == boxes.end() ? nullptr : &*found;
    });
}

base::Task<ExchangeResultPtr> DropboxManager::Debug_InitDropbox(std::string instanceId) {
    auto* const debug = Root().GetManagerOfType<DebugBrokerageManager>();
    if (!debug) co_return nullptr;
    auto box = NewBrokerageEntry("ibox", "box", 1);
    // The box to create is named in an extra, while `Debug_PickDropbox` passes it as the id of the
    // entry.
    auto& instance = *box.add_extras();
    instance.set_key("instance");
    instance.mutable_value()->set_string_value(std::move(instanceId));
    co_return co_await debug->DEBUG_GiveMeItems({std::move(box)});
}

base::Task<ExchangeResultPtr> DropboxManager::Debug_PickDropbox(std::string instanceId) {
    auto* const debug = Root().GetManagerOfType<DebugBrokerageManager>();
    if (!debug) co_return nullptr;
    co_return co_await debug->DEBUG_GiveMeItems({NewBrokerageEntry("pbox", instanceId, 1)});
}

}  // namespace economy
