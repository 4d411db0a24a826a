/*
 * Keeps each player's dropboxes in the player's state and lets brokerage entries fill and open
 * them. An "ibox" entry stores a box under the instance id that the entry carries, and a later
 * "pbox" entry finds it by that id and hands out one slot. After either change the whole box is
 * pushed to the player.
 */
#include "localserver/DropboxService.h"

#include <algorithm>

#include "drop/services/dropbox/common/v1/dropbox.pb.h"
#include "drop/services/dropbox/game/v1/dropbox.methods.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace drop::services::dropbox::common::v1;
using namespace drop::services::dropbox::game::v1;
using zek::assets::brokerage::common::BrokerageListAsset;

namespace {

// Returns a pointer into the player's stored state, so changes made through it are kept, or null
// if there is no such box.
Dropbox* Find(Player& player, const std::string& id) {
    auto& boxes = *player.State<QueryDropboxResponse>().mutable_boxes();
    const auto found = std::ranges::find(boxes, id, &Dropbox::instance_i_d);
    return found == boxes.end() ? nullptr : &*found;
}

}  // namespace

DropboxService::DropboxService(Server& server) {
    auto& assets = server.Get<AssetsService>();
    auto& brokerage = server.Get<BrokerageService>();
    const auto none = [](Player&, const Broker::Entry&) { return 0.0; };
    brokerage.Register(
        {"ibox"},
        {.Balance = none,
         .Apply = [&assets](Player& player, const Broker::Entry& entry, Broker::LedgerResult&) {
             const auto goods = assets.Find<BrokerageListAsset>("dropbox/" + entry.i_d());
             const auto* const instance = ExtraOf(entry, "instance");
             if (!goods || !instance) throw BadRequest("there is no such dropbox");
             const std::string& id = instance->string_value();
             Dropbox* box = Find(player, id);
             if (!box) box = player.State<QueryDropboxResponse>().add_boxes();
             // A box with the same instance id is refilled, not duplicated. Without Clear, the new
             // slots would be added after the old ones.
             box->Clear();
             box->set_instance_i_d(id);
             for (const auto& one : goods->entries()) {
                 auto& slot = *box->add_slots();
                 slot.set_is_active(true);
                 *slot.mutable_brokerage_list()->add_entries() = one;
             }
             player.Push(*box);
         }});
    brokerage.Register(
        {"pbox"},
        {.Balance = none,
         .Apply = [&brokerage](Player& player, const Broker::Entry& entry, Broker::LedgerResult&) {
             Dropbox* const box = Find(player, entry.i_d());
             if (!box) throw BadRequest("there is no such dropbox");
             auto& slots = *box->mutable_slots();
             // Used slots stay in the box as inactive. With three slots of which the first is
             // used, the second is next; after the third, the box counts as empty.
             const auto slot = std::ranges::find_if(slots, &DropboxSlot::is_active);
             if (slot == slots.end()) throw BadRequest("the dropbox is empty");
             slot->set_is_active(false);
             brokerage.Give(player, slot->brokerage_list());
             player.Push(*box);
         }});

    server.Handle(DropboxServiceMethods::QueryDropboxes,
                  [](const QueryDropboxesRequest&, Player& player) {
                      return player.State<QueryDropboxResponse>();
                  });
}

}  // namespace localserver
