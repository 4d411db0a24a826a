/*
 * Keeps a panel's sort order, filters and sale selection, and applies the first two to a list of
 * things. Changes of order, direction and filters are announced under one shared name, so a
 * listener can simply list everything again through `Arrange`, which works on its own copy and
 * leaves the state alone. The quick filter is just a remembered index and ID; whether it counts as
 * active follows from the list of filters.
 */
#include "screens/inventory/InventoryPanelData.h"

#include <algorithm>

namespace ui {

static constexpr const char* Arrangement = "Arrangement";

void InventoryPanelData::SetOrder(const InventoryOrder& order) {
    // Keeps only the address, so the order has to live as long as it is selected, as the panels'
    // constant tables do.
    _order = &order;
    Notify(Arrangement);
}

void InventoryPanelData::SetIsAscending(bool ascending) {
    _isAscending.OnNext(ascending);
    Notify(Arrangement);
}

bool InventoryPanelData::HasFilter(const std::string& id) const {
    return std::ranges::find(_filters, id, &InventoryFilter::Id) != _filters.end();
}

void InventoryPanelData::ToggleFilter(const InventoryFilter& filter) {
    const std::string id = filter.Id;  // `filter` may be an element of `_filters`
    if (!HasFilter(id)) {
        _filters.push_back(filter);
    } else {
        std::erase_if(_filters, [&](const InventoryFilter& each) { return each.Id == id; });
        // `Reset` notifies by itself, so returning here avoids a second notification.
        if (_filters.empty()) return Reset();
    }
    Notify(Arrangement);
}

void InventoryPanelData::SetQuickFilter(int index, std::string id) {
    _quickFilter = index;
    _quickFilterId = std::move(id);
}

void InventoryPanelData::FilterOnlyBy(const InventoryFilter& filter) {
    std::erase_if(_filters,
                  [&](const InventoryFilter& each) { return each.Either == filter.Either; });
    _filters.push_back(filter);
    Notify(Arrangement);
}

// The quick filter's index and ID stay as they are: with no filters left, `QuickFilter` returns 0
// anyway. The sale selection stays too.
void InventoryPanelData::Reset() {
    _order = nullptr;
    _filters.clear();
    _isAscending.OnNext(true);
    Notify(Arrangement);
}

InventoryThings InventoryPanelData::Arrange(InventoryThings things,
                                            const InventoryOrder& usual) const {
    // With the filters A and B in one group and C without a group, a thing stays if it matches C
    // and at least one of A and B. Without filters everything stays.
    std::erase_if(things, [&](const InventoryThing& thing) {
        const auto letsBy = [&](const InventoryFilter& filter) { return filter.LetsBy(thing); };
        return !std::ranges::all_of(_filters, [&](const InventoryFilter& filter) {
            if (filter.Either.empty()) return letsBy(filter);
            return std::ranges::any_of(_filters, [&](const InventoryFilter& other) {
                return other.Either == filter.Either && letsBy(other);
            });
        });
    });
    const InventoryOrder& order = _order ? *_order : usual;
    const bool ascending = IsAscending();
    std::ranges::stable_sort(things, usual.Ascending);  // decides between equal things
    // A stable sort keeps the sequence of the sort before among things that this order ranks
    // equal, so ties follow the usual order even when the list is descending.
    std::ranges::stable_sort(things, [&](const InventoryThing& a, const InventoryThing& b) {
        if (ascending) return order.Ascending(a, b);
        // Swapping the arguments reverses the order and still ranks equal things as equal.
        // Negating the result would not, and the sort needs a strict order.
        return order.Descending ? order.Descending(a, b) : order.Ascending(b, a);
    });
    return things;
}

void InventoryPanelData::SetIsChosen(const std::string& id, bool isChosen) {
    auto chosen = Chosen();
    // Erasing first keeps an ID from being listed twice when it is chosen again.
    std::erase(chosen, id);
    if (isChosen) chosen.push_back(id);
    SetChosen(std::move(chosen));
}

void InventoryPanelData::EndChoice() {
    SetChosen({});
    SetIsChoosing(false);
}

}  // namespace ui
