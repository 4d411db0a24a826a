#pragma once

#include "engine/graphics/Renderer.h"

namespace fight {

/// Changes how a model looks for a while: other materials, other values for their shaders.
class MaterialController final : public engine::Component {
public:
    static constexpr std::string_view DefaultStateName = "default_state";

    struct RendererDefinition {
        std::string Name;  ///< the path of its node
        std::vector<engine::Ref<engine::Material>> MaterialList;
        FIELDS(RendererDefinition, Name, MaterialList)
    };
    struct LookDefinition {
        std::string Name;
        std::vector<RendererDefinition> RenderList;
        FIELDS(LookDefinition, Name, RenderList)
    };
    struct MaterialState {
        std::string Name, LookSetName;
        FIELDS(MaterialState, Name, LookSetName)
    };
    /// The first one names all renderers of the model.
    std::vector<LookDefinition> LookSets;
    std::vector<MaterialState> States;
    OBJECT_FIELDS(MaterialController, Component, LookSets, States)

    void SwitchToDefaultState() { SwitchMaterialState(DefaultStateName); }
    void SwitchMaterialState(std::string_view state);
    /// The one that shows.
    const std::string& BaseStateName() const { return _baseStateName; }
    void ApplyLookDefinition(const LookDefinition& look);

    // On all slots whose material has a name that begins with that of `current`.
    void SwapMaterial(const engine::Material* current, engine::Material* swap);
    void SetShaderProperty(std::string_view property, const engine::Material* current,
                           engine::PropertyValue value);
    /// Sets a keyword on the material itself, for all who show it.
    static void SetShaderKeyword(engine::Material& material, std::string_view keyword, bool on);
    /// The materials' own values show again.
    void ResetMaterialPropertyBlockToDefault();

    void OnCreate() override { SwitchToDefaultState(); }

private:
    struct ModifiedSlot {
        engine::Ref<engine::Renderer> Renderer;
        int Slot;
        engine::PropertySet Values;
    };
    engine::Renderer* Find(const RendererDefinition& definition) const;
    template <class F>
    void ForEachSlot(const engine::Material& current, F&& visit) const;

    std::string _baseStateName;
    std::vector<ModifiedSlot> _modified;
};

}  // namespace fight
