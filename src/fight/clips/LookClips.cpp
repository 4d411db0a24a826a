/*
 * Changes the look of materials while timeline clips play. The swap and switch clips make one call
 * to the bound `MaterialController` when they start. The shader value clips share a mixer, which
 * adds up their weighted values in each frame, writes them through the controller and sets their
 * keywords. Once no clip plays, the mixer undoes both.
 */
#include "fight/clips/LookClips.h"

#include <cmath>

#include "engine/device/Log.h"

namespace fight {
namespace {

using engine::Vector4;

class SetShaderValueMixer final : public TimelineMixer {
public:
    void ProcessFrame(std::span<TimelineClip* const> playing) override {
        if (playing.empty()) {
            if (_controller) _controller->ResetMaterialPropertyBlockToDefault();
            _controller = nullptr;
            // Only clips that really changed a keyword are listed, so the opposite of
            // `ShaderKeywordEnable` is the state from before.
            for (const SetShaderValueClip* const clip : std::exchange(_switched, {})) {
                SetKeyword(*clip, !clip->ShaderKeywordEnable);
            }
            return;
        }
        if (!_controller) _controller = Of(*playing.front()).Controller();
        if (!_controller) {
            // Warns once per mixer, as this is reached in every frame.
            if (!std::exchange(_hasWarned, true)) {
                engine::Log::Warning(
                    "SetShaderTrackMixerBehaviour: No Material Controller on Track!");
            }
            return;
        }
        float weight = 0;
        Vector4 sum = Of(*playing.front()).Start();
        for (TimelineClip* const each : playing) {
            const SetShaderValueClip& clip = Of(*each);
            weight += clip.Weight();
            clip.AddTo(sum);
            // With less than full weight, the previous value shows through.
            _value = Lerp(_value, sum, weight);
            _controller->SetShaderProperty(clip.ShaderPropertyName, clip.TargetMaterial.Get(),
                                           clip.ToValue(_value));
            if (clip.ShaderKeywordName.empty()) continue;
            // Later frames find the keyword already set, so the clip is listed only once.
            if (SetKeyword(clip, clip.ShaderKeywordEnable)) _switched.push_back(&clip);
        }
    }

private:
    static const SetShaderValueClip& Of(const TimelineClip& clip) {
        return static_cast<const SetShaderValueClip&>(clip);
    }
    /// Returns whether the keyword was different before.
    static bool SetKeyword(const SetShaderValueClip& clip, bool on) {
        engine::Material* const material = clip.TargetMaterial.Get();
        const engine::PropertyId keyword = engine::ToPropertyId(clip.ShaderKeywordName);
        if (!material || material->IsKeywordEnabled(keyword) == on) return false;
        MaterialController::SetShaderKeyword(*material, clip.ShaderKeywordName, on);
        return true;
    }

    engine::Ref<MaterialController> _controller;
    // These are raw pointers, so the clips must live until the mixer has run with nothing playing.
    std::vector<const SetShaderValueClip*> _switched;  // clips that changed their keyword
    Vector4 _value;
    bool _hasWarned = false;
};

// This is the sRGB curve, with its straight part near black. A linear 0.5 becomes about 0.735.
float ToGamma(float linear) {
    return linear <= 0.0031308f ? 12.92f * linear : 1.055f * std::pow(linear, 1 / 2.4f) - 0.055f;
}

}  // namespace

void SwapMaterialClip::OnBehaviourPlay() {
    auto* const controller = FindBound<MaterialController>();
    if (!controller) {
        return engine::Log::Warning("SwapMaterialPlayableBehaviour: No MaterialController!");
    }
    controller->SwapMaterial(CurrentMaterial.Get(), SwapMaterial.Get());
}

void SwitchMaterialStateClip::OnBehaviourPlay() {
    auto* const controller = FindBound<MaterialController>();
    if (!controller) {
        return engine::Log::Warning("SwitchMaterialStatePlayableBehaviour: No MaterialController!");
    }
    controller->SwitchMaterialState(MaterialStateName);
}

std::unique_ptr<TimelineMixer> SetShaderValueClip::CreateTrackMixer() const {
    return std::make_unique<SetShaderValueMixer>();
}

// Inherited fields can't be set in an initializer list, hence the assignments. They direct the
// mixer to this property and keyword.
SetShaderAlphaCutoffClip::SetShaderAlphaCutoffClip() {
    ShaderPropertyName = "_Cutoff";
    ShaderKeywordName = "_ALPHATEST_ON";
    ShaderKeywordEnable = true;
}

void SetShaderAlphaCutoffClip::AddTo(Vector4& sum) const {
    sum.x += Weight() * AlphaCurve.Evaluate(Share());
}

void SetShaderEmissiveColorClip::AddTo(Vector4& sum) const {
    const engine::PropertyId id = engine::ToPropertyId(ShaderPropertyName);
    // Without a material that has the property, the base is zero and only the tint counts.
    const bool hasOwn = TargetMaterial && TargetMaterial->HasProperty(id);
    const Vector4 base = hasOwn ? TargetMaterial->GetVector(id) : Vector4{};
    const engine::Color tint = ColorGradient.Evaluate(Share());
    const Vector4 bright{ToGamma(base.x), ToGamma(base.y), ToGamma(base.z), base.w};
    // The intensity scales only the gamma-encoded base. With a base of 0.5, a tint of 0.1, an
    // intensity of 2 and a weight of 0.5, a channel adds (0.5 + 0.1 + 1.47) * 0.5, about 1.04.
    sum = sum + (base + Vector4{tint.r, tint.g, tint.b, tint.a} +
                 bright * IntensityCurve.Evaluate(Share())) *
                    Weight();
}

}  // namespace fight
