#pragma once

#include "engine/animation/Animator.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "fight/figures/AttachmentTransforms.h"
#include "fight/figures/FigureAsset.h"

namespace fight {

/// Shows a body that is generated from a JSON description. Its clips are the moves of `Look`. The
/// node stands on the floor between the feet, and its z axis points at the opponent. The child node
/// "Reference" has the body, its ink outline and shadow, the effects on it and a node for each
/// bone.
class Figure final : public engine::Animator, public ITransformReferencesProvider {
public:
    engine::Ref<FigureAsset> Look;
    /// Materials of the figure's layers, in the order of `FigureLayer`.
    std::vector<engine::Ref<engine::Material>> Materials;
    /// An alternative material of the body, to which a `MaterialController` switches by name.
    struct Coat {
        std::string Name;
        engine::Ref<engine::Material> Body;
        FIELDS(Coat, Name, Body)
    };
    std::vector<Coat> Coats;
    OBJECT_FIELDS(Figure, Animator, Look, Materials, Coats)

    /// True if the viewer sees the figure from the front. Otherwise he sees it from the side, and
    /// the body turns a little toward him.
    bool IsSeenFromAhead = false;

    /// Sets the target that the attacks of the current move should reach. Call it when the move
    /// begins.
    void SetOpponent(const PoseBook::Opponent& opponent) { _opponent = opponent; }
    /// Shows a pose until the next clip is played.
    void Show(const Pose& pose, float seconds = 0);

    /// Moves a bone to a point in world space until the next pose. The palm moves with a hand, the
    /// toes with a foot and the whole body with the hips. Returns false if the node isn't a bone of
    /// this figure.
    bool MoveBone(const engine::Node& bone, engine::Vector3 position);

    engine::Node* FindBone(int number) const override;
    float LengthOf(std::string_view clip) const override;
    void Evaluate() override;
    void OnCreate() override;

    // The attachment points are "Reference" and the bones.
    const std::vector<std::string>& TransformIds() const override;
    ITransformReference* TryGetTransformReference(std::string_view) override { return nullptr; }
    engine::Node* TryGetTransform(std::string_view id) override;

private:
    engine::SkinnedMeshRenderer& AddLayer(engine::Node& node, FigureLayer layer);
    void AddEffects();
    void AddCoats();
    /// Copies the body's bones to the other renderers.
    void Share();

    engine::Ref<engine::SkinnedMeshRenderer> _renderer;  // of the body
    // The outline, the shadow and the effects, which have the same pose as the body.
    std::vector<engine::Ref<engine::SkinnedMeshRenderer>> _others;
    std::vector<engine::Ref<engine::Node>> _nodes;  // by bone
    std::vector<Bent> _bones;
    PoseBook::Opponent _opponent;
};

/// Generates the bodies of all figures in a template and in the models that it refers to, which
/// would otherwise delay their first appearance.
base::Task<> PrepareFigures(const engine::Node& tmpl);

}  // namespace fight
