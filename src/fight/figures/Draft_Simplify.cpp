/*
 * Reduces a mesh by merging the two ends of an edge, cheapest first, until the next merge would
 * cost too much. Corners carry the summed planes of their triangles, and the cost is the mean
 * squared distance of the new position from the planes of both ends. The constructor of
 * `Simplifier` does the whole job on the draft's own lists: it collects planes, queues offers for
 * edges and carries out those that are still current. `Simplify` then drops unused corners and
 * renumbers the rest.
 */
#include <algorithm>
#include <queue>

#include "fight/figures/Draft.h"

namespace fight {
namespace {

using engine::Vector3;

/// The sum of squared distances from a point to several planes, as a quadratic function of the
/// point.
struct Planes {
    // These are the distinct entries of a symmetric 4×4 matrix. The plane z = 2 has the normal (0,
    // 0, 1) and w = −2, so Zz = 1, Zw = −2 and Ww = 4. A point at z = 5 then gives 25 + 4 − 20 =
    // 9, the square of its distance 3.
    double Xx = 0, Xy = 0, Xz = 0, Xw = 0, Yy = 0, Yz = 0, Yw = 0, Zz = 0, Zw = 0, Ww = 0;
    double Weight = 0;

    void Add(Vector3 n, Vector3 at, double weight) {
        const double x = n.x, y = n.y, z = n.z, w = -Dot(n, at);
        Xx += x * x * weight, Xy += x * y * weight, Xz += x * z * weight, Xw += x * w * weight;
        Yy += y * y * weight, Yz += y * z * weight, Yw += y * w * weight;
        Zz += z * z * weight, Zw += z * w * weight, Ww += w * w * weight;
        Weight += weight;
    }
    Planes operator+(const Planes& b) const {
        // The values must follow the order in which the members are declared.
        return {Xx + b.Xx, Xy + b.Xy, Xz + b.Xz, Xw + b.Xw, Yy + b.Yy,        Yz + b.Yz,
                Yw + b.Yw, Zz + b.Zz, Zw + b.Zw, Ww + b.Ww, Weight + b.Weight};
    }
    double Error(Vector3 p) const {
        const double x = p.x, y = p.y, z = p.z;
        const double sum = x * x * Xx + y * y * Yy + z * z * Zz + Ww +
                           2 * (x * y * Xy + x * z * Xz + y * z * Yz + x * Xw + y * Yw + z * Zw);
        // Rounding can make the sum slightly negative, and triangles without area leave no weight
        // to divide by.
        return std::max(sum, 0.0) / std::max(Weight, 1e-12);
    }
};

class Simplifier {
public:
    Simplifier(Draft& draft, float tolerance, float longest, float alike)
        : _corners(draft.Corners),
          _triangles(draft.Triangles),
          _around(_corners.size()),
          _planes(_corners.size()),
          _versions(_corners.size()),
          _longest(longest),
          _alike(alike) {
        for (std::uint32_t i = 0; i < _triangles.size(); ++i) {
            const auto& v = _triangles[i].Corners;
            const Vector3 cross = Normal(v[0], v[1], v[2]);
            for (const std::uint32_t corner : v) {
                _around[corner].push_back(i);
                // The length of the cross product is twice the triangle's area, so large triangles
                // count for more.
                _planes[corner].Add(cross.Normalized(), _corners[v[0]].At, cross.Length());
            }
        }
        for (const Draft::Triangle& triangle : _triangles) {
            const auto& v = triangle.Corners;
            for (int i = 0; i < 3; ++i) {
                // The two triangles at an inner edge normally run along it in opposite directions,
                // so this test offers it once.
                if (v[i] < v[(i + 1) % 3]) Offer(v[i], v[(i + 1) % 3]);
            }
        }
        // Costs are squared distances, so a tolerance of 0.01 allows costs below 0.0001.
        const double most = static_cast<double>(tolerance) * tolerance;
        while (!_offers.empty() && _offers.top().Cost < most) {
            const Offered offer = _offers.top();
            _offers.pop();
            // An offer is outdated once either corner has taken part in a merge, because its cost
            // was computed from the old planes.
            if (offer.Version == _versions[offer.A] + _versions[offer.B]) Merge(offer);
        }
        std::erase_if(_triangles, [](const Draft::Triangle& triangle) {
            return triangle.Corners[0] == triangle.Corners[1];
        });
    }

private:
    struct Offered {
        double Cost;
        std::uint32_t A, B;
        int Version;
        Vector3 At;
        // The comparison is reversed because the queue puts its largest element on top, and the
        // cheapest offer is needed there.
        bool operator<(const Offered& b) const { return Cost > b.Cost; }
    };

    Vector3 Normal(std::uint32_t a, std::uint32_t b, std::uint32_t c) const {
        const Vector3 at = _corners[a].At;
        return Cross(_corners[b].At - at, _corners[c].At - at);
    }

    void Offer(std::uint32_t a, std::uint32_t b) {
        const Draft::Corner &from = _corners[a], &to = _corners[b];
        if (Dot(from.Normal, to.Normal) < _alike) return;
        const Planes planes = _planes[a] + _planes[b];
        Offered best{1e9, a, b, _versions[a] + _versions[b], {}};
        // The middle comes first, so it wins if the costs are equal.
        for (const Vector3 at : {(from.At + to.At) * 0.5f, from.At, to.At}) {
            const double cost = planes.Error(at);
            if (cost < best.Cost) best.Cost = cost, best.At = at;
        }
        _offers.push(best);
    }

    void Merge(const Offered& offer) {
        const auto [a, b] = std::pair(offer.A, offer.B);
        const auto has = [&](std::uint32_t triangle, std::uint32_t corner) {
            const auto& v = _triangles[triangle].Corners;
            return v[0] == corner || v[1] == corner || v[2] == corner;
        };
        std::vector<std::uint32_t> near;  // neighbors of `a` other than `b`
        int shared = 0;
        for (const std::uint32_t triangle : _around[a]) shared += has(triangle, b);
        // All checks come before the first change, so a refused merge leaves the mesh as it was.
        // An edge on an open border has only one triangle and is refused here.
        if (shared != 2) return;
        for (const auto& [own, other] : {std::pair(a, b), std::pair(b, a)}) {
            for (const std::uint32_t triangle : _around[own]) {
                if (has(triangle, other)) continue;
                auto v = _triangles[triangle].Corners;
                const Vector3 before = Normal(v[0], v[1], v[2]);
                Vector3 p[3];
                for (int i = 0; i < 3; ++i) {
                    p[i] = v[i] == own ? offer.At : _corners[v[i]].At;
                    if (v[i] != own) {
                        if (engine::Distance(_corners[v[i]].At, offer.At) > _longest) return;
                        if (own == a) near.push_back(v[i]);
                    }
                }
                const Vector3 after = Cross(p[1] - p[0], p[2] - p[0]);
                // 0.7 is the cosine of about 45°. A triangle that would tilt further, or even flip
                // over, prevents the merge.
                if (Dot(before, after) < 0.7f * before.Length() * after.Length()) return;
            }
        }
        // If both corners have common neighbors beyond the two shared triangles, merging would fold
        // the surface.
        std::sort(near.begin(), near.end());
        near.erase(std::unique(near.begin(), near.end()), near.end());
        int common = 0;
        for (const std::uint32_t corner : near) {
            for (const std::uint32_t triangle : _around[corner]) {
                if (has(triangle, b)) {
                    ++common;
                    break;
                }
            }
        }
        if (common > 2) return;

        // `a` survives with its own bones, weights and light. Only its position and normal change.
        _corners[a].At = offer.At;
        _corners[a].Normal = (_corners[a].Normal + _corners[b].Normal).Normalized();
        // The sum still contains the planes of the original triangles, so the error of many small
        // merges adds up instead of being forgotten.
        _planes[a] = _planes[a] + _planes[b];
        for (const std::uint32_t triangle : _around[b]) {
            auto& v = _triangles[triangle].Corners;
            if (has(triangle, a)) {
                for (const std::uint32_t corner : v) {
                    // The loop is running over `_around[b]`, so that list stays untouched here and
                    // is cleared afterwards.
                    if (corner != a && corner != b) std::erase(_around[corner], triangle);
                }
                std::erase(_around[a], triangle);
                // Three equal corners mark the triangle for removal at the end. Erasing it now
                // would shift the indices in `_around`.
                v = {a, a, a};
            } else {
                std::replace(v.begin(), v.end(), b, a);
                _around[a].push_back(triangle);
            }
        }
        _around[b].clear();
        ++_versions[a];
        // This makes the sum of versions negative, so queued offers with `b` no longer match.
        _versions[b] = -1'000'000;
        for (const std::uint32_t triangle : std::vector(_around[a])) {
            for (const std::uint32_t corner : _triangles[triangle].Corners) {
                // Earlier offers for these edges became outdated with the new version of `a`, so
                // they are priced again with the merged planes.
                if (corner > a) Offer(a, corner);
                if (corner < a) Offer(corner, a);
            }
        }
    }

    std::vector<Draft::Corner>& _corners;
    std::vector<Draft::Triangle>& _triangles;
    std::vector<std::vector<std::uint32_t>> _around;  // triangles around each corner
    std::vector<Planes> _planes;
    std::vector<int> _versions;
    std::priority_queue<Offered> _offers;
    const float _longest, _alike;
};

}  // namespace

void Draft::Simplify(float tolerance, float longest, float alike) {
    Simplifier(*this, tolerance, longest, alike);
    // Remove corners that no triangle uses anymore.
    std::vector<std::uint32_t> moved(Corners.size(), UINT32_MAX);
    std::vector<Corner> kept;
    for (Triangle& triangle : Triangles) {
        for (std::uint32_t& corner : triangle.Corners) {
            // Corners are renumbered in the order of their first use. If the first triangle is {5,
            // 2, 9}, it becomes {0, 1, 2}, so indices noted before the call no longer apply.
            if (moved[corner] == UINT32_MAX) {
                moved[corner] = static_cast<std::uint32_t>(kept.size());
                kept.push_back(Corners[corner]);
            }
            corner = moved[corner];
        }
    }
    Corners = std::move(kept);
}

}  // namespace fight
