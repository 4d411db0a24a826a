#include "render/prewarm/MxShaderPrewarmInvariants.h"

#include "base/CompositeFormat.h"
#include "engine/graphics/QualitySettings.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"

namespace render {

using base::CompositeFormat;

MxShaderPrewarmInvariants MxShaderPrewarmInvariants::Capture() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Invariants.Capture");
    const engine::QualitySettings& quality = engine::QualitySettings::Current();
    return {quality.Samples, quality.Hdr, quality.MaximumShaderLod, true};
}

std::string MxShaderPrewarmInvariants::DescribeDrift(const MxShaderPrewarmInvariants& now) const {
    std::string text;
    const auto compare = [&text](const char* name, auto before, auto after) {
        if (before == after) return;
        text +=
            CompositeFormat("{0}{1}: {2} -> {3}.", text.empty() ? "" : " ", name, before, after);
    };
    compare("msaaSampleCount", MsaaSampleCount, now.MsaaSampleCount);
    compare("supportsHDR", SupportsHdr, now.SupportsHdr);
    compare("globalMaximumLOD", GlobalMaximumLod, now.GlobalMaximumLod);
    return text;
}

std::string MxShaderPrewarmInvariants::CheckAgainstNow() const {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Invariants.Check");
    if (!Captured) {
        return "ShaderPrewarm invariants: no window-open snapshot was taken; coverage result is "
               "void.";
    }
    const std::string drift = DescribeDrift(Capture());
    return drift.empty() ? drift
                         : "ShaderPrewarm INVARIANT DRIFT across the window — coverage result is "
                           "VOID. " +
                               drift;
}

std::string MxShaderPrewarmInvariants::ToString() const {
    if (!Captured) return "<not captured>";
    return CompositeFormat("msaa={0} hdr={1} lod={2}", MsaaSampleCount, SupportsHdr,
                           GlobalMaximumLod);
}

}  // namespace render
