/*
 * Turns a JSON description into quadrilaterals that carry all their surface data in the vertices.
 * Build walks a list of things and sets the transform and look for each; BuildOne picks the shape,
 * which either recurses through Build or ends in Face, directly or by way of Flat or Profile. Face
 * reads the shared `_place`, `_look` and `_phase` and appends to `_mesh`, so a change of
 * transform, look or mesh has to be undone before the next thing. A moving thing gets a mesh of
 * its own while it is built.
 */
#include "fight/arenas/Mason.h"

#include <cmath>

#include "base/Exception.h"

namespace fight {
namespace {

Vector3 ReadSize(const base::Json& thing, const char* name, Vector3 usual) {
    if (!thing.contains(name)) return usual;
    const base::Json& value = thing[name];
    return value.is_number() ? Vector3::One * value.get<float>() : ReadVector(value);
}

// A number is an angle in degrees around the y axis, a list has one for each axis.
engine::Quaternion ReadTurn(const base::Json& thing) {
    if (!thing.contains("turn")) return {};
    const base::Json& turn = thing["turn"];
    return engine::Quaternion::Euler(turn.is_number() ? Vector3{0, turn.get<float>(), 0}
                                                      : ReadVector(turn));
}

}  // namespace

// Converts the looks once into the values that Face writes to each vertex. `parts` is kept by
// reference, so it must outlive the mason.
Mason::Mason(const base::Json& looks, const base::Json& parts)
    : _parts(parts), _place(Matrix4x4::Scale(Vector3::One)), _mesh(new engine::Mesh) {
    for (const auto& [name, text] : looks.items()) {
        Look& look = _looks[name];
        look.Base = ReadColor(text.at("color"));
        look.Base.a = text.value("glow", 0.f);
        const Color second = ReadColor(text.value("second", text.at("color")));
        look.Second = {second.r, second.g, second.b, text.value("lit", -1.f)};
        if (text.contains("tile")) {
            const base::Json& tile = text["tile"];
            look.Tile = {tile.at(0).get<float>(), tile.at(1).get<float>(),
                         text.value("shift", 0.5f), text.value("joint", 0.012f)};
        }
        look.Blink = text.value("blink", 0.f);
        look.Flow = text.value("flow", 0.f);
    }
}

// Hands over the mesh and leaves `_mesh` null, so nothing may be built afterwards.
std::unique_ptr<engine::Mesh> Mason::TakeStanding() {
    _mesh->Apply();
    return std::move(_mesh);
}

void Mason::Build(const base::Json& things) {
    for (const base::Json& thing : things) {
        const Matrix4x4 outer = _place;
        const Look* const outerLook = _look;
        // The mirror is applied after the thing's own transform, so it flips the position as well
        // as the shape: a pair at x = 3 stands at 3 and −3 within the enclosing thing.
        for (const float side : {1.f, -1.f}) {
            if (side < 0 && !thing.value("pair", false)) break;
            _place = outer * Matrix4x4::Scale({side, 1, 1}) *
                     Matrix4x4::TRS(ReadSize(thing, "at", {}), ReadTurn(thing),
                                    ReadSize(thing, "scale", Vector3::One));
            // Without a look of its own, a thing keeps that of the enclosing one. The pointer
            // stays valid because a map doesn't move its elements.
            if (thing.contains("look")) _look = &_looks.at(thing["look"].get<std::string>());
            BuildOne(thing);
            _place = outer;
            _look = outerLook;
        }
    }
}

void Mason::BuildOne(const base::Json& thing) {
    // Steps through 0.38, 0.76, 0.15, 0.53 and so on, which keeps the phases of things built one
    // after the other far apart. Face stores the phase in each vertex.
    _phase = std::fmod(_phase + 0.381966f, 1.f);
    if (thing.contains("moves")) {
        // Build the thing into a separate mesh, relative to its own position.
        std::unique_ptr<engine::Mesh> standing = std::move(_mesh);
        _mesh = std::make_unique<engine::Mesh>();
        // Taking the position out of the transform leaves rotation and scale in the mesh, whose
        // origin is then the point around which a node can turn it.
        const Vector3 at = _place.MultiplyPoint3x4({});
        _place = Matrix4x4::Translate(-at) * _place;
        base::Json still = thing;
        // Without this, the nested call would take the same branch again, without end.
        still.erase("moves");
        BuildOne(still);
        _mesh->Apply();
        _moving.push_back({at, thing["moves"], std::move(_mesh)});
        _mesh = std::move(standing);
        return;
    }
    if (thing.contains("box")) {
        Box(ReadVector(thing["box"]));
    } else if (thing.contains("column")) {
        Column(thing);
    } else if (thing.contains("profile")) {
        std::vector<Vector3> points;
        for (const base::Json& point : thing["profile"]) {
            points.push_back(
                {point.at(0), point.at(1), point.size() > 2 ? point.at(2) : base::Json(0)});
        }
        Profile(points, thing.value("deep", 0.f));
    } else if (thing.contains("puff")) {
        Puff(thing);
    } else if (thing.contains("rope")) {
        Rope(thing);
    } else if (thing.contains("cloth")) {
        Cloth(thing);
    } else if (thing.contains("flame")) {
        Flame(thing);
    } else if (thing.contains("row")) {
        Row(thing);
    } else if (thing.contains("things")) {
        Build(thing["things"]);
    } else if (thing.contains("part")) {
        Build(_parts.at(thing["part"].get<std::string>()));
    } else {
        throw base::FormatError("an object of an arena has no shape");
    }
}

// {"row": [names of parts to choose from], "count": n, "step": [x, y, z]}. "tall" and "wide" are
// the ranges of random factors for height and width. "rises" adds that share to the height for each
// meter of distance from the arena's center. "strays" and "leans" limit the random offset and
// rotation.
void Mason::Row(const base::Json& thing) {
    const base::Json& choice = thing["row"];
    const int count = thing.at("count").get<int>();
    const Vector3 step = ReadVector(thing.at("step"));
    const float strays = thing.value("strays", 0.f), leans = thing.value("leans", 0.f);
    const float rises = thing.value("rises", 0.f);
    const base::Json one = {1.f, 1.f};
    const base::Json tall = thing.value("tall", one), wide = thing.value("wide", one);
    // All random values come from this one dice in a fixed order. Another draw in the loop would
    // shift every later value for the same seed.
    Dice dice(thing.value("seed", 1u));
    const Matrix4x4 outer = _place;
    for (int i = 0; i < count; ++i) {
        // Centers the row on its own position: 4 elements lie at −1.5, −0.5, 0.5 and 1.5 steps.
        Vector3 at = step * (static_cast<float>(i) - static_cast<float>(count - 1) / 2);
        at += Vector3{dice.Between(-strays, strays), 0, dice.Between(-strays, strays)};
        // Measured after the enclosing transform, not within the row. With "rises" 0.02, an
        // element at a distance of 10 meters is 20% taller.
        const float far = std::abs(outer.MultiplyPoint3x4(at).x);
        const float high = dice.Between(tall.at(0), tall.at(1)) * (1 + rises * far);
        const float broad = dice.Between(wide.at(0), wide.at(1));
        const float turn = dice.Between(-leans, leans);
        const auto which = static_cast<size_t>(dice.Throw() * static_cast<float>(choice.size()));
        _place =
            outer * Matrix4x4::TRS(at, engine::Quaternion::Euler(0, turn, 0), {broad, high, broad});
        Build(_parts.at(choice.at(which).get<std::string>()));
    }
    _place = outer;
}

// Stands on y = 0, centered in x and z. The faces are front, left, right, top and bottom. Flat
// drops those without area, so a box of depth 0 is a single front panel.
void Mason::Box(Vector3 size) {
    const float x = size.x / 2, z = size.z / 2, y = size.y;
    Flat({-x, 0, -z}, {size.x, 0, 0}, {0, y, 0});
    Flat({-x, 0, z}, {0, 0, -size.z}, {0, y, 0});
    Flat({x, 0, -z}, {0, 0, size.z}, {0, y, 0});
    Flat({-x, y, -z}, {size.x, 0, 0}, {0, 0, size.z});
    Flat({-x, 0, z}, {size.x, 0, 0}, {0, 0, -size.z});
}

// {"column": [radius at the bottom, radius at the top, height], "sides": n, "hole": radius}
void Mason::Column(const base::Json& thing) {
    const auto [foot, top, high] = ReadVector(thing["column"]);
    const int sides = thing.value("sides", 10);
    const float hole = thing.value("hole", 0.f);
    const float step = 6.2831853f / static_cast<float>(sides), wide = step * std::max(foot, top);
    // Tilts the normals with the wall: radii 1 and 0.5 at height 2 give 0.25, and (1, 0.25) is
    // perpendicular to the wall's direction (−0.5, 2).
    const Vector3 slope{0, (foot - top) / high, 0};
    const auto flat = [](Vector3 way, float radius, float y) {
        return Corner{{way.x * radius, y, way.z * radius}, {way.x * radius, way.z * radius}};
    };
    for (int i = 0; i < sides; ++i) {
        // The half step turns a column of 4 sides so that one of them faces the viewer: its
        // corners are at 45, 135, 225 and 315 degrees.
        const float angle = (static_cast<float>(i) + 0.5f) * step, u = static_cast<float>(i) * wide;
        const Vector3 a{std::cos(angle), 0, std::sin(angle)};
        const Vector3 b{std::cos(angle + step), 0, std::sin(angle + step)};
        // With more than 4 sides, neighbors share these normals and the edges look round;
        // otherwise the face normals keep them sharp.
        const Vector3 normals[] = {a + slope, b + slope, b + slope, a + slope};
        Face({{a * foot, {u, 0}},
              {b * foot, {u + wide, 0}},
              {b * top + Vector3{0, high, 0}, {u + wide, high}},
              {a * top + Vector3{0, high, 0}, {u, high}}},
             {0, high}, sides > 4 ? normals : nullptr);
        if (top > 0) {
            Face({flat(a, hole, high), flat(a, top, high), flat(b, top, high), flat(b, hole, high)},
                 {});
        }
        if (foot > 0) {
            Face({flat(b, hole, 0), flat(b, foot, 0), flat(a, foot, 0), flat(a, hole, 0)}, {});
        }
    }
}

// Makes a front face between neighboring points and, if `deep` is positive, the upper, lower and
// end faces. `points` must not be empty. Texture heights count from the lowest point of the lower
// outline, so that patterns continue from face to face.
void Mason::Profile(const std::vector<Vector3>& points, float deep) {
    float low = points[0].z, high = points[0].y;
    for (const Vector3 point : points) {
        low = std::min(low, point.z);
        high = std::max(high, point.y);
    }
    const float near = -deep / 2;
    const Vector3 back{0, 0, deep};
    const auto above = [&](Vector3 point) { return Vector3{point.x, point.y, near}; };
    const auto below = [&](Vector3 point) { return Vector3{point.x, point.z, near}; };
    const auto corner = [&](Vector3 p) { return Corner{p, {p.x, p.y - low}}; };
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vector3 a = below(points[i]), b = below(points[i + 1]);
        const Vector3 c = above(points[i + 1]), d = above(points[i]);
        // Two points with the same x make a vertical step. It has no front face, but with a depth
        // the Flat of the upper outline becomes the wall of the step.
        if (b.x > a.x) Face({corner(a), corner(b), corner(c), corner(d)}, {0, high - low});
        if (deep <= 0) continue;
        Flat(d, c - d, back);
        Flat(a + back, b - a, -back);
    }
    if (deep <= 0) return;
    const Vector3 left = below(points.front()), right = below(points.back());
    Flat(left + back, -back, above(points.front()) - left);
    Flat(right, back, above(points.back()) - right);
}

// Clouds, smoke and treetops: {"puff": [width, height], "bumps": n, "seed": n}. "flat" gives them a
// straight lower edge.
void Mason::Puff(const base::Json& thing) {
    const float wide = thing["puff"].at(0).get<float>(), high = thing["puff"].at(1).get<float>();
    const int bumps = thing.value("bumps", 5);
    const bool isFlat = thing.value("flat", false);
    Dice dice(thing.value("seed", 1u));
    struct Ball {
        float X, Y, R;
    };
    std::vector<Ball> balls;
    for (int i = 0; i < bumps; ++i) {
        // The outline is worked out for a width and height of 1 and scaled at the end. 5 bumps
        // have t = −0.8, −0.4, 0, 0.4 and 0.8, and their greatest possible radius shrinks from 0.5
        // in the middle to 0.27 at the sides.
        const float t = (static_cast<float>(i) + 0.5f) / static_cast<float>(bumps) * 2 - 1;
        const float r = (1 - 0.72f * t * t) * dice.Between(0.75f, 1) / 2;
        balls.push_back({t * 0.5f * (1 - 0.5f / static_cast<float>(bumps)), r, r});
    }
    std::vector<Vector3> points;
    const int columns = bumps * 7;
    for (int i = 0; i <= columns; ++i) {
        const float x = static_cast<float>(i) / static_cast<float>(columns) - 0.5f;
        float top = 0.02f, bottom = isFlat ? 0 : 0.5f;
        for (const Ball& ball : balls) {
            // The bumps are circles only if the puff is as wide as their number requires; otherwise
            // they are stretched.
            const float across = (x - ball.X) * static_cast<float>(bumps) * 0.42f / (ball.R * 2);
            if (std::abs(across) >= 1) continue;
            const float half = std::sqrt(1 - across * across) * ball.R;
            top = std::max(top, isFlat ? ball.R * 0.9f + half : 0.5f + half * 1.1f);
            if (!isFlat) bottom = std::min(bottom, 0.5f - half * 0.9f);
        }
        const bool isEnd = i == 0 || i == columns;
        // Both outlines meet at the ends, so that the puff closes in a point.
        if (isEnd) top = bottom = isFlat ? 0 : 0.5f;
        points.push_back({x * wide, top * high, bottom * high});
    }
    Profile(points, 0);
}

// {"rope": [end point], "sag": meters, "thick": meters}. It starts at the thing's position.
void Mason::Rope(const base::Json& thing) {
    const Vector3 to = ReadVector(thing["rope"]);
    const float sag = thing.value("sag", 0.f), thick = thing.value("thick", 0.03f);
    const int pieces = sag > 0 ? 12 : 1;
    const Vector3 way = to.Normalized();
    // Perpendicular to the line between the ends, in the x-y plane, so that the ribbon shows its
    // front to the viewer whether it runs left or right.
    const Vector3 side = Vector3{-way.y, way.x, 0} * (thick / 2);
    const auto at = [&](int i) {
        const float t = static_cast<float>(i) / static_cast<float>(pieces);
        // This parabola is 0 at both ends and reaches the full `sag` at t = 0.5, where 4 * 0.5 *
        // 0.5 = 1.
        return to * t - Vector3{0, 4 * sag * t * (1 - t), 0};
    };
    for (int i = 0; i < pieces; ++i) {
        const Vector3 a = at(i), b = at(i + 1);
        Face({{a - side}, {b - side}, {b + side}, {a + side}}, {});
    }
}

// {"cloth": [width, height], "sway": meters}. It hangs from its upper edge or, with "flies",
// flutters from its left edge.
void Mason::Cloth(const base::Json& thing) {
    const float wide = thing["cloth"].at(0).get<float>(), high = thing["cloth"].at(1).get<float>();
    const float sway = thing.value("sway", 0.1f), notch = thing.value("notch", 0.f);
    const bool flies = thing.value("flies", false);
    // The steps are fine only along the direction in which the cloth bends. A hanging cloth still
    // needs a middle column, because the notch has its peak there.
    const int columns = flies ? 8 : 2, rows = flies ? 1 : 8;
    const auto corner = [&](int column, int row) {
        const float x = static_cast<float>(column) / static_cast<float>(columns);
        const float y = static_cast<float>(row) / static_cast<float>(rows);
        // Share of the sway that a corner gets: 0 at the edge that is held, 1 at the opposite one.
        const float free = flies ? x : 1 - y;
        const float cut = row == 0 && !flies ? notch * (1 - std::abs(2 * x - 1)) : 0;
        return Corner{{(flies ? x : x - 0.5f) * wide, (y - 1) * high + cut, 0},
                      {x * wide, y * high},
                      sway * free};
    };
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            Face({corner(column, row), corner(column + 1, row), corner(column + 1, row + 1),
                  corner(column, row + 1)},
                 {0, high});
        }
    }
}

// {"flame": [width, height], "sway": meters}. It stands on its base and flickers.
void Mason::Flame(const base::Json& thing) {
    const float wide = thing["flame"].at(0).get<float>(), high = thing["flame"].at(1).get<float>();
    const float sway = thing.value("sway", 0.08f);
    // Shares of the full width at six heights, from the base up. The final 0 closes the flame in a
    // point.
    constexpr float Widths[] = {0.7f, 1, 0.92f, 0.66f, 0.34f, 0};
    constexpr int Rows = std::size(Widths) - 1;
    const auto corner = [&](int row, float side) {
        const float y = static_cast<float>(row) / Rows;
        return Corner{{Widths[row] * wide / 2 * side, y * high, 0}, {side, y * high}, sway * y};
    };
    for (int row = 0; row < Rows; ++row) {
        Face({corner(row, -1), corner(row, 1), corner(row + 1, 1), corner(row + 1, -1)}, {0, high});
    }
}

void Mason::Flat(Vector3 lowerLeft, Vector3 right, Vector3 up) {
    // Measure after scaling, so that tiles have the same size on stretched things.
    const auto length = [&](Vector3 v) {
        return (_place.MultiplyPoint3x4(v) - _place.MultiplyPoint3x4({})).Length();
    };
    const Vector2 size{length(right), length(up)};
    // A surface without area has no direction for a normal.
    if (size.x < 1e-5f || size.y < 1e-5f) return;
    Face({{lowerLeft, {}},
          {lowerLeft + right, {size.x, 0}},
          {lowerLeft + right + up, size},
          {lowerLeft + up, {0, size.y}}},
         size);
}

void Mason::Face(const Corner (&corners)[4], Vector2 size, const Vector3* normals) {
    if (!_look) throw base::FormatError("an object of an arena has no material");
    const auto first = static_cast<std::uint32_t>(_mesh->Positions.size());
    Vector3 at[4];
    for (int i = 0; i < 4; ++i) at[i] = _place.MultiplyPoint3x4(corners[i].At);
    const Vector3 origin = _place.MultiplyPoint3x4({});
    const Vector3 x = _place.MultiplyPoint3x4({1, 0, 0}) - origin;
    const Vector3 y = _place.MultiplyPoint3x4({0, 1, 0}) - origin;
    const Vector3 z = _place.MultiplyPoint3x4({0, 0, 1}) - origin;
    // A mirroring transform, such as that of the second copy in a pair, reverses the order of the
    // corners. The face normal and the triangles have to be reversed with it, or the front would
    // count as the back.
    const bool isMirrored = Dot(Cross(x, y), z) < 0;
    // The diagonals give a normal even where two corners coincide, as at the tip of a flame.
    Vector3 own = Cross(at[2] - at[0], at[1] - at[3]);
    if (isMirrored) own = -own;
    for (int i = 0; i < 4; ++i) {
        const Vector3 n = normals ? x * normals[i].x + y * normals[i].y + z * normals[i].z : own;
        _mesh->Positions.push_back(at[i]);
        _mesh->Normals.push_back(n.Normalized());
        _mesh->Uv.push_back(corners[i].Uv);
        _mesh->Uv2.push_back(size);
        _mesh->Colors.push_back(_look->Base);
        // Second color, tiles and motion travel in the channels meant for bones and tangents.
        // Since each vertex carries its whole look, surfaces with different looks fit into one
        // mesh.
        _mesh->BoneWeights.push_back(_look->Second);
        _mesh->Tangents.push_back(_look->Tile);
        _mesh->BoneIndices.push_back({corners[i].Sway, _phase, _look->Blink, _look->Flow});
    }
    for (const std::uint32_t i : isMirrored
                                     ? std::initializer_list<std::uint32_t>{0, 1, 3, 1, 2, 3}
                                     : std::initializer_list<std::uint32_t>{0, 3, 1, 1, 3, 2}) {
        _mesh->Indices.push_back(first + i);
    }
}

}  // namespace fight
