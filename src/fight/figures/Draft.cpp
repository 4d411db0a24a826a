/*
 * Cuts a triangle mesh along or near the border of a shape. `Split` does the cutting for both
 * other methods, which only decide edge by edge where to cut. `Refine` halves edges whose ends
 * don't predict the distance at their middle well enough, while `Paint` cuts where the distance
 * changes its sign and then marks the triangles inside.
 */
#include "fight/figures/Draft.h"

#include <algorithm>
#include <unordered_map>

namespace fight {
namespace {

Draft::Corner Between(const Draft::Corner& a, const Draft::Corner& b, float t) {
    Draft::Corner c;
    c.At = a.At + (b.At - a.At) * t;
    c.Normal = (a.Normal + (b.Normal - a.Normal) * t).Normalized();
    c.Light = a.Light + (b.Light - a.Light) * t;
    std::array<std::pair<float, int>, 8> shares{};
    size_t count = 0;
    const auto add = [&](int bone, float weight) {
        // A bone used by both corners gets a single entry, so that it takes up only one of the
        // four places.
        for (size_t i = 0; i < count; ++i) {
            if (shares[i].second == bone) return void(shares[i].first += weight);
        }
        shares[count++] = {weight, bone};
    };
    for (int i = 0; i < 4; ++i) add(a.Bones[i], a.Weights[i] * (1 - t));
    for (int i = 0; i < 4; ++i) add(b.Bones[i], b.Weights[i] * t);
    std::sort(shares.begin(), shares.end(), std::greater<>());
    // Only the four heaviest bones are kept. Dividing by their sum makes the weights add up to 1
    // again.
    const float sum = shares[0].first + shares[1].first + shares[2].first + shares[3].first;
    for (int i = 0; i < 4; ++i) {
        c.Bones[i] = shares[i].second;
        c.Weights[i] = shares[i].first / sum;
    }
    return c;
}

}  // namespace

void Draft::Split(const Splitter& splitter) {
    // The index of the new corner on each edge, or −1 if the edge is kept.
    std::unordered_map<std::uint64_t, std::int64_t> edges;
    const auto split = [&](std::uint32_t a, std::uint32_t b) {
        // Both triangles at an edge reach the same entry, whether they run from 7 to 2 or from 2
        // to 7. They share one new corner, so no gap opens.
        if (a > b) std::swap(a, b);
        const auto [entry, isNew] = edges.try_emplace(std::uint64_t{a} << 32 | b, -1);
        if (isNew) {
            if (const auto t = splitter(Corners[a], Corners[b], a, b)) {
                entry->second = static_cast<std::int64_t>(Corners.size());
                Corners.push_back(Between(Corners[a], Corners[b], *t));
            }
        }
        return entry->second;
    };
    // Triangles appended below aren't visited, so the new pieces are not cut again in the same
    // call.
    const size_t count = Triangles.size();
    for (size_t i = 0; i < count; ++i) {
        // This is a copy, because appending to `Triangles` can move its elements.
        auto [v, paint] = Triangles[i];
        std::array<std::int64_t, 3> m{split(v[0], v[1]), split(v[1], v[2]), split(v[2], v[0])};
        const int cuts = (m[0] >= 0) + (m[1] >= 0) + (m[2] >= 0);
        if (cuts == 0) continue;
        // Rotate the triangle so that its first edge is split and, if there are two cuts, its last
        // one too.
        while (m[0] < 0 || (cuts == 2 && m[2] < 0)) {
            // Corners and cuts turn together, which keeps the winding. The cuts {5, 6, −1} become
            // {6, −1, 5}.
            std::rotate(v.begin(), v.begin() + 1, v.end());
            std::rotate(m.begin(), m.begin() + 1, m.end());
        }
        const auto a = static_cast<std::uint32_t>(m[0]), b = static_cast<std::uint32_t>(m[1]),
                   c = static_cast<std::uint32_t>(m[2]);
        if (cuts == 1) {
            Triangles[i].Corners = {v[0], a, v[2]};
            Triangles.push_back({{a, v[1], v[2]}, paint});
        } else if (cuts == 2) {
            Triangles[i].Corners = {v[0], a, c};
            Triangles.push_back({{a, v[1], v[2]}, paint});
            Triangles.push_back({{a, v[2], c}, paint});
        } else {
            Triangles[i].Corners = {v[0], a, c};
            Triangles.push_back({{a, v[1], b}, paint});
            Triangles.push_back({{c, b, v[2]}, paint});
            Triangles.push_back({{a, b, c}, paint});
        }
    }
}

void Draft::Paint(const std::function<float(engine::Vector3)>& distance, int paint) {
    std::vector<float> at;
    at.reserve(Corners.size());
    const auto measure = [&] {
        for (size_t i = at.size(); i < Corners.size(); ++i) at.push_back(distance(Corners[i].At));
    };
    measure();
    const size_t before = Corners.size();
    Split([&](const Corner&, const Corner&, std::uint32_t a,
              std::uint32_t b) -> std::optional<float> {
        if ((at[a] < 0) == (at[b] < 0)) return {};
        // Distances of −1 and 3 give −1 / (−1 − 3) = 0.25. The limits keep the new corner away
        // from both ends, where it would create slivers.
        return std::clamp(at[a] / (at[a] - at[b]), 0.02f, 0.98f);
    });
    at.resize(Corners.size(), 0);  // new corners lie on the border
    for (Triangle& triangle : Triangles) {
        // After the cut, the old corners of a triangle are on the same side, so the sign of their
        // sum tells which.
        float sum = 0;
        for (const std::uint32_t corner : triangle.Corners) {
            if (corner < before) sum += at[corner];
        }
        if (sum < 0) triangle.Paint = paint;
    }
}

void Draft::Refine(const std::function<float(engine::Vector3)>& distance, float tolerance) {
    // Each round can halve the pieces of the previous one, down to 1/32 of an edge.
    for (int round = 0; round < 5; ++round) {
        const size_t before = Corners.size();
        Split([&](const Corner& a, const Corner& b, std::uint32_t,
                  std::uint32_t) -> std::optional<float> {
            const float edge = engine::Distance(a.At, b.At);
            if (edge < tolerance * 3) return {};
            const float middle = distance((a.At + b.At) * 0.5f);
            // With true distances, a border that touches the edge is at most half its length from
            // the middle. The rest is margin.
            if (std::abs(middle) > edge * 0.6f) return {};
            const float atA = distance(a.At), atB = distance(b.At);
            if (atA < 0 && atB < 0 && middle < 0) return {};
            // Where the distance changes evenly, the middle has the mean of both ends. Ends of 0.1
            // and a middle of 0.02 differ by 0.08, so a tolerance of 0.01 halves the edge.
            return std::abs(middle - (atA + atB) * 0.5f) > tolerance ? std::optional(0.5f)
                                                                     : std::nullopt;
        });
        if (Corners.size() == before) break;
    }
}

}  // namespace fight
