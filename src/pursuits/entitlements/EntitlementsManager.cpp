/*
 * Keeps one lasting object for each entitlement id that the config or the server has mentioned,
 * and switches it on and off by the time spans that the server sends. Both the login reply and the
 * pushes go through `Apply`, which first has `Know` create missing objects, then sets all flags,
 * then publishes them. Each change of a flag is also passed on to the asset manager. Besides this,
 * the config supplies the presentation of brokerage entries.
 */
#include "pursuits/entitlements/EntitlementsManager.h"

#include <algorithm>

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/core/net/ProtobufUtils.h"
#include "player/assets/entitlements/client/entitlements.pb.h"
#include "player/services/entitlements/common/v1/entitlements.pb.h"
#include "player/services/entitlements/game/v1/entitlements.pb.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

namespace pursuits {

using player::services::entitlements::game::v1::GetEntitlementsResponse;
using zek::assets::brokerage::common::NewBrokerageEntry;

namespace {

EntitlementWithState::Span SpanOf(
    const player::services::entitlements::common::v1::EntitlementInfo& info) {
    EntitlementWithState::Span span;  // without a start, it has always been on
    if (info.has_start()) span.Start = base::ToUtcTime(info.start());
    // Without an end, the flag stays on once the span has started, and no timer is set to turn it
    // off.
    if (info.has_end()) span.End = base::ToUtcTime(info.end());
    return span;
}

}  // namespace

EntitlementsManager::EntitlementsManager(platform::Root& root)
    : Manager(root, "entitlements"), _client{root.CallInvoker()} {}

void EntitlementsManager::Init() {
    // A push contains a single entitlement, so the others keep their state.
    _feed.Follow<Info>([this](const Info& push) { Apply({push}, false); });
    _assets.emplace(*this);
    _subs.Add(_assets->AllById().Subscribe([this](const Assets& config) {
        _config.OnNext(config);
        // Ids from the config get an object even if the player doesn't have them, so that they can
        // be observed as inactive.
        Know(config.Ids());
    }));
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider(EntitlementBrokerType, *this);
    }
}

base::Task<> EntitlementsManager::Shut() {
    // The subscriptions go first, so that no flag change while the feed ends is passed on to the
    // asset manager.
    _subs.Clear();
    _feed.End();
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->UnregisterBrokeragePresentationProvider(*this);
    }
    co_return;
}

base::Task<> EntitlementsManager::OnLogin() {
    // The reply is the complete list, so known entitlements that it lacks are turned off.
    return _feed.Fetch(_client.GetEntitlements({}).Response(),
                       [this](const GetEntitlementsResponse& reply) {
                           Apply(platform::ToVector(reply.entitlements()), true);
                       });
}

base::Task<> EntitlementsManager::OnLogout() {
    _feed.End();
    co_return;
}

// Ids are only added here. Existing objects are kept, since subscribers hold on to them.
void EntitlementsManager::Know(const std::vector<std::string>& ids) {
    const size_t before = _entitlements.size();
    for (const std::string& id : ids) {
        // The lookup inserts a null pointer for a new id, which tells it from a known one. A
        // repeated id is skipped.
        auto& entitlement = _entitlements[id];
        if (entitlement) continue;
        entitlement = std::make_shared<EntitlementWithState>(id);
        // Notify the assets, since config data can depend on the entitlement.
        _subs.Add(entitlement->IsActiveAsObservable().Skip(1).Subscribe([this, id](bool isActive) {
            // The observable emits only real changes, so the old value is the opposite of the new
            // one.
            Root().MustGetManagerOfType<platform::AssetManager>().NotifyValueChanged(
                "ent.ent." + id, !isActive, isActive);
        }));
    }
    if (_entitlements.size() == before) return;
    List all;
    for (const auto& [id, entitlement] : _entitlements) all.push_back(entitlement);
    _published.OnNext(std::move(all));
}

// For example, if `a` and `b` are known and the login reply contains only `b`, then `a` gets no
// span and turns off, while `b` gets the span sent. With `areAll` false, `a` would stay untouched.
void EntitlementsManager::Apply(const std::vector<Info>& infos, bool areAll) {
    std::vector<std::string> ids;
    for (const Info& info : infos) ids.push_back(info.i_d());
    // Must come first, since the loops below dereference the object of every id.
    Know(ids);
    std::map<std::string, std::optional<EntitlementWithState::Span>> spans;
    if (areAll) {
        for (const auto& [id, entitlement] : _entitlements) spans[id];
    }
    // Overwrites the empty span from above. If an id occurs twice, the last one counts.
    for (const Info& info : infos) spans[info.i_d()] = SpanOf(info);
    base::UtcTime now;
    // Without infos all spans are empty and `Set` doesn't use the time, so clearing works without
    // the clock.
    if (!infos.empty()) now = Root().MustGetManagerOfType<platform::ClockManager>().ServerNow();
    for (const auto& [id, span] : spans) _entitlements[id]->Set(span, now);
    // Iterates over the local map, so a subscriber that causes new ids to be added doesn't disturb
    // the loop.
    for (const auto& [id, span] : spans) _entitlements[id]->Publish();
}

void EntitlementsManager::Forget() { Apply({}, true); }

bool EntitlementsManager::IsEntitlementActive(const std::string& id) const {
    const auto found = _entitlements.find(id);
    return found != _entitlements.end() && found->second->IsActive();
}

base::Observable<bool> EntitlementsManager::ObserveEntitlementIsActive(
    const std::string& id) const {
    // An unknown id counts as inactive until a list contains it, and then its own flag is
    // followed. A new list subscribes again, and the repeated value is filtered out.
    return _published
        .SelectSwitch([id](const List& all) {
            const auto found = std::ranges::find(all, id, &EntitlementWithState::ID);
            return found == all.end() ? base::Constant(false) : (*found)->IsActiveAsObservable();
        })
        .DistinctUntilChanged();
}

base::Observable<std::vector<std::string>> EntitlementsManager::AllEntitlementsIDsAsObservable()
    const {
    // Contains only ids from the config, not those known just from the server.
    return _config.Select([](const Assets& config) { return config.Ids(); });
}

base::Task<std::optional<economy::PresentationEntries>>
EntitlementsManager::TryGetPresentationEntry(economy::BrokerageEntryPtr entry, double quantity) {
    const auto asset = _config.Value().Find(entry->ID());
    if (entry->Type() != EntitlementBrokerType || !asset || !asset->has_presentable()) {
        co_return std::nullopt;
    }
    const platform::NameDescriptionIcon shown({asset, &asset->presentable()});
    co_return economy::PresentationEntries{
        std::make_shared<economy::StandardPresentationEntry>(entry, shown, quantity)};
}

base::Task<economy::ExchangeResultPtr> EntitlementsManager::DebugGrantEntitlement(
    const std::string& id, std::optional<base::Ticks> expiresIn) {
    // This isn't a coroutine: `id` is used before it returns, so the reference needn't outlive the
    // call.
    auto entry = NewBrokerageEntry(EntitlementBrokerType, id, 1);
    if (expiresIn) {
        auto& extra = *entry.add_extras();
        extra.set_key("expi");
        extra.mutable_value()->set_string_value(base::ToDurationString(*expiresIn));
    }
    return economy::DebugGive(Root(), std::move(entry));
}

base::Task<economy::ExchangeResultPtr> EntitlementsManager::DebugRevokeEntitlement(
    const std::string& id) {
    return economy::DebugTake(Root(), NewBrokerageEntry(EntitlementBrokerType, id, 1));
}

}  // namespace pursuits
