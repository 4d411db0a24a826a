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

/// Colours and, apart from them, alphas along a line from 0 to 1.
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
    Vector2 To;                             // the centre of an arc
    float Radius = 0, From = 0, Until = 0;  // degrees, 0 right, clockwise

    friend bool operator==(const PathStep&, const PathStep&) = default;
};
using Path = std::vector<PathStep>;

/// Colours from one point to another.
struct GradientFill {
    toolkit::Gradient Gradient;
    Vector2 From, To;
};
/// A picture that repeats; `Tile` is where one of it stands.
struct PictureFill {
    ImagePtr Image;
    Rect Tile;
    Color Tint = Color::White;
};

struct FillCommand {
    toolkit::Path Path;
    std::variant<Color, GradientFill, PictureFill> With;
    bool EvenOdd = false;
    toolkit::Path Inside;  // what shows of it; nothing stands for all
};
struct StrokeCommand {
    toolkit::Path Path;
    float Width;
    toolkit::Color Color;
    std::optional<toolkit::Gradient> Gradient;  // along the path, instead of the colour
    bool RoundCaps;
};
struct ImageCommand {
    ImagePtr Image;
    Rect Into;    // all of the image
    Path Inside;  // what shows of it; nothing stands for `Into`
    Color Tint;
};
struct TextCommand {
    std::shared_ptr<const TextBlock> Text;
    Rect Box;
    TextAlign Align;
    toolkit::Color Color, Outline;
    float OutlineWidth;
    std::optional<Rect> Inside;  // what shows of it
};
struct Vertex {
    Vector2 Position;
    uint8_t Tint[4] = {255, 255, 255, 255};  // red, green, blue, alpha
    Vector2 Uv;                              // v grows upwards
};
struct MeshCommand {
    std::vector<Vertex> Vertices;
    std::vector<uint16_t> Indices;  // three a triangle
    ImagePtr Texture;
};
using DrawCommand =
    std::variant<FillCommand, StrokeCommand, ImageCommand, TextCommand, MeshCommand>;

/// Pixels that a drawing was painted into once, at a scale.
struct KeptPicture {
    std::shared_ptr<_cairo_surface> Surface;
    Vector2 Corner;  // its top left pixel, from the element's own
    float Scale = 0;
};

/// What an element looks like, in its own space and without its children. Made anew only when the
/// element needs painting.
class Drawing {
public:
    std::vector<DrawCommand> Commands;
    Rect Ink;  // what they cover
    /// Painting them takes longer than copying a picture of them.
    bool IsKept = false;

    void Add(DrawCommand command, const Rect& ink);

private:
    friend class Renderer;

    // As it is in the picture.
    Affine _at;
    Rect _bounds;
    float _opacity = 0;
    int _clip = -1, _layer = -1;
    uint64_t _picture = 0;  // the last one that it is in
    uint32_t _order = 0;
    std::vector<ImagePtr> _live;
    KeptPicture _kept;
};

}  // namespace toolkit
