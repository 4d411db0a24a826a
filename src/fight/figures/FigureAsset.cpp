#include "fight/figures/FigureAsset.h"

#include <map>
#include <mutex>

#include "base/Exception.h"
#include "base/WorkerPool.h"
#include "fight/figures/Sculptor.h"

namespace fight {

struct FigureAsset::Made {
    explicit Made(const base::Json& body) : Bones(body), Moves(Bones) {}
    Made(const Made&) = delete;

    fight::Skeleton Bones;
    PoseBook Moves;
    fight::Surface Surface;
    engine::Color Rim;
};

FigureAsset::~FigureAsset() = default;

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
        const std::lock_guard lock(mutex);
        if (const auto known = all.find(texts); known != all.end()) return known->second;
    }
    const base::Json body = base::ParseJson(texts[0]);
    const auto made = std::make_shared<Made>(body);
    made->Surface = Sculpt(body, base::ParseJson(texts[1]), made->Bones);
    made->Rim = ReadColor(body.value("rim", "#FFFFFF"));
    // What a figure changes of a shared pose also changes the poses that stand on it.
    base::Json poses = base::Json::object();
    for (size_t i = 2; i < texts.size(); ++i) poses.merge_patch(base::ParseJson(texts[i]));
    made->Moves.Read(poses);
    const std::lock_guard lock(mutex);
    return all.try_emplace(texts, made).first->second;
}

base::Task<> FigureAsset::Prepare() {
    if (_made) co_return;
    const engine::Ref<FigureAsset> self = this;
    const MadePtr made = co_await base::RunOnWorker([texts = AllTexts()] { return Make(texts); });
    if (self && !_made) Take(made);
}

void FigureAsset::Take(MadePtr made) {
    _made = std::move(made);
    const Surface& from = _made->Surface;
    _mesh = std::make_unique<engine::Mesh>();
    _mesh->SetName(Name());
    _mesh->Positions = from.Positions;
    _mesh->Normals = from.Normals;
    _mesh->Tangents = from.Tangents;
    _mesh->Colors = from.Colors;
    _mesh->Uv = from.Uv;
    _mesh->BoneWeights = from.BoneWeights;
    _mesh->BoneIndices = from.BoneIndices;
    _mesh->Indices = from.Indices;
    std::uint32_t first = 0;
    for (const std::uint32_t count : from.LayerSizes) {
        _mesh->SubMeshes.push_back({first, count});
        first += count;
    }
    for (const Joint& rest : _made->Bones.Rest()) {
        _mesh->BindPoses.push_back(engine::Matrix4x4::TRS({}, rest.Turn.Inverse(), Vector3::One) *
                                   engine::Matrix4x4::Translate(-rest.At));
    }
    _mesh->Apply();
    _mesh->Bounds.extents += Vector3::One;  // poses reach further
}

const FigureAsset::Made& FigureAsset::Get() {
    if (!_made) Take(Make(AllTexts()));
    return *_made;
}

const Skeleton& FigureAsset::Skeleton() { return Get().Bones; }
const PoseBook& FigureAsset::Moves() { return Get().Moves; }
engine::Color FigureAsset::Rim() { return Get().Rim; }
engine::Mesh& FigureAsset::Mesh() {
    Get();
    return *_mesh;
}

}  // namespace fight
