#pragma once

#include "screens/summon/GachaData.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class GachaSummaryLegend;

struct GachaSummaryScreenData : ScreenData {
    using SummonPtr = TrovSummonMessage::SummonPtr;

    GachaSummaryScreenData(GachaOpenDataPtr openData, SummonPtr summon);

    const GachaOpenDataPtr OpenData;
    const SummonPtr Summon;
    SummonUnderWayPtr UnderWay;  ///< null once the player has left the screen
};

/// Shows all heroes of a summon side by side in "heroes-list", and the progress toward the next
/// guarantee. From here the player goes back or summons again.
class GachaSummaryScreen : public Screen<GachaSummaryScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    void CreateLegendTiles();
    void GoBackToGachaScreen();

    std::vector<GachaSummaryLegend*> _tiles;
    Animation _animShowHide{*this};
};

}  // namespace ui
