/*
 * Builds the nodes and renderers of a generated body and poses them whenever its animation is
 * evaluated. OnCreate sets everything up from Look; if it returns early, _renderer stays null and
 * no pose is shown. Evaluate blends the current clip with the one before it and passes the pose to
 * Show, which turns it into one matrix per bone. The body's renderer holds these matrices, and
 * Share copies them to the other renderers, so code that changes them must call it afterwards.
 * PrepareFigures generates bodies in advance, so that OnCreate needn't wait for them.
 */
#include "fight/figures/Figure.h"

#include "engine/assets/AssetSystem.h"
#include "engine/core/Node.h"
#include "fight/figures/CharacterModelController.h"
#include "fight/figures/MaterialController.h"
#include "render/characters/MxCharacterVfxProperties.h"
#include "render/characters/MxTextureRequests.h"

namespace fight {

using engine::Matrix4x4, engine::Node;

namespace {

/// Returns a matrix that stretches the surface around a point, mostly against the direction in
/// which the point moves.
Matrix4x4 Smear(Vector3 at, Vector3 way) {
    Matrix4x4 m;
    // Below Least nothing is stretched, which also avoids a division by zero. Above it the factor
    // grows up to Most: a length of 0.2 gives (0.2 - 0.12) * 5 = 0.4, and from 0.3 on it stays
    // 0.9.
    constexpr float Least = 0.12f, Most = 0.9f;
    const float fast = way.Length();
    if (fast < Least) return m;
    const float n[] = {way.x / fast, way.y / fast, way.z / fast};
    const float more = std::min((fast - Least) * 5, Most);
    // The plane that keeps its place lies 0.03 ahead of the point. What is at a distance d behind
    // it moves to d * (1 + more), so with more = 0.9 a spot 0.1 behind the plane ends up 0.19
    // behind it.
    const float forth = Dot(at, way) / fast + 0.03f;
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) m(row, column) += more * n[row] * n[column];
        m(row, 3) = -more * n[row] * forth;
    }
    return m;
}

/// Provides the color of a hero's power to effects that refer to it by one of these names.
void ProvidePower(engine::Color color, render::MxCharacterVfxPropertiesProviderConfig& config) {
    using enum render::MxCharacterVfxPropMode;
    auto& material = config.materialBindings.emplace_back();
    material.bindingName = "Power";
    material.BaseColor = material.EmissionColor = {Override, color};
    // T is deduced from the member pointer, so the field must be declared in the class itself. For
    // an inherited field, T would be the base class.
    const auto add = [&]<class T>(const char* name, render::MxVfxColor T::*field) {
        auto provided = std::make_unique<T>();
        provided->bindingName = name;
        (*provided).*field = {Override, color};
        config.characterEffectBindings.push_back(std::move(provided));
    };
    add("PowerGlow", &render::MxCharacterProvidedGlow::frenselColor);
    add("PowerOutline", &render::MxCharacterProvidedOutlineGlow::color);
}

}  // namespace

void Figure::OnCreate() {
    // Without a valid body, the fighter is invisible but still fights.
    if (Look && !Look->IsWhole()) Look = nullptr;
    // Materials needs an entry for each layer, but an entry may be null. After this return there
    // are no bone nodes either, so FindBone and TryGetTransform return null.
    if (!Look || Materials.size() < FigureLayers) return;
    Node* reference = SceneNode().Find(TransformIds().front());
    if (!reference) reference = &Node::Create(TransformIds().front(), &SceneNode());
    _renderer = AddLayer(*reference, FigureLayer::Body);
    _others = {AddLayer(Node::Create("Ink", reference), FigureLayer::Ink),
               AddLayer(Node::Create("Shadow", reference), FigureLayer::Shadow)};
    // The shadow lies below all fighters, whoever is in front.
    _others.back()->RenderingLayerMask = render::Bits(render::MxRenderingLayerType::PriorityZero);
    // A bone's number is its index in _nodes, but its name is one further in TransformIds, which
    // begins with the reference. The nodes are direct children of the reference, so that Show and
    // MoveBone can set their local positions in the figure's space.
    for (int bone = 0; bone < Bones::Count; ++bone) {
        _nodes.emplace_back(Node::Create(TransformIds()[static_cast<size_t>(bone) + 1], reference));
    }
    // Needs the bone nodes, and appends to _others, whose last element must be the shadow until
    // its layer mask is set above.
    AddEffects();
    if (!Coats.empty()) AddCoats();
}

void Figure::AddCoats() {
    Node& reference = _renderer->SceneNode();
    reference.SetActive(false);  // keep the controller from starting before its setup is complete
    auto& looks = reference.AddComponent<MaterialController>();
    const auto add = [&](std::string_view name, engine::Ref<engine::Material> body) {
        looks.LookSets.push_back({std::string(name), {{"", {body}}}});
        looks.States.push_back({std::string(name), std::string(name)});
    };
    // The default state has the same material object that AddLayer gave to the renderer, so
    // switching back restores exactly that one.
    add(MaterialController::DefaultStateName, _renderer->SharedMaterials.front());
    for (const Coat& coat : Coats) {
        if (coat.Body) add(coat.Name, Look->Look(*coat.Body, false));
    }
    reference.SetActive(true);
}

engine::SkinnedMeshRenderer& Figure::AddLayer(Node& node, FigureLayer layer) {
    const auto* const material = Materials[static_cast<size_t>(layer)].Get();
    auto& renderer = node.AddComponent<engine::SkinnedMeshRenderer>();
    renderer.Mesh = Look->Mesh(layer);
    renderer.RenderingLayerMask = render::Bits(render::MxRenderingLayerType::DefaultFighter);
    if (!material) return renderer;
    auto& states = node.AddComponent<render::MxVisualStatesComponent>();
    states.defaultStates = {{{Look->Look(*material, false)}}};
    states.dissolveStates = {{{Look->Look(*material, true)}}};
    renderer.SharedMaterials = states.defaultStates.front().materials;
    return renderer;
}

void Figure::AddEffects() {
    Node& reference = _renderer->SceneNode();
    auto& layers = reference.AddComponent<render::MxCharacterEffectLayers>();
    layers.layerCount = FigureAsset::EffectLayers;
    // The first pass adds the renderer for effects on the surface, the second the one for
    // outlines. With 3 effect layers, they need 3 * 2 = 6 submeshes of the body and 3 * 1 = 3 of
    // the ink. FigureAsset::Take creates these numbers, so change both places together.
    for (const bool isOutline : {false, true}) {
        Node& node = Node::Create(isOutline ? "Outlines" : "Effects", &reference);
        node.SetActive(false);
        auto& effects = node.AddComponent<engine::SkinnedMeshRenderer>();
        effects.Mesh = Look->Mesh(isOutline ? FigureLayer::Ink : FigureLayer::Body);
        effects.RenderingLayerMask = _renderer->RenderingLayerMask;
        _others.emplace_back(effects);
        auto& config = layers.rendererConfigs.emplace_back();
        config.originalRenderer = *_renderer;
        config.effectRenderer = effects;
        config.subMeshCount = isOutline ? 1 : 2;
        config.originalSubMeshCount = 1;
        config.hasOutlines = isOutline;
        config.hasSurfaces = !isOutline;
    }

    using enum render::MxCharacterTransformId;
    for (const auto& [place, bone] : {std::pair(Head, Bones::Head),
                                      {Neck, Bones::Neck},
                                      {Hips, Bones::Hips},
                                      {LeftHand, Bones::LeftHand},
                                      {RightHand, Bones::RightHand},
                                      {LeftFoot, Bones::LeftFoot},
                                      {RightFoot, Bones::RightFoot}}) {
        layers.transforms[place] = _nodes[static_cast<size_t>(bone)];
    }

    if (const auto* const body = Materials[static_cast<size_t>(FigureLayer::Body)].Get()) {
        using enum render::MxCharacterPoseType;
        auto& poses = reference.AddComponent<render::MxCharacterPosesComponent>().poses;
        for (const auto& [pose, move] :
             {std::pair(VfxDash, "dash_loop"), {VfxTagIn, "tag_in_intro_loop"}}) {
            // HasMove has to come first: a move that the figure lacks is logged and its pose left
            // out.
            if (Look->HasMove(move)) poses.push_back({pose, Look->Still(move, *body)});
        }
    }
    auto& provider = reference.AddComponent<render::MxCharacterVfxPropertiesProvider>();
    ProvidePower(Look->Rim(), provider.config);
}

Node* Figure::FindBone(int number) const {
    // A negative number becomes a huge index, so one comparison rejects it along with numbers that
    // are too large.
    const auto index = static_cast<size_t>(number);
    return index < _nodes.size() ? _nodes[index].Get() : nullptr;
}

const std::vector<std::string>& Figure::TransformIds() const {
    static const std::vector<std::string> ids = [] {
        std::vector<std::string> all{std::string(AttachmentTransforms::ReferenceBoneId)};
        for (const auto& bone : EnumNamesOf(Bones::Bone())) all.emplace_back(bone.Name);
        return all;
    }();
    return ids;
}

Node* Figure::TryGetTransform(std::string_view id) {
    if (id == AttachmentTransforms::ReferenceBoneId) {
        return _renderer ? &_renderer->SceneNode() : nullptr;
    }
    for (const engine::Ref<Node>& node : _nodes) {
        if (node && node->Name() == id) return node.Get();
    }
    return nullptr;
}

float Figure::LengthOf(std::string_view clip) const {
    return Look ? Look->Moves().Duration(clip) : 0;
}

void Figure::Evaluate() {
    const Shown* const shown = Current();
    if (!shown || !_renderer || !Look) return;
    if (!Look->HasMove(shown->To.Clip)) return;
    const PoseBook& moves = Look->Moves();
    Pose pose = moves.At(shown->To.Clip, shown->To.Time, _opponent);
    // Share is the weight of the new clip, so from 1 on the old one isn't computed. If the old
    // clip is missing, the new pose is shown unblended, without a log entry.
    if (shown->Share < 1 && moves.Has(shown->From.Clip)) {
        pose = Pose::Blend(moves.At(shown->From.Clip, shown->From.Time, _opponent), pose,
                           shown->Share);
    }
    Show(pose, shown->To.Time);
}

void Figure::Show(const Pose& pose, float seconds) {
    if (!_renderer || !Look) return;
    // The body turns toward the viewer, who looks along the world's z axis.
    const Matrix4x4& toWorld = _renderer->SceneNode().LocalToWorld();
    // A figure turned by 90 degrees around the vertical axis faces +x, and its right axis has z =
    // -1: the viewer is on its right. Turned by -90 degrees, it has z = 1 and the viewer is on its
    // left, unless the reference is mirrored in x, which makes it -1 again.
    const Viewer viewer = IsSeenFromAhead                                   ? Viewer::Ahead
                          : toWorld.MultiplyVector(Vector3::Right).z < 0.5f ? Viewer::Right
                                                                            : Viewer::Left;
    Solve(pose, Look->Skeleton(), viewer, seconds, _bones,
          render::MxEnvironmentSettings::GetActive().characterWind);
    // Keeps the volume: a Stretch of 1.21 makes the body 1.21 times as tall and 1 / 1.1, about
    // 0.91 times, as wide and as deep. Stretch must be positive.
    const float wide = 1 / std::sqrt(pose.Stretch);
    const Matrix4x4 stretch = Matrix4x4::Scale({wide, pose.Stretch, wide});
    _renderer->Bones.resize(_bones.size());
    for (size_t i = 0; i < _bones.size(); ++i) {
        const auto& [now, scale, smear] = _bones[i];
        // Works from right to left. The smear is built around the unstretched position of the
        // bone, so the stretch must come last.
        _renderer->Bones[i] =
            stretch * Smear(now.At, smear) * Matrix4x4::TRS(now.At, now.Turn, scale);
        // Bones beyond the last node only shape the surface. A node follows the stretched position
        // and the turn, but not the smear or the scale, which would distort what is attached to
        // it.
        if (i >= _nodes.size() || !_nodes[i]) continue;
        _nodes[i]->SetLocalPosition(Scale(now.At, {wide, pose.Stretch, wide}));
        _nodes[i]->SetLocalRotation(now.Turn);
    }
    Share();
}

void Figure::Share() {
    for (const auto& other : _others) {
        if (other) other->Bones = _renderer->Bones;
    }
}

bool Figure::MoveBone(const Node& bone, Vector3 position) {
    const auto found = std::find(_nodes.begin(), _nodes.end(), &bone);
    // Nodes exist only if there is a renderer, so the search must come before the access to
    // _renderer. The second condition is true until a first pose has been shown.
    if (found == _nodes.end() || _renderer->Bones.size() < _nodes.size()) return false;
    const auto moved = static_cast<size_t>(found - _nodes.begin());
    // The bones from first up to, but not including, end are moved. A hand or foot takes along the
    // bone with the next number, the hips all bones after them, so this depends on the order of
    // the bones.
    size_t first = moved, end = moved + 1;
    switch (moved) {
        case Bones::Hips:
            end = _renderer->Bones.size();
            break;
        case Bones::LeftHand:
        case Bones::RightHand:
        case Bones::LeftFoot:
        case Bones::RightFoot:
            ++end;
            break;
        default:
            break;
    }
    // Computed before the loop, which moves the bone itself. If a hand at (0.5, 1, 0) should go to
    // (0.7, 1, 0) in the figure's space, its whole range shifts by (0.2, 0, 0).
    const Vector3 by =
        _renderer->SceneNode().InverseTransformPoint(position) - bone.LocalPosition();
    for (; first < end; ++first) {
        _renderer->Bones[first] = Matrix4x4::Translate(by) * _renderer->Bones[first];
        if (first < _nodes.size() && _nodes[first]) {
            _nodes[first]->SetLocalPosition(_nodes[first]->LocalPosition() + by);
        }
    }
    Share();
    return true;
}

base::Task<> PrepareFigures(const engine::Node& tmpl) {
    std::vector<Figure*> figures = tmpl.GetComponentsInChildren<Figure>(true);
    std::vector<engine::DisposableOperationHandleWrapper<engine::NodeAsset>> models;
    for (const auto* model : tmpl.GetComponentsInChildren<CharacterModelController>(true)) {
        for (const std::string& address : model->ModelLODs) {
            const engine::AssetHandle<engine::NodeAsset> detail(
                engine::AssetSystem::Current().Load(address));
            models.emplace_back(detail);
            detail.Wait();  // already loaded with the template, unless it is missing
            if (detail.Result()) detail.Result()->Tree().CollectInChildren(figures, true);
        }
    }
    // The assets may be unloaded while this coroutine is suspended.
    std::vector<engine::Ref<FigureAsset>> looks;
    for (const Figure* const figure : figures) looks.push_back(figure->Look);
    for (const engine::Ref<FigureAsset>& look : looks) {
        // Figures often share a look. After the first call has finished, further ones for the same
        // look return at once.
        if (look) co_await look->Prepare();
    }
}

}  // namespace fight
