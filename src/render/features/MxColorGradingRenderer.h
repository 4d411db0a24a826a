#pragma once

#include "engine/graphics/ScenePass.h"
#include "render/pipeline/PostProcessProfile.h"

namespace render {

/// Bakes color grading into a lookup table of 32³ colors whenever its settings have changed. The
/// table is a volume texture, or a strip of 32 slices if the device has no compute shaders.
class MxColorGradingRenderer {
public:
    static constexpr int Size = 32;

    struct Table {
        engine::Texture* Colors;
        Vector4 Params;  ///< parameters with which shaders look up a color
        float Exposure;  ///< factor for the light before the lookup
    };
    /// Returns the table for these settings. If `baker` is null, the table changes nothing.
    Table GetTable(engine::CameraView& view, engine::Shader* baker, const ColorGrading& settings);
    /// Passes the table to the scene's shaders.
    void Record(engine::CameraView& view, engine::Shader* baker, const ColorGrading& settings);

    /// Samples the curves as two rows of RGBA pixels. The first row has the curves that depend on
    /// hue, saturation and luminance, the second one those of the color channels. Each has
    /// `Samples` pixels.
    static constexpr int Samples = 128;
    static void SampleCurves(const ColorGrading& settings, std::vector<std::uint8_t>& pixels);

private:
    enum class Mode { _3D, _2D };
    static Mode GetPlatformColorGradingMode();
    static engine::TextureSettings TableSettings();

    /// Returns a table that changes nothing.
    static std::unique_ptr<engine::Texture> MakeIdentity();
    void Bake(engine::CameraView& view, const ColorGrading& settings);

    std::unique_ptr<engine::Texture> _identity, _table, _curves;
    std::unique_ptr<engine::Material> _baker;
    ColorGrading _baked;
};

}  // namespace render
