#pragma once

#include "engine/core/Curve.h"
#include "fight/figures/MaterialController.h"
#include "fight/timelines/TimelineClip.h"

namespace fight {

/// Shows other materials in place of one, from then on.
class SwapMaterialClip final : public TimelineClip {
public:
    engine::Ref<engine::Material> CurrentMaterial, SwapMaterial;
    OBJECT_FIELDS(SwapMaterialClip, TimelineClip, CurrentMaterial, SwapMaterial)

protected:
    void OnBehaviourPlay() override;
};

/// Changes the materials' state, from then on.
class SwitchMaterialStateClip final : public TimelineClip {
public:
    std::string MaterialStateName;
    OBJECT_FIELDS(SwitchMaterialStateClip, TimelineClip, MaterialStateName)

protected:
    void OnBehaviourPlay() override;
};

/// Changes one value of a material's shader. Overlapping ones are joined.
class SetShaderValueClip : public TimelineClip {
public:
    engine::Ref<engine::Material> TargetMaterial;
    std::string ShaderPropertyName;
    std::string ShaderKeywordName;  ///< set meanwhile, unless it is empty
    bool ShaderKeywordEnable = false;
    OBJECT_FIELDS(SetShaderValueClip, TimelineClip, TargetMaterial, ShaderPropertyName,
                  ShaderKeywordName, ShaderKeywordEnable)

    std::unique_ptr<TimelineMixer> CreateTrackMixer() const override;

    /// Adds its own share to those of the clips before it.
    virtual void AddTo(engine::Vector4& sum) const = 0;
    /// The sum before the first one.
    virtual engine::Vector4 Start() const { return {}; }
    virtual engine::PropertyValue ToValue(engine::Vector4 value) const { return value; }
    MaterialController* Controller() const { return FindBound<MaterialController>(); }
};

/// Lets it vanish and appear in holes.
class SetShaderAlphaCutoffClip final : public SetShaderValueClip {
public:
    SetShaderAlphaCutoffClip();

    engine::Curve AlphaCurve = engine::Curve::Linear(0, 1, 1, 1);  ///< over its time, 0 to 1
    OBJECT_FIELDS(SetShaderAlphaCutoffClip, SetShaderValueClip, AlphaCurve)

    void AddTo(engine::Vector4& sum) const override;
    engine::PropertyValue ToValue(engine::Vector4 value) const override { return value.x; }
};

/// Lets it flash: the sum starts at white, whatever the colours are.
class SetShaderEmissiveColorClip final : public SetShaderValueClip {
public:
    SetShaderEmissiveColorClip() { ShaderPropertyName = "_EmissionColor"; }

    engine::Curve IntensityCurve = engine::Curve::Linear(0, 1, 1, 1);
    engine::Gradient ColorGradient;
    OBJECT_FIELDS(SetShaderEmissiveColorClip, SetShaderValueClip, IntensityCurve, ColorGradient)

    void AddTo(engine::Vector4& sum) const override;
    engine::Vector4 Start() const override { return {1, 1, 1, 1}; }
};

}  // namespace fight
