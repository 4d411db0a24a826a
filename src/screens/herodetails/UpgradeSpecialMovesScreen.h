#pragma once

#include "ui/foundation/elements/WhileAlive.h"
#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

/// Tells what the hero's next level of a special move costs; nothing where the store doesn't sell
/// it.
void PriceOfNextLevel(const std::string& characterId, const std::string& specialMoveId,
                      std::function<void(const BrokerageCostData&)> tell);

class UpgradeSpecialMovesScreenData : public ScreenData {
public:
    /// The move as it is, with texts that tell what it will become.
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
