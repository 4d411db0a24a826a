#pragma once

#include <vector>

#include "engine/assets/AssetHandle.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Component.h"
#include "fight/figures/AttachmentTransforms.h"

namespace fight {

/// Creates the model of a character below its node and provides it as the attachment point "Root".
class CharacterModelController final : public engine::Component,
                                       public ITransformReferencesProvider,
                                       private ITransformReference {
public:
    /// Addresses of the model's templates, one for each level of detail, the finest first. A
    /// character whose model can't be loaded is shown without it.
    std::vector<std::string> ModelLODs;
    OBJECT_FIELDS(CharacterModelController, Component, ModelLODs)

    /// Creates the model unless there is one. A failure is logged once, and later calls do nothing.
    void CreateModelForLOD(int lod);
    void DestroyRuntimeModel();
    /// Returns null if there is no model.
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
