#pragma once

#include <string_view>
#include <vector>

#include "base/Fields.h"
#include "toolkit/core/DrawContext.h"
#include "ui/core/utils/LinearGradientElement.h"

namespace ui {

enum class OverlayMappingMode : int32_t { Stretch, PreserveScaleTile, TileX };
ENUM_NAMES(OverlayMappingMode, Stretch, PreserveScaleTile, TileX)

/// The hand-drawn quadrilateral that the interface is made of: a rectangle whose corners are pulled
/// in, with fill, picture, strokes and halftone dots. Style sheets give it to any element:
///
///     .panel { background-shape: comic; --shape-offset-top-left: 5 1.5; --shape-fill-color: … }
///
/// `ReadStyle` has the list of these properties.
struct ShapeLook {
    using Color = toolkit::Color;
    using Vector2 = toolkit::Vector2;

    // How far the corners stand inside the rectangle; the top ones move down, the others up.
    Vector2 topLeftOffset, topRightOffset, bottomRightOffset, bottomLeftOffset;
    /// How far the shape leans to the right, as a share of its height.
    float Lean = 0;

    bool HasFill = true;
    Color fillColor = Color::White;
    bool _useGradient = false;  ///< instead of the fill
    Color _gradientTopColor{1, 0, 0, 1}, _gradientBottomColor{0, 0, 1, 1};
    bool _useMiddleGradientStop = false;
    Color _gradientMiddleColor = Color::White;
    float gradientMiddleLocation = 0.5f;
    GradientDirection gradientDirection = GradientDirection::Vertical;
    /// How much of the gradient the shape shows, from its start on.
    float gradientRevealFraction = 1;

    bool HasOverlay = true;
    Color overlayColor = Color::White;
    float overlayOpacity = 1;
    OverlayMappingMode overlayMappingMode = OverlayMappingMode::Stretch;
    float overlayPixelsPerRepeat = 128;
    Vector2 overlayUVOffset;  ///< in pictures

    bool HasStroke = false;
    float lineWidth = 0;
    Color strokeColor = Color::White;
    bool DoCloseTopLine = true;
    bool useDashedStroke = false;
    std::vector<float> dashPattern{8, 8};  ///< a dash and a gap
    float dashOffset = 0;

    bool HasInnerStroke = false;
    float InnerStrokeOffset = 0, InnerStrokeWidth = 2;
    Color InnerStrokeColor{1, 0, 0, 1};

    // The ink around it, and below that its shadow.
    float OutlineWidth = 0, ShadowDepth = 0;
    Color OutlineColor = Color::Black, ShadowColor = Color::Black;
    // The bright line along the top, which goes over into the other colour down the sides.
    float EdgeWidth = 0;
    Color EdgeColor = Color::White, EdgeEndColor{1, 1, 1, 0};
    // Halftone dots that grow towards the lower right, from a share of the way on.
    Color DotsColor = Color::Clear;
    float DotsPitch = 4.2f, DotsFrom = 0.45f;

    /// Takes over what the element's style sheets say.
    void ReadStyle(const toolkit::Element& element);
    /// Paints it with its top left corner at the origin, and returns its outline.
    toolkit::Path Paint(toolkit::DrawContext& context, Vector2 size,
                        const toolkit::ImagePtr& overlay) const;

    /// "x y"; what is no number is 0.
    static Vector2 ParseOffsetString(std::string_view text);

private:
    /// From the top left one clockwise.
    std::array<Vector2, 4> Corners(Vector2 size) const;
    Color SampleGradientRamp(float at) const;
    toolkit::GradientFill Gradient(const std::array<Vector2, 4>& corners) const;
    toolkit::PictureFill Overlay(toolkit::ImagePtr picture, Vector2 size) const;
    void PaintDots(toolkit::Painter& painter, const toolkit::Path& inside, Vector2 size) const;
    void PaintEdges(toolkit::Painter& painter, const std::array<Vector2, 4>& corners) const;
    void PaintDashes(toolkit::Painter& painter, const std::array<Vector2, 4>& corners) const;
};

/// Lets style sheets say `background-shape: comic`.
void RegisterComicShape();

}  // namespace ui
