#pragma once

#include "ui/foundation/elements/WhileAlive.h"
#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

/// Passes the price of the hero's next level of a special move to `tell`. The price is empty if the
/// store doesn't sell that level.
void PriceOfNextLevel(const std::string& characterId, const std::string& specialMoveId,
                      std::function<void(const BrokerageCostData&)> tell);

class UpgradeSpecialMovesScreenData : public ScreenData {
public:
    /// Takes the move at its current level. The texts describe the next level.
    explicit UpgradeSpecialMovesScreenData(std::string characterId = {}, SpecialMovePtr move = {});

    const std::string CharacterID;
    const SpecialMovePtr SpecialMove;

    UI_PROP(std::string, TitleText)
    UI_PROP(toolkit::ItemsPtr, Rows)  ///< a `LevelRowData` for each level after the first
};

/// Asks whether to buy a special move's first or next level.
class UpgradeSpecialMovesScreen : public DialogWithCloseTemplate<UpgradeSpecialMovesScreenData> {
protected:
    bool OnDataSourceChanged(UpgradeSpecialMovesScreenData* data) override;

private:
    void ShowPrice(const BrokerageCostData& price);
    base::Task<> Confirm();

    LatestRequest _price;
};

}  // namespace ui
