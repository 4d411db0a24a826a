#pragma once

#include "engine/graphics/Renderer.h"
#include "render/pipeline/MxScriptableRendererData.h"

namespace render {

/// A part of a mesh whose triangles are sorted along the x axis, into chunks of equal width.
struct MxEnvIndexRangeEntry {
    engine::Ref<engine::MeshRenderer> meshRenderer;
    int subMesh = 0;
    int fullIndexStart = 0, fullIndexCount = 0;
    float yMin = 0, yMax = 0, zMin = 0, zMax = 0;  ///< in world space
    float xMin = 0, chunkWidth = 0;
    int chunkCount = 0;
    std::vector<int> rangeStart, rangeEnd;  ///< for each chunk: the indices that reach into it
    FIELDS(MxEnvIndexRangeEntry, meshRenderer, subMesh, fullIndexStart, fullIndexCount, yMin, yMax,
           zMin, zMax, xMin, chunkWidth, chunkCount, rangeStart, rangeEnd)
};

/// Omits the parts of wide scenery that are to the left and right of the camera's view. The meshes
/// draw only the chunks that the camera can see, until the next camera begins. Main thread only.
class MxEnvIndexRangeTable final : public engine::MxGraphicsComponent<MxEnvIndexRangeTable> {
public:
    std::vector<MxEnvIndexRangeEntry> entries;
    int alwaysIndexCount = 0;  ///< indices that are always drawn; only logged
    OBJECT_FIELDS(MxEnvIndexRangeTable, Component, entries, alwaysIndexCount)

    /// Updates all tables. Call before the camera culls.
    static void BeginCamera(const MxScriptableRendererData& data, engine::Camera& camera);
    /// Makes all meshes draw completely again.
    static void RestoreBakedState();

    /// A point is inside if Normal · point + Distance is at least 0.
    struct Plane {
        Vector3 Normal;
        float Distance = 0;
    };
    /// Returns the first and the last chunk between the planes, or nothing if there is none.
    static std::optional<std::pair<int, int>> SolveChunks(const MxEnvIndexRangeEntry& entry,
                                                          const Plane& left, const Plane& right);
    static bool IsWellFormed(const MxEnvIndexRangeEntry& entry);

private:
    /// A well-formed entry.
    struct Resolved {
        engine::Ref<engine::Mesh> Mesh;
        size_t Entry = 0;
        size_t Complement = 0;  // the submesh before its range; the one after its range follows
    };
    /// The original state of a mesh.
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
    /// Returns true if the range has changed.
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
