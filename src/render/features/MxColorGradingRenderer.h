#pragma once

#include "engine/graphics/ScenePass.h"
#include "render/pipeline/PostProcessProfile.h"

namespace render {

/// Bakes colour grading into a table of 32³ colours, whenever its settings have changed. Where the
/// device can't calculate a solid one, it is a strip of 32 slices.
class MxColorGradingRenderer {
public:
    static constexpr int Size = 32;

    struct Table {
        engine::Texture* Colors;
        Vector4 Params;  ///< which shaders need to find a colour in it
        float Exposure;  ///< of light before that
    };
    /// The table for these settings; without a shader that bakes one, that which changes nothing.
    Table GetTable(engine::CameraView& view, engine::Shader* baker, const ColorGrading& settings);
    /// Hands it to the scene's shaders.
    void Record(engine::CameraView& view, engine::Shader* baker, const ColorGrading& settings);

    /// As rows of the texture of curves: what depends on hue, vividness and light, then the curves
    /// of the colours. `Samples` of each.
    static constexpr int Samples = 128;
    static void SampleCurves(const ColorGrading& settings, std::vector<std::uint8_t>& pixels);

private:
    enum class Mode { _3D, _2D };
    static Mode GetPlatformColorGradingMode();
    static engine::TextureSettings TableSettings();

    /// The table that changes nothing.
    static std::unique_ptr<engine::Texture> MakeIdentity();
    void Bake(engine::CameraView& view, const ColorGrading& settings);

    std::unique_ptr<engine::Texture> _identity, _table, _curves;
    std::unique_ptr<engine::Material> _baker;
    ColorGrading _baked;
};

}  // namespace render
