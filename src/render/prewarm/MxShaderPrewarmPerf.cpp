/*
 * Holds the one performance context that the prewarm code shares, and writes its call tree to the
 * prewarm log when a window closes.
 */
#include "render/prewarm/MxShaderPrewarmPerf.h"

#include "base/CompositeFormat.h"
#include "render/prewarm/MxShaderPrewarmLog.h"

namespace render {

MXPerfContext& MxShaderPrewarmPerf::Context() {
    static MXPerfContext context("ShaderPrewarm");
    return context;
}

void MxShaderPrewarmPerf::LogReport() {
    // With the log closed, the measurements stay in the context; opening the next window clears
    // them.
    if (!MxShaderPrewarmLog::IsOpen() || Context().IsEmpty()) return;
    const MXPerfReport report = Context().GenerateReport();
    MxShaderPrewarmLog::Line("--- prewarm call-tree timings ---");
    MxShaderPrewarmLog::Line(report.ToText());
    // Dropped edges are missing from the tree, so its sums would be too low without this warning.
    if (report.DroppedCount > 0) {
        MxShaderPrewarmLog::Line(base::CompositeFormat(
            "WARNING {0} edge(s) dropped, {1:F2} ms unaccounted. The tree above is incomplete - "
            "raise the edge budget before reading its totals.",
            report.DroppedCount,
            std::chrono::duration<double, std::milli>(report.DroppedTimeGap).count()));
    }
}

}  // namespace render
