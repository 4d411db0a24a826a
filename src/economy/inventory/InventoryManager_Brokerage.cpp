/*
 * Answers brokerage questions about items and resources: whether an entry can be taken, how much
 * the player has, and how the entry looks among costs and rewards. Entries are resolved through
 * `GetItem` and `GetResource`, which return null for other types, while category entries are
 * summed over a whole table. For presentation, an item that is used automatically is replaced by
 * what its use gives, unless that leads back to the item itself.
 */
#include <set>

#include "economy/assets/inventory/common/presentables/presentables.pb.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/inventory/InventoryManager.h"
#include "platform/core/Root.h"

namespace economy {

namespace {

using assets::inventory::client::Presentable;

// Null stands for a color that the config doesn't set. Otherwise the color is copied, so the style
// doesn't depend on the lifetime of the asset.
StandardPresentationEntry::StylePtr Style(bool isSet,
                                          const zek::assets::utility::common::Color& c) {
    if (!isSet) return nullptr;
    return std::make_shared<const StandardPresentationStyle>(
        std::make_shared<const zek::assets::utility::common::Color>(c));
}

/// Returns nullopt if the entry is unknown or mustn't be shown among costs and rewards.
template <class StatePtr>
std::optional<PresentationEntries> Present(const StatePtr& state, BrokerageEntryPtr entry,
                                           double quantity) {
    if (!state || !state->Asset() || !state->Asset()->has_presentable()) return std::nullopt;
    const Presentable& shown = state->Asset()->presentable();
    if (shown.hidden_in_brokerage_presentation()) return std::nullopt;
    return PresentationEntries{std::make_shared<StandardPresentationEntry>(
        std::move(entry), *state, quantity, Style(shown.has_border_color(), shown.border_color()),
        Style(shown.has_background_color(), shown.background_color()))};
}

/// Returns true if rewards show what using the item gives instead of the item itself.
bool IsExpanded(const InventoryItemState& item) {
    using assets::inventory::common::presentables::NoAutoUseExpansionPresentable;
    // An item with an empty use list isn't expanded, as nothing would be left to show.
    return item.AutoUse() && !item.Use()->BrokerageEntries().empty() &&
           !item.TryGetPresentable<NoAutoUseExpansionPresentable>();
}

/// Returns true if using the item, or the items that it gives, leads back to `goal`.
bool LeadsTo(const InventoryManager& inventory, const InventoryItemState& item,
             const InventoryItemState& goal, std::set<const InventoryItemState*>& seen) {
    for (const auto& entry : item.Use()->BrokerageEntries()) {
        const auto next = inventory.GetItem(*entry);
        // Items that aren't expanded end the path here, because their own use lists are never
        // shown.
        if (!next || !IsExpanded(*next)) continue;
        if (next.get() == &goal) return true;
        // `insert` reports false for an item that was visited before, which ends loops that don't
        // contain `goal`. If A gives B, B gives C and C gives B, the search for A enters B and C
        // once each and returns false.
        if (seen.insert(next.get()).second && LeadsTo(inventory, *next, goal, seen)) return true;
    }
    return false;
}

}  // namespace

InventoryManager::ItemPtr InventoryManager::GetItem(const IBrokerageEntry& entry) const {
    return entry.Type() == ItemBrokerType ? GetItem(entry.ID()) : nullptr;
}

InventoryManager::ResourcePtr InventoryManager::GetResource(const IBrokerageEntry& entry) const {
    return entry.Type() == ResourceBrokerType ? GetResource(entry.ID()) : nullptr;
}

IBrokerageEntryTakeVerifier::Answer InventoryManager::CanTake(const IBrokerageEntry& entry) {
    double quantity = 0;
    std::optional<BrokerageGrowth> growth;
    if (entry.Type() == ItemCategoryOwnedBrokerType) {
        quantity = _items.SumOfCategory(entry.ID());
    } else if (entry.Type() == ResourceCategoryOwnedBrokerType) {
        quantity = _resources.SumOfCategory(entry.ID());
    } else if (const auto item = GetItem(entry)) {
        quantity = static_cast<double>(item->Quantity());
        growth = item->Growth();
    } else if (const auto resource = GetResource(entry)) {
        quantity = resource->Quantity();
        growth = resource->Growth();
    }
    // An entry that matches nothing counts as quantity 0. The comparison includes equality: a
    // quantity of 5 is enough for a `Q` of 5, but not for 6. Categories have no growth, as their
    // sums span many entries.
    return {quantity >= entry.Q(), SimpleBrokerageTakeBalance(entry, quantity, growth)};
}

// An unknown id of either type gives a balance of 0; nullopt means that the entry is neither an
// item nor a resource.
std::optional<SimpleBrokerageBalance> InventoryManager::GetBalance(const IBrokerageEntry& entry) {
    if (entry.Type() == ItemBrokerType) {
        const auto item = GetItem(entry);
        return SimpleBrokerageBalance{item ? static_cast<double>(item->Quantity()) : 0, {}};
    }
    if (entry.Type() == ResourceBrokerType) {
        const auto resource = GetResource(entry);
        return SimpleBrokerageBalance{resource ? resource->Quantity() : 0, {}};
    }
    return std::nullopt;
}

base::Task<std::optional<PresentationEntries>> InventoryManager::TryGetPresentationEntry(
    BrokerageEntryPtr entry, double quantity) {
    const auto hold = Hold();
    const auto item = GetItem(*entry);
    auto* const presentation = Root().GetManagerOfType<BrokeragePresentationManager>();
    std::set<const InventoryItemState*> seen;
    // `LeadsTo` doesn't check the item that it starts from, so `IsExpanded` has to come first. Two
    // items that give each other are both shown as themselves, since expanding either could go on
    // endlessly.
    if (item && presentation && IsExpanded(*item) && !LeadsTo(*this, *item, *item, seen)) {
        co_return co_await presentation->ConvertToPresentation(item->Use(), {}, quantity);
    }
    co_return item ? Present(item, entry, quantity) : Present(GetResource(*entry), entry, quantity);
}

base::Task<int> InventoryManager::AddPresentablesForEntry(
    std::shared_ptr<platform::WithPresentablesContainer> container, BrokerageEntryPtr entry) {
    // An item whose config isn't loaded falls through to the final 0, because `GetResource`
    // returns null for its type.
    if (const auto item = GetItem(*entry); item && item->Asset()) {
        co_return container->AddPresentables(item->Asset()->presentables());
    }
    if (const auto resource = GetResource(*entry); resource && resource->Asset()) {
        co_return container->AddPresentables(resource->Asset()->presentables());
    }
    co_return 0;
}

}  // namespace economy
