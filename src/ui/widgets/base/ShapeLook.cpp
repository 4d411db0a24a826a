/*
 * Reads a four-cornered shape from custom style properties and paints it in layers. `ReadStyle`
 * fills the fields, `Corners` computes the four points from the size, and `Paint` draws from the
 * shadow at the bottom to the strokes on top. A `Quad` lists its corners clockwise from the top
 * left, and the helpers here depend on that order. The painter keeps its path, colors and
 * gradients between calls, so each step must set what it needs and reset what would leak into the
 * next one.
 */
#include "ui/widgets/base/ShapeLook.h"

#include <algorithm>

#include "base/Text.h"

namespace ui {

using toolkit::Color;
using toolkit::Path;
using toolkit::PathStep;
using toolkit::Vector2;
using Quad = std::array<Vector2, 4>;

namespace {

Path Outline(const Quad& corners) {
    Path path;
    // All corners are added as lines first. The first step then becomes the move that a path has
    // to begin with.
    for (const Vector2& corner : corners) path.push_back({PathStep::Line, corner});
    path.front().What = PathStep::Move;
    path.push_back({PathStep::Close, {}});
    return path;
}

void Trace(toolkit::Painter& painter, const Quad& corners, bool closed = true) {
    painter.BeginPath();
    // Start at the top right, so that closing the path adds the top line.
    painter.MoveTo(corners[1]);
    for (const int i : {2, 3, 0}) painter.LineTo(corners[i]);
    if (closed) painter.ClosePath();
}

/// Moves each corner inward by the same distance on both axes.
Quad Inset(Quad corners, float by) {
    // With `by` = 2, a 100 x 50 rectangle gets the corners (2, 2), (98, 2), (98, 48) and (2, 48).
    // A negative value moves them outward, which `Paint` uses for the ink.
    corners[0] = corners[0] + Vector2{by, by};
    corners[1] = corners[1] + Vector2{-by, by};
    corners[2] = corners[2] + Vector2{-by, -by};
    corners[3] = corners[3] + Vector2{by, -by};
    return corners;
}

toolkit::Gradient Between(const Color& from, const Color& to) { return {{{from, 0}, {to, 1}}, {}}; }

// Ignores case. An unknown name leaves the value as it was.
template <class T>
void NameToValue(const std::string& name, T& value) {
    for (const auto& known : EnumNamesOf(T{})) {
        if (base::EqualsIgnoreCase(name, known.Name)) value = static_cast<T>(known.Value);
    }
}

}  // namespace

// "4 -2" gives (4, -2) and "4" gives (4, 0). A part that is missing or isn't a number counts as 0.
Vector2 ShapeLook::ParseOffsetString(std::string_view text) {
    const auto parts = base::Split(text, ' ');
    const auto number = [&](size_t i) {
        return i < parts.size() ? base::ParseNumber<float>(base::Trim(parts[i])).value_or(0) : 0;
    };
    return {number(0), number(1)};
}

void ShapeLook::ReadStyle(const toolkit::Element& element) {
    // Calls `apply` with the value of the property if a style sheet sets it.
    const auto read = [&]<class T>(const char* name, std::type_identity<T>, auto apply) {
        if (const std::optional<T> value = element.CustomStyle<T>(name)) apply(*value);
    };
    const std::type_identity<std::string> text;
    const std::type_identity<float> number;
    const std::type_identity<Color> color;
    const auto set = [](auto& field) { return [&field](const auto& value) { field = value; }; };
    const auto offset = [](Vector2& field) {
        return [&field](const std::string& value) { field = ParseOffsetString(value); };
    };
    const auto share = [](float& field) {
        return [&field](float value) { field = std::clamp(value, 0.f, 1.f); };
    };

    read("--shape-offset-top-left", text, offset(topLeftOffset));
    read("--shape-offset-top-right", text, offset(topRightOffset));
    read("--shape-offset-bottom-left", text, offset(bottomLeftOffset));
    read("--shape-offset-bottom-right", text, offset(bottomRightOffset));
    read("--shape-lean", number, set(Lean));

    const auto fillType = element.CustomStyle<std::string>("--shape-fill-type");
    // "solid" and "gradient" exclude each other, and any other value turns both off. Without the
    // property, both flags keep their values.
    if (fillType) {
        HasFill = *fillType == "solid";
        _useGradient = *fillType == "gradient";
    }
    if (!fillType || *fillType == "solid") read("--shape-fill-color", color, set(fillColor));
    const auto top = element.CustomStyle<Color>("--shape-gradient-top-color");
    const auto bottom = element.CustomStyle<Color>("--shape-gradient-bottom-color");
    // Both ends are needed. If one is missing, the previous pair of colors stays.
    if (top && bottom && fillType == "gradient") {
        _useGradient = true;
        _gradientTopColor = *top;
        _gradientBottomColor = *bottom;
    }
    // Setting a middle color also turns the middle stop on. "--shape-use-middle-stop" is read
    // later, so that it can turn the stop off again.
    read("--shape-gradient-middle-color", color, [&](const Color& value) {
        _useMiddleGradientStop = true;
        _gradientMiddleColor = value;
        gradientMiddleLocation = std::clamp(gradientMiddleLocation, 0.f, 1.f);
    });
    read("--shape-gradient-middle-location", number, share(gradientMiddleLocation));
    read("--shape-use-middle-stop", number, [&](float on) { _useMiddleGradientStop = on > 0; });
    read("--shape-gradient-direction", text,
         [&](const std::string& name) { NameToValue(name, gradientDirection); });

    read("--shape-outer-stroke-color", color, set(strokeColor));
    // The width also acts as the switch: 0 turns the stroke off, even if a color is set.
    read("--shape-outer-stroke-width", number, [&](float width) {
        HasStroke = width > 0;
        lineWidth = width;
    });
    read("--shape-inner-stroke-color", color, set(InnerStrokeColor));
    read("--shape-inner-stroke-width", number, [&](float width) {
        HasInnerStroke = width > 0;
        InnerStrokeWidth = width;
    });
    read("--shape-inner-stroke-offset", number, set(InnerStrokeOffset));

    read("--shape-overlay-enabled", number, [&](float on) { HasOverlay = on > 0; });
    read("--shape-overlay-color", color, set(overlayColor));
    read("--shape-overlay-opacity", number, share(overlayOpacity));
    read("--shape-overlay-pixels-per-repeat", number,
         [&](float pixels) { overlayPixelsPerRepeat = std::max(1.f, pixels); });
    read("--shape-overlay-mapping-mode", text,
         [&](const std::string& name) { NameToValue(name, overlayMappingMode); });
    read("--shape-overlay-uv-offset", text, offset(overlayUVOffset));

    read("--shape-outline-width", number, set(OutlineWidth));
    read("--shape-outline-color", color, set(OutlineColor));
    read("--shape-shadow-depth", number, set(ShadowDepth));
    read("--shape-shadow-color", color, set(ShadowColor));
    read("--shape-edge-width", number, set(EdgeWidth));
    read("--shape-edge-color", color, set(EdgeColor));
    read("--shape-edge-end-color", color, set(EdgeEndColor));
    read("--shape-dots-color", color, set(DotsColor));
    // `PaintDots` advances by this pitch, so its loops would never end with 0.
    read("--shape-dots-pitch", number, [&](float pitch) { DotsPitch = std::max(1.f, pitch); });
    read("--shape-dots-from", number, share(DotsFrom));
}

Quad ShapeLook::Corners(Vector2 size) const {
    // The lean is a share of the height. At 100 x 40, a `Lean` of 0.25 gives 10: the top left
    // moves to x = 10 and the bottom right to x = 90, while the other two corners stay. A negative
    // lean moves those other two instead. Either way, the lean itself never pushes a corner
    // outside the size, and positive offsets move corners inward too.
    const float lean = Lean * size.y;
    return {
        Vector2{topLeftOffset.x + std::max(0.f, lean), topLeftOffset.y},
        Vector2{size.x - topRightOffset.x + std::min(0.f, lean), topRightOffset.y},
        Vector2{size.x - bottomRightOffset.x - std::max(0.f, lean), size.y - bottomRightOffset.y},
        Vector2{bottomLeftOffset.x - std::min(0.f, lean), size.y - bottomLeftOffset.y}};
}

Color ShapeLook::SampleGradientRamp(float at) const {
    const auto mix = [](const Color& a, const Color& b, float t) { return a + (b - a) * t; };
    const float u = std::clamp(at, 0.f, 1.f), m = std::clamp(gradientMiddleLocation, 0.f, 1.f);
    if (!_useMiddleGradientStop) return mix(_gradientTopColor, _gradientBottomColor, u);
    // At `m` = 0 the division is skipped, and the middle color is used. At `m` = 1 this line
    // handles every `u`, so the next one never divides by 0. With `m` = 0.25 and `u` = 0.5, the
    // next line mixes a third of the bottom color into the middle one.
    if (u <= m) return mix(_gradientTopColor, _gradientMiddleColor, m == 0 ? 1 : u / m);
    return mix(_gradientMiddleColor, _gradientBottomColor, (u - m) / (1 - m));
}

toolkit::GradientFill ShapeLook::Gradient(const Quad& c) const {
    const float shown = std::clamp(gradientRevealFraction, 0.f, 1.f);
    const float middle = std::clamp(gradientMiddleLocation, 0.f, 1.f);
    // Only the part of the ramp up to `shown` is used, stretched over the whole shape. The last
    // color is therefore the ramp's color at that point, not the bottom color.
    toolkit::Gradient gradient = Between(_gradientTopColor, SampleGradientRamp(shown));
    // The middle stop moves along with the stretching: at 0.25 with half of the ramp shown, it
    // lands at 0.5. The condition also ensures that `shown` isn't 0 in the division.
    if (_useMiddleGradientStop && middle < shown) {
        gradient.Colors.insert(gradient.Colors.begin() + 1, {_gradientMiddleColor, middle / shown});
    }
    const auto center = [](Vector2 a, Vector2 b) { return (a + b) * 0.5f; };
    // The gradient runs between the centers of two opposite edges, so leaning edges are averaged.
    if (gradientDirection == GradientDirection::Horizontal) {
        return {std::move(gradient), {center(c[0], c[3]).x, 0}, {center(c[1], c[2]).x, 0}};
    }
    return {std::move(gradient), {0, center(c[0], c[1]).y}, {0, center(c[2], c[3]).y}};
}

toolkit::PictureFill ShapeLook::Overlay(toolkit::ImagePtr picture, Vector2 size) const {
    // The image is aligned to the bottom edge. Its offset is in texture coordinates, which count
    // upward.
    Vector2 one = size;
    // `one` is the size of a single copy of the image: a square tile, a tile as high as the shape,
    // or by default the whole shape.
    if (overlayMappingMode == OverlayMappingMode::PreserveScaleTile) {
        one = Vector2{1, 1} * std::max(1.f, overlayPixelsPerRepeat);
    } else if (overlayMappingMode == OverlayMappingMode::TileX) {
        one.x = std::max(1.f, overlayPixelsPerRepeat);
    }
    Color tint = overlayColor;
    tint.a *= std::clamp(overlayOpacity, 0.f, 1.f);
    // For a height of 60, a square tile of 20 and an offset of (0.5, 0.25), the first copy starts
    // at x = -10 and y = 60 - 20 + 5 = 45.
    return {std::move(picture),
            {-overlayUVOffset.x * one.x, size.y - one.y + overlayUVOffset.y * one.y, one.x, one.y},
            tint};
}

Path ShapeLook::Paint(toolkit::DrawContext& context, Vector2 size,
                      const toolkit::ImagePtr& overlay) const {
    toolkit::Painter& painter = context.Painter;
    const Quad corners = Corners(size);
    const Path outline = Outline(corners);
    // An empty shape still returns its outline. Going on would make `PaintDots` divide by a width
    // or height of 0.
    if (size.x <= 0 || size.y <= 0) return outline;
    context.Keep();

    // Without a fill, the ink is only a line, so that it doesn't cover what is inside the frame.
    const auto ink = [&](const Quad& shape, float width, const Color& color) {
        // With a fill, the ink is a larger copy of the shape, and the fill painted over it later
        // leaves only a rim of `width`. Otherwise the line is centered half its width outside, so
        // that it covers the same rim.
        if (_useGradient || HasFill) {
            Trace(painter, Inset(shape, -width));
            painter.FillColor = color;
            painter.Fill();
        } else if (width > 0) {
            Trace(painter, Inset(shape, -width / 2));
            painter.LineWidth = width;
            painter.StrokeColor = color;
            painter.Stroke();
        }
    };
    if (ShadowDepth > 0) {
        // The shadow is a copy moved down, with a rim of three quarters of the outline: 3 for an
        // outline of 4. It comes first, so that everything else covers it.
        Quad below = corners;
        for (Vector2& corner : below) corner.y += ShadowDepth;
        ink(below, 0.75f * OutlineWidth, ShadowColor);
    }
    if (OutlineWidth > 0) ink(corners, OutlineWidth, OutlineColor);

    // The ink has left its own path in the painter, so the shape is traced again. The fill and the
    // overlay both use this path.
    Trace(painter, corners, DoCloseTopLine);
    painter.FillColor = fillColor;
    if (_useGradient) painter.FillGradient = Gradient(corners);
    if (_useGradient || HasFill) painter.Fill();
    painter.FillGradient.reset();
    if (HasOverlay && overlayOpacity > 0 && overlay) {
        painter.FillPicture = Overlay(overlay, size);
        painter.Fill();
        painter.FillPicture.reset();
    }
    if (DotsColor.a > 0) PaintDots(painter, outline, size);
    if (EdgeWidth > 0) PaintEdges(painter, corners);

    // These are set after `PaintEdges`, which changes the line width. Both kinds of stroke below
    // use them.
    painter.LineWidth = lineWidth;
    painter.StrokeColor = strokeColor;
    // Both lengths must be positive, because `PaintDashes` divides the offset by their sum. With
    // an unusable pattern, the stroke is drawn solid.
    const bool canDash = dashPattern.size() >= 2 && dashPattern[0] > 0 && dashPattern[1] > 0;
    if (HasStroke && useDashedStroke && canDash) {
        PaintDashes(painter, corners);
    } else if (HasStroke) {
        // Moving the line inward by half its width keeps the whole stroke inside the shape.
        Trace(painter, Inset(corners, lineWidth / 2), DoCloseTopLine);
        painter.Stroke();
    }
    if (HasInnerStroke) {
        painter.LineWidth = InnerStrokeWidth;
        painter.StrokeColor = InnerStrokeColor;
        Trace(painter, Inset(corners, InnerStrokeOffset), DoCloseTopLine);
        painter.Stroke();
    }
    return outline;
}

void ShapeLook::PaintDots(toolkit::Painter& painter, const Path& inside, Vector2 size) const {
    // At full size, a dot is 0.9 pitches wide, which leaves a gap to its neighbors.
    const float most = DotsPitch * 0.45f;
    // Drawers extend beyond their element, because a notch may keep them off the screen's edge.
    const Quad corners = Corners(size);
    const float right = std::max({size.x, corners[1].x, corners[2].x});
    painter.BeginPath();
    int row = 0;
    // Every other row is shifted by half a pitch. With rows 0.87 pitches apart, a dot is then
    // about one pitch away from its neighbors in the next row, too.
    for (float y = 0; y < size.y + DotsPitch; y += DotsPitch * 0.87f, ++row) {
        for (float x = row % 2 ? DotsPitch / 2 : 0; x < right + DotsPitch; x += DotsPitch) {
            // Dots grow toward the bottom right, mostly along x. With `DotsFrom` = 0.5, a dot at
            // the top right has `along` = 0.7 and a share of 0.2 / 0.5 = 0.4. The lower bound of
            // 0.01 avoids a division by 0 when `DotsFrom` is 1.
            const float along = x / size.x * 0.7f + y / size.y * 0.3f;
            const float share = (along - DotsFrom) / std::max(0.01f, 1 - DotsFrom);
            if (share <= 0) continue;
            // The square root makes a dot's area, rather than its radius, grow evenly with the
            // share.
            const float radius = most * std::sqrt(share);
            // Moves to the start of the arc, so that no line joins it to the previous dot.
            painter.MoveTo({x + radius, y});
            painter.Arc({x, y}, radius, 0, 360);
            painter.ClosePath();
        }
    }
    painter.FillColor = DotsColor;
    // All dots are filled as one path, limited to the outline, which cuts off those that cross its
    // edge.
    painter.FillInside(inside);
}

void ShapeLook::PaintEdges(toolkit::Painter& painter, const Quad& corners) const {
    painter.LineWidth = EdgeWidth;
    painter.RoundCaps = true;
    const auto line = [&](Vector2 from, Vector2 to, const Color& begin, const Color& end) {
        painter.StrokeGradient = Between(begin, end);
        painter.BeginPath();
        painter.MoveTo(from);
        painter.LineTo(to);
        painter.Stroke();
    };
    // The bottom line is drawn only if the end color is visible. The top line comes last, so that
    // its color covers the ends of the side lines.
    if (EdgeEndColor.a > 0) line(corners[3], corners[2], EdgeEndColor, EdgeEndColor);
    line(corners[1], corners[2], EdgeColor, EdgeEndColor);
    line(corners[0], corners[3], EdgeColor, EdgeEndColor);
    line(corners[0], corners[1], EdgeColor, EdgeColor);
    // The strokes that `Paint` draws next need their plain color and normal caps again.
    painter.StrokeGradient.reset();
    painter.RoundCaps = false;
}

void ShapeLook::PaintDashes(toolkit::Painter& painter, const Quad& corners) const {
    const float dash = dashPattern[0], both = dash + dashPattern[1];
    // `fmod` keeps the sign of the offset. With a dash of 6, a gap of 4 and an offset of -3, it
    // gives -3, which becomes 7: the line starts in the gap, with 3 left of it.
    float at = std::fmod(dashOffset, both);  // position within a dash and its gap
    if (at < 0) at += both;
    const Vector2 round[] = {corners[1], corners[2], corners[3], corners[0], corners[1]};
    // `at` carries on from edge to edge, so a dash that reaches a corner continues behind it.
    for (int edge = 0; edge < 4; ++edge) {
        const Vector2 from = round[edge], way = round[edge + 1] - from;
        const float length = way.Length();
        for (float done = 0; done < length;) {
            const bool drawing = at < dash;
            // Each step ends at the end of the dash, of the gap or of the edge, whichever comes
            // first.
            const float step = std::min((drawing ? dash : both) - at, length - done);
            if (drawing) {
                painter.BeginPath();
                painter.MoveTo(from + way * (done / length));
                painter.LineTo(from + way * ((done + step) / length));
                painter.Stroke();
            }
            // A tiny step can vanish when it is added to a large `done`. Advancing at least to the
            // next float keeps the loop from hanging.
            done = std::max(done + step, std::nextafter(done, length));
            at += step;
            // The tolerance absorbs rounding errors, which would otherwise leave a sliver of the
            // gap before the next dash.
            if (at >= both - 1e-4f) at = 0;
        }
    }
}

void RegisterComicShape() {
    toolkit::SetBackgroundShape("comic", [](toolkit::DrawContext& context) {
        // Starts from a fresh look at every drawing, so a property that a style no longer sets
        // falls back to its default. There is no overlay image here, so `Paint` skips the overlay.
        ShapeLook look;
        look.ReadStyle(context.Target);
        return look.Paint(context, context.Target.LocalBound().Size(), nullptr);
    });
}

}  // namespace ui
