#pragma once

#include <memory>
#include <optional>
#include <span>
#include <variant>
#include <vector>

#include "toolkit/look/Geometry.h"
#include "toolkit/look/StyleTypes.h"

struct _cairo_surface;

namespace toolkit {

class TextBlock;

/// Colors and alphas along a line from 0 to 1. They have separate keys.
struct Gradient {
    struct ColorKey {
        toolkit::Color Color;
        float Time;
    };
    struct AlphaKey {
        float Alpha, Time;
    };
    std::vector<ColorKey> Colors;
    std::vector<AlphaKey> Alphas;

    Color At(float time) const;
};

struct PathStep {
    enum Kind : uint8_t { Move, Line, Arc, Close };
    Kind What;
    Vector2 To;                             // for an arc, the center
    float Radius = 0, From = 0, Until = 0;  // in degrees, clockwise from the right

    friend bool operator==(const PathStep&, const PathStep&) = default;
};
using Path = std::vector<PathStep>;

/// Colors that blend from one point to another.
struct GradientFill {
    toolkit::Gradient Gradient;
    Vector2 From, To;
};
/// A repeating picture. `Tile` is the area of one repetition.
struct PictureFill {
    ImagePtr Image;
    Rect Tile;
    Color Tint = Color::White;
};

struct FillCommand {
    toolkit::Path Path;
    std::variant<Color, GradientFill, PictureFill> With;
    bool EvenOdd = false;
    toolkit::Path Inside;  // clips the fill; empty for no clipping
};
struct StrokeCommand {
    toolkit::Path Path;
    float Width;
    toolkit::Color Color;
    std::optional<toolkit::Gradient> Gradient;  // along the path; replaces the color
    bool RoundCaps;
};
struct ImageCommand {
    ImagePtr Image;
    Rect Into;    // the area that the whole image would cover
    Path Inside;  // clips the image; empty to clip at `Into`
    Color Tint;
};
struct TextCommand {
    std::shared_ptr<const TextBlock> Text;
    Rect Box;
    TextAlign Align;
    toolkit::Color Color, Outline;
    float OutlineWidth;
    std::optional<Rect> Inside;  // clips the text
};
struct Vertex {
    Vector2 Position;
    uint8_t Tint[4] = {255, 255, 255, 255};  // red, green, blue, alpha
    Vector2 Uv;                              // v points up
};
struct MeshCommand {
    std::vector<Vertex> Vertices;
    std::vector<uint16_t> Indices;  // three per triangle
    ImagePtr Texture;
};
using DrawCommand =
    std::variant<FillCommand, StrokeCommand, ImageCommand, TextCommand, MeshCommand>;

/// A drawing that has been painted into a picture at a certain scale.
struct KeptPicture {
    std::shared_ptr<_cairo_surface> Surface;
    Vector2 Corner;  // its top left pixel, relative to the element's
    float Scale = 0;
};

/// The appearance of an element, in its own coordinates and without its children. Only recreated
/// when the element needs repainting.
class Drawing {
public:
    std::vector<DrawCommand> Commands;
    Rect Ink;  // the area that the commands cover
    /// Set if painting the commands takes longer than copying a picture of them.
    bool IsKept = false;

    void Add(DrawCommand command, const Rect& ink);

private:
    friend class Renderer;

    // The state in which the drawing was last painted.
    Affine _at;
    Rect _bounds;
    float _opacity = 0;
    int _clip = -1, _layer = -1;
    uint64_t _picture = 0;  // number of the last update that included it
    uint32_t _order = 0;
    std::vector<ImagePtr> _live;
    KeptPicture _kept;
};

}  // namespace toolkit
