/*
 * Places a text by adding its offset to that of its panel, axis by axis: (10, 20) and (3, 4) give
 * (13, 24).
 */
#include "modes/fighting/Panels.h"

#include "trov/assets/fighting/common/panels/panels.pb.h"

namespace trov::assets::fighting::common::panels {

zek::assets::math::common::Vector2 GetOffsetOf(const ComicStripPanel& panel,
                                               const ComicStripPanelText& text) {
    zek::assets::math::common::Vector2 offset;
    offset.set_x(panel.offset().x() + text.offset().x());
    offset.set_y(panel.offset().y() + text.offset().y());
    return offset;
}

}  // namespace trov::assets::fighting::common::panels
