#pragma once

#include "base/Subscription.h"
#include "render/prewarm/MxShaderPrewarmPrimer.h"
#include "render/prewarm/MxShaderPrewarmRegistry.h"

namespace render {

/// A stand-in for each registered signature, so that each is drawn once, however few renderers show
/// it just now. It lives for one window. Main thread.
class MxShaderPrewarmTemplateStage {
public:
    ~MxShaderPrewarmTemplateStage();

    using Templates = MxShaderPrewarmRegistry::TemplateList;
    /// Tells how many stand-ins there are now.
    int Build(const Templates& templates);
    void Show();

    int TemplateCount() const { return static_cast<int>(_entries.size()); }
    double BuildMilliseconds() const { return _milliseconds; }
    int ShortfallCount() const;
    std::string BuildReport(size_t requested) const;
    /// Writes into the window's log which of them were drawn.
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
    std::map<MxShaderPrewarmRendererKind, int> _shortfall;
    double _milliseconds = 0;
};

}  // namespace render
