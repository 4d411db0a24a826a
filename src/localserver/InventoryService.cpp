#include "localserver/InventoryService.h"

#include <algorithm>
#include <set>

#include "economy/assets/inventory/client/inventory.pb.h"
#include "economy/services/inventory/common/v1/errors.pb.h"
#include "economy/services/inventory/game/v1/inventory.methods.h"
#include "localserver/AssetsService.h"
#include "localserver/BrokerageService.h"
#include "localserver/BulletinService.h"
#include "localserver/Server.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"

namespace localserver {

using namespace economy::services::inventory::common::v1;
using namespace economy::services::inventory::game::v1;
using economy::assets::inventory::common::BaseInfo;
namespace client = economy::assets::inventory::client;

namespace {

constexpr const char* item = "itm";
constexpr const char* resource = "rss";

template <class Records>
auto& Get(Records& records, const std::string& id) {
    const auto found = std::ranges::find(records, id, [](const auto& r) { return r.i_d(); });
    if (found != records.end()) return *found;
    auto& added = *records.Add();
    added.set_i_d(id);
    return added;
}

BaseInfo InfoOf(AssetsService& assets, const InventoryItem& record) {
    const auto asset = assets.Find<client::Item>(record.i_d());
    return asset ? asset->item().info() : BaseInfo();
}

BaseInfo InfoOf(AssetsService& assets, const InventoryResource& record) {
    const auto asset = assets.Find<client::Resource>(record.i_d());
    return asset ? asset->resource().info() : BaseInfo();
}

/// Adds the quantity that has grown since the last call.
template <class Record>
void Grow(Record& record, const BaseInfo& info, base::UtcTime now) {
    const auto& growth = info.growth();
    const auto interval = std::chrono::duration_cast<base::Ticks>(
        std::chrono::seconds(growth.interval().seconds()) +
        std::chrono::nanoseconds(growth.interval().nanos()));
    const double most = growth.limits().max().number_value();
    if (interval <= base::Ticks(0) || record.quantity() >= most) return record.clear_growth();

    base::UtcTime next =
        record.growth().has_next() ? base::ToUtcTime(record.growth().next()) : now + interval;
    for (; next <= now && record.quantity() < most; next += interval) {
        record.set_quantity(std::min(most, record.quantity() + growth.value().number_value()));
    }
    if (record.quantity() >= most) return record.clear_growth();
    auto& schedule = *record.mutable_growth();
    *schedule.mutable_last() = base::ToTimestamp(next - interval);
    *schedule.mutable_next() = base::ToTimestamp(next);
    schedule.set_amount(growth.value().number_value());
}

/// Returns how much of the added quantity exceeds the limit.
template <class Record>
double Excess(const Record& record, double quantity, const BaseInfo& info) {
    if (quantity <= 0 || !info.limits().has_max()) return 0;
    const double room = info.limits().max().number_value() - record.quantity();
    return std::clamp(quantity - room, 0., quantity);
}

bool IsSelected(const InventoryQueryRequest& request, InventoryType type, const std::string& id) {
    return request.queries().empty() || std::ranges::any_of(request.queries(), [&](const auto& q) {
               return q.type() == type &&
                      (q.match() == QUERY_MATCH_PREFIX ? id.starts_with(q.i_d()) : id == q.i_d());
           });
}

}  // namespace

InventoryService::InventoryService(Server& server)
    : _server(server),
      _assets(server.Get<AssetsService>()),
      _brokerage(server.Get<BrokerageService>()) {
    server.Get<BulletinService>();  // sends what exceeds the limits
    _brokerage.Register(
        {item, resource},
        {.Balance = [this](Player& player, const Entry& entry) -> double {
             Inventory& inventory = Of(player);
             return entry.type() == item
                        ? Get(*inventory.mutable_items(), entry.i_d()).quantity()
                        : Get(*inventory.mutable_resources(), entry.i_d()).quantity();
         },
         .Apply = [this](Player& player, const Entry& entry,
                         LedgerResult& line) { Apply(player, entry, line); },
         .Changed = [this](Player& player,
                           const ExchangeResult& result) { Push(player, result); }});

    server.Handle(InventoryServiceMethods::QueryInventory,
                  [this](const InventoryQueryRequest& request, Player& player) {
                      Inventory selected;
                      selected.set_entity_i_d(player.Id());
                      for (const auto& record : Of(player).items()) {
                          if (IsSelected(request, INVENTORY_TYPE_ITEM, record.i_d())) {
                              *selected.add_items() = record;
                          }
                      }
                      for (const auto& record : Of(player).resources()) {
                          if (IsSelected(request, INVENTORY_TYPE_RESOURCE, record.i_d())) {
                              *selected.add_resources() = record;
                          }
                      }
                      return selected;
                  });
    server.Handle(
        InventoryServiceMethods::UseItems,
        [this](const UseItemsRequest& request, Player& player) { return Use(player, request); });
}

InventoryService::Inventory& InventoryService::Of(Player& player) {
    auto& inventory = player.State<Inventory>();
    if (inventory.entity_i_d().empty()) {
        inventory.set_entity_i_d(player.Id());
        const auto start = _assets.Find<Entries>("new-player");
        for (const Entry& entry :
             start ? start->entries() : Entries::default_instance().entries()) {
            if (entry.type() == item) {
                Get(*inventory.mutable_items(), entry.i_d()).set_quantity(QuantityOf(entry));
            } else if (entry.type() == resource) {
                Get(*inventory.mutable_resources(), entry.i_d()).set_quantity(QuantityOf(entry));
            }
        }
    }
    for (auto& record : *inventory.mutable_items()) {
        Grow(record, InfoOf(_assets, record), _server.Now());
    }
    for (auto& record : *inventory.mutable_resources()) {
        Grow(record, InfoOf(_assets, record), _server.Now());
    }
    return inventory;
}

template <class Record>
InventoryService::Entries InventoryService::Add(Record& record, const Entry& entry,
                                                LedgerResult& line) {
    const BaseInfo info = InfoOf(_assets, record);
    const double excess = Excess(record, line.q(), info);
    line.set_q(line.q() - excess);
    record.set_quantity(record.quantity() + line.q());
    if (excess == 0) return {};
    line.set_no_presentation(line.q() == 0);
    const Entries& instead = info.must_deliver().auto_convert();
    if (!instead.entries().empty()) return Times(instead, excess);
    if (BulletinService::IsFromMail(entry)) {
        InventoryFullError full;
        full.set_i_d(record.i_d());
        full.set_reason(InventoryFullError::REASON_INVENTORY_FULL);
        throw Error(grpc::FAILED_PRECONDITION, "the inventory is full").With(full);
    }
    Entries mail;
    *mail.add_entries() = BulletinService::MailOf(entry, static_cast<int>(excess));
    return mail;
}

void InventoryService::Apply(Player& player, const Entry& entry, LedgerResult& line) {
    Inventory& inventory = Of(player);
    if (entry.type() == resource) {
        auto& record = Get(*inventory.mutable_resources(), entry.i_d());
        const Entries instead = Add(record, entry, line);
        Grow(record, InfoOf(_assets, record), _server.Now());
        if (!instead.entries().empty()) _brokerage.Give(player, instead);
        return;
    }
    const auto asset = _assets.Find<client::Item>(entry.i_d());
    if (line.q() > 0 && asset && asset->item().auto_use()) {
        line.set_no_presentation(true);  // its contents are shown instead
        _brokerage.Give(player, Times(asset->item().use(), line.q()));
        return;
    }
    const Entries instead = Add(Get(*inventory.mutable_items(), entry.i_d()), entry, line);
    if (!instead.entries().empty()) _brokerage.Give(player, instead);
}

bool InventoryService::HasAlready(Player& player, const Entries& goods) {
    return std::ranges::any_of(Of(player).items(), [&](const InventoryItem& record) {
        const auto entry = std::ranges::find(goods.entries(), record.i_d(), &Entry::i_d);
        if (entry == goods.entries().end() || entry->type() != item) return false;
        const BaseInfo info = InfoOf(_assets, record);
        return info.must_deliver().has_auto_convert() &&
               Excess(record, QuantityOf(*entry), info) > 0;
    });
}

/// Sends the new quantities of everything in the exchange to the player's clients.
void InventoryService::Push(Player& player, const ExchangeResult& result) {
    Inventory& inventory = Of(player);
    Inventory changed;
    changed.set_entity_i_d(player.Id());
    std::set<std::pair<std::string, std::string>> seen;
    for (const LedgerResult& line : result.ledger()) {
        if (!seen.emplace(line.type(), line.i_d()).second) continue;
        if (line.type() == item) {
            *changed.add_items() = Get(*inventory.mutable_items(), line.i_d());
        } else if (line.type() == resource) {
            *changed.add_resources() = Get(*inventory.mutable_resources(), line.i_d());
        }
    }
    player.Push(changed);
}

InventoryService::ExchangeResult InventoryService::Use(Player& player,
                                                       const UseItemsRequest& request) {
    Entries costs, rewards;
    for (const ItemToUse& use : request.items()) {
        const auto asset = _assets.Find<client::Item>(use.i_d());
        const uint32_t most = asset ? asset->item().max_use() : 0;
        if (!asset || asset->item().use().entries().empty() || use.quantity() < 1 ||
            (most > 0 && use.quantity() > most)) {
            throw BadRequest("this item can't be used: " + use.i_d());
        }
        Entry& cost = *costs.add_entries();
        cost.set_type(item);
        cost.set_i_d(use.i_d());
        cost.set_quantity(std::to_string(use.quantity()));
        Entries given = Times(asset->item().use(), use.quantity());
        for (Entry& reward : *given.mutable_entries()) {
            // Tell the broker what the item is used on.
            for (const auto& [key, value] : use.data().fields()) {
                auto& extra = *reward.add_extras();
                extra.set_key(key);
                *extra.mutable_value() = value;
            }
            *rewards.add_entries() = std::move(reward);
        }
    }
    return _brokerage.Exchange(player, costs, rewards);
}

}  // namespace localserver
