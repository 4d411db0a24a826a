#pragma once

#include "ui/core/utils/StagedScreen.h"

namespace ui {

struct HeroInspectScreenData : ScreenData {
    /// Without an id it is the hero who stands on the stage already.
    explicit HeroInspectScreenData(std::string heroId = {});

    const std::string HeroId;
};

/// A hero alone, from head to foot, to be turned.
class HeroInspectScreen : public StagedScreen<HeroInspectScreenData> {
protected:
    void OnInit() override;
    Parts PartsIn() override;
};

}  // namespace ui
