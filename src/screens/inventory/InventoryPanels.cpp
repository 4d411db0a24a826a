/*
 * Supplies what distinguishes the panels for items and for runes: sort orders, quick filters,
 * drawer options and the footer's text. Small functions read one key or property of a thing,
 * constant tables pair them with texts and icons, and the overrides turn the table rows into the
 * structures of the base panel. A quick filter and the drawer option made from the same row have
 * the same ID, so the panel's data treats them as one filter. The item functions read a thing's
 * `Item` or model ID and the rune functions mostly its `Now`, so the two sets can't be mixed.
 */
#include "screens/inventory/InventoryPanels.h"

#include <tuple>

#include "economy/trovinventory/TrovInventoryManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/gears/GearsUtils.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/widgets/inventory/InventoryFooter.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

using Thing = InventoryThing;

namespace {

/// Calls the free function `Name`, which `Element::Name` hides inside the panels.
std::string NameOf(const auto& thing) { return Name(thing); }

// The name's rank is a number, so sorting by name compares no strings.
int ByName(const Thing& thing) { return thing.NameOrder; }
// An empty optional is less than any number, so things without a value come first in ascending
// order.
std::optional<int64_t> ValueOf(const Thing& thing) { return thing.Value; }

// Items.

std::optional<int32_t> PlaceOf(const Thing& thing) {
    using zek::assets::presentables::common::presentables::OrderPresentable;
    // Items without this presentable get an empty place and therefore come before those with one,
    // even before place 0.
    const auto order = thing.Item->TryGetPresentable<OrderPresentable>();
    return order ? std::optional(order->order()) : std::nullopt;
}
// This is the quantity of the whole item. If 5 pieces are spread over cards of 3 and 2, both cards
// count as 5 and stay together.
int64_t CountOf(const Thing& thing) { return thing.Item->Quantity(); }

// None of these has a `Descending` of its own, so the descending list comes from swapping the
// arguments of `Ascending`.
constexpr InventoryOrder ItemOrders[] = {
    {InventoryStrings::Default, InventoryStrings::Default, HasLess<PlaceOf>},
    {InventoryStrings::Name, InventoryStrings::Name, HasLess<ByName>},
    {InventoryStrings::Count, InventoryStrings::Count, HasLess<CountOf>},
    {InventoryStrings::Value, InventoryStrings::Value, HasLess<ValueOf>}};

// Finds the word anywhere in the model ID and minds the case: "consumable/boost/pepper" has
// "boost".
bool Has(const Thing& thing, std::string_view word) {
    return thing.Unit.ModelId.find(word) != std::string::npos;
}
bool IsBoost(const Thing& thing) { return Has(thing, "boost"); }
bool IsRecovery(const Thing& thing) { return Has(thing, "healing") || Has(thing, "revive"); }
// Defined by exclusion, so that each power-up passes at least one of the three filters. A filter
// for a new kind has to be excluded here too, or its items will also be listed as miscellaneous.
bool IsMisc(const Thing& thing) { return !IsBoost(thing) && !IsRecovery(thing); }
bool IsForLegends(const Thing& thing) { return Has(thing, "cxp") || Has(thing, "rankup"); }
bool IsForRunes(const Thing& thing) { return Has(thing, "gxp"); }

// One row serves both a quick filter and a drawer option. `LetsBy` is a plain function pointer so
// that the tables can be compile-time constants. The IDs have to differ within a table, because
// active filters are recognized by their ID.
struct ItemFilter {
    const char* Id;
    Text Name;
    bool (*LetsBy)(const Thing& thing);
    const char* QuickIcon;
};
constexpr ItemFilter PowerUpFilters[] = {
    {"recovery", InventoryStrings::Recovery, IsRecovery, "inventory_health_gradient"},
    {"boosts", InventoryStrings::Boosts, IsBoost, "inventory_boosts_gradient"},
    {"misc", InventoryStrings::Misc, IsMisc, "inventory_misc_gradient"}};
constexpr ItemFilter MaterialFilters[] = {
    {"legends", InventoryStrings::Legends, IsForLegends, "inventory_levelup"},
    {"runes", InventoryStrings::Runes, IsForRunes, "inventory_upgradegear"}};

// Any category other than `Consumable` gets the filters for materials. The span refers to constant
// tables and stays valid after the call.
std::span<const ItemFilter> ItemFiltersOf(InventoryUnitCategory category) {
    if (category == InventoryUnitCategory::Consumable) return PowerUpFilters;
    return MaterialFilters;
}

// Runes.

std::optional<Rarity> RarityOfThing(const Thing& rune) { return rune.Rarity; }
// Reads `Now` without a check, so it is meant for gears and not for items.
int LevelOf(const Thing& gear) { return gear.Now->LevelXP.Level; }
base::UtcTime TimeOf(const Thing& gear) { return gear.Now->AcquiredAt; }

/// The rarest first, then those of the highest level.
bool BestFirst(const Thing& a, const Thing& b) {
    // Rarity and level are swapped between the two sides, which sorts them descending, while set
    // and name stay ascending. A rune of rarity 3 and level 4 comes before one of rarity 1 and
    // level 9, because the level only matters between runes of equal rarity.
    return std::tuple(b.Rarity, LevelOf(b), a.SetOrder, a.NameOrder) <
           std::tuple(a.Rarity, LevelOf(a), b.SetOrder, b.NameOrder);
}
/// Compares the same keys, but in the reverse order of importance.
bool ByNameAndSet(const Thing& a, const Thing& b) {
    // Each key keeps its direction, so a higher level and rarity still come first among runes of
    // the same name and set. This is not the reverse of `BestFirst`: a list can look the same in
    // both directions if its best runes also come first by name.
    return std::tuple(a.NameOrder, a.SetOrder, LevelOf(b), b.Rarity) <
           std::tuple(b.NameOrder, b.SetOrder, LevelOf(a), a.Rarity);
}

// Only the default order brings its own `Descending`; the other four are reversed by swapping
// arguments.
constexpr InventoryOrder RuneOrders[] = {
    {InventoryStrings::Default, InventoryStrings::Default, BestFirst, ByNameAndSet},
    {InventoryStrings::Rarity, InventoryStrings::Rarity, HasLess<RarityOfThing>},
    {InventoryStrings::Level, InventoryStrings::Level, HasLess<LevelOf>},
    {InventoryStrings::Acquired, InventoryStrings::Time, HasLess<TimeOf>},
    {InventoryStrings::Value, InventoryStrings::Value, HasLess<ValueOf>}};

// `HeroClass` forms the filter's ID and finds the icon, while `SocketTag` is what a rune's
// template is compared with.
struct RuneClass {
    const char *HeroClass, *SocketTag;
    Text Name;
};
constexpr RuneClass RuneClasses[] = {
    {"might", heroes::GearConstants::SocketTagMight, InventoryStrings::Mighty},
    {"resilience", heroes::GearConstants::SocketTagResilience, InventoryStrings::Resilient},
    {"agility", heroes::GearConstants::SocketTagAgility, InventoryStrings::Agile},
    {"tactics", heroes::GearConstants::SocketTagTactics, InventoryStrings::Tactical}};

// `withChip` changes nothing but the chip's text. With or without it, "might" becomes the ID
// "class_might", so the drawer recognizes a filter that a quick filter switched on.
InventoryFilter FilterBy(const RuneClass& rune, bool withChip) {
    return {std::string("class_") + rune.HeroClass, rune.Name,
            withChip ? std::string(rune.Name) : "", [tag = rune.SocketTag](const Thing& thing) {
                return thing.Now->Template->socket_tag() == tag;
            }};
}

}  // namespace

std::span<const InventoryOrder> ConsumableUpgradeInventoryPanel::Orders() const {
    return ItemOrders;
}

std::vector<InventoryPanel::QuickFilter> ConsumableUpgradeInventoryPanel::QuickFilters() const {
    // The first tab has no filter and shows everything. It has to stay at index 0, which is what
    // `InventoryPanelData::QuickFilter` returns when no quick filter is active.
    std::vector<QuickFilter> all = {{"icon-filter-all"}};
    for (const ItemFilter& filter : ItemFiltersOf(PanelData().Category)) {
        // The empty text after the name means that a quick filter gets no chip.
        all.push_back({filter.QuickIcon, {{filter.Id, filter.Name, "", filter.LetsBy}}});
    }
    return all;
}

// Offers the same rows in two ways. Filters for power-ups combine, so Recovery together with
// Boosts leaves nothing, as no item here passes both. Filters for materials replace each other, so
// choosing Runes after Legends shows only what runes need.
void ConsumableUpgradeInventoryPanel::OfferFilters(FilterDrawerData& drawer) {
    FilterGroupData group{IsPowerUps() ? InventoryStrings::Type : InventoryStrings::MaterialsFor};
    for (const ItemFilter& filter : ItemFiltersOf(PanelData().Category)) {
        group.FilterItems.push_back(
            Offer({filter.Id, filter.Name, filter.Name, filter.LetsBy}, "", !IsPowerUps()));
    }
    if (IsPowerUps()) {
        drawer.FilterData = {group};
    } else {
        // `SortData` has to hold a value already; the group is added after what it contains.
        drawer.SortData->push_back(group);  // only one of these can be active
    }
}

void ConsumableUpgradeInventoryPanel::ShowOverflow(InventoryFooter& footer, int count) {
    const std::string noun =
        IsPowerUps() ? InventoryStrings::Items : InventoryStrings::UpgradeItems;
    footer.SetFooterOverflowText(StringUtils::FormatTitleCase(noun), count,
                                 InventoryOverflow::NoLimit);
}

std::span<const InventoryOrder> GearInventoryPanel::Orders() const { return RuneOrders; }

std::vector<InventoryPanel::QuickFilter> GearInventoryPanel::QuickFilters() const {
    std::vector<QuickFilter> all = {{"icon-filter-all"}};
    for (const RuneClass& rune : RuneClasses) {
        all.push_back(
            {HeroClassUtility::GetHeroClassIconAddress(rune.HeroClass), FilterBy(rune, false)});
    }
    return all;
}

void GearInventoryPanel::OfferFilters(FilterDrawerData& drawer) {
    FilterGroupData types{InventoryStrings::Type}, status{InventoryStrings::Status},
        rarities{InventoryStrings::Rarity}, sets{RuneStrings::RuneSets};
    for (const RuneClass& rune : RuneClasses) {
        types.FilterItems.push_back(
            Offer(FilterBy(rune, true), HeroClassUtility::GetHeroClassIconAddress(rune.HeroClass)));
    }
    const std::string worn = InventoryStrings::Equipped, free = InventoryStrings::Unequipped;
    status.FilterItems = {
        Offer({"status_equipped", worn, worn, [](const Thing& rune) { return rune.IsWorn(); }}),
        Offer({"status_unequipped", free, free, [](const Thing& rune) { return !rune.IsWorn(); }})};
    // Lists the rarest first and stops at 1, so rarity 0 has no option. Choosing two rarities
    // leaves nothing, since a rune has just one and has to pass both filters.
    for (int rarity = 5; rarity > 0; --rarity) {
        const std::string name = std::to_string(rarity);
        rarities.FilterItems.push_back(Offer(
            {"rarity_T" + name, name, StringUtils::Format(InventoryStrings::RarityWithValue, name),
             [rarity](const Thing& rune) { return rune.Rarity == Rarity(rarity); }}));
    }
    // Unlike the other groups, the sets come from the panel's things and not from a table. Each
    // set is offered once, in the order in which its first rune appears.
    std::set<std::string> listed;
    for (const Thing& rune : Things()) {
        // Protobuf returns a default message for an unset field, so without this check a rune
        // without a set would add an option with an empty ID.
        if (!rune.Now->Template->has_gear_set()) continue;
        const auto& set = rune.Now->Template->gear_set();
        if (!listed.insert(set.i_d()).second) continue;
        const std::string name = NameOf(set.presentable());
        // The predicate owns a copy of the set's ID, so it doesn't depend on the rune from which
        // the ID was read.
        FilterItem item = Offer({"runeset_" + set.i_d(), name, name,
                                 [id = set.i_d()](const Thing& each) {
                                     return each.Now->Template->gear_set().i_d() == id;
                                 }},
                                set.presentable().icon());
        item.TagStyle = TagStyle::setTag;
        sets.FilterItems.push_back(std::move(item));
    }
    drawer.FilterData = {types, status, rarities};
    // If no rune belongs to a set, the section is left out instead of being shown empty.
    if (!listed.empty()) drawer.TagDataSections = {sets};
}

void GearInventoryPanel::ShowOverflow(InventoryFooter& footer, int count) {
    const auto* const gears = GameUIManager::ManagerOfType<heroes::GearsManager>();
    // Without a gears manager in the UI's store the capacity is taken to be 500.
    ShowCapacity(footer, count, gears ? gears->RuneCapacity() : 500, InventoryStrings::Gear,
                 InventoryStrings::GearOverflowWarning, InventoryStrings::GearOverflowMax);
}

}  // namespace ui
