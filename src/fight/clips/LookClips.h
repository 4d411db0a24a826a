#pragma once

#include "engine/core/Curve.h"
#include "fight/figures/MaterialController.h"
#include "fight/timelines/TimelineClip.h"

namespace fight {

/// Replaces one material with another. This remains in effect after the clip.
class SwapMaterialClip final : public TimelineClip {
public:
    engine::Ref<engine::Material> CurrentMaterial, SwapMaterial;
    OBJECT_FIELDS(SwapMaterialClip, TimelineClip, CurrentMaterial, SwapMaterial)

protected:
    void OnBehaviourPlay() override;
};

/// Switches to another material state. This remains in effect after the clip.
class SwitchMaterialStateClip final : public TimelineClip {
public:
    std::string MaterialStateName;
    OBJECT_FIELDS(SwitchMaterialStateClip, TimelineClip, MaterialStateName)

protected:
    void OnBehaviourPlay() override;
};

/// Animates one shader property of a material. Overlapping clips are blended.
class SetShaderValueClip : public TimelineClip {
public:
    engine::Ref<engine::Material> TargetMaterial;
    std::string ShaderPropertyName;
    /// Set to `ShaderKeywordEnable` while the clip plays, unless it is empty.
    std::string ShaderKeywordName;
    bool ShaderKeywordEnable = false;
    OBJECT_FIELDS(SetShaderValueClip, TimelineClip, TargetMaterial, ShaderPropertyName,
                  ShaderKeywordName, ShaderKeywordEnable)

    std::unique_ptr<TimelineMixer> CreateTrackMixer() const override;

    /// Adds this clip's weighted value to `sum`, which contains those of the clips before it.
    virtual void AddTo(engine::Vector4& sum) const = 0;
    /// Returns the sum's initial value.
    virtual engine::Vector4 Start() const { return {}; }
    virtual engine::PropertyValue ToValue(engine::Vector4 value) const { return value; }
    MaterialController* Controller() const { return FindBound<MaterialController>(); }
};

/// Dissolves the material, or makes it appear, by its alpha cutoff.
class SetShaderAlphaCutoffClip final : public SetShaderValueClip {
public:
    SetShaderAlphaCutoffClip();

    /// Over the clip's normalized time.
    engine::Curve AlphaCurve = engine::Curve::Linear(0, 1, 1, 1);
    OBJECT_FIELDS(SetShaderAlphaCutoffClip, SetShaderValueClip, AlphaCurve)

    void AddTo(engine::Vector4& sum) const override;
    engine::PropertyValue ToValue(engine::Vector4 value) const override { return value.x; }
};

/// Makes the material flash. The sum starts at white, regardless of the colors.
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
