/*
 * Builds the meshes of a figure from shapes listed in JSON. The constructor models the parts one
 * after another: a field of distances is covered with triangles, simplified, bound to bones and
 * painted. Finish then shades the parts and drops what is hidden, which needs the shapes of all
 * parts, and merges them into one mesh per layer: shadow, ink outline and painted surface. The
 * order of parts in the JSON matters, since a stamp looks for its surface among the parts already
 * modelled.
 */
#include "fight/figures/Sculptor.h"

#include <map>

#include "base/Exception.h"
#include "fight/figures/Draft.h"
#include "fight/figures/SurfaceNet.h"

namespace fight {
namespace {

using enum Bones::Bone;
using Bones::ToRight;

using engine::Color;

// One piece of the figure with its shapes and three versions of its mesh. Plain stays empty if Ink
// is 0, and Rough stays empty for stamps, so these add nothing to the outline or the shadow.
struct Part {
    std::string Name;
    std::vector<Shape> Shapes;
    int Paint = 0;
    float Ink = 1;           ///< thickness of its ink outline
    bool HasFacets = false;  ///< flat-shaded triangles, for stone and metal
    bool IsStamp = false;    ///< lies on the surface of another part
    bool IsWhole = false;    ///< keeps what other parts hide, since it shows once they move
    Draft Surface;           ///< painted
    Draft Plain;             ///< without paint, for the ink outline
    Draft Rough;             ///< few triangles, for the shadow
};

/// Binds each corner to the bones with the nearest shapes.
void Hang(Draft& surface, const std::vector<Shape>& shapes, float bend) {
    std::map<int, float> nearest;
    for (Draft::Corner& corner : surface.Corners) {
        nearest.clear();
        float best = 10;
        for (const Shape& shape : shapes) {
            if (shape.IsCut) continue;
            const float d = shape.Distance(corner.At);
            // Keeps one entry for each bone, with the distance of its nearest shape, so that a
            // bone with many shapes gets no more weight than one with a single shape.
            const auto [entry, isNew] = nearest.try_emplace(shape.Bone, d);
            entry->second = std::min(entry->second, d);
            best = std::min(best, d);
        }
        std::vector<std::pair<float, int>> shares;
        for (const auto& [bone, d] : nearest)
            shares.emplace_back(std::exp((best - d) / bend), bone);
        std::sort(shares.begin(), shares.end(), std::greater<>());
        // Fewer than four bones are filled up with bone 0 at share 0, which has no effect. With a
        // bend of 0.018, a bone that is 0.018 farther away than the nearest has a share of 0.37,
        // so the two weights are 0.73 and 0.27.
        shares.resize(4);
        float sum = 0;
        for (const auto& [share, bone] : shares) sum += share;
        for (int i = 0; i < 4; ++i) {
            corner.Bones[i] = shares[i].second;
            corner.Weights[i] = shares[i].first / sum;
        }
    }
}

/// Sorts triangles by position, so that the GPU finds most vertices in its cache.
void SortForCache(Surface& mesh) {
    const auto place = [&](size_t triangle) {
        // The offset makes coordinates positive before the cast to an unsigned number. Twelve bits
        // at 1024 steps per unit cover 4 units: x and z from -2 to 2, y from -1 to 3.
        const Vector3 at = mesh.Positions[mesh.Indices[triangle * 3]] + Vector3{2, 1, 2};
        std::uint64_t code = 0;
        for (int bit = 11; bit >= 0; --bit) {
            for (const float part : {at.x, at.y, at.z}) {
                // Interleaves the bits of x, y and z, highest first, so that triangles with close
                // codes are mostly close in space.
                code = code << 1 | (static_cast<std::uint64_t>(part * 1024) >> bit & 1);
            }
        }
        return code;
    };
    std::vector<std::pair<std::uint64_t, size_t>> order;
    for (size_t i = 0; i < mesh.Indices.size() / 3; ++i) order.emplace_back(place(i), i);
    std::sort(order.begin(), order.end());

    std::vector<std::uint32_t> indices, corners;
    std::vector<std::uint32_t> moved(mesh.Positions.size(), UINT32_MAX);
    for (const auto& [code, triangle] : order) {
        for (size_t i = 0; i < 3; ++i) {
            const std::uint32_t corner = mesh.Indices[triangle * 3 + i];
            // Vertices are renumbered in the order of their first use, and those that no triangle
            // uses are left out.
            if (moved[corner] == UINT32_MAX) {
                moved[corner] = static_cast<std::uint32_t>(corners.size());
                corners.push_back(corner);
            }
            indices.push_back(moved[corner]);
        }
    }
    // Rearranges one vertex array to match the new numbers. Each array in the mesh must go through
    // this, or its values would belong to other vertices.
    const auto sort = [&](auto& values) {
        auto sorted = values;
        for (size_t i = 0; i < corners.size(); ++i) sorted[i] = values[corners[i]];
        sorted.resize(corners.size());
        values = std::move(sorted);
    };
    sort(mesh.Positions);
    sort(mesh.Normals);
    sort(mesh.Tangents);
    sort(mesh.Colors);
    sort(mesh.Uv);
    sort(mesh.BoneWeights);
    sort(mesh.BoneIndices);
    mesh.Indices = std::move(indices);
}

class Sculptor {
public:
    Sculptor(const base::Json& figure, const base::Json& anatomy, const Skeleton& skeleton)
        : _figure(figure), _anatomy(anatomy), _skeleton(skeleton) {
        _girth.assign(skeleton.Rest().size(), 1);
        if (figure.contains("girth")) {
            for (const auto& [name, girth] : figure["girth"].items()) {
                for (const int bone : skeleton.Find(name)) _girth[bone] = girth.get<float>();
            }
        }
        // The palms have the girth of the hands. This comes after the loop, so it also replaces a
        // girth given for a palm.
        for (const int side : {0, ToRight}) _girth[LeftPalm + side] = _girth[LeftHand + side];
        _ink = FindPaint("ink");
        for (const base::Json& text : figure.at("parts")) Model(text);
    }

    std::array<fight::Surface, FigureLayers> Finish() {
        // Hiding is decided by the shapes of the other parts, not by their triangles, so dropping
        // triangles of one part doesn't change the result for the next. Rough isn't thinned out.
        for (size_t i = 0; i < _parts.size(); ++i) {
            Shade(_parts[i]);
            DropHidden(i, _parts[i].Surface);
            DropHidden(i, _parts[i].Plain);
        }
        constexpr Draft Part::*Layers[] = {&Part::Rough, &Part::Plain, &Part::Surface};
        std::array<fight::Surface, FigureLayers> all;
        for (size_t i = 0; i < FigureLayers; ++i) {
            for (const Part& part : _parts) Append(part, part.*Layers[i], all[i]);
            SortForCache(all[i]);
        }
        return all;
    }

private:
    // Returns the index of a color and adds it on first use. Only "ink" may be absent from the
    // figure's colors; it then has the dark default. Any other unknown name throws.
    int FindPaint(const std::string& name) {
        for (size_t i = 0; i < _paints.size(); ++i) {
            if (_paints[i].first == name) return static_cast<int>(i);
        }
        Color color{0.05f, 0.04f, 0.09f, 0};
        const base::Json& colors = _figure.at("colors");
        if (colors.contains(name)) {
            const base::Json& text = colors[name];
            const bool isPlain = text.is_string();
            color = ReadColor(isPlain ? text : text.at("color"));
            // The alpha channel carries the material instead of opacity: -1 for skin, 2 for
            // glowing colors, otherwise the gloss. Skin is tested first, so "glows" and "gloss"
            // have no effect on it.
            color.a = name == "skin"               ? -1
                      : isPlain                    ? 0
                      : text.value("glows", false) ? 2
                                                   : text.value("gloss", 0.f);
        } else if (name != "ink") {
            throw base::FormatError("Sculptor: unknown color " + name);
        }
        _paints.emplace_back(name, color);
        return static_cast<int>(_paints.size()) - 1;
    }

    // The steps depend on each other. The bones are bound before Plain and Rough are copied, so
    // that these move along, and the paint comes after the copies, so that its finer triangles
    // don't burden the outline and the shadow.
    void Model(const base::Json& text) {
        Part part{text.at("name").get<std::string>()};
        part.Paint = FindPaint(text.at("color").get<std::string>());
        part.Ink = text.value("ink", 1.f);
        part.HasFacets = text.value("facets", false);
        part.IsWhole = text.value("whole", false);
        if (text.contains("like")) {
            const base::Json& like = text["like"];
            for (const base::Json& name : like.is_array() ? like : base::Json::array({like})) {
                ReadShapes(_anatomy.at(name.get<std::string>()), _skeleton, &_girth, part.Shapes);
            }
        }
        if (text.contains("shapes")) {
            ReadShapes(text["shapes"], _skeleton, nullptr, part.Shapes);
        }
        // The field holds pointers to the shapes, so the part's list must not grow from here on
        // while the field is in use. The same is true of `_parts` and Below, which is why the part
        // is added only at the end.
        Field field{All(part.Shapes)};
        if (text.contains("stamp")) {
            part.IsStamp = true;
            field.Raise = text.value("raise", 0.0015f);
            const auto surface = text["stamp"].get<std::string>();
            for (const Part& below : _parts) {
                if (below.Name == surface) field.Below = All(below.Shapes);
            }
            if (field.Below.empty())
                throw base::FormatError("Sculptor: no part below " + part.Name);
        }
        const float cell = text.value("cell", 0.022f);
        part.Surface = Cover(field, part.Shapes, cell);
        // Keep corners where the surface bends, since shading needs them.
        part.Surface.Simplify(text.value("tolerance", cell * 0.06f), cell * 3.5f, 0.84f);
        for (Draft::Corner& corner : part.Surface.Corners) {
            const float far = part.HasFacets ? 0.002f : cell * 0.3f;
            // Normals come from the slope of the field rather than from the triangles, so
            // simplifying doesn't make the shading uneven. At the default cell, smooth parts use
            // 0.0066 and faceted ones 0.002, which rounds edges less.
            corner.Normal = field.Near(corner.At, far * 2).Slope(corner.At, far).Normalized();
        }
        if (part.IsStamp) {  // the side toward the surface below is never seen
            // Only triangles with all three corners close to the surface below are removed, within
            // 0.00045 at the default raise. Those at the rim have a higher corner and stay, which
            // keeps the edge closed.
            std::erase_if(part.Surface.Triangles, [&](const Draft::Triangle& triangle) {
                return std::all_of(triangle.Corners.begin(), triangle.Corners.end(), [&](auto i) {
                    return Distance(field.Below, part.Surface.Corners[i].At) < field.Raise * 0.3f;
                });
            });
        }
        // Clothes that cling to the body bend with it.
        std::vector<Shape> below;
        // The shapes below exist only for stamps. Any other part is bound to its own shapes even
        // if it clings.
        if (text.value("clings", false)) {
            for (const Shape* shape : field.Below) below.push_back(*shape);
        }
        Hang(part.Surface, below.empty() ? part.Shapes : below, text.value("bend", 0.018f));
        for (Draft::Triangle& triangle : part.Surface.Triangles) triangle.Paint = part.Paint;
        if (part.Ink > 0) {
            part.Plain = part.Surface;
            part.Plain.Simplify(0.002f, 0.15f, 0.6f);
        }
        if (!part.IsStamp) {
            part.Rough = part.Surface;
            part.Rough.Simplify(0.006f, 0.3f, 0);
        }
        if (text.contains("paint")) {
            for (const base::Json& paint : text["paint"]) Paint(part, paint, cell);
        }
        _parts.push_back(std::move(part));
    }

    void Paint(Part& part, const base::Json& text, float cell) {
        std::vector<Shape> shapes;
        // A paint without a list of shapes is itself read as a single shape.
        ReadShapes(text.contains("shapes") ? text["shapes"] : base::Json::array({text}), _skeleton,
                   nullptr, shapes);
        const std::vector<const Shape*> all = All(shapes);
        const auto distance = [&](Vector3 p) { return Distance(all, p); };
        // Adds triangles along the edge of the painted area first, since a triangle has one paint
        // and a coarse mesh would give a jagged edge.
        part.Surface.Refine(distance, cell * 0.12f);
        if (const float line = text.value("line", 0.f); line > 0) {
            // The ink reaches beyond the shape by the width of the line, and the color painted
            // next covers its inner part. A line of 0.004 thus leaves a rim of 0.004 around the
            // color, so the order of the two matters.
            part.Surface.Paint([&](Vector3 p) { return distance(p) - line; }, _ink);
        }
        part.Surface.Paint(distance, FindPaint(text.at("color").get<std::string>()));
    }

    /// Returns the distance to the nearest other part, without stamps and without hair and cloth,
    /// which may swing away.
    float Others(Vector3 p, size_t without) const {
        float nearest = 10;
        for (size_t i = 0; i < _parts.size(); ++i) {
            if (i == without || _parts[i].IsStamp) continue;
            // The first shape decides for the whole part: bones from Count on belong to strands. A
            // part therefore needs at least one shape.
            if (_parts[i].Shapes.front().Bone >= Bones::Count) continue;
            nearest = std::min(nearest, Distance(All(_parts[i].Shapes), p));
        }
        return nearest;
    }

    /// Darkens corners in hollows.
    void Shade(Part& part) const {
        std::vector<const Shape*> shapes;
        for (const Part& other : _parts) {
            if (other.IsStamp) continue;
            for (const Shape& shape : other.Shapes) {
                // A part on a strand still darkens itself, but not other parts, where its shadow
                // would stay behind when it swings away.
                if (!shape.IsCut && (&other == &part || shape.Bone < Bones::Count))
                    shapes.push_back(&shape);
            }
        }
        for (Draft::Corner& corner : part.Surface.Corners) {
            float open = 0;
            // Looks at how much room there is at two distances along the normal, each worth half.
            // If the near point is free but a shape is 0.035 from the far one, the light is 0.5 +
            // 0.25 = 0.75.
            for (const float way : {0.025f, 0.07f}) {
                float free = way;
                const Vector3 p = corner.At + corner.Normal * way;
                for (const Shape* shape : shapes) free = std::min(free, shape->Distance(p));
                open += std::max(free, 0.f) / way * 0.5f;
            }
            corner.Light = open;
        }
    }

    /// Removes triangles deep inside other parts, which are never seen.
    void DropHidden(size_t index, Draft& surface) const {
        if (_parts[index].IsWhole) return;
        std::vector<bool> isHidden(surface.Corners.size());
        for (size_t i = 0; i < isHidden.size(); ++i) {
            isHidden[i] = Others(surface.Corners[i].At, index) < -0.008f;
        }
        std::erase_if(surface.Triangles, [&](const Draft::Triangle& triangle) {
            const auto& v = triangle.Corners;
            // A triangle with even one corner outside the limit stays, so no gap opens where two
            // parts meet. The corners themselves remain in the draft, and Append skips those
            // without triangles.
            return isHidden[v[0]] && isHidden[v[1]] && isHidden[v[2]];
        });
    }

    void Append(const Part& part, const Draft& surface, fight::Surface& mesh) const {
        std::map<std::pair<std::uint32_t, int>, std::uint32_t> known;
        const auto add = [&](std::uint32_t index, int paint, const Vector3* normal) {
            const auto next = static_cast<std::uint32_t>(mesh.Positions.size());
            if (!normal) {
                // Triangles share a vertex only if they have the same paint, as the color is
                // stored per vertex and would otherwise run across the edge. Faceted parts get new
                // vertices for each triangle, since each has its own normal.
                const auto [entry, isNew] = known.try_emplace({index, paint}, next);
                if (!isNew) return entry->second;
            }
            const Draft::Corner& corner = surface.Corners[index];
            const auto& [w, b] = std::pair(corner.Weights, corner.Bones);
            mesh.Positions.push_back(corner.At);
            mesh.Normals.push_back(normal ? *normal : corner.Normal);
            // The tangent holds the smooth normal, which a faceted part doesn't have in its
            // normals.
            mesh.Tangents.push_back({corner.Normal.x, corner.Normal.y, corner.Normal.z, 0});
            mesh.Colors.push_back(_paints[paint].second);
            // The texture coordinates carry the light from Shade and the thickness of the outline.
            mesh.Uv.push_back({corner.Light, part.Ink});
            mesh.BoneWeights.push_back({w[0], w[1], w[2], w[3]});
            mesh.BoneIndices.push_back({static_cast<float>(b[0]), static_cast<float>(b[1]),
                                        static_cast<float>(b[2]), static_cast<float>(b[3])});
            return next;
        };
        for (const Draft::Triangle& triangle : surface.Triangles) {
            const auto& v = triangle.Corners;
            Vector3 flat;
            if (part.HasFacets) {
                const auto& c = surface.Corners;
                flat = Cross(c[v[1]].At - c[v[0]].At, c[v[2]].At - c[v[0]].At).Normalized();
                // Turns the flat normal to the side of the smooth one, so it points outward
                // whichever way the corners are ordered.
                if (Dot(flat, c[v[0]].Normal) < 0) flat = -flat;
            }
            for (const std::uint32_t corner : v) {
                mesh.Indices.push_back(
                    add(corner, triangle.Paint, part.HasFacets ? &flat : nullptr));
            }
        }
    }

    const base::Json& _figure;
    const base::Json& _anatomy;
    const Skeleton& _skeleton;
    Girth _girth;
    // Triangles store indices into this list, so entries may be added but not moved or removed.
    std::vector<std::pair<std::string, Color>> _paints;
    int _ink = 0;
    std::vector<Part> _parts;
};

}  // namespace

std::array<Surface, FigureLayers> Sculpt(const base::Json& figure, const base::Json& anatomy,
                                         const Skeleton& skeleton) {
    return Sculptor(figure, anatomy, skeleton).Finish();
}

}  // namespace fight
