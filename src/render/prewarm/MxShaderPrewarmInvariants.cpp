/*
 * Takes snapshots of the graphics settings and describes in words how two of them differ.
 * `Capture` reads the current values, `DescribeDrift` compares two snapshots, and
 * `CheckAgainstNow` combines both into a verdict on the whole window. The keyword lists must be
 * sorted, which `Capture` ensures; a list filled in by other means has to be sorted too.
 */
#include "render/prewarm/MxShaderPrewarmInvariants.h"

#include <algorithm>

#include "base/CompositeFormat.h"
#include "engine/Application.h"
#include "engine/graphics/QualitySettings.h"
#include "render/pipeline/MxShaderIds.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"

namespace render {

using base::CompositeFormat;

MxShaderPrewarmInvariants MxShaderPrewarmInvariants::Capture() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Invariants.Capture");
    const engine::QualitySettings& quality = engine::QualitySettings::Current();
    std::vector<std::string> keywords;
    for (const engine::PropertyId id : engine::Application::Current().Graphics().GlobalKeywords()) {
        // The mask is on whenever a glowing outline is drawn, both in the window and in the fight.
        if (id != MxGlobalKeywords::MX_SS_MASK) keywords.push_back(engine::NameOf(id));
    }
    // Makes the comparison independent of the order in which the keywords are listed, and is
    // required by `set_difference` in `DescribeDrift`.
    std::ranges::sort(keywords);
    return {quality.Samples, quality.Hdr, quality.MaximumShaderLod, std::move(keywords), true};
}

// If the sample count went from 4 to 2 and the keyword FOO was added, the result is
// "msaaSampleCount: 4 -> 2. global keywords +FOO." `Captured` isn't compared, so the caller has to
// check it first.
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
    if (GlobalKeywords == now.GlobalKeywords) return text;
    text += text.empty() ? "global keywords" : " global keywords";
    // Adds the keywords that are in `all` but not in `known`. Calling it with both orders gives
    // first the added ones, then the removed ones.
    const auto add = [&text](char sign, const auto& all, const auto& known) {
        std::vector<std::string> others;
        std::ranges::set_difference(all, known, std::back_inserter(others));
        for (const std::string& keyword : others) text += std::string(" ") + sign + keyword;
    };
    add('+', now.GlobalKeywords, GlobalKeywords);
    add('-', GlobalKeywords, now.GlobalKeywords);
    return text + ".";
}

std::string MxShaderPrewarmInvariants::CheckAgainstNow() const {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Invariants.Check");
    // A default-constructed snapshot would otherwise be compared as if its zeros were real
    // settings.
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

// Gives just the number of keywords, so two snapshots with equal texts may still differ.
std::string MxShaderPrewarmInvariants::ToString() const {
    if (!Captured) return "<not captured>";
    return CompositeFormat("msaa={0} hdr={1} lod={2} globalKeywords={3}", MsaaSampleCount,
                           SupportsHdr, GlobalMaximumLod, GlobalKeywords.size());
}

}  // namespace render
