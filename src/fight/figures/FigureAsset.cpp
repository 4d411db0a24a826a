#include "fight/figures/FigureAsset.h"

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

std::shared_ptr<FigureAsset::Made> FigureAsset::Make(std::string bodyText, std::string anatomy,
                                                     std::vector<std::string> poseTexts) {
    const base::Json body = base::ParseJson(bodyText);
    const auto made = std::make_shared<Made>(body);
    made->Surface = Sculpt(body, base::ParseJson(anatomy), made->Bones);
    made->Rim = ReadColor(body.value("rim", "#FFFFFF"));
    // What a figure changes of a shared pose also changes the poses that stand on it.
    base::Json poses = base::Json::object();
    for (const std::string& text : poseTexts) poses.merge_patch(base::ParseJson(text));
    made->Moves.Read(poses);
    return made;
}

std::vector<std::string> FigureAsset::PoseTexts() const {
    if (!Body || !Anatomy) throw base::FormatError("Figure " + Name() + " has no body");
    std::vector<std::string> texts;
    for (const auto& poses : Poses) {
        if (poses) texts.push_back(poses->Bytes);
    }
    return texts;
}

base::Task<> FigureAsset::Prepare() {
    if (_made) co_return;
    const auto make = [body = Body->Bytes, anatomy = Anatomy->Bytes, poses = PoseTexts()] {
        return Make(body, anatomy, poses);
    };
    const auto made = co_await base::RunOnWorker(make);
    if (!_made) Take(made);
}

void FigureAsset::Take(std::shared_ptr<Made> made) {
    _made = std::move(made);
    Surface& from = _made->Surface;
    _mesh = std::make_unique<engine::Mesh>();
    _mesh->SetName(Name());
    _mesh->Positions = std::move(from.Positions);
    _mesh->Normals = std::move(from.Normals);
    _mesh->Tangents = std::move(from.Tangents);
    _mesh->Colors = std::move(from.Colors);
    _mesh->Uv = std::move(from.Uv);
    _mesh->BoneWeights = std::move(from.BoneWeights);
    _mesh->BoneIndices = std::move(from.BoneIndices);
    _mesh->Indices = std::move(from.Indices);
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

FigureAsset::Made& FigureAsset::Get() {
    if (!_made) Take(Make(Body->Bytes, Anatomy->Bytes, PoseTexts()));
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
