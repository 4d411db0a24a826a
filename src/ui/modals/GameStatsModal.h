#pragma once

#include "ui/modals/ModalBase.h"
#include "ui/widgets/stats/StatsBlock.h"

namespace ui {

struct GameStatsModalScreenData : ModalBaseScreenData {
    explicit GameStatsModalScreenData(StatsLines stats = {});
    StatsLines StatsData;
};

/// Shows the statistics of a fight in a `StatsBlock`.
class GameStatsModal : public ModalBase {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<GameStatsModalScreenData>(); }

protected:
    void OnInit() override;
};

}  // namespace ui
