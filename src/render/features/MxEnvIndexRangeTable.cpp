/*
 * Limits wide meshes to the index ranges of the chunks between a camera's left and right clip
 * planes. BeginCamera visits each active table, which takes its mode and flags from the global
 * config, updates its planes and lets Narrow turn them into chunks and write the ranges straight
 * into the meshes. Those meshes stay narrowed until another camera changes them or RestoreFull
 * runs. Resolve checks the entries once and records each mesh's materials and submesh count, so it
 * has to run before SetComplement appends submeshes for the hidden parts.
 */
#include "render/features/MxEnvIndexRangeTable.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "engine/core/Node.h"
#include "engine/core/Scene.h"
#include "engine/device/Log.h"

namespace render {

using base::CompositeFormat, engine::Matrix4x4;
using Plane = MxEnvIndexRangeTable::Plane;

namespace {

// Widens the visible range a little, so that rounding doesn't drop a chunk at its edge.
constexpr float Padding = 0.001f;  // in meters

Plane NormalizedPlane(const Matrix4x4& clip, float side) {
    // In clip space a point is between the planes if -w ≤ x ≤ w. So w + x ≥ 0, with side 1, is the
    // left plane, and w - x ≥ 0, with side -1, the right one.
    const auto sum = [&](int column) { return clip(3, column) + side * clip(0, column); };
    const Vector3 normal{sum(0), sum(1), sum(2)};
    const float length = normal.Length();
    // A degenerate matrix gives the default plane, which Constrain takes as containing everything.
    return length < 1e-12f ? Plane() : Plane{normal * (1 / length), sum(3) / length};
}

/// Narrows [low, high], the range along the x axis in which a part of the band may be inside the
/// plane. Returns false if no part is.
bool Constrain(const MxEnvIndexRangeEntry& band, const Plane& plane, float& low, float& high) {
    const auto [x, y, z] = plane.Normal;
    // The most that y and z can add anywhere in the band's box. A position along the x axis thus
    // counts as visible if any point of its cross-section is inside, so this may keep too much but
    // not too little.
    const float rest = plane.Distance + std::max(y * band.yMin, y * band.yMax) +
                       std::max(z * band.zMin, z * band.zMax);
    // A plane almost parallel to the x axis gives no useful bound, as dividing by x would explode.
    // The expression is linear along the axis, so testing both ends of the band is enough.
    if (std::abs(x) < 1e-5f) {
        const float end = band.xMin + band.chunkWidth * static_cast<float>(band.chunkCount);
        return rest + x * band.xMin >= 0 || rest + x * end >= 0;
    }
    // The sign of the normal, not which plane it is, decides the side that gets bounded, so a
    // camera facing the other way works too. With x = 1 and rest = -2.5, low becomes 2.5.
    if (x > 0) {
        low = std::max(low, -rest / x);
    } else {
        high = std::min(high, -rest / x);
    }
    return true;
}

engine::Mesh::Range ToRange(int first, int count) {
    return {static_cast<std::uint32_t>(first), static_cast<std::uint32_t>(count)};
}

engine::Mesh::Range RangeOf(const MxEnvIndexRangeEntry& band,
                            std::optional<std::pair<int, int>> chunks) {
    // Nothing visible means an empty range at the band's start, so the submesh stays and the
    // hidden part after it is the whole band.
    if (!chunks) return ToRange(band.fullIndexStart, 0);
    const int start = band.rangeStart[static_cast<size_t>(chunks->first)],
              end = band.rangeEnd[static_cast<size_t>(chunks->second)];
    // Chunks without triangles can give start ≥ end, and a negative count would wrap to a huge
    // unsigned one.
    return start < end ? ToRange(start, end - start) : ToRange(band.fullIndexStart, 0);
}

}  // namespace

bool MxEnvIndexRangeTable::IsWellFormed(const MxEnvIndexRangeEntry& entry) {
    const auto count = static_cast<size_t>(std::max(entry.chunkCount, 0));
    // The negated comparison rejects a width that is NaN, too.
    if (count == 0 || !(entry.chunkWidth > 0) || entry.fullIndexStart < 0 ||
        entry.fullIndexCount < 0 || entry.rangeStart.size() != count ||
        entry.rangeEnd.size() != count || !entry.meshRenderer || !entry.meshRenderer->Mesh) {
        return false;
    }
    const engine::Mesh& mesh = *entry.meshRenderer->Mesh;
    const std::int64_t end = std::int64_t{entry.fullIndexStart} + entry.fullIndexCount;
    const auto fits = [&](const std::vector<int>& range) {
        // Once the order is confirmed, the first and last value bound all others.
        return std::ranges::is_sorted(range) && range.front() >= entry.fullIndexStart &&
               range.back() <= end;
    };
    return end <= static_cast<std::int64_t>(mesh.Indices.size()) && entry.subMesh >= 0 &&
           entry.subMesh < static_cast<int>(mesh.SubMeshes.size()) && fits(entry.rangeStart) &&
           fits(entry.rangeEnd);
}

std::optional<std::pair<int, int>> MxEnvIndexRangeTable::SolveChunks(
    const MxEnvIndexRangeEntry& entry, const Plane& left, const Plane& right) {
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    float low = -Infinity, high = Infinity;
    if (!Constrain(entry, left, low, high) || !Constrain(entry, right, low, high)) return {};
    low -= Padding;
    high += Padding;
    const float end = entry.xMin + entry.chunkWidth * static_cast<float>(entry.chunkCount);
    if (high < low || high < entry.xMin || end < low) return {};
    const auto chunkOf = [&](float x) {
        const float chunk = std::floor((x - entry.xMin) / entry.chunkWidth);
        return std::clamp(static_cast<int>(chunk), 0, entry.chunkCount - 1);
    };
    // Clipping to the band first also keeps infinite bounds away from the cast to int. For xMin 0,
    // width 2, four chunks and a view from 2.5 to 4.5, the result is chunks 1 and 2.
    return std::pair(chunkOf(std::max(low, entry.xMin)), chunkOf(std::min(high, end)));
}

void MxEnvIndexRangeTable::BeginCamera(const MxScriptableRendererData& data,
                                       engine::Camera& camera) {
    const MxCameraType type = MxCamera::GetType(camera);
    for (MxEnvIndexRangeTable* const table : ActiveComponents()) {
        table->BeginCameraInstance(data, camera, type);
    }
}

void MxEnvIndexRangeTable::RestoreBakedState() {
    for (MxEnvIndexRangeTable* const table : ActiveComponents()) table->RestoreFull();
}

void MxEnvIndexRangeTable::BeginCameraInstance(const MxScriptableRendererData& data,
                                               const engine::Camera& camera, MxCameraType type) {
    using enum MxEnvIndexRangeFlags;
    const MxEnvIndexRangeConfig& config = MxRenderingConfig::Instance.envIndexRange;
    if (config.mode != MxEnvIndexRangeMode::Apply) {
        RestoreFull();
        _frozen = false;
    }
    // `_lastMode` is empty at first, so the first camera counts as a change and asks for a log
    // line as well.
    if (_lastMode != config.mode) _logNextApply = true;
    _lastMode = config.mode;
    const bool isGame = type == MxCameraType::GameSceneBase;
    if (config.mode == MxEnvIndexRangeMode::Probe && isGame) Probe(camera);
    if (config.mode != MxEnvIndexRangeMode::Apply) return;

    // Comes before Narrow, because SetRange fills the extra submeshes only once they exist.
    SetComplement(config.Has(Complement),
                  data.Resources ? data.Resources->EnvIndexRangeComplementMaterial.Get() : nullptr);
    const engine::Camera* seenBy = isGame || type == MxCameraType::SceneView ? &camera : nullptr;
    // Lets the scene view show what the first active game camera leaves out. Without such a
    // camera, the scene view's own planes apply.
    if (!isGame && seenBy && config.Has(LockSceneViewToGameCamera)) {
        for (const MxCamera* const each : MxCamera::ActiveComponents()) {
            const auto* const game = each->SceneNode().GetComponent<engine::Camera>();
            if (!game || MxCamera::GetType(*game) != MxCameraType::GameSceneBase) continue;
            seenBy = game;
            break;
        }
    }
    if (!seenBy) return;
    UpdatePlanes(*seenBy, config.Has(FreezeFrustum));
    Narrow(*seenBy, isGame);
}

void MxEnvIndexRangeTable::UpdatePlanes(const engine::Camera& camera, bool freezes) {
    // The first frozen call still computes the planes; later ones keep them, whichever camera
    // asks.
    if (freezes && _frozen) return;
    const Matrix4x4 clip = camera.Culling();
    _left = NormalizedPlane(clip, 1);
    _right = NormalizedPlane(clip, -1);
    _frozen = freezes;
    if (freezes) {
        engine::Log::Information(
            CompositeFormat("[MX_ENV_RANGE] frustum frozen from {0} at "
                            "camx={1:F2}",
                            camera.Name(), camera.SceneNode().Position().x));
    }
}

bool MxEnvIndexRangeTable::Resolve() {
    if (_resolved) return !_resolved->empty();
    // Set even if no entry turns out usable, so the work and its messages happen once. Later
    // changes to `entries` aren't checked again, although `Resolved::Entry` keeps indexing into
    // them.
    _resolved.emplace();
    if (entries.empty()) return false;
    std::int64_t indices = 0;
    for (size_t i = 0; i < entries.size(); ++i) {
        const MxEnvIndexRangeEntry& entry = entries[i];
        if (!IsWellFormed(entry)) continue;
        const engine::Ref<engine::Mesh> mesh = entry.meshRenderer->Mesh;
        if (std::ranges::none_of(_meshes, [&](const MeshState& state) {
                return state.Renderer && state.Renderer->Mesh == mesh;
            })) {
            _meshes.push_back(
                {entry.meshRenderer, entry.meshRenderer->SharedMaterials, mesh->SubMeshes.size()});
        }
        const auto before = std::ranges::count(*_resolved, mesh, &Resolved::Mesh);
        // Each band of a mesh gets two submeshes behind the original ones. With one original
        // submesh, the first band has 1 and 2, the second 3 and 4.
        _resolved->push_back({mesh, i, mesh->SubMeshes.size() + 2 * static_cast<size_t>(before)});
        indices += entry.fullIndexCount;
    }
    if (_resolved->size() < entries.size()) {
        engine::Log::Warning(CompositeFormat(
            "[MX_ENV_RANGE] skipped {0} malformed or unresolvable table entries; those bands draw "
            "in full.",
            entries.size() - _resolved->size()));
    }
    engine::Log::Information(CompositeFormat(
        "[MX_ENV_RANGE] resolved {0} of {1} table entries on {2} mesh(es), {3} chunked indices, "
        "{4} always-drawn indices",
        _resolved->size(), entries.size(), _meshes.size(), indices, alwaysIndexCount));
    return !_resolved->empty();
}

void MxEnvIndexRangeTable::Narrow(const engine::Camera& camera, bool mayLog) {
    if (!Resolve()) return;
    const base::Ticks begin = base::Clock::Uptime();
    Stats stats;
    // Tells RestoreFull that there is something to undo and that `_resolved` is filled.
    _narrowed = true;
    for (const Resolved& resolved : *_resolved) {
        const MxEnvIndexRangeEntry& entry = entries[resolved.Entry];
        const engine::Mesh::Range range = RangeOf(entry, SolveChunks(entry, _left, _right));
        stats.Touched += SetRange(resolved, range) ? 1 : 0;
        stats.Submitted += range.Count;
        stats.Total += entry.fullIndexCount;
    }
    if (!mayLog) return;
    LogOnce(camera, _resolved->size(), stats,
            std::chrono::duration<double, std::milli>(base::Clock::Uptime() - begin).count());
}

bool MxEnvIndexRangeTable::SetRange(const Resolved& resolved, engine::Mesh::Range range) {
    const MxEnvIndexRangeEntry& entry = entries[resolved.Entry];
    const auto part = static_cast<size_t>(entry.subMesh);
    // The mesh may have been released or changed since Resolve.
    if (!resolved.Mesh || part >= resolved.Mesh->SubMeshes.size()) return false;
    auto& parts = resolved.Mesh->SubMeshes;
    const auto [first, count] = std::exchange(parts[part], range);
    if (_complementApplied && resolved.Complement + 1 < parts.size()) {
        const auto start = static_cast<std::uint32_t>(entry.fullIndexStart),
                   end = start + static_cast<std::uint32_t>(entry.fullIndexCount);
        // The unsigned subtraction relies on the range lying within the band, which IsWellFormed
        // has ensured. A band of 12 indices with the range {3, 6} leaves {0, 3} and {9, 3}.
        parts[resolved.Complement] = {start, range.First - start};
        parts[resolved.Complement + 1] = {range.First + range.Count,
                                          end - range.First - range.Count};
    }
    return first != range.First || count != range.Count;
}

void MxEnvIndexRangeTable::RestoreFull() {
    // Removes the extra submeshes first, so that SetRange then writes only the band's own.
    SetComplement(false, nullptr);
    // Makes repeated calls cheap, as this runs for each camera while the mode isn't Apply.
    if (!std::exchange(_narrowed, false)) return;
    for (const Resolved& resolved : *_resolved) {
        const MxEnvIndexRangeEntry& entry = entries[resolved.Entry];
        SetRange(resolved, ToRange(entry.fullIndexStart, entry.fullIndexCount));
    }
}

void MxEnvIndexRangeTable::SetComplement(bool on, engine::Material* material) {
    if (on == _complementApplied) return;
    if (on && !material) {
        if (std::exchange(_complementWarned, true)) return;
        return engine::Log::Warning(
            "[MX_ENV_RANGE] complement requested but "
            "MxValkResources.EnvIndexRangeComplementMaterial is not set; ignoring.");
    }
    // Resolve has to count the submeshes before the resize below.
    if (on && !Resolve()) return;
    _complementApplied = on;
    for (const MeshState& state : _meshes) {
        if (!state.Renderer || !state.Renderer->Mesh) continue;
        engine::Mesh& mesh = *state.Renderer->Mesh;
        const auto bands = std::ranges::count(*_resolved, &mesh, &Resolved::Mesh);
        const size_t parts = state.SubMeshes + (on ? 2 * static_cast<size_t>(bands) : 0);
        mesh.SubMeshes.resize(parts);
        state.Renderer->SharedMaterials = state.Materials;
        if (on) {
            // Submesh and material share an index, so the list is first fitted to the original
            // submeshes. Otherwise the debug material could land on the wrong parts.
            state.Renderer->SharedMaterials.resize(state.SubMeshes);
            state.Renderer->SharedMaterials.resize(parts, *material);
        }
    }
    engine::Log::Information(std::string("[MX_ENV_RANGE] complement ") + (on ? "on" : "off"));
}

/// Measures the cost of merely visiting all meshes, without omitting anything.
void MxEnvIndexRangeTable::Probe(const engine::Camera& camera) {
    // Walks the whole scene, so it runs only while a log line is due.
    if (!_logNextApply || !SceneNode().Scene()) return;
    const base::Ticks begin = base::Clock::Uptime();
    Stats stats;
    for (const auto& root : SceneNode().Scene()->Roots()) {
        for (auto* const renderer : root->GetComponentsInChildren<engine::MeshRenderer>(true)) {
            if (!renderer->Mesh) continue;
            for (const engine::Mesh::Range& range : renderer->Mesh->SubMeshes) {
                ++stats.Touched;
                stats.Submitted += range.Count;
            }
        }
    }
    stats.Total = stats.Submitted;
    LogOnce(camera, static_cast<size_t>(stats.Touched), stats,
            std::chrono::duration<double, std::milli>(base::Clock::Uptime() - begin).count());
}

void MxEnvIndexRangeTable::LogOnce(const engine::Camera& camera, size_t count, const Stats& stats,
                                   double milliseconds) {
    if (!std::exchange(_logNextApply, false)) return;
    const double share = stats.Total < 1 ? 0
                                         : static_cast<double>(stats.Submitted * 100) /
                                               static_cast<double>(stats.Total);
    engine::Log::Information(CompositeFormat(
        "[MX_ENV_RANGE] {0} mode={1}{2} camx={3:F2} entries={4} touched={5} indices={6}/{7} "
        "({8:F1}%) ms={9:F3}",
        SceneNode().Scene() ? SceneNode().Scene()->Name() : "",
        _lastMode == MxEnvIndexRangeMode::Probe ? "Probe" : "Apply", _frozen ? " frozen" : "",
        camera.SceneNode().Position().x, count, stats.Touched, stats.Submitted, stats.Total, share,
        milliseconds));
}

}  // namespace render
