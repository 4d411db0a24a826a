/*
 * Lets the player pick a hero of the team, choose quantities of revive, heal or boost items, and
 * use them in one request. Selecting a hero subscribes to its health, which decides the filter;
 * the filter decides which items ShowItems puts in the grid. Each change of quantity goes through
 * OnQuantityChanged, which writes the expected healing to the hero and publishes whether that
 * fills its health. ClearPending resets these choices whenever the hero or the list changes. Bind
 * reads the team that OnInit has put in the screen's data.
 */
#include "screens/fightsetup/FighterSelectConsumablesScreen.h"

#include <google/protobuf/struct.pb.h>

#include <algorithm>

#include "base/Operators.h"
#include "modes/fighting/FightingManager.h"
#include "modes/fighting/FightingUseUtils.h"
#include "screens/fightsetup/FighterLists.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/Text.h"
#include "ui/core/utils/RosterUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using modes::CharacterWithHealth, modes::CharacterWithHealthPtr;

namespace {

constexpr const char *Revives = "fighter-select-consumables-screen__revive",
                     *Heals = "fighter-select-consumables-screen__heal",
                     *Boosts = "fighter-select-consumables-screen__boost",
                     *Use = "fighter-select-consumables-screen__use";

// Boosts are recognized by the start of their ID. ShowItems tests for the same prefix, so the two
// have to change together.
bool IsOffered(const economy::InventoryItemState& item) {
    return modes::FightingUseUtils::IsHealOrReviveItem(&item) ||
           item.ID().starts_with("consumable/boost");
}

bool IsDead(const CharacterWithHealth& hero) {
    return CharacterWithHealth::IsDead(hero.NormalizedHealth());
}

}  // namespace

void FighterSelectConsumablesScreen::OnInit() {
    FighterSelectConsumablesScreenData& data = *Data();
    const auto* const fighting = GameUIManager::ManagerOfType<modes::FightingManager>();
    // A team that is already in the data takes precedence over the mission's encounter team.
    if (!data.TeamFighters && fighting && data.Mission) {
        const auto team = fighting->GetFightEncounterTeam(data.Mission);
        if (team.empty()) {
            throw base::InvalidOperationError("No team characters found for mission " +
                                              data.Mission->ID());
        }
        data.TeamFighters = std::make_shared<FighterListData>(
            FighterListData::Characters(team.begin(), team.end()), "hero-card--medium");
    }
    // Without a mission or a fighting manager, a list of free slots stands in, so the other
    // methods can use TeamFighters without a null check.
    if (!data.TeamFighters) data.TeamFighters = std::make_shared<FighterListData>();
    MustQFromInstance<FighterListVertical>(*this, "fighter-select-consumables-screen__home-team")
        .SetupForScreenInit(data.TeamFighters, [this](int index, const auto&) { Select(index); });
    MustQFromInstance<InventoryItemUseGrid>(*this,
                                            "fighter-select-consumables-screen__inventory-grid")
        .SetDataSource(_grid);
}

void FighterSelectConsumablesScreen::Bind() {
    DialogWithCloseTemplate::Bind();
    const auto filter = [this](const char* name, const char* label, Filter filter) {
        Button(name).SetUp(StandardButtonStyle::Tertiary, Text{label},
                           [this, filter] { SetFilter(filter); });
    };
    filter(Revives, "ID_SCREENS_FIGHTERSELECT_BASE_REVIVE", Filter::Revives);
    filter(Heals, "ID_SCREENS_FIGHTERSELECT_BASE_HEAL", Filter::Heals);
    filter(Boosts, "ID_SCREENS_INVENTORY_BASE_ITEM_BOOSTS", Filter::Boosts);
    Button(Use).SetUp(
        StandardButtonStyle::Primary, Text{"ID_COMMON_BUTTONS_BASE_USE"},
        [this] { return UseThem(); }, StandardButtonSize::Medium);

    // Begin with a knocked-out hero, or else with the strongest.
    const HeroCards& team = Data()->TeamFighters->Fighters();
    // False sorts before true, so the smallest tuple belongs to an available hero, then to a dead
    // one, then to the one with the highest power. A dead hero with power 300 gives (false, false,
    // -300) and comes before a living one with 900, which gives (false, true, -900).
    const auto first = std::ranges::min_element(team, {}, [](const HeroCardDataPtr& card) {
        const bool canGetSomething =
            card->Character() && !RosterUtils::IsKillswitched(card->Character());
        return std::tuple(!canGetSomething, !card->IsDead(), -card->PowerIndex());
    });
    if (first != team.end()) Select(static_cast<int>(first - team.begin()));
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::InventoryItemsConnector.SelectEntities)
                 .Subscribe([this](const std::vector<ItemPtr>& items) { FollowItems(items); }));
}

void FighterSelectConsumablesScreen::FollowItems(const std::vector<ItemPtr>& items) {
    _inventory.clear();
    std::vector<base::Observable<bool>> areThere;
    for (const ItemPtr& item : items) {
        if (!IsOffered(*item)) continue;
        _inventory.push_back(item);
        // Going from 3 items to 2 still yields true and is filtered out below, while going from 1
        // to 0 flips the value and rebuilds the list. Rebuilding on each change would also wipe
        // the player's choices, since ShowItems clears them.
        areThere.push_back(
            item->Changed().Select([](const ItemPtr& now) { return now->Quantity() > 0; }));
    }
    // The cards update their quantities themselves. The list changes only when an item is used up
    // or becomes available.
    _stock =
        base::CombineLatest(areThere).DistinctUntilChanged().Subscribe([this] { ShowItems(); });
    // Combining no sources yields no value, so the empty list has to be shown directly.
    if (areThere.empty()) ShowItems();
}

StandardButton& FighterSelectConsumablesScreen::Button(const char* name) {
    return MustQFromInstance<StandardButton>(*this, name);
}

// Returns null for a free slot, for an index outside the team and for a hero that isn't a
// CharacterWithHealth, so callers have to check. A negative index becomes a huge unsigned one,
// which At rejects.
CharacterWithHealthPtr FighterSelectConsumablesScreen::SelectedCharacter() const {
    return std::dynamic_pointer_cast<const CharacterWithHealth>(
        Data()->TeamFighters->At(static_cast<size_t>(_selected)));
}

void FighterSelectConsumablesScreen::Select(int fighter) {
    const HeroCards& team = Data()->TeamFighters->Fighters();
    // Tapping a killswitched hero keeps the current selection and its choices.
    if (RosterUtils::IsKillswitched(team[fighter]->Character())) return;
    // This has to come before _selected changes: it recalculates the pending heal of the hero that
    // is still selected. Afterwards, the old hero would keep the heal that was planned for it.
    ClearPending();
    _selected = fighter;
    for (int i = 0; i < static_cast<int>(team.size()); ++i) {
        team[i]->SetIsItemSelected(i == fighter);
    }
    const auto hero = SelectedCharacter();
    // Health can change while the hero stays selected, for instance when a revive takes effect;
    // the filters then switch from revives to heals without a tap. For a free slot, the empty
    // subscription replaces the one to the previous hero.
    _health = hero ? hero->NormalizedHealthAsObservable().Subscribe([this](float) {
        UpdateFilters();
        OnQuantityChanged();  // updates how much healing is useful
    })
                   : base::Subscription();
}

void FighterSelectConsumablesScreen::UpdateFilters() {
    const auto hero = SelectedCharacter();
    if (!hero) return;
    const bool isDead = IsDead(*hero);
    Button(Revives).GetOrCreateData()->SetIsVisible(isDead);
    Button(Heals).GetOrCreateData()->SetIsVisible(!isDead);
    // Boosts stay open whatever the hero's health is. The other two filters follow it, because
    // only one of their buttons is visible at a time.
    if (_filter != Filter::Boosts) SetFilter(isDead ? Filter::Revives : Filter::Heals);
}

void FighterSelectConsumablesScreen::SetFilter(Filter filter) {
    // The exchange stores the new filter and returns the old one. Stopping when they are equal
    // matters because UpdateFilters calls this on changes of health, and ShowItems would discard
    // the chosen quantities each time.
    if (std::exchange(_filter, filter) == filter) return;
    for (const auto& [name, shown] :
         {std::pair(Revives, Filter::Revives), {Heals, Filter::Heals}, {Boosts, Filter::Boosts}}) {
        Button(name).GetOrCreateData()->SetStyle(filter == shown ? StandardButtonStyle::Secondary
                                                                 : StandardButtonStyle::Tertiary);
    }
    Data()->SetEmptyText(filter == Filter::Revives ? "ID_SCREENS_FIGHTERSELECT_BASE_NO_REVIVES"
                         : filter == Filter::Heals ? "ID_SCREENS_FIGHTERSELECT_BASE_NO_HEALS"
                                                   : "ID_SCREENS_FIGHTERSELECT_BASE_NO_BOOSTS");
    ShowItems();
}

void FighterSelectConsumablesScreen::ShowItems() {
    using namespace modes::FightingUseUtils;
    // The choices are reset while the grid still holds the old uses; they are replaced at the end
    // of this method.
    ClearPending();
    std::vector<ItemPtr> items;
    std::ranges::copy_if(_inventory, std::back_inserter(items), [this](const ItemPtr& item) {
        return item->Quantity() > 0 &&
               (_filter == Filter::Revives  ? IsReviveItem(item.get())
                : _filter == Filter::Heals  ? IsHealItem(item.get())
                : _filter == Filter::Boosts ? item->ID().starts_with("consumable/boost")
                                            : false);
    });
    // Items with the smallest heal amount come first, and the ID settles ties so that the order is
    // the same after each rebuild. Amounts of 50 for "b", 20 for "c" and 50 for "a" give c, a, b.
    std::ranges::sort(items, {}, [](const ItemPtr& item) {
        return std::pair(GetHealAmountFromItem(item.get(), nullptr).second, item->ID());
    });
    InventoryItemUses uses;
    for (const ItemPtr& item : items) {
        uses.push_back(std::make_shared<InventoryItemUseData>(item, _isFull));
        uses.back()->OnSelectedQuantityChanged = [this] { OnQuantityChanged(); };
    }
    SetVisible(Q("fighter-select-consumables-screen__inventory-grid-container"), !uses.empty());
    SetVisible(Q("fighter-select-consumables-screen__empty-container"), uses.empty());
    _grid->SetInventoryItems(std::move(uses));
}

void FighterSelectConsumablesScreen::OnQuantityChanged() {
    const auto hero = SelectedCharacter();
    if (!hero) return;
    float heal = 0;
    // The sum covers all items in the grid, so two uses that heal 30 and 20 give a pending heal of
    // 50.
    for (const auto& use : _grid->InventoryItems()) heal += use->HealAmount(*hero);
    hero->SetPendingHeal(heal);
    // The check includes the pending heal, so this can become true before anything is used. Under
    // the other filters it is false even for a hero at full health.
    _isFull.OnNext(_filter == Filter::Heals &&
                   CharacterWithHealth::IsAtFullHealth(hero->NormalizeHealthWithPendingHeal()));
}

void FighterSelectConsumablesScreen::ClearPending() {
    _use.Drop();  // a late answer must not clear new choices
    for (const auto& use : _grid->InventoryItems()) use->SetPendingQuantity(0);
    // One recalculation after the loop brings the hero's pending heal and _isFull in line with the
    // zeroed quantities.
    OnQuantityChanged();
}

base::Task<> FighterSelectConsumablesScreen::UseThem() {
    const auto hero = SelectedCharacter();
    if (!hero || !Data()->Mission) return {};
    const std::string& mission = Data()->Mission->ID();
    // All item messages share this context, so the whole request names the same hero and mission.
    const auto context = std::make_shared<google::protobuf::Struct>();
    (*context->mutable_fields())["cid"].set_string_value(hero->ID());
    (*context->mutable_fields())["mid"].set_string_value(mission);
    std::vector<TrovUseInventoryItemMessage> items;
    for (const auto& use : _grid->InventoryItems()) {
        if (use->PendingQuantity() == 0) continue;
        // The quantity is sent negated: choosing 2 of an item sends -2.
        items.emplace_back(use->Item->ID(), -use->PendingQuantity(), context);
    }
    if (items.empty()) {  // point out the items to choose from
        Element& choices = MustQ(*this, "fighter-select-consumables-screen__inventory-grid");
        _shake.Begin()->Insert(0, MarbolenTween::Shake(choices));
        return {};
    }
    // The choices stay visible until the answer arrives. Selecting another hero or rebuilding the
    // list before then drops _use through ClearPending.
    return GameUIManager::Ask(TrovMissionMultiUseInventoryItemMessage(mission, std::move(items)),
                              WhileLatest(*this, _use, [this] { ClearPending(); }));
}

}  // namespace ui
