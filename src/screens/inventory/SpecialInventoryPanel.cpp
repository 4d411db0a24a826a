/*
 * Lists the player's special moves with ways to sort and filter them, and shows the details of one
 * move beside the cards. `_shown` holds the ID of that move, and ShowMove is the one place that
 * sets it, marks its card and fills in the details. Press calls it for the card that was pressed,
 * and OnListed calls it again after the list has changed. The small functions at the top read one
 * property of a move each, and the sort orders and filters are built from them.
 */
#include <algorithm>
#include <tuple>

#include "platform/catalogs/TagsManager.h"
#include "screens/inventory/InventoryPanels.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/gears/client/gears.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inventory/InventoryFooter.h"
#include "ui/widgets/specialmoves/SpecialMoveDetails.h"
#include "ui/widgets/specialmoves/SpecialMoveWidget.h"

namespace ui {

using Thing = InventoryThing;

namespace {

// Identifies a move across new lists, and serves as the projection when `_shown` is looked up.
const std::string& IdOf(const Thing& move) { return move.Unit.ModelId; }
const std::string& ProfileOf(const Thing& move) { return move.Now->LevelProfile->i_d(); }

int LevelOf(const Thing& move) { return move.Now->LevelXP.Level; }
// The alphabetical order compares this number, not the text of the name.
int NameOf(const Thing& move) { return move.NameOrder; }
base::UtcTime TimeOf(const Thing& move) { return move.Now->AcquiredAt; }
std::optional<int64_t> ValueOf(const Thing& move) { return move.Value; }
// Takes the first stat as the damage. A move without stats gives an empty optional, which compares
// as less than any number.
std::optional<float> DamageOf(const Thing& move) {
    const auto& stats = move.Now->Stats;
    return stats.empty() ? std::nullopt : std::optional(stats.front().Total.ToFloat());
}
// The cost is read from the ID of the level profile. A move with any other profile than these two
// matches neither cost filter.
bool CostsOne(const Thing& move) { return ProfileOf(move) == "special1"; }
bool CostsTwo(const Thing& move) { return ProfileOf(move) == "special2"; }

/// The lowest level first. At the same level, equipped moves come first.
bool LowestFirst(const Thing& a, const Thing& b) {
    // Since false is less than true, `!IsWorn()` puts equipped moves first. At level 3, an
    // equipped move with name order 8 precedes a free one with name order 2, and name order
    // decides only between moves that are otherwise equal.
    return std::tuple(LevelOf(a), !a.IsWorn(), a.NameOrder) <
           std::tuple(LevelOf(b), !b.IsWorn(), b.NameOrder);
}

// Sorting by cost uses two comparisons of booleans: CostsTwo ranks the moves that cost two above
// the rest, and CostsOne does the same for those that cost one.
constexpr InventoryOrder MoveOrders[] = {
    {InventoryStrings::Default, InventoryStrings::Default, LowestFirst},
    {InventoryStrings::Level, InventoryStrings::Level, HasLess<LevelOf>},
    {InventoryStrings::Damage, InventoryStrings::Damage, HasLess<DamageOf>},
    {InventoryStrings::SortEnergyCost, InventoryStrings::Cost, HasLess<CostsTwo>,
     HasLess<CostsOne>},
    {InventoryStrings::Alphabetical, InventoryStrings::Name, HasLess<NameOf>},
    {InventoryStrings::Acquired, InventoryStrings::Time, HasLess<TimeOf>},
    {InventoryStrings::Value, InventoryStrings::Value, HasLess<ValueOf>}};

/// Returns a filter of the group "rule", of which a move has to match only one.
InventoryFilter Rule(const char* id, const std::string& name, const std::string& chip,
                     bool (*letsBy)(const Thing& move)) {
    // `letsBy` is a plain function pointer, so a lambda with captures doesn't fit. Filters that
    // need one are built directly, as for the tags below.
    return {id, name, chip, letsBy, "rule"};
}
// Call it with 1 or 2 only, as any number but 1 selects the ID and the test for two. The quick
// filters and the drawer both use it, so their cost filters have the same IDs.
InventoryFilter CostRule(int cost) {
    return Rule(cost == 1 ? "OneCost" : "TwoCost", std::to_string(cost),
                StringUtils::Format(InventoryStrings::EnergyCost, cost),
                cost == 1 ? CostsOne : CostsTwo);
}

}  // namespace

std::span<const InventoryOrder> SpecialInventoryPanel::Orders() const { return MoveOrders; }

std::vector<InventoryPanel::QuickFilter> SpecialInventoryPanel::QuickFilters() const {
    // The first entry has an icon but no filter.
    return {{"icon-filter-all"},
            {"inventory_sm_cost_1_gradient", CostRule(1)},
            {"inventory_sm_cost_2_gradient", CostRule(2)}};
}

void SpecialInventoryPanel::OfferFilters(FilterDrawerData& drawer) {
    FilterGroupData status{InventoryStrings::Status}, cost{InventoryStrings::Cost},
        attacks{InventoryStrings::AttackTypes};
    const std::string worn = InventoryStrings::Equipped, free = InventoryStrings::Unequipped;
    status.FilterItems = {
        Offer(Rule("Equipped", worn, worn, [](const Thing& move) { return move.IsWorn(); })),
        Offer(Rule("Unequipped", free, free, [](const Thing& move) { return !move.IsWorn(); }))};
    cost.FilterItems = {Offer(CostRule(1)), Offer(CostRule(2))};
    // Set before the tags are looked up, so status and cost are on offer even without a tags
    // manager.
    drawer.FilterData = {status, cost};
    const auto* const tags = GameUIManager::ManagerOfType<platform::TagsManager>();
    if (!tags) return;
    for (const auto& tag : tags->TagMap().Entities()) {
        // Only tags whose category carries the "attackType" metadata become filters; tags without
        // a category are skipped.
        if (!tag->Category || std::ranges::count(tag->Category->metadata(), "attackType") == 0) {
            continue;
        }
        // The ID is copied into the filter, which is used after this loop has ended. These filters
        // form a group of their own, "tag", apart from "rule".
        attacks.FilterItems.push_back(Offer({tag->ID(), tag->Name(), tag->Name(),
                                             [id = tag->ID()](const Thing& move) {
                                                 return std::ranges::count(
                                                            move.Now->Template->u_i_tags(), id) > 0;
                                             },
                                             "tag"}));
    }
    drawer.TagDataSections = {attacks};
}

void SpecialInventoryPanel::ShowOverflow(InventoryFooter& footer, int count) {
    ShowCapacity(footer, count, 500, InventoryStrings::SpecialMoves,
                 InventoryStrings::SpecialOverflowWarning, InventoryStrings::SpecialOverflowMax);
}

void SpecialInventoryPanel::Bind() {
    InventoryPanel::Bind();
    MustQFromInstance<StandardButton>(*this, "special-inventory-panel__salvage-button")
        .SetUp(
            StandardButtonStyle::Secondary, InventoryStrings::Salvage,
            [this] {
                // Looks the move up by ID at the time of the press, because the list may have
                // changed since it was shown. If the move is gone, nothing happens.
                const auto move = std::ranges::find(Things(), _shown, IdOf);
                if (move != Things().end()) OpenDrawer(*move);
            },
            StandardButtonSize::Medium);
}

// A press always shows the move's details, but reaches the base class only while the player is
// choosing cards.
void SpecialInventoryPanel::Press(const InventoryCardData& card) {
    ShowMove(card.Thing);
    if (PanelData().IsChoosing()) InventoryPanel::Press(card);
}

void SpecialInventoryPanel::OnListed() {
    // Searches all things and not just the cards, so a move stays on show for as long as it is in
    // Things(). Showing it again refreshes its details and marks its card in the new list.
    const auto shown = std::ranges::find(Things(), _shown, IdOf);
    if (shown != Things().end()) {
        ShowMove(*shown);
    } else if (!Cards().empty()) {
        // The move on show is gone, or there was none yet, so the first card takes its place.
        ShowMove(Cards().front()->Thing);
    }
    SetVisible(Q("", "super-panel__one"), !Things().empty());
}

void SpecialInventoryPanel::ShowMove(const Thing& move) {
    _shown = move.Unit.ModelId;
    // Visits every card, so the previous one loses its mark in the same pass.
    for (const auto& card : Cards()) card->SetIsItemSelected(IdOf(card->Thing) == _shown);
    MustQ<SpecialMoveDetailsPanel>(*this).SetData(move.Gear);
    Element& facts = MustQ(*this, "special-inventory-panel__special-moves-details-panel");
    // Removes the facts of the previous move, which would otherwise pile up with each press.
    facts.Clear();
    const auto description = std::make_shared<toolkit::Label>(move.Now->Presentable.Description);
    for (const char* const name : {"trov-paragraph-sm", "quiet", "super-panel__text"}) {
        description->AddClass(name);
    }
    facts.Add(description);
    const auto wearer = move.Wearer();
    // The effects and the hero are added only for an equipped move, so a free one shows just its
    // description.
    if (!wearer) return;
    AddInstance<SpecialEffectComponent>(facts).SetEffectData(*move.Gear);
    AddInstance<EquippedBy>(facts).SetData(*wearer);
}

}  // namespace ui
