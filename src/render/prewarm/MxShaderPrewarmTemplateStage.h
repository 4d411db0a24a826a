#pragma once

#include "base/Subscription.h"
#include "render/prewarm/MxShaderPrewarmPrimer.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"

namespace render {

/// Creates a stand-in for each registered template, so that each is drawn once, even if no renderer
/// shows it at the moment. Exists during one prewarm window. Main thread only.
class MxShaderPrewarmTemplateStage {
public:
    ~MxShaderPrewarmTemplateStage();

    using Templates = MxShaderPrewarmRegistry::TemplateList;
    /// Creates the stand-ins and returns their number.
    int Build(const Templates& templates);
    /// Shows some more of the stand-ins. Returns false if all were shown before. While the device
    /// compiles their shaders, the game stands still, so they are spread over several frames.
    bool ShowMore();

    int TemplateCount() const { return static_cast<int>(_entries.size()); }
    double BuildMilliseconds() const { return _milliseconds; }
    int ShortfallCount() const;
    std::string BuildReport(size_t requested) const;
    /// Writes to the prewarm log which stand-ins were drawn.
    void LogFrame(std::string_view phase) const;

private:
    bool BuildOne(const MxShaderPrewarmTemplateKey& key,
                  const MxShaderPrewarmTemplateSource& source);

    struct Entry {
        engine::Ref<engine::Renderer> StandIn;
        std::string Source, Description;
    };
    engine::Ref<engine::Node> _stage;
    std::vector<Entry> _entries;
    size_t _shown = 0;
    std::map<MxShaderPrewarmRendererKind, int> _shortfall;
    double _milliseconds = 0;
};

}  // namespace render
