#pragma once

#include <string>
#include <vector>

namespace render {

/// Graphics settings on which the device's programs and states depend. If they change during a
/// prewarm window, what it has drawn proves nothing.
struct MxShaderPrewarmInvariants {
    int MsaaSampleCount = 0;
    bool SupportsHdr = false;
    int GlobalMaximumLod = 0;
    std::vector<std::string> GlobalKeywords;  ///< sorted, without the outline mask's
    bool Captured = false;
    bool operator==(const MxShaderPrewarmInvariants&) const = default;

    static MxShaderPrewarmInvariants Capture();
    /// Describes how `now` differs from this. Empty if it doesn't.
    std::string DescribeDrift(const MxShaderPrewarmInvariants& now) const;
    /// Returns why these settings no longer apply, or an empty text if they do.
    std::string CheckAgainstNow() const;
    std::string ToString() const;
};

}  // namespace render
