#pragma once

#include "engine/graphics/Renderer.h"

namespace fight {

/// Temporarily changes the look of a model: its materials or the values of their shader properties.
class MaterialController final : public engine::Component {
public:
    static constexpr std::string_view DefaultStateName = "default_state";

    struct RendererDefinition {
        std::string Name;  ///< path of the renderer's node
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
    /// The first one must contain all renderers of the model.
    std::vector<LookDefinition> LookSets;
    std::vector<MaterialState> States;
    OBJECT_FIELDS(MaterialController, Component, LookSets, States)

    void SwitchToDefaultState() { SwitchMaterialState(DefaultStateName); }
    void SwitchMaterialState(std::string_view state);
    /// Returns the name of the current state.
    const std::string& BaseStateName() const { return _baseStateName; }
    void ApplyLookDefinition(const LookDefinition& look);

    // These affect all slots with a material whose name begins with that of `current`.
    void SwapMaterial(const engine::Material* current, engine::Material* swap);
    void SetShaderProperty(std::string_view property, const engine::Material* current,
                           engine::PropertyValue value);
    /// Sets a keyword on the material itself, which affects every renderer that uses it.
    static void SetShaderKeyword(engine::Material& material, std::string_view keyword, bool on);
    /// Restores the materials' own property values.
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
