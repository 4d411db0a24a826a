#pragma once

#include <string>
#include <vector>

namespace render {

/// The graphics settings by which the device needs other programs and states. While they change,
/// what a window has drawn proves nothing.
struct MxShaderPrewarmInvariants {
    int MsaaSampleCount = 0;
    bool SupportsHdr = false;
    int GlobalMaximumLod = 0;
    std::vector<std::string> GlobalKeywords;  ///< sorted
    bool Captured = false;
    bool operator==(const MxShaderPrewarmInvariants&) const = default;

    static MxShaderPrewarmInvariants Capture();
    /// What differs in `now`: empty for nothing.
    std::string DescribeDrift(const MxShaderPrewarmInvariants& now) const;
    /// Says why they don't hold; empty while they do.
    std::string CheckAgainstNow() const;
    std::string ToString() const;
};

}  // namespace render
