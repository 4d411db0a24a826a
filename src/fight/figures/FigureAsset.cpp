/*
 * Turns JSON descriptions into a skeleton, moves and meshes, and keeps what is derived from them.
 * Make does the slow part without touching an asset, so it can run on a worker thread, and caches
 * its results by the text of the descriptions. Take then stores the result and builds this asset's
 * own meshes. This happens in Prepare or, if that hasn't finished, in Get, through which the
 * accessors pass and which blocks and may throw. Callers therefore ask IsWhole first.
 */
#include "fight/figures/FigureAsset.h"

#include <map>
#include <mutex>

#include "base/Exception.h"
#include "base/WorkerPool.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "engine/graphics/Renderer.h"
#include "render/pipeline/MxShaderIds.h"

namespace fight {

struct FigureAsset::Made {
    // Moves is built from Bones, so Bones must be declared before it. The deleted copy constructor
    // also rules out moving, so both stay at their address.
    explicit Made(const base::Json& body) : Bones(body), Moves(Bones) {}
    Made(const Made&) = delete;

    fight::Skeleton Bones;
    PoseBook Moves;
    std::array<Surface, FigureLayers> Surfaces;
    engine::Color Rim;
};

namespace {

std::unique_ptr<engine::Mesh> ToMesh(const Surface& from) {
    auto mesh = std::make_unique<engine::Mesh>();
    mesh->Positions = from.Positions;
    mesh->Normals = from.Normals;
    mesh->Tangents = from.Tangents;
    mesh->Colors = from.Colors;
    mesh->Uv = from.Uv;
    mesh->BoneWeights = from.BoneWeights;
    mesh->BoneIndices = from.BoneIndices;
    mesh->Indices = from.Indices;
    mesh->Apply();
    return mesh;
}

}  // namespace

FigureAsset::~FigureAsset() = default;

// Make relies on this order: the body, the anatomy, then the poses from index 2 on. Null poses are
// skipped, but a missing body or anatomy throws.
FigureAsset::Texts FigureAsset::AllTexts() const {
    if (!Body || !Anatomy) throw base::FormatError("The figure " + Name() + " has no body");
    Texts texts{Body->Bytes, Anatomy->Bytes};
    for (const auto& poses : Poses) {
        if (poses) texts.push_back(poses->Bytes);
    }
    return texts;
}

FigureAsset::MadePtr FigureAsset::Make(const Texts& texts) {
    static std::mutex mutex;
    static std::map<Texts, MadePtr> all;
    {
        // The lock isn't held while a body is generated, so different bodies can be made at the
        // same time. If two threads generate the same one, try_emplace below keeps the first
        // result and both get it. A failure throws before anything is cached.
        const std::lock_guard lock(mutex);
        if (const auto known = all.find(texts); known != all.end()) return known->second;
    }
    const base::Json body = base::ParseJson(texts[0]);
    const auto made = std::make_shared<Made>(body);
    made->Surfaces = Sculpt(body, base::ParseJson(texts[1]), made->Bones);
    made->Rim = ReadColor(body.value("rim", "#FFFFFF"));
    // Merge the descriptions first, so that a figure's changes to a shared pose also affect the
    // poses that are derived from it.
    base::Json poses = base::Json::object();
    // A merge patch replaces single values inside objects: {"a": {"x": 1, "y": 2}} patched with
    // {"a": {"y": 3}} gives {"a": {"x": 1, "y": 3}}. Arrays are replaced as a whole, and null
    // removes a key.
    for (size_t i = 2; i < texts.size(); ++i) poses.merge_patch(base::ParseJson(texts[i]));
    made->Moves.Read(poses);
    const std::lock_guard lock(mutex);
    return all.try_emplace(texts, made).first->second;
}

base::Task<> FigureAsset::Prepare() {
    if (_made || _isDamaged) co_return;
    // The asset may be destroyed while the worker runs. This reference then becomes null, and no
    // member may be used. The worker has its own copy of the texts.
    const engine::Ref<FigureAsset> self = this;
    try {
        const MadePtr made =
            co_await base::RunOnWorker([texts = AllTexts()] { return Make(texts); });
        // Get may have generated the figure in the meantime. Taking it again would replace meshes
        // that renderers already use.
        if (self && !_made) Take(made);
    } catch (const std::exception&) {
        if (self) OnDamaged();
    }
}

bool FigureAsset::IsWhole() {
    if (_made || _isDamaged) return !_isDamaged;
    try {
        Get();
    } catch (const std::exception&) {
        OnDamaged();
    }
    return !_isDamaged;
}

/// Must be called from a `catch` block, since it logs the current exception.
void FigureAsset::OnDamaged() {
    if (std::exchange(_isDamaged, true)) return;
    engine::Log::Exception(std::current_exception(), "The figure " + Name() + " can't be read");
}

void FigureAsset::Take(MadePtr made) {
    _made = std::move(made);
    std::vector<engine::Matrix4x4> bindPoses;
    for (const Joint& rest : _made->Bones.Rest()) {
        // This is the inverse of the rest pose, which has no scale. It expresses a point of the
        // mesh relative to the bone: for an unturned bone at height 1, a point at height 1.2
        // becomes 0.2.
        bindPoses.push_back(engine::Matrix4x4::TRS({}, rest.Turn.Inverse(), Vector3::One) *
                            engine::Matrix4x4::Translate(-rest.At));
    }
    for (size_t i = 0; i < FigureLayers; ++i) {
        _meshes[i] = ToMesh(_made->Surfaces[i]);
        engine::Mesh& mesh = *_meshes[i];
        mesh.SetName(Name());
        mesh.BindPoses = bindPoses;
        // The submeshes are all equal, so that each effect layer can draw the same triangles with
        // its own materials. The counts must match the subMeshCount values in Figure::AddEffects.
        constexpr size_t parts[FigureLayers] = {1, EffectLayers, EffectLayers * 2};
        mesh.SubMeshes.assign(parts[i], mesh.SubMeshes.front());
        mesh.Bounds.extents += Vector3::One;  // moves reach beyond the rest pose
    }
}

engine::Material& FigureAsset::Look(const engine::Material& material, bool dissolves) {
    for (const OwnLook& look : _looks) {
        // A copy is made once, so later changes to the original don't reach it. References to
        // copies stay valid when _looks grows, since each is allocated separately.
        if (look.Original == &material && look.Dissolves == dissolves) return *look.Material;
    }
    OwnLook& look = _looks.emplace_back(material, dissolves, material.Copy());
    look.Material->Properties.SetColor(engine::ToPropertyId("_RimColor"), Rim());
    look.Material->SetKeyword(render::MxLocalKeywords::MX_CHARACTER_DISSOLVE, dissolves);
    return *look.Material;
}

engine::NodeAsset& FigureAsset::Still(std::string_view move, const engine::Material& material) {
    for (const OwnStill& still : _stills) {
        // Only the move is compared, so the material of the first call stays in use for it.
        if (still.Move == move) return *still.Tree;
    }
    std::vector<Bent> bones;
    // The pose's Stretch and the smear of the bones are left out here, unlike in Figure::Show.
    Solve(Moves().At(move, 0), Skeleton(), Viewer::Right, 0, bones);
    const engine::Mesh& body = Mesh(FigureLayer::Body);
    std::vector<engine::Matrix4x4> now;
    for (size_t i = 0; i < bones.size(); ++i) {
        now.push_back(engine::Matrix4x4::TRS(bones[i].Now.At, bones[i].Now.Turn, bones[i].Scale) *
                      body.BindPoses[i]);
    }
    Surface surface = _made->Surfaces[static_cast<size_t>(FigureLayer::Body)];
    for (size_t i = 0; i < surface.Positions.size(); ++i) {
        const engine::Vector4 weights = surface.BoneWeights[i], on = surface.BoneIndices[i];
        Vector3 at, normal;
        // Blends the results of up to four bones. If bones with weights 0.75 and 0.25 would raise
        // a point by 0 and 0.4, it rises by 0.1. Blended normals can get shorter, hence the
        // normalization below.
        for (const auto& [weight, bone] : {std::pair(weights.x, on.x),
                                           {weights.y, on.y},
                                           {weights.z, on.z},
                                           {weights.w, on.w}}) {
            const engine::Matrix4x4& m = now[static_cast<size_t>(bone)];
            at += m.MultiplyPoint3x4(surface.Positions[i]) * weight;
            normal += m.MultiplyVector(surface.Normals[i]) * weight;
        }
        surface.Positions[i] = at;
        surface.Normals[i] = normal.Normalized();
    }
    surface.BoneWeights.clear();
    surface.BoneIndices.clear();

    OwnStill& still = _stills.emplace_back(std::string(move), ToMesh(surface));
    auto tree = std::make_unique<engine::Node>(Name() + " " + still.Move);
    tree->SetLocalRotation(engine::Quaternion::AngleAxis(90, Vector3::Up));
    auto& renderer = tree->AddComponent<engine::MeshRenderer>();
    renderer.Mesh = *still.Mesh;
    renderer.SharedMaterials = {Look(material, false)};
    still.Tree = std::make_unique<engine::NodeAsset>(std::move(tree));
    still.Tree->SetName(still.Tree->Tree().Name());
    return *still.Tree;
}

const FigureAsset::Made& FigureAsset::Get() {
    if (!_made) Take(Make(AllTexts()));
    return *_made;
}

const Skeleton& FigureAsset::Skeleton() { return Get().Bones; }
const PoseBook& FigureAsset::Moves() { return Get().Moves; }
bool FigureAsset::HasMove(std::string_view move) {
    if (Moves().Has(move)) return true;
    // The insertion succeeds just once per name, which limits the log to one entry.
    if (_missingMoves.emplace(move).second) {
        engine::Log::Error("The figure " + Name() + " has no move " + std::string(move));
    }
    return false;
}
engine::Color FigureAsset::Rim() { return Get().Rim; }
engine::Mesh& FigureAsset::Mesh(FigureLayer layer) {
    // The meshes don't exist before Get has called Take.
    Get();
    return *_meshes[static_cast<size_t>(layer)];
}

}  // namespace fight
