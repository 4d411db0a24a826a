#pragma once

#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/ShapeLook.h"

namespace ui {

/// The hand-drawn quadrilateral as an element, for shapes that code changes or animates. Setters
/// repaint the element; changes to the fields appear with the next repaint. Values from style
/// sheets persist after their rule no longer applies.
class TrovShape : public VisualElementWithSubscriptions, public ShapeLook {
public:
    /// A color, or its text in the form "#RRGGBB" or "RRGGBBAA".
    struct AnyColor {
        toolkit::Color Value;
        AnyColor(toolkit::Color color) : Value(color) {}
        AnyColor(std::string_view hex) : Value(TrovUtils::HexToColor(hex)) {}
        AnyColor(const char* hex) : AnyColor(std::string_view(hex)) {}
    };
    using Vector2 = toolkit::Vector2;

    // The image drawn over the fill is the first of these that exists.
    toolkit::ImagePtr overlaySprite, overlayTexture;
    bool useBackgroundImageAsOverlay = true;

    TrovShape();

    /// The maximum random distance by which corners are moved, in whole units.
    struct Randomness {
        Vector2 Top, Bottom;
    };
    void SetCornerOffsets(Vector2 topLeft, Vector2 topRight, Vector2 bottomRight,
                          Vector2 bottomLeft, std::optional<Randomness> randomness = {});
    void SetCornerOffsetTopLeft(Vector2 offset) { Put(topLeftOffset, offset); }
    void SetCornerOffsetTopRight(Vector2 offset) { Put(topRightOffset, offset); }
    void SetCornerOffsetBottomLeft(Vector2 offset) { Put(bottomLeftOffset, offset); }
    void SetCornerOffsetBottomRight(Vector2 offset) { Put(bottomRightOffset, offset); }

    void SetHasFill(bool has) { Put(HasFill, has); }
    void SetFillColor(AnyColor color) { Put(fillColor, color.Value); }
    void SetGradientFill(AnyColor top, AnyColor bottom);
    void SetGradientFill(AnyColor top, AnyColor middle, AnyColor bottom, float location = 0.5f);
    void SetMiddleGradientStop(bool enabled, AnyColor color, float location);
    void SetMiddleGradientStopEnabled(bool enabled) { Put(_useMiddleGradientStop, enabled); }
    void SetGradientMiddleLocation(float location) { PutShare(gradientMiddleLocation, location); }
    void SetHasGradient(bool has) { Put(_useGradient, has); }
    void SetGradientDirection(GradientDirection direction) { Put(gradientDirection, direction); }
    void SetGradientRevealFraction(float share) { PutShare(gradientRevealFraction, share); }

    void FormatStroke(float width, AnyColor color);
    void SetHasStroke(bool has) { Put(HasStroke, has); }
    void SetStrokeWidth(float width) { Put(lineWidth, width); }
    void SetStrokeColor(AnyColor color) { Put(strokeColor, color.Value); }
    void SetDashedStroke(bool dashed, std::optional<std::vector<float>> pattern = {},
                         float offset = 0);
    void FormatInnerStroke(float width, float offset, AnyColor color);
    void SetHasInnerStroke(bool has) { Put(HasInnerStroke, has); }
    void SetInnerStrokeOffset(float offset) { Put(InnerStrokeOffset, offset); }
    void SetInnerStrokeWidth(float width) { Put(InnerStrokeWidth, width); }
    void SetInnerStrokeColor(AnyColor color) { Put(InnerStrokeColor, color.Value); }
    void SetCloseTopLine(bool close) { Put(DoCloseTopLine, close); }

    void SetHasOverlay(bool has) { Put(HasOverlay, has); }
    // With `enable`, the overlay is switched on if there is such an image, and off if not.
    void SetOverlaySprite(toolkit::ImagePtr sprite, bool enable = true);
    void SetOverlayTexture(toolkit::ImagePtr texture, bool enable = true);
    void SetUseBackgroundImageAsOverlay(bool use, bool enable = true);
    void SetOverlayColor(AnyColor color) { Put(overlayColor, color.Value); }
    void SetOverlayOpacity(float opacity) { PutShare(overlayOpacity, opacity); }
    void SetOverlayMappingMode(OverlayMappingMode mode) { Put(overlayMappingMode, mode); }
    void SetOverlayPixelsPerRepeat(float pixels);
    void SetOverlayUVOffset(Vector2 offset) { Put(overlayUVOffset, offset); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Draw(toolkit::DrawContext& context) override;

    template <class T>
    void Put(T& field, T value) {
        field = std::move(value);
        Repaint();
    }

private:
    void PutShare(float& field, float value) { Put(field, std::clamp(value, 0.f, 1.f)); }
    /// Remembers the background image, and keeps the previous one while the element has none.
    void CaptureBackgroundImageForOverlay();
    toolkit::ImagePtr GetOverlayTexture();

    toolkit::ImagePtr _background;
};

}  // namespace ui
