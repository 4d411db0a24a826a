#pragma once

#include <string>
#include <vector>

#include "toolkit/core/Element.h"
#include "toolkit/look/Drawing.h"

namespace toolkit {
class Label;
}

namespace devtools {

/// Covers its parent and shows shapes and captions, which it requests every 16 ms. Ignores pointer
/// events. Repaints only what has changed.
class ScheduledOverlayElement : public toolkit::Element {
protected:
    struct Shape {
        toolkit::Path Path;
        // Transparent colors aren't drawn.
        toolkit::Color Fill = toolkit::Color::Clear, Stroke = toolkit::Color::Clear;
        float StrokeWidth = 1;

        friend bool operator==(const Shape&, const Shape&) = default;
    };
    struct Caption {
        std::string Text;
        toolkit::Vector2 TopLeft;
        toolkit::Color Color = toolkit::Color::White;

        friend bool operator==(const Caption&, const Caption&) = default;
    };
    struct Content {
        std::vector<Shape> Shapes;  // from bottom to top
        std::vector<Caption> Captions;
    };

    explicit ScheduledOverlayElement(toolkit::Atom name);

    /// Returns what to show now.
    virtual Content Tick() = 0;

    /// Adds a closed polygon.
    static void AddOutline(toolkit::Path& path, std::initializer_list<toolkit::Vector2> corners);
    static void AddRect(toolkit::Path& path, const toolkit::Rect& rect);

private:
    class ShapeElement;

    void Show(Content content);

    std::vector<ShapeElement*> _shapes;  // children that precede the labels
    std::vector<toolkit::Label*> _labels;
    std::vector<Caption> _captions;
};

}  // namespace devtools
