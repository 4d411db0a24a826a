#pragma once

#include "engine/graphics/CommandList.h"
#include "render/pipeline/PostProcessProfile.h"

namespace render {

/// Bakes colour grading into a table of 32³ colours, whenever its settings have changed.
class MxColorGradingRenderer {
public:
    static constexpr int Size = 32;
    /// The light of a colour times x, plus y, is its place in a table.
    static Vector4 ParamsFor(float postExposure);

    /// The table for these settings; without a shader that bakes one, that which changes nothing.
    engine::Texture& GetTable(engine::CommandList& commands, engine::Shader* baker,
                              const ColorGrading& settings);

    /// As rows of the texture of curves: what depends on hue, vividness and light, then the curves
    /// of the colours. `Samples` of each.
    static constexpr int Samples = 128;
    static void SampleCurves(const ColorGrading& settings, std::vector<std::uint8_t>& pixels);

private:
    engine::Texture& Identity();
    void Bake(engine::CommandList& commands, const ColorGrading& settings);

    std::unique_ptr<engine::Texture> _identity, _table, _curves;
    std::unique_ptr<engine::Material> _baker;
    ColorGrading _baked;
};

}  // namespace render
