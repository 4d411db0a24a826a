#pragma once

#include <vector>

#include "engine/core/Node.h"
#include "render/prewarm/MxShaderPrewarmPrimer.h"

namespace render {

/// Copies of all that is registered but switched off, of its geometry alone, so that they can be
/// drawn once. It lives for one window. Main thread.
class MxShaderPrewarmContentStage {
public:
    static constexpr size_t MaxClones = 4096;

    ~MxShaderPrewarmContentStage();

    /// What draws where it stands is left out.
    void AddExternalRoots(const std::vector<engine::Node*>& roots);
    /// Tells how many copies there are now.
    int Build();
    void Show();

    int ClonedCount() const { return _cloned; }
    double BuildMilliseconds() const { return _milliseconds; }
    const MxShaderPrewarmPrimer::PrimeReport& Primed() const { return _primed; }

private:
    std::vector<engine::Node*> _external;
    engine::Ref<engine::Node> _stage;
    int _cloned = 0;
    double _milliseconds = 0;
    MxShaderPrewarmPrimer::PrimeReport _primed;
};

}  // namespace render
