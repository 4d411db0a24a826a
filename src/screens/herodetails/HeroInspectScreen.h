#pragma once

#include "ui/core/utils/StagedScreen.h"

namespace ui {

struct HeroInspectScreenData : ScreenData {
    /// Without an ID, the screen shows the hero who is already on the stage.
    explicit HeroInspectScreenData(std::string heroId = {});

    const std::string HeroId;
};

/// Shows a hero alone and in full length. The player can turn the hero.
class HeroInspectScreen : public StagedScreen<HeroInspectScreenData> {
protected:
    void OnInit() override;
    Parts PartsIn() override;
};

}  // namespace ui
