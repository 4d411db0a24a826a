#pragma once

#include "screens/inventory/InventoryThing.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/elements/VisualElementData.h"

namespace ui {

/// An order that a panel of the inventory offers.
struct InventoryOrder {
    using Comes = bool (*)(const InventoryThing& first, const InventoryThing& second);

    Text Name;                   ///< in the drawer
    Text Heading;                ///< on the button that leads there
    Comes Ascending;             ///< whether one comes before another
    Comes Descending = nullptr;  ///< null for the reverse
};

/// Such an order by a key: what has less of it comes first.
template <auto Key>
bool HasLess(const InventoryThing& first, const InventoryThing& second) {
    return Key(first) < Key(second);
}

struct InventoryFilter {
    std::string Id;
    std::string Name;                                   ///< in the drawer
    std::string ChipText;                               ///< without one there is no chip
    std::function<bool(const InventoryThing&)> LetsBy;  ///< whether a thing stays
    /// Of filters with the same word here one is enough. Of all others each has to let a thing by.
    std::string Either = {};
};

/// How a panel of the inventory is arranged, and what the player is about to sell there. Its owner
/// keeps it for whoever comes back.
class InventoryPanelData : public VisualElementData {
public:
    explicit InventoryPanelData(InventoryUnitCategory category) : Category(category) {}

    const InventoryUnitCategory Category;

    // Whatever changes the list tells of "Arrangement".
    /// Null for the panel's own.
    const InventoryOrder* Order() const { return _order; }
    void SetOrder(const InventoryOrder& order);
    base::Observable<bool> IsAscendingAsObservable() const { return _isAscending; }
    bool IsAscending() const { return _isAscending.Value(); }
    void SetIsAscending(bool ascending);

    const std::vector<InventoryFilter>& Filters() const { return _filters; }
    bool HasFilter(const std::string& id) const;
    /// Without the last one the order goes too.
    void ToggleFilter(const InventoryFilter& filter);
    /// The place among the quick filters of the one that was chosen last, while it holds; 0 lets
    /// all by.
    int QuickFilter() const { return HasFilter(_quickFilterId) ? _quickFilter : 0; }
    void SetQuickFilter(int index, std::string id = {});
    /// In the place of those that it goes along with.
    void FilterOnlyBy(const InventoryFilter& filter);
    void Reset();

    /// Those that the filters let by, in order.
    InventoryThings Arrange(InventoryThings things, const InventoryOrder& usual) const;

    /// Whether the player ticks what to sell, and the ids of what is ticked.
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
