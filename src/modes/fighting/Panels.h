#pragma once

#include "trov/assets/fighting/common/panels/panels.fwd.h"
#include "zek/assets/math/common/math.fwd.h"

namespace trov::assets::fighting::common::panels {

/// Returns the position of a text on its panel, including the panel's own offset.
zek::assets::math::common::Vector2 GetOffsetOf(const ComicStripPanel& panel,
                                               const ComicStripPanelText& text);

}  // namespace trov::assets::fighting::common::panels
