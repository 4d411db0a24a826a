#pragma once

#include <string>
#include <vector>

#include "base/Fields.h"

namespace ui {

/// How a panel is scaled, and for which screens.
struct PanelValues {
    int ReferenceResolutionWidth = 825, ReferenceResolutionHeight = 375;
    float MatchModeRatio = 0;
    std::vector<std::string> ApplicableScreens;
    FIELDS(PanelValues, ReferenceResolutionWidth, ReferenceResolutionHeight, MatchModeRatio,
           ApplicableScreens)
};

}  // namespace ui
