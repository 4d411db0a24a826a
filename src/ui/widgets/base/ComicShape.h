#pragma once

#include "ui/widgets/base/TrovShape.h"

namespace ui {

/// Draws two quadrilaterals on top of each other. Where the corners of the upper one are further
/// inset, the lower one is visible as an uneven rim.
class ComicShape : public TrovShape {
public:
    ComicShape();

    void SetFillOffsetTopLeft(Vector2 offset) { SetCornerOffsetTopLeft(offset); }
    void SetFillOffsetTopRight(Vector2 offset) { SetCornerOffsetTopRight(offset); }
    void SetFillOffsetBottomLeft(Vector2 offset) { SetCornerOffsetBottomLeft(offset); }
    void SetFillOffsetBottomRight(Vector2 offset) { SetCornerOffsetBottomRight(offset); }
    void SetBackgroundOffsetTopLeft(Vector2 offset) { Put(_rim.topLeftOffset, offset); }
    void SetBackgroundOffsetTopRight(Vector2 offset) { Put(_rim.topRightOffset, offset); }
    void SetBackgroundOffsetBottomLeft(Vector2 offset) { Put(_rim.bottomLeftOffset, offset); }
    void SetBackgroundOffsetBottomRight(Vector2 offset) { Put(_rim.bottomRightOffset, offset); }
    void SetBackgroundColor(AnyColor color) { Put(_rim.fillColor, color.Value); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Draw(toolkit::DrawContext& context) override;

private:
    void ReadQuadStyle();

    ShapeLook _rim;
};

}  // namespace ui
