/*
 * Advances particle systems and gives trails two points, so that a frame drawn right afterwards
 * has geometry for them. Prime does the work and counts it in a PrimeReport, whose Empty count
 * decides whether ReportIfIncomplete warns. The paths of systems that stay empty go to the prewarm
 * log, while the warning goes to the engine's log.
 */
#include "render/prewarm/MxShaderPrewarmPrimer.h"

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"

namespace render {

using base::CompositeFormat;

namespace {

void LogEmpty(const char* kind, const engine::Node& node) {
    // Building the path climbs to the topmost node, so it is skipped when no log would take it. A
    // node C below B below A gives "A/B/C".
    if (!MxShaderPrewarmLog::IsOpen()) return;
    std::string path = node.Name();
    for (const engine::Node* above = node.Parent(); above; above = above->Parent()) {
        path = above->Name() + "/" + path;
    }
    MxShaderPrewarmLog::Line(std::string("  primer: ") + kind + " holds no geometry - " + path);
}

}  // namespace

MxShaderPrewarmPrimer::PrimeReport MxShaderPrewarmPrimer::Prime(engine::Node& root) {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Primer.Prime");
    const base::Ticks begin = base::Clock::Uptime();
    PrimeReport report;
    for (auto* const system : root.GetComponentsInChildren<engine::ParticleSystem>()) {
        ++report.Systems;
        system->Simulate(0.1f, true);
        if (system->Particles().empty()) {  // the first particle appears later
            // Simulates just over one emission interval: a rate of 4 gives 0.26 s. The lower bound
            // of 0.1 keeps a rate of 0 from dividing by zero and limits the step to 10.01 s.
            system->Simulate(1 / std::max(system->Rate, 0.1f) + 0.01f, true);
        }
        const auto particles = static_cast<int>(system->Particles().size());
        report.Particles += particles;
        if (particles > 0) continue;
        ++report.Empty;
        LogEmpty("particle system", system->SceneNode());
    }
    for (auto* const line : root.GetComponentsInChildren<engine::LineRenderer>()) {
        const engine::Vector3 at = line->SceneNode().Position();
        // A line needs two different points to have any length. Whatever points it held before are
        // replaced.
        line->Points = {at, at + engine::Vector3::Up};
        line->Apply();
        ++report.TrailRenderers;
    }
    report.Milliseconds =
        std::chrono::duration<double, std::milli>(base::Clock::Uptime() - begin).count();
    return report;
}

std::string MxShaderPrewarmPrimer::PrimeReport::ToString() const {
    return CompositeFormat("{0} particle system(s) and {1} trail(s) primed", Systems,
                           TrailRenderers) +
           (Empty ? CompositeFormat(", {0} STILL EMPTY", Empty) : "") +
           CompositeFormat(", {0} particle(s), {1:F1} ms", Particles, Milliseconds);
}

void MxShaderPrewarmPrimer::PrimeReport::ReportIfIncomplete(std::string_view step) const {
    if (Empty == 0) return;
    engine::Log::Warning(CompositeFormat(
        "ShaderPrewarm: {0} left {1} of {2} particle system(s) with no particles. Those renderers "
        "submitted no draw, so nothing they would have issued is warmed - and a state that was "
        "never issued cannot appear as a miss. Enable the prewarm log to see which.",
        step, Empty, Systems));
}

}  // namespace render
