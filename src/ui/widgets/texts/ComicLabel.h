#pragma once

#include <string>

#include "ui/foundation/tween/StillElement.h"

namespace ui {

/// A caption in the style of a comic, in "label". Long texts get wider lines.
class ComicLabel final : public StillElement {
public:
    void SetText(const std::string& text);
    /// Moves the label.
    void SetOffset(float x, float y);
    void SetIsCentered(bool isCentered) { EnableClass("centered", isCentered); }
};

}  // namespace ui
