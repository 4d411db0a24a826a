#pragma once

#include <string>

#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// What nobody in a comic says: the caption of its panel, in "label". A long text gets wider lines.
class ComicLabel final : public StillElement {
public:
    void SetText(const std::string& text);
    /// Moves the label.
    void SetOffset(float x, float y);
    void SetIsCentered(bool isCentered) { EnableClass("centered", isCentered); }
};

}  // namespace ui
