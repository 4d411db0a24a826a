/*
 * Paints an element's drawing commands with cairo. PaintCommands hands them in order to one Brush,
 * which turns each into paths, sources and paint operations. Image pixels go through Tinted, which
 * returns a surface reference that the caller has to destroy, and which can keep tinted copies
 * attached to the image's own surface. Opacity is multiplied into the alpha of the sources and not
 * applied to the finished drawing, so overlapping commands show through one another. Clips and
 * transforms are set between save and restore, so they don't reach the next command.
 */
#include "toolkit/look/PaintCommands.h"

#include <cairo.h>

#include <algorithm>

#include "toolkit/look/Image.h"
#include "toolkit/look/TextBlock.h"

namespace toolkit {

void Trace(cairo_t* c, const Path& path) {
    cairo_new_path(c);
    bool closed = false;
    for (const PathStep& step : path) {
        // Otherwise an arc would be connected to the closed path.
        if (closed) cairo_new_sub_path(c);
        // Remembered for the next step, because cairo continues from the start of the subpath
        // after closing it.
        closed = step.What == PathStep::Close;
        switch (step.What) {
            case PathStep::Move:
                cairo_move_to(c, step.To.x, step.To.y);
                break;
            case PathStep::Line:
                cairo_line_to(c, step.To.x, step.To.y);
                break;
            case PathStep::Arc: {
                const double radian = 3.14159265358979 / 180;
                // An arc without a radius shrinks to its center. The line to that point keeps the
                // outline connected, so a rounded corner with radius 0 becomes a sharp one.
                if (step.Radius <= 0) {
                    cairo_line_to(c, step.To.x, step.To.y);
                } else if (step.Until < step.From) {
                    // The direction follows from the order of the angles. From 90 until 0 has to
                    // sweep back by 90 degrees, but cairo_arc would raise the end angle to 360 and
                    // sweep forward by 270.
                    cairo_arc_negative(c, step.To.x, step.To.y, step.Radius, step.From * radian,
                                       step.Until * radian);
                } else {
                    cairo_arc(c, step.To.x, step.To.y, step.Radius, step.From * radian,
                              step.Until * radian);
                }
                break;
            }
            case PathStep::Close:
                cairo_close_path(c);
                break;
        }
    }
}

namespace {

void Set(cairo_t* c, const Color& color, float opacity) {
    cairo_set_source_rgba(c, color.r, color.g, color.b, color.a * opacity);
}

/// Returns the pixels multiplied by the tint's color, in a new surface.
cairo_surface_t* MakeTinted(cairo_surface_t* pixels, const Color& tint) {
    const int width = cairo_image_surface_get_width(pixels);
    const int height = cairo_image_surface_get_height(pixels);
    cairo_surface_t* result = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height);
    cairo_t* c = cairo_create(result);
    cairo_set_source_surface(c, pixels, 0, 0);
    cairo_paint(c);
    // Multiplying with an opaque color makes the whole surface opaque, even where the picture was
    // transparent. DEST_IN then takes the picture's alpha again to cut its shape back out.
    cairo_set_operator(c, CAIRO_OPERATOR_MULTIPLY);
    cairo_set_source_rgb(c, tint.r, tint.g, tint.b);
    cairo_paint(c);
    cairo_set_operator(c, CAIRO_OPERATOR_DEST_IN);
    cairo_set_source_surface(c, pixels, 0, 0);
    cairo_paint(c);
    cairo_destroy(c);
    return result;
}

/// Caches tinted copies of an image's pixels, and is attached to their surface. A changing tint
/// creates many copies, so only the most recently used ones are kept.
class Tints {
public:
    ~Tints() {
        for (const auto& [color, surface] : _made) cairo_surface_destroy(surface);
    }
    static Tints& Of(cairo_surface_t* pixels) {
        // Cairo identifies user data by the address of the key, so there must be exactly one key,
        // and its value doesn't matter.
        static const cairo_user_data_key_t key{};
        void* known = cairo_surface_get_user_data(pixels, &key);
        if (!known) {
            known = new Tints;
            // Cairo calls the deleter when the surface is destroyed, so the copies live no longer
            // than the pixels they were made from.
            cairo_surface_set_user_data(pixels, &key, known,
                                        [](void* tints) { delete static_cast<Tints*>(tints); });
        }
        return *static_cast<Tints*>(known);
    }
    // The returned surface belongs to the cache and may be destroyed by a later call. Callers that
    // keep it need their own reference.
    cairo_surface_t* Get(cairo_surface_t* pixels, const Color& tint) {
        const auto same = std::find_if(_made.begin(), _made.end(),
                                       [&](const auto& m) { return m.first == tint; });
        if (same != _made.end()) {
            // Moves the copy that was found to the end and keeps the order of the others: using B
            // in A, B, C, D gives A, C, D, B.
            std::rotate(same, same + 1, _made.end());
        } else {
            // The front holds the copy that has been unused for longest. It goes before the new
            // one is added, so there are never more than Most.
            if (_made.size() == Most) {
                cairo_surface_destroy(_made.front().second);
                _made.erase(_made.begin());
            }
            _made.emplace_back(tint, MakeTinted(pixels, tint));
        }
        return _made.back().second;
    }

private:
    static constexpr size_t Most = 6;
    std::vector<std::pair<Color, cairo_surface_t*>> _made;  // the most recently used one last
};

/// Returns the image's pixels in the tint's color. The caller must apply the tint's alpha and
/// destroy the surface.
cairo_surface_t* Tinted(const Image& image, cairo_surface_t* pixels, Color tint) {
    // The alpha is left to the caller so that tints that differ only in alpha share one copy.
    // Fading an image therefore doesn't fill the cache.
    tint.a = 1;
    // White changes nothing, so the original is used. The extra reference lets callers destroy the
    // result in the same way in all cases.
    if (tint == Color::White) return cairo_surface_reference(pixels);
    // The content of a live image can change while its surface stays the same, which would make a
    // cached copy outdated.
    if (image.IsLive()) return MakeTinted(pixels, tint);
    // The reference keeps the copy alive for the caller even if the cache drops it.
    return cairo_surface_reference(Tints::Of(pixels).Get(pixels, tint));
}

// Visitor for draw commands, with one call operator for each kind that it paints. It borrows the
// cairo context, which must outlive it, and multiplies the opacity into each source it sets.
class Brush {
public:
    Brush(cairo_t* cairo, float opacity) : c(cairo), _opacity(opacity) {}

    void operator()(const FillCommand& fill) {
        // Sets the source first, so that nothing is saved or traced if there is nothing to fill
        // with. The source stays set afterwards, which is harmless because the other commands set
        // their own before painting.
        if (!std::visit([this](const auto& with) { return Use(with); }, fill.With)) return;
        cairo_save(c);
        if (!fill.Inside.empty()) {
            Trace(c, fill.Inside);
            // The clip is taken before the fill rule is set, so EvenOdd affects the filled path
            // but not Inside.
            cairo_clip(c);
        }
        Trace(c, fill.Path);
        cairo_set_fill_rule(c, fill.EvenOdd ? CAIRO_FILL_RULE_EVEN_ODD : CAIRO_FILL_RULE_WINDING);
        cairo_fill(c);
        cairo_restore(c);
    }

    void operator()(const StrokeCommand& stroke) {
        Trace(c, stroke.Path);
        cairo_set_line_width(c, stroke.Width);
        cairo_set_line_cap(c, stroke.RoundCaps ? CAIRO_LINE_CAP_ROUND : CAIRO_LINE_CAP_BUTT);
        cairo_set_line_join(c, CAIRO_LINE_JOIN_MITER);
        // Uses the path and the line settings made above, so it has to come after them.
        if (stroke.Gradient) return StrokeAlong(*stroke.Gradient);
        Set(c, stroke.Color, _opacity);
        cairo_stroke(c);
    }

    void operator()(const ImageCommand& image) {
        Rect part;
        cairo_surface_t* pixels = image.Image->Pixels(part);
        // The part must not be empty, because its size is a divisor below.
        if (!pixels || part.IsEmpty()) return;
        cairo_save(c);
        if (image.Inside.empty()) {
            cairo_rectangle(c, image.Into.x, image.Into.y, image.Into.width, image.Into.height);
        } else {
            Trace(c, image.Inside);
        }
        // Clips in the element's units. The translation and scale that follow switch to units of
        // image pixels: a part 64 wide drawn into 32 gets a scale of 0.5.
        cairo_clip(c);
        cairo_surface_t* source = Tinted(*image.Image, pixels, image.Tint);
        cairo_translate(c, image.Into.x, image.Into.y);
        cairo_scale(c, image.Into.width / part.width, image.Into.height / part.height);
        cairo_rectangle(c, 0, 0, part.width, part.height);
        // Inside may reach beyond Into. Without this second clip, padding would smear the border
        // pixels there, and a sprite would show its neighbors on the sheet.
        cairo_clip(c);
        // Shifts the surface so that the part's corner lies at the origin.
        cairo_set_source_surface(c, source, -part.x, -part.y);
        cairo_pattern_set_extend(cairo_get_source(c), CAIRO_EXTEND_PAD);
        // The better filter is slow, and only needed if the image is scaled down a lot.
        double x = 1, y = 0;
        // Measures how many device pixels one image pixel covers, including the element's own
        // transform. A picture 400 wide drawn 100 wide gives 0.25 on an unscaled context, which
        // selects the better filter.
        cairo_user_to_device_distance(c, &x, &y);
        cairo_pattern_set_filter(cairo_get_source(c), std::hypot(x, y) < 0.5
                                                          ? CAIRO_FILTER_GOOD
                                                          : CAIRO_FILTER_BILINEAR);
        // Tinted has left out the tint's alpha, so it is applied here.
        cairo_paint_with_alpha(c, image.Tint.a * _opacity);
        cairo_restore(c);
        cairo_surface_destroy(source);
    }

    void operator()(const TextCommand& text) {
        cairo_save(c);
        if (text.Inside) {
            cairo_rectangle(c, text.Inside->x, text.Inside->y, text.Inside->width,
                            text.Inside->height);
            cairo_clip(c);
        }
        // The outline goes first, because the text painted over it has to cover the half that lies
        // inside the letters.
        if (text.Outline.a > 0 && text.OutlineWidth > 0) Write(text, true);
        Write(text, false);
        cairo_restore(c);
    }

    void operator()(const MeshCommand& mesh) {
        Rect part;
        cairo_surface_t* pixels = mesh.Texture ? mesh.Texture->Pixels(part) : nullptr;
        // A texture that has no pixels yet draws nothing. Falling through would paint the
        // triangles in their corner colors, as for a mesh without a texture.
        if (mesh.Texture && !pixels) return;
        cairo_save(c);
        cairo_set_antialias(c, CAIRO_ANTIALIAS_NONE);  // avoids visible seams
        // Three indices form a triangle, and leftover ones are ignored: 7 indices give 2
        // triangles.
        for (size_t i = 0; i + 2 < mesh.Indices.size(); i += 3) {
            const Vertex* corners[3];
            for (int k = 0; k < 3; ++k) corners[k] = &mesh.Vertices[mesh.Indices[i + k]];
            pixels ? Textured(corners, *mesh.Texture, pixels, part) : Shaded(corners);
        }
        cairo_restore(c);
    }

private:
    // Each overload sets the source that a path is filled with. Returns false if there is none.
    bool Use(const Color& color) {
        Set(c, color, _opacity);
        return true;
    }
    bool Use(const GradientFill& fill) {
        cairo_pattern_t* pattern =
            cairo_pattern_create_linear(fill.From.x, fill.From.y, fill.To.x, fill.To.y);
        // A cairo stop holds color and alpha together, while the gradient has separate keys for
        // them. Sampling the gradient at the keys of both lists keeps the bends of both.
        const auto stop = [&](float time) {
            const Color color = fill.Gradient.At(time);
            cairo_pattern_add_color_stop_rgba(pattern, time, color.r, color.g, color.b,
                                              color.a * _opacity);
        };
        stop(0);
        for (const auto& key : fill.Gradient.Colors) stop(key.Time);
        for (const auto& key : fill.Gradient.Alphas) stop(key.Time);
        stop(1);
        cairo_set_source(c, pattern);
        // The context holds its own reference to the pattern.
        cairo_pattern_destroy(pattern);
        return true;
    }
    bool Use(const PictureFill& fill) {
        Rect part;
        cairo_surface_t* pixels = fill.Image ? fill.Image->Pixels(part) : nullptr;
        // A false result makes the caller skip the fill. The tile's size must not be empty, as it
        // is a divisor below.
        if (!pixels || part.IsEmpty() || fill.Tile.IsEmpty()) return false;
        cairo_surface_t* source = Tinted(*fill.Image, pixels, fill.Tint);
        // Cairo can only repeat a whole surface, so the part is copied into one of its own.
        // Otherwise a sprite would repeat its entire sheet.
        cairo_surface_t* tile = cairo_surface_create_similar_image(source, CAIRO_FORMAT_ARGB32,
                                                                   static_cast<int>(part.width),
                                                                   static_cast<int>(part.height));
        cairo_t* copy = cairo_create(tile);
        cairo_set_source_surface(copy, source, -part.x, -part.y);
        // The alpha goes into the copy, because cairo_fill takes none.
        cairo_paint_with_alpha(copy, fill.Tint.a * _opacity);
        cairo_destroy(copy);
        cairo_set_source_surface(c, tile, 0, 0);
        cairo_pattern_set_extend(cairo_get_source(c), CAIRO_EXTEND_REPEAT);
        // Pattern matrices map from the element's units to pixels. With a part 32 wide and a tile
        // 16 wide at x = 8, the scale is 2 and the offset -16, so 8 maps to pixel 0 and 24 to
        // pixel 32, where the next repetition starts.
        const double x = part.width / fill.Tile.width, y = part.height / fill.Tile.height;
        const cairo_matrix_t matrix{x, 0, 0, y, -fill.Tile.x * x, -fill.Tile.y * y};
        cairo_pattern_set_matrix(cairo_get_source(c), &matrix);
        cairo_surface_destroy(tile);
        cairo_surface_destroy(source);
        return true;
    }

    // Colors the current path by the distance travelled along it. Cairo has no such gradient, so
    // the path is cut into straight pieces, and each is stroked with a linear gradient for its
    // share of the total length.
    void StrokeAlong(const Gradient& gradient) {
        // The flat copy has curves replaced by short lines, so the loop below meets no curve
        // elements.
        cairo_path_t* path = cairo_copy_path_flat(c);
        cairo_new_path(c);
        struct Piece {
            Vector2 From, To;
        };
        std::vector<Piece> pieces;
        Vector2 at, begin;
        float total = 0;
        // The length counts the header as well as the points, so adding it leads to the next
        // element.
        for (int i = 0; i < path->num_data; i += path->data[i].header.length) {
            const cairo_path_data_t* data = &path->data[i];
            if (data->header.type == CAIRO_PATH_MOVE_TO) {
                at = begin = {float(data[1].point.x), float(data[1].point.y)};
                continue;
            }
            // Closing has no point of its own and leads back to where the subpath began.
            const Vector2 to = data->header.type == CAIRO_PATH_CLOSE_PATH
                                   ? begin
                                   : Vector2{float(data[1].point.x), float(data[1].point.y)};
            // Pieces without length are dropped, since their length is a divisor below.
            if (to != at) pieces.push_back({at, to});
            total += (to - at).Length();
            at = to;
        }
        cairo_path_destroy(path);
        float done = 0;
        for (const auto& [from, to] : pieces) {
            const float until = done + (to - from).Length();
            cairo_pattern_t* pattern = cairo_pattern_create_linear(from.x, from.y, to.x, to.y);
            const auto stop = [&](float time) {
                const Color color = gradient.At(time);
                // Converts a position on the whole path to one on this piece. With a total of 100
                // and a piece from 40 to 60, time 0.5 lies at (50 - 40) / 20 = 0.5.
                cairo_pattern_add_color_stop_rgba(pattern, (time * total - done) / (until - done),
                                                  color.r, color.g, color.b, color.a * _opacity);
            };
            stop(done / total);
            const auto between = [&](float time) {
                // Keys outside the piece belong to others, and its two ends get their own stops.
                if (time * total > done && time * total < until) stop(time);
            };
            for (const auto& key : gradient.Colors) between(key.Time);
            for (const auto& key : gradient.Alphas) between(key.Time);
            stop(until / total);
            cairo_set_source(c, pattern);
            cairo_move_to(c, from.x, from.y);
            cairo_line_to(c, to.x, to.y);
            cairo_stroke(c);
            cairo_pattern_destroy(pattern);
            done = until;
        }
    }

    // Paints one pass over the text, either the outline or the letters. Glyph offsets and font
    // metrics are relative to the font size, so they are scaled here.
    void Write(const TextCommand& command, bool outline) {
        const TextBlock& text = *command.Text;
        const Vector2 box = command.Box.Size();
        std::vector<cairo_glyph_t> glyphs;
        for (const TextBlock::Line& line : text.Lines()) {
            const Vector2 start = command.Box.Position() + text.LineAt(line, box, command.Align);
            const float baseline = start.y + line.Baseline;
            for (const TextBlock::PlacedRun& placed : line.Runs) {
                const GlyphRun& run = text.Shaped().Runs()[placed.Run];
                const TextSpan& span = text.Shaped().Text().Spans[run.Span];
                float x = start.x + placed.x;
                const float from = x;
                glyphs.clear();
                for (uint32_t i = placed.First; i < placed.Last; ++i) {
                    const Glyph& glyph = run.Glyphs[i];
                    // The glyph's offset moves just this glyph. The pen in x advances
                    // independently, and ends up at the right edge of the run for the underline.
                    glyphs.push_back({glyph.Id, x + glyph.x * text.FontSize(),
                                      baseline + glyph.y * text.FontSize()});
                    x += text.AdvanceOf(glyph);
                }
                // A span's own color replaces the command's for the letters, but the outline has
                // one color throughout.
                Set(c, outline ? command.Outline : span.Color.value_or(command.Color), _opacity);
                if (!run.Font) {  // fixed metrics
                    cairo_rectangle(c, from, baseline - text.FontSize() / 2, x - from,
                                    text.FontSize() / 2);
                    cairo_fill(c);
                    continue;
                }
                cairo_set_font_face(c, run.Font->Face);
                const double size = text.FontSize();
                // The third value slants the letters. The y axis points down, so points above the
                // baseline have a negative y and move right: at size 20 and slant 0.2, a point at
                // y = -0.5 moves by 2.
                const cairo_matrix_t matrix{size, 0, -size * run.Font->Slant, size, 0, 0};
                cairo_set_font_matrix(c, &matrix);
                if (outline) {
                    cairo_new_path(c);
                    cairo_glyph_path(c, glyphs.data(), static_cast<int>(glyphs.size()));
                    // A stroke is centered on the edge of the letter, so half of it falls inside.
                    // Doubling the width leaves OutlineWidth visible outside.
                    cairo_set_line_width(c, 2 * command.OutlineWidth);
                    cairo_set_line_join(c, CAIRO_LINE_JOIN_ROUND);
                    cairo_stroke(c);
                } else {
                    cairo_show_glyphs(c, glyphs.data(), static_cast<int>(glyphs.size()));
                }
                if (span.Underlined && !outline) {
                    cairo_rectangle(c, from, baseline + run.Font->UnderlineAt * text.FontSize(),
                                    x - from, run.Font->UnderlineWidth * text.FontSize());
                    cairo_fill(c);
                }
            }
        }
    }

    // Blends the corner colors across the triangle with a mesh pattern.
    void Shaded(const Vertex* (&corners)[3]) {
        cairo_pattern_t* pattern = cairo_pattern_create_mesh();
        cairo_mesh_pattern_begin_patch(pattern);
        cairo_mesh_pattern_move_to(pattern, corners[0]->Position.x, corners[0]->Position.y);
        cairo_mesh_pattern_line_to(pattern, corners[1]->Position.x, corners[1]->Position.y);
        cairo_mesh_pattern_line_to(pattern, corners[2]->Position.x, corners[2]->Position.y);
        // A patch has four corners. Cairo closes this one with a line back to the start, so the
        // fourth corner lies on the first and needs the same color, which k % 3 selects.
        for (int k = 0; k < 4; ++k) {
            const uint8_t* tint = corners[k % 3]->Tint;
            cairo_mesh_pattern_set_corner_color_rgba(pattern, k, tint[0] / 255., tint[1] / 255.,
                                                     tint[2] / 255., tint[3] / 255. * _opacity);
        }
        cairo_mesh_pattern_end_patch(pattern);
        cairo_set_source(c, pattern);
        // The pattern is transparent outside its patch, so painting without a clip fills just the
        // triangle.
        cairo_paint(c);
        cairo_pattern_destroy(pattern);
    }

    /// Tints the whole triangle with the average color of its corners.
    void Textured(const Vertex* (&corners)[3], const Image& image, cairo_surface_t* pixels,
                  const Rect& part) {
        const auto texel = [&](const Vertex& v) {
            // Texture coordinates count upwards and pixel rows downwards, so a v of 1 is the top
            // row of the part.
            return Vector2{part.x + v.Uv.x * part.width, part.y + (1 - v.Uv.y) * part.height};
        };
        const Vector2 t0 = texel(*corners[0]), t1 = texel(*corners[1]) - t0,
                      t2 = texel(*corners[2]) - t0;
        const Vector2 p0 = corners[0]->Position, p1 = corners[1]->Position - p0,
                      p2 = corners[2]->Position - p0;
        // Maps positions to texels: M p1 = t1, M p2 = t2.
        const Affine places{p1.x, p1.y, p2.x, p2.y, p0.x, p0.y};
        // Both transforms start from the triangle (0, 0), (1, 0), (0, 1). Undoing the first and
        // applying the second therefore leads from a position to its texel, which is the direction
        // that cairo expects of a pattern matrix.
        const Affine texels{t1.x, t1.y, t2.x, t2.y, t0.x, t0.y};
        const Affine map = texels * places.Inverse();
        // Corners on one line have no inverse transform, and there is no area to paint.
        if (std::isnan(map.a)) return;
        Color tint = Color::Clear;
        for (const Vertex* corner : corners) {
            // 765 is 3 times 255, so this adds up the average in the range 0 to 1: corners of 255,
            // 255 and 0 give about 0.667.
            tint.r += corner->Tint[0] / 765.f, tint.g += corner->Tint[1] / 765.f;
            tint.b += corner->Tint[2] / 765.f, tint.a += corner->Tint[3] / 765.f;
        }
        // The sums may miss 1 slightly by rounding. The tolerance keeps white triangles on the
        // original pixels and is still finer than one step in one corner, as 764 / 765 is about
        // 0.9987.
        const bool colored = tint.r < 0.999f || tint.g < 0.999f || tint.b < 0.999f;
        cairo_surface_t* source = Tinted(image, pixels, colored ? tint : Color::White);
        cairo_save(c);
        cairo_move_to(c, corners[0]->Position.x, corners[0]->Position.y);
        cairo_line_to(c, corners[1]->Position.x, corners[1]->Position.y);
        cairo_line_to(c, corners[2]->Position.x, corners[2]->Position.y);
        cairo_clip(c);
        cairo_pattern_t* pattern = cairo_pattern_create_for_surface(source);
        const cairo_matrix_t matrix{map.a, map.b, map.c, map.d, map.x, map.y};
        cairo_pattern_set_matrix(pattern, &matrix);
        cairo_pattern_set_extend(pattern, CAIRO_EXTEND_PAD);
        cairo_set_source(c, pattern);
        cairo_paint_with_alpha(c, tint.a * _opacity);
        cairo_pattern_destroy(pattern);
        cairo_restore(c);
        cairo_surface_destroy(source);
    }

    cairo_t* c;
    float _opacity;
};

}  // namespace

void PaintCommands(cairo_t* c, const std::vector<DrawCommand>& commands, float opacity) {
    // One brush serves the whole list. Later commands are painted over earlier ones, so the order
    // of the list matters.
    Brush brush(c, opacity);
    for (const DrawCommand& command : commands) std::visit(brush, command);
}

}  // namespace toolkit
