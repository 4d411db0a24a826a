/*
 * Loads and instantiates a character's model when it is first needed, for example when the point
 * "Root" is resolved, and then hands out the model's top node. The class is both the provider and
 * the only reference it provides.
 */
#include "fight/figures/CharacterModelController.h"

#include "base/CompositeFormat.h"
#include "engine/assets/AddressableManager.h"
#include "engine/core/Node.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"

namespace fight {

void CharacterModelController::CreateModelForLOD(int lod) {
    // `_isMissing` is never reset, so a character whose model failed isn't tried again.
    if (_model || _isMissing) return;
    const auto index = static_cast<size_t>(lod);
    // A negative `lod` turns into a huge index and fails this check too.
    if (index < ModelLODs.size()) {
        _template = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::NodeAsset>(
            ModelLODs[index]);
        // The model is usually loaded already, together with the template that refers to it.
        _template.Handle().Wait();
    }
    const engine::NodeAsset* const model = _template.Handle().Result();
    if (!model) {
        _isMissing = true;
        engine::Log::Error(base::CompositeFormat(
            "Model LOD is null for CharacterModelController: {0} lod: {1}", Name(), lod));
        return;
    }
    _model = engine::Instantiate(model->Tree(), &SceneNode());
}

void CharacterModelController::DestroyRuntimeModel() {
    if (_model) engine::DestroyNow(*_model);
}

const std::vector<std::string>& CharacterModelController::TransformIds() const {
    static const std::vector<std::string> ids{
        std::string(TransformReferencesHelper::RootTransformId)};
    return ids;
}

ITransformReference* CharacterModelController::TryGetTransformReference(std::string_view id) {
    return id == Id() ? this : nullptr;
}

engine::Node* CharacterModelController::TryGetTransform(std::string_view id) {
    return id == Id() ? _model.Get() : nullptr;
}

const std::string& CharacterModelController::RelativeToTransformId() const {
    static const std::string root;
    return root;
}

engine::Node* CharacterModelController::Resolve(engine::Node*) {
    // The given parent is ignored, because the model is always created below this component's own
    // node. The finest level is used.
    CreateModelForLOD(0);
    return _model.Get();
}

}  // namespace fight
