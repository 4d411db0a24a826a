/*
 * Changes how a model looks in two ways: it replaces the materials in the slots of its renderers,
 * or it overrides shader properties slot by slot. A state name leads to a look set, which gives
 * the renderers it lists a new set of materials. Swaps and overrides instead search the renderers
 * of the first look set for slots that show a given material. Overrides are remembered per slot,
 * so that they can add up and be removed together later.
 */
#include "fight/figures/MaterialController.h"

#include <algorithm>

#include "engine/core/Node.h"
#include "engine/device/Log.h"

namespace fight {

using engine::Material, engine::Renderer;

// An empty name stands for the controller's own node. The result can be null, so callers must
// check it.
Renderer* MaterialController::Find(const RendererDefinition& definition) const {
    const engine::Node* const node =
        definition.Name.empty() ? &SceneNode() : SceneNode().Find(definition.Name);
    return node ? node->GetComponent<Renderer>() : nullptr;
}

// Compares the beginning of the name with what the slot holds now: a `current` named "Skin" also
// finds "Skin_Hit", and one with an empty name finds every filled slot. After a swap to a material
// with an unrelated name, the slot is no longer found.
template <class F>
void MaterialController::ForEachSlot(const Material& current, F&& visit) const {
    if (LookSets.empty()) return;
    for (const RendererDefinition& definition : LookSets.front().RenderList) {
        Renderer* const renderer = Find(definition);
        if (!renderer) continue;
        for (size_t slot = 0; slot < renderer->SharedMaterials.size(); ++slot) {
            const Material* const shown = renderer->SharedMaterials[slot].Get();
            if (shown && shown->Name().starts_with(current.Name())) {
                visit(*renderer, static_cast<int>(slot));
            }
        }
    }
}

void MaterialController::SwitchMaterialState(std::string_view name) {
    if (name.empty()) return;
    const auto state = std::ranges::find(States, name, &MaterialState::Name);
    const auto look = state == States.end()
                          ? LookSets.end()
                          : std::ranges::find(LookSets, state->LookSetName, &LookDefinition::Name);
    // An unknown state and a state whose look set doesn't exist both end here, before anything has
    // changed, so the model keeps its look and its state name.
    if (look == LookSets.end()) {
        engine::Log::Warning(
            "MaterialController.SwitchMaterialState: !_statesDict.TryGetValue; stateName = " +
            std::string(name));
        return;
    }
    _baseStateName = name;
    ApplyLookDefinition(*look);
}

void MaterialController::ApplyLookDefinition(const LookDefinition& look) {
    for (const RendererDefinition& definition : look.RenderList) {
        if (Renderer* const renderer = Find(definition)) {
            renderer->SharedMaterials = definition.MaterialList;
        }
    }
}

void MaterialController::SwapMaterial(const Material* current, Material* swap) {
    if (!current || !swap) return;
    ForEachSlot(*current, [swap](Renderer& renderer, int slot) {
        renderer.SharedMaterials[static_cast<size_t>(slot)] = swap;
    });
}

void MaterialController::SetShaderProperty(std::string_view property, const Material* current,
                                           engine::PropertyValue value) {
    if (!current) {
        engine::Log::Warning("currentMaterial: currentMaterial == ");
        return;
    }
    const engine::Ref<engine::Texture>* const texture =
        std::get_if<engine::Ref<engine::Texture>>(&value);
    if (texture && !*texture) {
        engine::Log::Warning("targetTexture: targetTexture == ");
        return;
    }
    const engine::PropertyId id = engine::ToPropertyId(property);
    if (!current->HasProperty(id)) return;
    ForEachSlot(*current, [&](Renderer& renderer, int slot) {
        auto modified = std::ranges::find_if(_modified, [&](const ModifiedSlot& one) {
            return one.Renderer == &renderer && one.Slot == slot;
        });
        if (modified == _modified.end()) {
            modified = _modified.insert(modified, {renderer, slot, {}});
        }
        // The values of a slot are gathered in one set, so setting a second property passes the
        // first one along again.
        modified->Values.Set(id, value);
        renderer.SetPropertyBlock(modified->Values, slot);
    });
}

void MaterialController::SetShaderKeyword(Material& material, std::string_view keyword, bool on) {
    material.SetKeyword(engine::ToPropertyId(keyword), on);
}

void MaterialController::ResetMaterialPropertyBlockToDefault() {
    // Empties the list as well, so the next override of a slot starts without the old values.
    for (const ModifiedSlot& modified : std::exchange(_modified, {})) {
        if (modified.Renderer) modified.Renderer->SetPropertyBlock({}, modified.Slot);
    }
}

}  // namespace fight
