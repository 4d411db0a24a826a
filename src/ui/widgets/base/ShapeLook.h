#pragma once

#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "toolkit/core/DrawContext.h"
#include "ui/core/utils/LinearGradientElement.h"

namespace ui {

enum class OverlayMappingMode : int32_t { Stretch, PreserveScaleTile, TileX };
ENUM_NAMES(OverlayMappingMode, Stretch, PreserveScaleTile, TileX)

/// The hand-drawn quadrilateral that is used throughout the interface: a rectangle with inset
/// corners, with a fill, an image, strokes and halftone dots. Style sheets can give it to any
/// element:
///
///     .panel { background-shape: comic; --shape-offset-top-left: 5 1.5; --shape-fill-color: … }
///
/// All properties are listed in `ReadStyle`.
struct ShapeLook {
    using Color = toolkit::Color;
    using Vector2 = toolkit::Vector2;

    // How far each corner is moved inward, horizontally and vertically.
    Vector2 topLeftOffset, topRightOffset, bottomRightOffset, bottomLeftOffset;
    /// How far the shape leans to the right, as a fraction of its height.
    float Lean = 0;

    bool HasFill = true;
    Color fillColor = Color::White;
    bool _useGradient = false;  ///< instead of the fill
    Color _gradientTopColor{1, 0, 0, 1}, _gradientBottomColor{0, 0, 1, 1};
    bool _useMiddleGradientStop = false;
    Color _gradientMiddleColor = Color::White;
    float gradientMiddleLocation = 0.5f;
    GradientDirection gradientDirection = GradientDirection::Vertical;
    /// The fraction of the gradient that is visible, from its start.
    float gradientRevealFraction = 1;

    bool HasOverlay = true;
    Color overlayColor = Color::White;
    float overlayOpacity = 1;
    OverlayMappingMode overlayMappingMode = OverlayMappingMode::Stretch;
    float overlayPixelsPerRepeat = 128;
    Vector2 overlayUVOffset;  ///< in multiples of the image's size

    bool HasStroke = false;
    float lineWidth = 0;
    Color strokeColor = Color::White;
    bool DoCloseTopLine = true;
    bool useDashedStroke = false;
    std::vector<float> dashPattern{8, 8};  ///< the length of a dash and of the gap after it
    float dashOffset = 0;

    bool HasInnerStroke = false;
    float InnerStrokeOffset = 0, InnerStrokeWidth = 2;
    Color InnerStrokeColor{1, 0, 0, 1};

    // The outline around the shape, and the shadow below it.
    float OutlineWidth = 0, ShadowDepth = 0;
    Color OutlineColor = Color::Black, ShadowColor = Color::Black;
    // The bright line along the top, which fades into the end color down the sides.
    float EdgeWidth = 0;
    Color EdgeColor = Color::White, EdgeEndColor{1, 1, 1, 0};
    // Halftone dots that grow toward the lower right. `DotsFrom` is the fraction of the way at
    // which they start.
    Color DotsColor = Color::Clear;
    float DotsPitch = 4.2f, DotsFrom = 0.45f;

    /// Reads all properties that the element's style sheets set.
    void ReadStyle(const toolkit::Element& element);
    /// Paints the shape with its top left corner at the origin, and returns its outline.
    toolkit::Path Paint(toolkit::DrawContext& context, Vector2 size,
                        const toolkit::ImagePtr& overlay) const;

    /// Parses "x y". Parts that aren't numbers count as 0.
    static Vector2 ParseOffsetString(std::string_view text);

private:
    /// Returns the corners clockwise, starting at the top left.
    std::array<Vector2, 4> Corners(Vector2 size) const;
    Color SampleGradientRamp(float at) const;
    toolkit::GradientFill Gradient(const std::array<Vector2, 4>& corners) const;
    toolkit::PictureFill Overlay(toolkit::ImagePtr picture, Vector2 size) const;
    void PaintDots(toolkit::Painter& painter, const toolkit::Path& inside, Vector2 size) const;
    void PaintEdges(toolkit::Painter& painter, const std::array<Vector2, 4>& corners) const;
    void PaintDashes(toolkit::Painter& painter, const std::array<Vector2, 4>& corners) const;
};

/// Registers `background-shape: comic` for style sheets.
void RegisterComicShape();

}  // namespace ui
