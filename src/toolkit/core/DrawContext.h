#pragma once

#include "toolkit/core/Element.h"
#include "toolkit/look/Drawing.h"
#include "toolkit/look/Image.h"

namespace toolkit {

/// Draws lines and shapes in an element's own space: y grows downwards, angles are in degrees, 0
/// points right, and they grow clockwise.
class Painter {
public:
    explicit Painter(Drawing& into) : _into(into) {}

    float LineWidth = 1;
    Color StrokeColor = Color::Black;
    Color FillColor = Color::White;
    // Instead of their colour.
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
    /// Only what lies inside the other path.
    void FillInside(Path other);
    void Stroke();
    const Path& Current() const { return _path; }

private:
    Drawing& _into;
    Path _path;
};

/// What an element's draw callback paints with.
class DrawContext {
public:
    DrawContext(Element& element, Drawing& into) : Target(element), Painter(into), _into(into) {}

    Element& Target;
    toolkit::Painter Painter;

    /// Triangles, tinted and with a texture.
    void Mesh(std::vector<Vertex> vertices, std::vector<uint16_t> indices,
              ImagePtr texture = nullptr);
    void Image(ImagePtr image, const Rect& into, Color tint = Color::White);
    void Text(std::shared_ptr<const TextBlock> text, const Rect& box, const InkStyle& style);
    void Fill(const Rect& rect, Color color);

    /// For what takes long to paint and seldom changes: all that is drawn here is painted once, and
    /// kept as a picture until the element needs painting again.
    void Keep() { _into.IsKept = true; }

    /// The element's background, image and border, as its style says.
    void Box();

private:
    Drawing& _into;
};

/// Paints the background of elements whose `background-shape` has some name, in place of a colour,
/// and gives the outline inside which their background image shows.
using BackgroundShape = std::function<Path(DrawContext& context)>;
void SetBackgroundShape(Atom name, BackgroundShape paint);

/// A rectangle with rounded corners: the radii from the top left one clockwise.
Path RoundedRect(const Rect& rect, const float (&radii)[4]);

}  // namespace toolkit
