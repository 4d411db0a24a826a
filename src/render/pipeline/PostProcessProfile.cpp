#include "render/pipeline/PostProcessProfile.h"

#include "engine/core/Node.h"

namespace render {

void PostFxSettings::Blend(const PostFxSettings& from, float t) {
    bloom.Blend(from.bloom, t);
    vignette.Blend(from.vignette, t);
    colorGrading.Blend(from.colorGrading, t);
    depthOfField.Blend(from.depthOfField, t);
    lensDistortion.Blend(from.lensDistortion, t);
    grain.Blend(from.grain, t);
    chromaticAberration.Blend(from.chromaticAberration, t);
}

void PostProcessLayer::UpdateVolumes() {
    static const PostFxSettings usual;
    Settings = usual;  // assigned, so that its vectors reuse their memory
    _volumes.clear();
    for (const PostProcessVolume* volume : PostProcessVolume::ActiveComponents()) {
        if (!(VolumeMask >> volume->SceneNode().Layer & 1) || !volume->ShownProfile()) continue;
        // Insert by priority. Volumes with equal priorities stay in the order in which they were
        // enabled.
        const auto place =
            std::ranges::upper_bound(_volumes, volume->Priority, {}, &PostProcessVolume::Priority);
        _volumes.insert(place, volume);
    }
    for (const PostProcessVolume* volume : _volumes) {
        Settings.Blend(volume->ShownProfile()->settings, engine::Clamp01(volume->Weight));
    }
}

}  // namespace render
