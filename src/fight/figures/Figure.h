#pragma once

#include "engine/animation/Animator.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "fight/figures/AttachmentTransforms.h"
#include "fight/figures/FigureAsset.h"

namespace fight {

/// Shows a body made of text: its clips are the moves of its asset. Its node stands on the floor
/// between the feet and looks, with its z axis, at the opponent. Below it the node "Reference"
/// carries the body, its ink line and shadow, the effects over it and a node for each bone.
class Figure final : public engine::Animator, public ITransformReferencesProvider {
public:
    engine::Ref<FigureAsset> Look;
    /// The materials of the figure's layers: shadow, ink line, body.
    std::vector<engine::Ref<engine::Material>> Materials;
    /// What else its body can be made of: by these names a `MaterialController` switches to it.
    struct Coat {
        std::string Name;
        engine::Ref<engine::Material> Body;
        FIELDS(Coat, Name, Body)
    };
    std::vector<Coat> Coats;
    OBJECT_FIELDS(Figure, Animator, Look, Materials, Coats)

    /// Without it the viewer looks from the side, and the body opens itself to him.
    bool IsSeenFromAhead = false;

    /// Whom the blows of the present move shall meet: to be told when it begins.
    void SetOpponent(const PoseBook::Opponent& opponent) { _opponent = opponent; }
    /// Shows a pose until the next clip is played.
    void Show(const Pose& pose, float seconds = 0);

    /// Puts a bone, with the hand's palm or the foot's toes, at a point in the world until the next
    /// pose; the hips take the whole body along. False for a node that isn't one of its bones.
    bool MoveBone(const engine::Node& bone, engine::Vector3 position);

    engine::Node* FindBone(int number) const override;
    float LengthOf(std::string_view clip) const override;
    void Evaluate() override;
    void OnCreate() override;

    // "Reference" and the names of the bones.
    const std::vector<std::string>& TransformIds() const override;
    ITransformReference* TryGetTransformReference(std::string_view) override { return nullptr; }
    engine::Node* TryGetTransform(std::string_view id) override;

private:
    engine::SkinnedMeshRenderer& AddLayer(engine::Node& node, FigureLayer layer);
    void AddEffects();
    void AddCoats();
    /// Gives the body's bones to all else that is drawn of it.
    void Share();

    engine::Ref<engine::SkinnedMeshRenderer> _renderer;             // of the body
    std::vector<engine::Ref<engine::SkinnedMeshRenderer>> _others;  // in the same pose
    std::vector<engine::Ref<engine::Node>> _nodes;                  // by bone
    std::vector<Bent> _bones;
    PoseBook::Opponent _opponent;
};

/// Does what takes long about the figures in a template and the models that it names.
base::Task<> PrepareFigures(const engine::Node& tmpl);

}  // namespace fight
