/*
 * Turns drawing requests, given in an element's own coordinates, into commands that are appended
 * to a `Drawing`. Nothing is painted here: each request computes the rectangle its result can
 * cover and passes it with the command to `Drawing::Add`, which collects the total covered area.
 * Shapes travel as paths, so strokes, fills and meshes share one way of finding their bounds.
 * `Box` records the background first, then the image, then the border, and takes custom
 * backgrounds from a registry shared by the whole program.
 */
#include "toolkit/core/DrawContext.h"

#include <algorithm>
#include <unordered_map>

#include "toolkit/look/TextBlock.h"

namespace toolkit {

namespace {

// An arc counts as its full circle, so the result can be larger than the path: a quarter arc
// around (10, 10) with radius 5 yields 5 to 15 on both axes.
Rect Bounds(const Path& path) {
    float left = INFINITY, top = INFINITY, right = -INFINITY, bottom = -INFINITY;
    for (const PathStep& step : path) {
        // A closing step has no point of its own. Counting it would stretch the bounds to the
        // origin.
        if (step.What == PathStep::Close) continue;
        left = std::min(left, step.To.x - step.Radius);
        top = std::min(top, step.To.y - step.Radius);
        right = std::max(right, step.To.x + step.Radius);
        bottom = std::max(bottom, step.To.y + step.Radius);
    }
    // Without a single point, `left` is still infinite and greater than `right`, which gives an
    // empty rectangle.
    return left > right ? Rect() : Rect{left, top, right - left, bottom - top};
}

Rect Grown(const Rect& rect, float by) {
    return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by};
}

// Finds the two keys around `time` and passes them to `read` with the fraction between them. For
// keys at 0 and 2, time 0.5 gives 0.25. Before the first and after the last key, that key is
// passed twice. `keys` must not be empty and should be in ascending order of time.
template <class Key, class Read>
auto Interpolate(const std::vector<Key>& keys, float time, Read read) {
    const auto next =
        std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.Time > time; });
    if (next == keys.begin()) return read(keys.front(), keys.front(), 0.f);
    if (next == keys.end()) return read(keys.back(), keys.back(), 0.f);
    const Key& last = *std::prev(next);
    // The divisor is above zero even if keys share a time, because `next` is later than `time` and
    // `last` is not.
    return read(last, *next, (time - last.Time) / (next->Time - last.Time));
}

// Created on first use, so that shapes can also be registered while other static objects are still
// being initialized.
std::unordered_map<Atom, BackgroundShape>& BackgroundShapes() {
    static std::unordered_map<Atom, BackgroundShape> shapes;
    return shapes;
}

}  // namespace

// Registering a name again replaces its earlier shape.
void SetBackgroundShape(Atom name, BackgroundShape paint) {
    BackgroundShapes()[name] = std::move(paint);
}

// Without any keys, the result is opaque white or whatever `Color::White` holds; color keys
// replace all four channels.
Color Gradient::At(float time) const {
    Color color = Color::White;
    if (!Colors.empty()) {
        color = Interpolate(Colors, time, [](const ColorKey& a, const ColorKey& b, float t) {
            const auto mix = [t](float from, float to) { return from + (to - from) * t; };
            return Color{mix(a.Color.r, b.Color.r), mix(a.Color.g, b.Color.g),
                         mix(a.Color.b, b.Color.b), mix(a.Color.a, b.Color.a)};
        });
    }
    // Alpha keys have the last word: they overwrite the alpha that the color keys produced.
    if (!Alphas.empty()) {
        color.a = Interpolate(Alphas, time, [](const AlphaKey& a, const AlphaKey& b, float t) {
            return a.Alpha + (b.Alpha - a.Alpha) * t;
        });
    }
    return color;
}

void Drawing::Add(DrawCommand command, const Rect& ink) {
    // A command is dropped only if it has neither width nor height. A rectangle that is flat in
    // one direction is kept.
    if (ink.width <= 0 && ink.height <= 0) return;
    // The first command sets the area instead of extending it, so the previous value of `Ink`
    // doesn't count.
    Ink = Commands.empty() ? ink : Ink.Unite(ink);
    Commands.push_back(std::move(command));
}

// An empty path stands for "no restriction" in `FillInside`.
void Painter::Fill() { FillInside({}); }

void Painter::FillInside(Path other) {
    // The result can't reach beyond the other path, so its bounds suffice. They must be taken
    // before `other` is moved into the command.
    const Rect ink = Bounds(other.empty() ? _path : other);
    FillCommand fill{_path, FillColor};
    if (FillGradient) fill.With = *FillGradient;
    // Assigned after the gradient, so a picture wins if both are set.
    if (FillPicture) fill.With = *FillPicture;
    fill.Inside = std::move(other);
    _into.Add(std::move(fill), ink);
}

// The path is copied and stays current, so it can be filled and stroked in turn. Growing the
// bounds gives even a flat line some ink: from (0, 5) to (10, 5) with width 2, it is {-2, 3, 14,
// 4}.
void Painter::Stroke() {
    _into.Add(StrokeCommand{_path, LineWidth, StrokeColor, StrokeGradient, RoundCaps},
              Grown(Bounds(_path), LineWidth));
}

void DrawContext::Mesh(std::vector<Vertex> vertices, std::vector<uint16_t> indices,
                       ImagePtr texture) {
    // The vertices become a path just to reuse `Bounds`. This has to happen before they are moved
    // into the command.
    Path outline;
    for (const Vertex& vertex : vertices) outline.push_back({PathStep::Line, vertex.Position});
    _into.Add(MeshCommand{std::move(vertices), std::move(indices), std::move(texture)},
              Bounds(outline));
}

void DrawContext::Image(ImagePtr image, const Rect& into, Color tint) {
    if (image && tint.a > 0) _into.Add(ImageCommand{std::move(image), into, {}, tint}, into);
}

void DrawContext::Text(std::shared_ptr<const TextBlock> text, const Rect& box,
                       const InkStyle& style, std::optional<Rect> inside) {
    // Glyphs may extend beyond their lines.
    const float beyond = style.OutlineWidth + text->FontSize() / 2;
    // The text can be larger than its box, and its alignment decides on which side it sticks out.
    // The ink therefore grows by the excess on both sides: a text of width 140 in a box from 0 to
    // 100 gets -40 to 140, before `beyond` is added.
    const Vector2 size{std::max(box.width, text->Size().x), std::max(box.height, text->Size().y)};
    Rect ink = Grown({box.x - (size.x - box.width), box.y - (size.y - box.height),
                      2 * size.x - box.width, 2 * size.y - box.height},
                     beyond);
    // A clip given by the caller takes precedence over the element's own edges.
    if (!inside && Target.ResolvedStyle().Overflow == Overflow::Hidden) {
        inside = Target.LocalBound();
    }
    if (inside) ink = ink.Intersect(*inside);
    _into.Add(TextCommand{std::move(text), box, style.TextAlign, style.Color, style.OutlineColor,
                          style.OutlineWidth, inside},
              ink);
}

void DrawContext::Fill(const Rect& rect, Color color) {
    _into.Add(FillCommand{RoundedRect(rect, {}), color}, rect);
}

std::array<float, 4> CornerRadii(const Element& element) {
    const Resolved& s = element.ResolvedStyle();
    const Rect bounds = element.LocalBound();
    // Horizontal and vertical radii both refer to the shorter side, so corners stay circular. In a
    // box of 100 by 40, a radius of 30 is cut to 20, and neighboring corners can't overlap.
    const float side = std::min(bounds.width, bounds.height);
    const auto radius = [side](const Length& length) {
        return std::clamp(length.Of(side), 0.f, side / 2);
    };
    return {radius(s.TopLeftRadius), radius(s.TopRightRadius), radius(s.BottomRightRadius),
            radius(s.BottomLeftRadius)};
}

Path RoundedRect(const Rect& r, const std::array<float, 4>& radii) {
    // Expects radii that aren't negative. If just some are zero, those corners become arcs without
    // extent.
    if (radii[0] + radii[1] + radii[2] + radii[3] == 0) {
        return {{PathStep::Move, {r.x, r.y}},
                {PathStep::Line, {r.Right(), r.y}},
                {PathStep::Line, {r.Right(), r.Bottom()}},
                {PathStep::Line, {r.x, r.Bottom()}},
                {PathStep::Close, {}}};
    }
    // Each corner is a quarter turn clockwise. The top left one runs from 180 (left) to 270 (top),
    // and the straight edges are implied between the end of one arc and the start of the next.
    const auto corner = [&](float x, float y, float radius, float from) {
        return PathStep{PathStep::Arc, {x, y}, radius, from, from + 90};
    };
    return {corner(r.x + radii[0], r.y + radii[0], radii[0], 180),
            corner(r.Right() - radii[1], r.y + radii[1], radii[1], 270),
            corner(r.Right() - radii[2], r.Bottom() - radii[2], radii[2], 0),
            corner(r.x + radii[3], r.Bottom() - radii[3], radii[3], 90),
            {PathStep::Close, {}}};
}

void DrawContext::Box() {
    const Resolved& s = Target.ResolvedStyle();
    const Rect outer = Target.LocalBound();
    if (outer.IsEmpty()) return;
    const std::array<float, 4> radii = CornerRadii(Target);
    Path outline = RoundedRect(outer, radii);
    const auto shape = BackgroundShapes().find(s.BackgroundShape);
    if (shape != BackgroundShapes().end()) {
        // The custom shape paints instead of the color. Its outline also clips the image and forms
        // the outer edge of a border in one color.
        outline = shape->second(*this);
    } else if (s.BackgroundColor.a > 0) {
        _into.Add(FillCommand{outline, s.BackgroundColor}, outer);
    }

    if (s.BackgroundImage && s.BackgroundTint.a > 0) {
        Rect into = outer;
        const Vector2 size = s.BackgroundImage->Size();
        // An image without a size is stretched, which avoids dividing by zero.
        if (s.BackgroundFit != ImageFit::Stretch && size.x > 0 && size.y > 0) {
            const float x = outer.width / size.x, y = outer.height / size.y;
            // For an image of 50 by 50 in a box of 100 by 50, the factors are 2 and 1. `Cover`
            // takes 2 and centers 100 by 100 at y = -25; otherwise it takes 1 and centers 50 by 50
            // at x = 25.
            const float scale =
                s.BackgroundFit == ImageFit::Cover ? std::max(x, y) : std::min(x, y);
            into = {outer.Center().x - size.x * scale / 2, outer.Center().y - size.y * scale / 2,
                    size.x * scale, size.y * scale};
        }
        _into.Add(ImageCommand{s.BackgroundImage, into, outline, s.BackgroundTint}, outer);
    }

    const float left = s.BorderLeftWidth, top = s.BorderTopWidth, right = s.BorderRightWidth,
                bottom = s.BorderBottomWidth;
    if (left + top + right + bottom <= 0) return;
    // Borders wider than the element leave an inner area of size zero, not a negative one.
    const Rect inner{left, top, std::max(0.f, outer.width - left - right),
                     std::max(0.f, outer.height - top - bottom)};
    const std::pair<float, Color> sides[] = {{left, s.BorderLeftColor},
                                             {top, s.BorderTopColor},
                                             {right, s.BorderRightColor},
                                             {bottom, s.BorderBottomColor}};
    // The sum checked above is positive, so at least one side has a width and the search can't
    // fail.
    const Color color = std::find_if(std::begin(sides), std::end(sides), [](const auto& side) {
                            return side.first > 0;
                        })->second;
    // Sides without a width are ignored, because their color is never visible.
    const bool oneColor = std::all_of(std::begin(sides), std::end(sides), [&](const auto& side) {
        return side.first <= 0 || side.second == color;
    });
    if (oneColor) {
        if (color.a <= 0) return;
        // The inner radius shrinks by the wider of the two adjacent borders: 10 with borders of 2
        // and 4 leaves 6. At zero, the inner corner is sharp.
        const std::array<float, 4> inside = {std::max(0.f, radii[0] - std::max(left, top)),
                                             std::max(0.f, radii[1] - std::max(right, top)),
                                             std::max(0.f, radii[2] - std::max(right, bottom)),
                                             std::max(0.f, radii[3] - std::max(left, bottom))};
        // The outline and the hole form one path. `RoundedRect` draws both clockwise, so the
        // direction doesn't tell them apart.
        Path ring = outline;
        const Path hole = RoundedRect(inner, inside);
        ring.insert(ring.end(), hole.begin(), hole.end());
        _into.Add(FillCommand{std::move(ring), color, true}, outer);
        return;
    }
    // With different colors, each side is a quadrilateral between an outer and an inner edge.
    // Neighbors meet along the diagonal from the outer to the inner corner.
    const auto side = [&](Color color, float width, Vector2 a, Vector2 b, Vector2 c, Vector2 d) {
        if (color.a <= 0 || width <= 0) return;
        _into.Add(FillCommand{{{PathStep::Move, a},
                               {PathStep::Line, b},
                               {PathStep::Line, c},
                               {PathStep::Line, d},
                               {PathStep::Close, {}}},
                              color},
                  outer);
    };
    const Vector2 corners[4] = {
        {0, 0}, {outer.width, 0}, {outer.width, outer.height}, {0, outer.height}};
    const Vector2 inside[4] = {{inner.x, inner.y},
                               {inner.Right(), inner.y},
                               {inner.Right(), inner.Bottom()},
                               {inner.x, inner.Bottom()}};
    side(s.BorderTopColor, top, corners[0], corners[1], inside[1], inside[0]);
    side(s.BorderRightColor, right, corners[1], corners[2], inside[2], inside[1]);
    side(s.BorderBottomColor, bottom, corners[2], corners[3], inside[3], inside[2]);
    side(s.BorderLeftColor, left, corners[3], corners[0], inside[0], inside[3]);
}

}  // namespace toolkit
