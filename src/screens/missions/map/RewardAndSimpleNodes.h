#pragma once

#include "screens/missions/map/GridNodeBase.h"

namespace ui {

/// A node whose document draws all that there is to see: where a mission begins, and a choice.
class SimpleGridNode : public GridNodeBase<GridNodeContentElement> {
protected:
    void ShowNode(GridNodeContentElement& data, const GridNodeElementData& node) override;
};

}  // namespace ui
