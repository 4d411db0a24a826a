/*
 * Shows the player's resources as a row of icons with live counts. The bar turns its state into an
 * ordered list of IDs, looks these up in the inventory's items and resources and hands each match
 * to the next free place. Each place then subscribes to its own quantity, so a changed count needs
 * no work from the bar. Both classes only store what they are given while off the panel, and
 * UpdateElement applies it.
 */
#include "ui/widgets/items/ResourceBar.h"

#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/inventory/InventoryState.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

namespace {

using economy::InventoryItemState;
using economy::InventoryResourceState;
using Items = std::vector<std::shared_ptr<const InventoryItemState>>;
using Resources = std::vector<std::shared_ptr<const InventoryResourceState>>;

// The order is that of the places from first to last. It also ranks the resources, because a bar
// with too few places drops the last ones: with three places, Rifts loses the weekly ticket.
std::vector<const char*> IdsOf(ResourceBarState state) {
    constexpr const char *soft = "currency/sc", *hard = "currency/hc",
                         *timed = "missionticket/timedticket",
                         *weekly = "missionticket/weeklyticket";
    switch (state) {
        case ResourceBarState::Missions:
            return {soft, hard, timed};
        case ResourceBarState::Rifts:
            return {soft, hard, timed, weekly};
        case ResourceBarState::Summons:
            return {"summon/standard/base", "summon/heroic/base", soft, hard};
        case ResourceBarState::Hidden:
            return {};
        default:
            return {soft, hard};
    }
}

template <class T>
const T* Find(const std::vector<std::shared_ptr<const T>>& all, const char* id) {
    const auto found = std::ranges::find(all, id, [](const auto& one) { return one->ID(); });
    return found == all.end() ? nullptr : found->get();
}

template <class T>
void Show(ResourceItem& place, const T& owned) {
    // The quantity stays an observable, so the place follows it. It becomes a double because both
    // kinds of inventory entry share one ResourceItem, which is exact for whole numbers up to 2 to
    // the power of 53.
    place.SetData(owned.ID(), owned.Icon(), owned.QuantityAsObservable().Select([](auto quantity) {
        return static_cast<double>(quantity);
    }));
}

void ShowAll(const std::vector<ResourceItem*>& places, ResourceBarState state, const Items& items,
             const Resources& resources) {
    // Nothing has loaded yet, so the places stay hidden as UpdateElement left them.
    if (items.empty() && resources.empty()) return;
    std::vector<const char*> ids = IdsOf(state);
    if (ids.size() > places.size()) ids.resize(places.size());
    // Advances only when a resource is found, so a missing one leaves no gap. If the second of
    // three is unknown, the third moves into the second place and the last place is hidden.
    size_t used = 0;
    for (const char* const id : ids) {
        if (const InventoryItemState* const item = Find(items, id)) {
            Show(*places[used++], *item);
        } else if (const InventoryResourceState* const resource = Find(resources, id)) {
            Show(*places[used++], *resource);
        } else if (!items.empty() && !resources.empty()) {  // everything has loaded
            engine::Log::Warning("Could not find matching resource " + std::string(id));
        }
    }
    for (size_t i = 0; i < places.size(); ++i) SetVisible(places[i], i < used);
}

}  // namespace

void ResourceItem::SetData(const std::string& id, const std::string& icon,
                           const base::Observable<double>& count) {
    _id = id;
    _icon = icon;
    _quantity = count;
    if (GetPanel()) UpdateElement();
}

void ResourceItem::SetDataFromPlayer(const economy::BrokerageEntryPtr& entry) {
    if (!entry) return;
    const auto* const brokerage = GameUIManager::ManagerOfType<economy::BrokerageManager>();
    auto* const verifier = brokerage ? brokerage->GetVerifier(entry->Type()) : nullptr;
    const auto balance = verifier ? verifier->GetBalance(*entry) : std::nullopt;
    // The balance is read once and passed on as a single value, so later changes appear only after
    // another call. The icon stays empty until the presentation arrives.
    SetData(entry->ID(), "", balance ? base::Return(balance->Balance) : base::Observable<double>());

    auto* const presentations =
        GameUIManager::ManagerOfType<economy::BrokeragePresentationManager>();
    if (!presentations) return;
    presentations->ConvertToPresentationCallback(
        entry, WhileAlive(*this, [this, id = _id](const auto& shown) {
            // The answer may come after the item has been given other data. If A was requested and
            // B set since, the ID no longer matches and A's icon is ignored.
            if (_id == id && shown && !shown->empty()) SetIcon(shown->front()->Icon);
        }));
}

void ResourceItem::SetIcon(const std::string& icon) {
    _icon = icon;
    auto* const image = Q<TrovImage>("header-resource-item__icon");
    if (image) image->SetImageOrNone(icon);
}

void ResourceItem::UpdateElement() {
    if (_id.empty()) return;
    SetIcon(_icon);
    // The callback uses this element, so the subscription is kept in a member that Dispose can
    // end.
    _following = _quantity.Subscribe([this](double count) { SetCount(count); });
}

void ResourceItem::SetCount(double count) {
    // The conversion limits the count to the 64-bit range before formatting, so even 2 to the
    // power of 63 is shown as a valid number.
    WriteText(*this, "header-resource-item__count",
              StringUtils::FormatNumber(economy::WholeQuantity64(count)));
}

void ResourceItem::Dispose() {
    _following.End();
    TrovVisualElement::Dispose();
}

void ResourceBar::SetState(ResourceBarState state) {
    // Before the first call there is no state, which differs from every value, so even Hidden is
    // applied then.
    if (state == _currentState) return;
    _currentState = state;
    if (GetPanel()) UpdateElement();
}

void ResourceBar::UpdateElement() {
    std::vector<ResourceItem*> places = All<ResourceItem>();
    // Hides the places of the previous state first, since ShowAll changes nothing until some of
    // the inventory is there.
    for (ResourceItem* const place : places) ui::Hide(place);
    if (!_currentState) return;
    const auto& store = GameUIManager::Instance().Store;
    // A change in either list assigns all places anew. The places are plain pointers collected
    // once, so the items must remain in the bar while this subscription runs.
    _following =
        base::CombineLatest([](const Items& items,
                               const Resources& resources) { return std::pair(items, resources); },
                            store.Select(RootSelectors::InventoryItemsConnector.SelectEntities),
                            store.Select(RootSelectors::InventoryResourcesConnector.SelectEntities))
            .Subscribe([places = std::move(places), state = *_currentState](const auto& owned) {
                ShowAll(places, state, owned.first, owned.second);
            });
}

void ResourceBar::Dispose() {
    _following.End();
    TrovVisualElement::Dispose();
}

}  // namespace ui
