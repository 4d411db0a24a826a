#pragma once

#include "engine/graphics/Renderer.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// A part of a mesh whose triangles are sorted along x, in chunks of one width.
struct MxEnvIndexRangeEntry {
    engine::Ref<engine::MeshRenderer> meshRenderer;
    int subMesh = 0;
    int fullIndexStart = 0, fullIndexCount = 0;
    float yMin = 0, yMax = 0, zMin = 0, zMax = 0;  ///< in the world
    float xMin = 0, chunkWidth = 0;
    int chunkCount = 0;
    std::vector<int> rangeStart, rangeEnd;  ///< of the triangles that reach into each chunk
    FIELDS(MxEnvIndexRangeEntry, meshRenderer, subMesh, fullIndexStart, fullIndexCount, yMin, yMax,
           zMin, zMax, xMin, chunkWidth, chunkCount, rangeStart, rangeEnd)
};

/// Leaves out of long surroundings what lies beside the camera's picture: their meshes draw only
/// the chunks that it can see, until the next camera asks. Main thread.
class MxEnvIndexRangeTable final : public engine::MxGraphicsComponent<MxEnvIndexRangeTable> {
public:
    std::vector<MxEnvIndexRangeEntry> entries;
    int alwaysIndexCount = 0;  ///< of what is drawn in any case; only told
    OBJECT_FIELDS(MxEnvIndexRangeTable, Component, entries, alwaysIndexCount)

    /// For all tables, before the camera looks for what it sees.
    static void BeginCamera(const MxScriptableRendererData& data, engine::Camera& camera);
    /// All meshes are whole again.
    static void RestoreBakedState();

    /// n · point + d is at least 0 inside.
    struct Plane {
        Vector3 Normal;
        float Distance = 0;
    };
    /// The first and the last chunk between the planes; none where there is none.
    static std::optional<std::pair<int, int>> SolveChunks(const MxEnvIndexRangeEntry& entry,
                                                          const Plane& left, const Plane& right);
    static bool IsWellFormed(const MxEnvIndexRangeEntry& entry);

private:
    /// An entry that can be used.
    struct Resolved {
        engine::Ref<engine::Mesh> Mesh;
        size_t Entry = 0;
        size_t Complement = 0;  // the sub-mesh before its range; that behind it follows
    };
    /// A mesh as it was found.
    struct MeshState {
        engine::Ref<engine::MeshRenderer> Renderer;
        std::vector<engine::Ref<engine::Material>> Materials;
        size_t SubMeshes = 0;
    };
    struct Stats {
        int Touched = 0;
        std::int64_t Submitted = 0, Total = 0;
    };

    void DoOnDisable() override { RestoreFull(); }
    void BeginCameraInstance(const MxScriptableRendererData& data, const engine::Camera& camera,
                             MxCameraType type);
    void UpdatePlanes(const engine::Camera& camera, bool freezes);
    bool Resolve();
    void Narrow(const engine::Camera& camera, bool mayLog);
    /// True where the range was another one.
    bool SetRange(const Resolved& resolved, engine::Mesh::Range range);
    void RestoreFull();
    void SetComplement(bool on, engine::Material* material);
    void Probe(const engine::Camera& camera);
    void LogOnce(const engine::Camera& camera, size_t count, const Stats& stats,
                 double milliseconds);

    std::optional<std::vector<Resolved>> _resolved;
    std::vector<MeshState> _meshes;
    Plane _left, _right;
    bool _frozen = false, _narrowed = false;
    bool _complementApplied = false, _complementWarned = false;
    std::optional<MxEnvIndexRangeMode> _lastMode;
    bool _logNextApply = false;
};

}  // namespace render
