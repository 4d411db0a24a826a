#pragma once

#include "toolkit/core/Element.h"
#include "toolkit/look/Drawing.h"
#include "toolkit/look/Image.h"

namespace toolkit {

/// Draws lines and shapes in an element's coordinate system. The y axis points down. Angles are in
/// degrees and grow clockwise from 0, which points right.
class Painter {
public:
    explicit Painter(Drawing& into) : _into(into) {}

    float LineWidth = 1;
    Color StrokeColor = Color::Black;
    Color FillColor = Color::White;
    // If set, these are used instead of the colors.
    std::optional<Gradient> StrokeGradient;  // from the path's start to its end
    std::optional<GradientFill> FillGradient;
    std::optional<PictureFill> FillPicture;
    bool RoundCaps = false;

    void BeginPath() { _path.clear(); }
    void MoveTo(Vector2 to) { _path.push_back({PathStep::Move, to}); }
    void LineTo(Vector2 to) { _path.push_back({PathStep::Line, to}); }
    void Arc(Vector2 center, float radius, float from, float until) {
        _path.push_back({PathStep::Arc, center, radius, from, until});
    }
    void ClosePath() { _path.push_back({PathStep::Close, {}}); }
    void Fill();
    /// Fills only the part of the path that lies inside the other one.
    void FillInside(Path other);
    void Stroke();
    const Path& Current() const { return _path; }

private:
    Drawing& _into;
    Path _path;
};

/// Passed to an element's draw callbacks to paint its content.
class DrawContext {
public:
    DrawContext(Element& element, Drawing& into) : Target(element), Painter(into), _into(into) {}

    Element& Target;
    toolkit::Painter Painter;

    /// Draws triangles with vertex colors and an optional texture.
    void Mesh(std::vector<Vertex> vertices, std::vector<uint16_t> indices,
              ImagePtr texture = nullptr);
    void Image(ImagePtr image, const Rect& into, Color tint = Color::White);
    /// Clips the text at `inside`, or by default at the element's edges if it hides its overflow.
    void Text(std::shared_ptr<const TextBlock> text, const Rect& box, const InkStyle& style,
              std::optional<Rect> inside = {});
    void Fill(const Rect& rect, Color color);

    /// For content that takes long to paint and rarely changes: everything drawn here is painted
    /// once and cached as a picture until the element needs repainting.
    void Keep() { _into.IsKept = true; }

    /// Draws the element's background, image and border as defined by its style.
    void Box();

private:
    Drawing& _into;
};

/// Paints the background of elements with a certain `background-shape`, instead of a plain color.
/// Returns the outline that clips their background image.
using BackgroundShape = std::function<Path(DrawContext& context)>;
void SetBackgroundShape(Atom name, BackgroundShape paint);

/// Returns the radii of the element's corners, clockwise from the top left one. They are limited to
/// half of the shorter side.
std::array<float, 4> CornerRadii(const Element& element);

/// Returns a rectangle with rounded corners.
Path RoundedRect(const Rect& rect, const std::array<float, 4>& radii);

}  // namespace toolkit
