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
    /// Who can get something; all heroes in the mission, if it isn't set.
    FighterListPtr TeamFighters;
    /// Shown where there is no item to choose.
    UI_PROP(std::string, EmptyText)
};

/// Between a mission's fights: heals, revives and boosts, of which the player gives some to one of
/// the heroes. The hero's bar shows what they would bring.
///
/// Its parts are the `FighterListVertical` of "fighter-select-consumables-screen__home-team", the
/// `InventoryItemUseGrid` of "fighter-select-consumables-screen__inventory-grid" in
/// "fighter-select-consumables-screen__inventory-grid-container", for which
/// "fighter-select-consumables-screen__empty-container" stands where there are none, and the
/// buttons in "fighter-select-consumables-screen__revive", "…__heal", "…__boost" and "…__use".
class FighterSelectConsumablesScreen
    : public DialogWithCloseTemplate<FighterSelectConsumablesScreenData> {
protected:
    void OnInit() override;
    void Bind() override;
    void OnDetach() override { ClearPending(); }

private:
    using ItemPtr = InventoryItemUseData::ItemPtr;
    enum class Filter { None, Revives, Heals, Boosts };

    /// Null for none.
    modes::CharacterWithHealthPtr SelectedCharacter() const;
    void Select(int fighter);
    /// Who is knocked out needs a revive, the others may be healed.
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
    std::vector<ItemPtr> _inventory;  ///< what may help, also what has been used up
    const std::shared_ptr<InventoryItemUseGridData> _grid =
        std::make_shared<InventoryItemUseGridData>();
    const base::BehaviorSubject<bool> _isFull;  ///< more healing would be lost
    base::Subscription _health, _stock;
    LatestRequest _use;
    Animation _shake{*this};
};

}  // namespace ui
