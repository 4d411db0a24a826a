#pragma once

#include <string>
#include <vector>

#include "base/Fields.h"

namespace ui {

/// The scaling of a panel, and the screens that it applies to.
struct PanelValues {
    int ReferenceResolutionWidth = 825, ReferenceResolutionHeight = 375;
    float MatchModeRatio = 0;
    std::vector<std::string> ApplicableScreens;
    FIELDS(PanelValues, ReferenceResolutionWidth, ReferenceResolutionHeight, MatchModeRatio,
           ApplicableScreens)
};

}  // namespace ui
