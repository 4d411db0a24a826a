/*
 * Turns a signed distance field into a triangle mesh with one vertex for each grid cell that the
 * surface passes through. The grid is sampled in blocks, so that space far from the surface costs
 * one evaluation per block. Vertices are then placed in the cells and pulled onto the surface, and
 * finally each grid edge that crosses the surface is covered by a quad between the four cells
 * around it. These passes depend on each other's complete results and have to run in this order.
 */
#include "fight/figures/SurfaceNet.h"

namespace fight {
namespace {

// Does all its work in the constructor and leaves the mesh in `Surface`. Grid values are negative
// inside; zero counts as outside.
class Net {
public:
    Net(const Field& field, const std::vector<Shape>& shapes, float cell) : _cell(cell) {
        Vector3 min{10, 10, 10}, max{-10, -10, -10};
        for (const Shape& shape : shapes) {
            // Cuts only remove material, so they cannot enlarge the bounding box.
            if (shape.IsCut) continue;
            const Vector3 reach = Vector3::One * (shape.Reach() + cell * 2);
            const Vector3 low = shape.Middle - reach, high = shape.Middle + reach;
            min = {std::min(min.x, low.x), std::min(min.y, low.y), std::min(min.z, low.z)};
            max = {std::max(max.x, high.x), std::max(max.y, high.y), std::max(max.z, high.z)};
        }
        _min = min;
        const Vector3 size = (max - min) / (cell * Block);
        // Rounds up to whole blocks: 4.3 blocks become 5, which is 30 points.
        _x = static_cast<int>(size.x + 1) * Block;
        _y = static_cast<int>(size.y + 1) * Block;
        _z = static_cast<int>(size.z + 1) * Block;
        // Blocks that are skipped below keep the value 1, outside, and have no vertices.
        _values.assign(static_cast<size_t>(_x) * _y * _z, 1);
        _knots.assign(_values.size(), -1);
        // Half the diagonal of a unit cube is about 0.866, so a sphere of this radius around the
        // middle encloses the block.
        const float half = Block * cell * 0.87f;
        std::vector<std::pair<Vector3, Field>> blocks;
        for (int z = 0; z < _z; z += Block) {
            for (int y = 0; y < _y; y += Block) {
                for (int x = 0; x < _x; x += Block) {
                    const Vector3 middle = Point(Vector3(x, y, z) + Vector3::One * (Block * 0.5f));
                    const float d = field(middle);
                    if (d > half + cell) continue;
                    const bool isSolid = d < -half - cell;
                    // Close to the surface, only shapes that can matter within the block are kept,
                    // which makes the many evaluations below cheaper.
                    const Field near = isSolid ? Field{} : field.Near(middle, half + cell * 2);
                    for (int k = 0; k < Block * Block * Block; ++k) {
                        // Splits k into three digits of base 6: 100 becomes 4, 4 and 2.
                        const int i = x + k % Block, j = y + k / Block % Block,
                                  l = z + k / Block / Block;
                        _values[Index(i, j, l)] = isSolid ? -1 : near(Point(Vector3(i, j, l)));
                    }
                    if (!isSolid) blocks.emplace_back(Vector3(x, y, z), near);
                }
            }
        }
        // A cell at the edge of a block reads corners from the next one, so this has to wait until
        // all values are filled in.
        for (const auto& [corner, near] : blocks) {
            for (int k = 0; k < Block * Block * Block; ++k) {
                Tie(near, static_cast<int>(corner.x) + k % Block,
                    static_cast<int>(corner.y) + k / Block % Block,
                    static_cast<int>(corner.z) + k / Block / Block);
            }
        }
        // Stays one point away from the border, because `Weave` looks one step back and one step
        // ahead.
        for (int z = 1; z + 1 < _z; ++z) {
            for (int y = 1; y + 1 < _y; ++y) {
                for (int x = 1; x + 1 < _x; ++x) Weave(x, y, z);
            }
        }
    }

    Draft Surface;

private:
    static constexpr int Block = 6;

    size_t Index(int x, int y, int z) const { return (static_cast<size_t>(z) * _y + y) * _x + x; }
    Vector3 Point(Vector3 cell) const { return _min + cell * _cell; }

    // Creates the vertex of the cell whose lowest corner is x, y, z. The bits of a corner's number
    // are its offsets along x, y and z.
    void Tie(const Field& field, int x, int y, int z) {
        if (x + 1 >= _x || y + 1 >= _y || z + 1 >= _z) return;
        float at[8];
        int inside = 0;
        for (int i = 0; i < 8; ++i) {
            at[i] = _values[Index(x + (i & 1), y + (i >> 1 & 1), z + (i >> 2))];
            inside += at[i] < 0;
        }
        if (inside == 0 || inside == 8) return;
        Vector3 sum;
        int count = 0;
        for (int a = 0; a < 8; ++a) {
            for (const int axis : {1, 2, 4}) {
                const int b = a | axis;
                // Setting a bit that was clear visits each of the 12 edges once. Those with both
                // ends on the same side have no crossing.
                if (b == a || (at[a] < 0) == (at[b] < 0)) continue;
                // The signs differ, so the divisor is not zero. Values of 0.01 and −0.03 cross at
                // a quarter of the edge.
                const float t = at[a] / (at[a] - at[b]);
                Vector3 p(a & 1, a >> 1 & 1, a >> 2);
                (axis == 1 ? p.x : axis == 2 ? p.y : p.z) += t;
                sum += p;
                ++count;
            }
        }
        Vector3 p = Point(Vector3(x, y, z) + sum / static_cast<float>(count));
        // The mean of the crossings is only close to the surface. Each step follows the slope
        // toward distance 0. The lower bound of 0.05 tames flat spots, and no step is longer than
        // half a cell, so the vertex stays near its cell.
        for (int i = 0; i < 2; ++i) {
            const Vector3 slope = field.Slope(p);
            const Vector3 step = slope * (field(p) / std::max(slope.SqrLength(), 0.05f));
            p -= step * std::min(1.f, _cell * 0.5f / std::max(step.Length(), 1e-6f));
        }
        _knots[Index(x, y, z)] = static_cast<int>(Surface.Corners.size());
        Surface.Corners.push_back({p, field.Slope(p).Normalized()});
    }

    // Looks at the three edges that lead from this point to its next neighbors, so no edge is
    // handled twice.
    void Weave(int x, int y, int z) {
        const bool isIn = _values[Index(x, y, z)] < 0;
        const auto quad = [&](int ax, int ay, int az, int bx, int by, int bz) {
            // The four cells that share the edge, in order around it, so that neighbors in the
            // list are neighbors in space.
            const int knots[] = {_knots[Index(x - ax - bx, y - ay - by, z - az - bz)],
                                 _knots[Index(x - bx, y - by, z - bz)], _knots[Index(x, y, z)],
                                 _knots[Index(x - ax, y - ay, z - az)]};
            std::uint32_t v[4];
            for (int i = 0; i < 4; ++i) {
                // A cell without a vertex leaves out the whole quad.
                if (knots[i] < 0) return;
                v[i] = static_cast<std::uint32_t>(knots[i]);
            }
            // Reverses the winding when the near end is the inner one, so that the same side of
            // the triangles faces outward in both cases.
            if (isIn) std::swap(v[1], v[3]);
            // Split the quad along its shorter diagonal.
            const auto& c = Surface.Corners;
            if ((c[v[0]].At - c[v[2]].At).SqrLength() < (c[v[1]].At - c[v[3]].At).SqrLength()) {
                Surface.Triangles.push_back({{v[0], v[1], v[2]}});
                Surface.Triangles.push_back({{v[0], v[2], v[3]}});
            } else {
                Surface.Triangles.push_back({{v[1], v[2], v[3]}});
                Surface.Triangles.push_back({{v[1], v[3], v[0]}});
            }
        };
        if (isIn != (_values[Index(x + 1, y, z)] < 0)) quad(0, 0, 1, 0, 1, 0);
        if (isIn != (_values[Index(x, y + 1, z)] < 0)) quad(1, 0, 0, 0, 0, 1);
        if (isIn != (_values[Index(x, y, z + 1)] < 0)) quad(0, 1, 0, 1, 0, 0);
    }

    float _cell;
    Vector3 _min;
    int _x, _y, _z;
    std::vector<float> _values;
    // Index of each cell's vertex in `Surface.Corners`, or −1.
    std::vector<int> _knots;
};

}  // namespace

// The pointers refer to the elements of `shapes`, which must outlive them and must not be moved by
// growth of the vector.
std::vector<const Shape*> All(const std::vector<Shape>& shapes) {
    std::vector<const Shape*> all;
    for (const Shape& shape : shapes) all.push_back(&shape);
    return all;
}

float Field::operator()(Vector3 p) const {
    const float own = Distance(Shapes, p);
    // Keeps only what lies less than `Raise` above the surface of `Below`. With a `Raise` of 0.01,
    // a point 0.02 above it gets at least 0.01 and is outside.
    return Below.empty() ? own : std::max(own, Distance(Below, p) - Raise);
}

// Four samples at the corners of a tetrahedron give all three derivatives, where central
// differences would take six.
Vector3 Field::Slope(Vector3 p, float size) const {
    const float a = (*this)(p + Vector3{size, -size, -size}),
                b = (*this)(p + Vector3{-size, -size, size}),
                c = (*this)(p + Vector3{-size, size, -size}),
                d = (*this)(p + Vector3{size, size, size});
    return Vector3{a - b - c + d, -a - b + c + d, -a + b - c + d} / (4 * size);
}

Field Field::Near(Vector3 middle, float size) const {
    const auto some = [&](const std::vector<const Shape*>& shapes) {
        std::vector<const Shape*> near;
        for (const Shape* shape : shapes) {
            // A soft shape acts beyond its own surface, so its softness widens the range. The
            // order is kept, since blending depends on it.
            if (shape->Distance(middle) < size + shape->Soft) near.push_back(shape);
        }
        return near;
    };
    Field field{some(Shapes), some(Below), Raise};
    // An empty `Below` means no limit at all. If none of its shapes is near, the full list is
    // restored, so that the limit still applies.
    if (!Below.empty() && field.Below.empty()) field.Below = Below;
    return field;
}

// `shapes` only determines the extent of the grid, while `field` determines the surface. Parts of
// the field outside that extent are not covered.
Draft Cover(const Field& field, const std::vector<Shape>& shapes, float cell) {
    return std::move(Net(field, shapes, cell).Surface);
}

}  // namespace fight
