#pragma once

#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Component.h"
#include "fight/figures/AttachmentTransforms.h"

namespace fight {

/// Makes the model of a character below its node: the point "Root".
class CharacterModelController final : public engine::Component,
                                       public ITransformReferencesProvider,
                                       private ITransformReference {
public:
    /// The address of its template for each level of detail, the finest first. Whoever has it is
    /// shown without a model if that can't be loaded.
    std::vector<std::string> ModelLODs;
    OBJECT_FIELDS(CharacterModelController, Component, ModelLODs)

    /// Unless there is one. One that can't be had is told once.
    void CreateModelForLOD(int lod);
    void DestroyRuntimeModel();
    /// Null without a model.
    engine::Node* RuntimeModelRoot() const { return _model.Get(); }

    const std::vector<std::string>& TransformIds() const override;
    ITransformReference* TryGetTransformReference(std::string_view id) override;
    engine::Node* TryGetTransform(std::string_view id) override;

private:
    const std::string& Id() const override { return TransformIds().front(); }
    const std::string& RelativeToTransformId() const override;
    engine::Node* Resolve(engine::Node* relativeTo) override;

    engine::DisposableOperationHandleWrapper<engine::NodeAsset> _template;
    engine::Ref<engine::Node> _model;
    bool _isMissing = false;
};

}  // namespace fight
