#pragma once

#include "screens/inventory/InventoryThing.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementData.h"

namespace ui {

/// A sort order that a panel of the inventory offers.
struct InventoryOrder {
    using Comes = bool (*)(const InventoryThing& first, const InventoryThing& second);

    Text Name;                   ///< shown in the drawer
    Text Heading;                ///< shown on the button that opens the drawer
    Comes Ascending;             ///< true if `first` comes before `second`
    Comes Descending = nullptr;  ///< null reverses `Ascending`
};

/// Compares things by a key, for an order that begins with the smallest one.
template <auto Key>
bool HasLess(const InventoryThing& first, const InventoryThing& second) {
    return Key(first) < Key(second);
}

struct InventoryFilter {
    std::string Id;
    std::string Name;                                   ///< shown in the drawer
    std::string ChipText;                               ///< empty if there is no chip
    std::function<bool(const InventoryThing&)> LetsBy;  ///< true if the list keeps the thing
    /// The filter's group; empty for none. A thing has to match at least one active filter of each
    /// group, and all active filters without a group.
    std::string Either = {};
};

/// How a panel of the inventory is sorted and filtered, and what the player has selected to sell.
/// The owner keeps it for when the player returns.
class InventoryPanelData : public VisualElementData {
public:
    explicit InventoryPanelData(InventoryUnitCategory category) : Category(category) {}

    const InventoryUnitCategory Category;

    // Every change that affects the list notifies "Arrangement".
    /// Null for the panel's default order.
    const InventoryOrder* Order() const { return _order; }
    void SetOrder(const InventoryOrder& order);
    base::Observable<bool> IsAscendingAsObservable() const { return _isAscending; }
    bool IsAscending() const { return _isAscending.Value(); }
    void SetIsAscending(bool ascending);

    const std::vector<InventoryFilter>& Filters() const { return _filters; }
    bool HasFilter(const std::string& id) const;
    /// Removing the last filter also resets the order.
    void ToggleFilter(const InventoryFilter& filter);
    /// Returns the index of the last quick filter while it is active, or else 0, which shows
    /// everything.
    int QuickFilter() const { return HasFilter(_quickFilterId) ? _quickFilter : 0; }
    void SetQuickFilter(int index, std::string id);
    /// Replaces all filters of the same group.
    void FilterOnlyBy(const InventoryFilter& filter);
    void Reset();

    /// Returns the things that match the filters, sorted. `usual` is the panel's default order.
    InventoryThings Arrange(InventoryThings things, const InventoryOrder& usual) const;

    /// True while the player chooses what to sell, and the IDs of the selected things.
    UI_PROP(bool, IsChoosing, false)
    UI_PROP(std::vector<std::string>, Chosen)
    void SetIsChosen(const std::string& id, bool chosen);
    void EndChoice();

private:
    const InventoryOrder* _order = nullptr;
    base::BehaviorSubject<bool> _isAscending{true};
    std::vector<InventoryFilter> _filters;
    int _quickFilter = 0;
    std::string _quickFilterId;
};

}  // namespace ui
