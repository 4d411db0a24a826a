#pragma once

#include <vector>

#include "engine/core/Node.h"
#include "render/prewarm/MxShaderPrewarmPrimer.h"

namespace render {

/// Copies of all registered objects that are inactive, so that they can be drawn once. Only their
/// renderers are copied. Exists during one prewarm window. Main thread only.
class MxShaderPrewarmContentStage {
public:
    static constexpr size_t MaxClones = 4096;

    ~MxShaderPrewarmContentStage();

    /// Adds further objects. Those that are active are ignored, since they are drawn anyway.
    void AddExternalRoots(const std::vector<engine::Node*>& roots);
    /// Creates the copies and returns their number.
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
