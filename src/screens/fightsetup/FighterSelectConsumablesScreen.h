#pragma once

#include "missions/state/MissionWithState.h"
#include "screens/fightsetup/FighterListData.h"
#include "screens/fightsetup/InventoryItemUse.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

class StandardButton;

class FighterSelectConsumablesScreenData : public ScreenData {
public:
    explicit FighterSelectConsumablesScreenData(missions::MissionPtr mission = nullptr)
        : Mission(std::move(mission)) {}

    const missions::MissionPtr Mission;
    /// The heroes on whom items can be used. If null, all heroes in the mission.
    FighterListPtr TeamFighters;
    /// Shown if there is no item to choose.
    UI_PROP(std::string, EmptyText)
};

/// Lets the player heal, revive and boost heroes between a mission's fights, one hero at a time.
/// The hero's health bar previews the effect of the chosen items.
///
/// Its document contains the `FighterListVertical` in
/// "fighter-select-consumables-screen__home-team"; the `InventoryItemUseGrid` in
/// "fighter-select-consumables-screen__inventory-grid", inside
/// "fighter-select-consumables-screen__inventory-grid-container";
/// "fighter-select-consumables-screen__empty-container", which replaces that if there are no items;
/// and the buttons in "fighter-select-consumables-screen__revive", "…__heal", "…__boost" and
/// "…__use".
class FighterSelectConsumablesScreen
    : public DialogWithCloseTemplate<FighterSelectConsumablesScreenData> {
protected:
    void OnInit() override;
    void Bind() override;
    void OnDetach() override { ClearPending(); }

private:
    using ItemPtr = InventoryItemUseData::ItemPtr;
    enum class Filter { None, Revives, Heals, Boosts };

    /// Returns null if no hero is selected.
    modes::CharacterWithHealthPtr SelectedCharacter() const;
    void Select(int fighter);
    /// Offers revives if the selected hero is knocked out, and heals otherwise.
    void UpdateFilters();
    void SetFilter(Filter filter);
    void FollowItems(const std::vector<ItemPtr>& items);
    void ShowItems();
    void OnQuantityChanged();
    void ClearPending();
    base::Task<> UseThem();
    StandardButton& Button(const char* name);

    int _selected = -1;
    Filter _filter = Filter::None;
    std::vector<ItemPtr> _inventory;  ///< all items that can be used here, including those used up
    const std::shared_ptr<InventoryItemUseGridData> _grid =
        std::make_shared<InventoryItemUseGridData>();
    const base::BehaviorSubject<bool> _isFull;  ///< true if more healing would be wasted
    base::Subscription _health, _stock;
    LatestRequest _use;
    Animation _shake{*this};
};

}  // namespace ui
