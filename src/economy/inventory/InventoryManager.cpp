/*
 * Keeps two tables, one of items and one of resources, in step with the config and the server.
 * Config assets, the full reply at login, pushes and replies to growth queries all enter the
 * tables first and are published afterwards. Results from the server end in Applied, which also
 * sets a timer for each entry that grows; the timer sends a query whose reply comes back through
 * OnGrown. Numbers drawn from the player feed decide whether such a reply is still newer than the
 * last push for an entry.
 */
#include "economy/inventory/InventoryManager.h"

#include "base/Operators.h"
#include "economy/assets/inventory/common/presentables/presentables.pb.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/services/inventory/game/v1/inventory.pb.h"
#include "platform/assets/PresentableExpansionManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "zek/assets/providers/common/data.pb.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace economy {

using namespace std::chrono_literals;
using namespace services::inventory::game::v1;
using InventoryFullError = InventoryFullException::InventoryFullError;

namespace {

// The names that config data uses for the quantities on which it depends.
std::string WatchName(const InventoryItemState& item) { return "inv.item." + item.ID(); }
// The prefixes keep an item and a resource with the same id apart. These names are also the keys
// of the growth timers and of the news numbers in the feed.
std::string WatchName(const InventoryResourceState& resource) { return "inv.rss." + resource.ID(); }

// The overloads let the template WatchGrowth choose the query type from the kind of state.
InventoryType TypeOf(const InventoryItemState&) { return INVENTORY_TYPE_ITEM; }
InventoryType TypeOf(const InventoryResourceState&) { return INVENTORY_TYPE_RESOURCE; }

}  // namespace

InventoryManager::InventoryManager(platform::Root& root)
    : Manager(root, "inventory"), _client{root.CallInvoker()} {}

void InventoryManager::Init() {
    Root().RegisterException<InventoryFullError>(
        [](const auto& status, const InventoryFullError& details) {
            return InventoryFullException(status.message(), details);
        });
    _feed.Follow<InventoryResult>([this](const InventoryResult& push) { OnPush(push); });

    // The asset subjects exist only from here on. ItemsAsObservable dereferences one of them, so
    // it must not be called before Init.
    _itemAssets.emplace(*this);
    _resourceAssets.emplace(*this);
    FollowConfig(*_itemAssets, _items);
    FollowConfig(*_resourceAssets, _resources);

    Root().MustGetManagerOfType<BrokerageManager>().RegisterVerifier(
        *this, {ItemBrokerType, ResourceBrokerType, ItemCategoryOwnedBrokerType,
                ResourceCategoryOwnedBrokerType});
    // The presentation manager may be absent. Only the two types for single entries are registered
    // with it; categories can be checked as costs but have no presentation here.
    if (auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>()) {
        for (const char* type : {ItemBrokerType, ResourceBrokerType}) {
            presentation->RegisterBrokeragePresentationProvider(type, *this);
            presentation->RegisterPresentableEnricher(type, *this);
        }
    }
    using assets::inventory::common::presentables::InventoryReferencePresentable;
    _subs.Add(platform::PresentableExpansionManager::Get().RegisterPresentableExpansionProvider(
        [this](const auto& presentable) -> ItemPtr {
            const auto reference =
                zek::assets::proto2any::common::TryUnpack<InventoryReferencePresentable>(
                    presentable.data());
            // Null means that the presentable holds another message or names an unknown item.
            return reference ? _items.Find(reference->id()) : nullptr;
        }));
}

// Feeds every emission of the config into the table and publishes once after the loop, so
// observers get one update for a whole chunk of assets. The callback refers to the table directly;
// that holds because `_subs` is declared after the tables and is therefore destroyed before them.
template <class Kind>
void InventoryManager::FollowConfig(
    const platform::TypedAssetBehaviorSubject<typename Kind::Asset>& assets,
    InventoryTable<Kind>& table) {
    _subs.Add(assets.AllValues().Subscribe([&table, log = assets.MissingIdLog()](const auto& all) {
        for (const auto& asset : all) {
            // An asset without an id can't be filed in the table, so it is logged and skipped, and
            // the rest still get through.
            if (Kind::Info(*asset).i_d().empty()) {
                log();
            } else {
                table.OnAsset(asset);
            }
        }
        table.Publish();
    }));
}

base::Task<> InventoryManager::Shut() {
    _feed.End();
    // The config callbacks and the expansion provider use this manager, so their subscriptions
    // must not outlive it.
    _subs.Clear();
    if (auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>()) {
        presentation->UnregisterBrokeragePresentationProvider(*this);
    }
    co_return;
}

base::Task<> InventoryManager::OnLogin() {
    InventoryQueryRequest request;
    request.set_entity_i_d(
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID());
    // Without any queries, the request asks for the whole inventory. That matters because
    // OnAllRecords takes the reply as complete: an entry that is missing from it drops to zero.
    return _feed.Fetch(_client.QueryInventory(std::move(request)).Response(),
                       [this](const InventoryResult& all) {
                           // Applied visits only entries in the reply. Without this line, the
                           // timer of an entry that is no longer there would go on asking.
                           _growing.clear();
                           _items.OnAllRecords(all.items());
                           _resources.OnAllRecords(all.resources());
                           Applied(all);
                       });
}

base::Task<> InventoryManager::OnLogout() {
    // The callback given to `_feed` in the class clears the growth timers, so no queries go out
    // after the logout.
    _feed.End();
    co_return;
}

void InventoryManager::OnPush(const InventoryResult& changes) {
    auto& config = Root().MustGetManagerOfType<platform::AssetManager>();
    // All records of one push share a single news number.
    const auto apply = [this, &config, news = _feed.NextNews()](auto& table, const auto& records) {
        for (const auto& record : records) {
            const auto held = table.Find(record.i_d());
            // The old quantity is needed for the notification below, so it is read before OnRecord
            // changes the entry. An unknown id counts as 0.
            const auto before = held ? held->Quantity() : 0;
            const auto& state = table.OnRecord(record);
            // Called only to note the number of this push; the result doesn't matter. If a query
            // drew 7 and this push draws 8, OnGrown will later ignore the reply to 7 for this
            // entry.
            _feed.IsNews(WatchName(state), news);
            config.NotifyValueChanged(WatchName(state), static_cast<float>(before),
                                      static_cast<float>(state.Quantity()));
        }
    };
    apply(_items, changes.items());
    apply(_resources, changes.resources());
    Applied(changes);
}

void InventoryManager::OnGrown(const InventoryResult& changes, int asked) {
    const auto apply = [this, asked](auto& table, const auto& records) {
        for (const auto& record : records) {
            const auto held = table.Find(record.i_d());
            // An entry the table doesn't know can't have been changed by a push, so it is accepted
            // without a check.
            if (!held || _feed.IsNews(WatchName(*held), asked)) table.OnRecord(record);
        }
    };
    apply(_items, changes.items());
    apply(_resources, changes.resources());
    // Applied reads the growth from the tables, not from the reply. A skipped entry thus keeps the
    // timer that fits its newer push.
    Applied(changes);
}

// Expects that each record of the result already has an entry in its table, since the lookups are
// dereferenced unchecked. Both tables must be up to date before either is published, so that an
// observer of items can read the matching resources.
void InventoryManager::Applied(const InventoryResult& result) {
    for (const auto& record : result.items()) WatchGrowth(*_items.Find(record.i_d()));
    for (const auto& record : result.resources()) WatchGrowth(*_resources.Find(record.i_d()));
    _items.Publish();
    _resources.Publish();
}

template <class Kind>
void InventoryManager::WatchGrowth(const InventoryState<Kind>& state) {
    const auto growth = state.Growth();
    if (!growth) {
        // Erasing the watch also ends its timer.
        _growing.erase(WatchName(state));
        return;
    }
    GrowthWatch& watch = _growing[WatchName(state)];
    // Keeps the running timer while the server names the same time. Otherwise each reply with an
    // overdue time would start a new timer that fires at once, and queries would follow each other
    // without a pause.
    if (watch.Timer && watch.Next == growth->NextGrowth) return;

    // Give the server two seconds to update the quantity. If it hasn't grown by then, ask again
    // every minute.
    const base::UtcTime now = Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
    // If growth is due in 300 seconds, queries go out after 302, 362, 422 seconds and so on. A
    // time in the past would give a negative delay, so it is raised to 0 and the first query
    // follows at once.
    const auto due = base::Timer(std::max(growth->NextGrowth + 2s - now, base::Ticks(0)))
                         .SelectMany([](int64_t) { return base::Interval(1min).StartWith(0); });
    InventoryQuery query;
    query.set_i_d(state.ID());
    query.set_type(TypeOf(state));
    query.set_match(QUERY_MATCH_EXACT);
    // Replaces the previous watch, which ends a timer that was set for another time.
    watch = {growth->NextGrowth, due.Subscribe([this, query] { Refresh(query); })};
}

void InventoryManager::Refresh(const InventoryQuery& query) {
    InventoryQueryRequest request;
    request.set_entity_i_d(
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID());
    *request.add_queries() = query;
    // Drawn before the request is sent, so that a push arriving in the meantime gets a later
    // number and wins.
    const int asked = _feed.NextNews();
    // Nobody waits for the reply. A failure is only logged, because the timer asks again a minute
    // later.
    base::FireAndForget(
        _feed.Ask(_client.QueryInventory(std::move(request)).Response(),
                  [this, asked](const InventoryResult& changes) { OnGrown(changes, asked); }),
        [hold = Hold(), this, id = query.i_d()](const std::exception_ptr& error) {
            Logger().Logf(platform::LogLevel::Warn, "Failed to refresh the quantity of {0}: {1}",
                          id, error);
        });
}

base::Task<ExchangeResultPtr> InventoryManager::UseItem(
    std::string id, int64_t quantity, std::optional<google::protobuf::Struct> data) {
    UseItemsRequest request;
    ItemToUse& item = *request.add_items();
    item.set_i_d(std::move(id));
    item.set_quantity(quantity);
    // mutable_data() marks the field as set even if nothing is written to it, so it is called only
    // when there is data.
    if (data) *item.mutable_data() = std::move(*data);
    // The quantity isn't checked here. If the server refuses the use, its error is thrown from
    // this line to the caller.
    const auto result = co_await _client.UseItems(std::move(request));
    co_return std::make_shared<const ExchangeResult>(result);
}

}  // namespace economy
