/*
 * Records the distinct pipeline states that a backend draws with, and reports which shader
 * variants first appeared during the prewarm window and which only outside it. While recording,
 * the backend's draw hook adds states to the last span, and a callback at the start of each frame
 * begins a new span whenever the description of the prewarm phase changes. Fences submitted along
 * the way measure how many frames the GPU lags behind. The spans are kept after StopRecording, so
 * a report can still be built until the next recording clears them.
 */
#include "render/prewarm/MxPsoTrace.h"

#include "base/CompositeFormat.h"
#include "base/Fields.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "render/metrics/MxCallbacks.h"
#include "render/pipeline/MxMath.h"
#include "render/pipeline/MxRendererWorldContext.h"
#include "render/prewarm/MxShaderPrewarmLog.h"
#include "render/prewarm/MxShaderPrewarmPerf.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"

namespace render {

using base::CompositeFormat;

namespace {

// Chains all parts into one hash by passing each result on as the next seed. Keywords are hashed
// in the order in which the draw lists them, so equal sets count as one state only if their order
// is equal too.
std::uint64_t HashOf(const engine::RenderBackend::DrawState& draw) {
    // Hash the names, since another shader may reuse the address of one that was unloaded.
    const std::string &shader = draw.Shader->Name(), &pass = draw.Pass->Name;
    std::uint64_t hash = base::HashBytes(shader.data(), shader.size());
    hash = base::HashBytes(pass.data(), pass.size(), hash);
    hash = base::HashBytes(&draw.Pass->LightMode, sizeof(draw.Pass->LightMode), hash);
    for (const engine::PropertyId keyword : draw.Keywords) {
        hash = base::HashBytes(&keyword, sizeof(keyword), hash);
    }
    // sizeof covers the whole state only because its elements are stored inside the object. With a
    // container that keeps them elsewhere, this would read the wrong number of bytes.
    return base::HashBytes(draw.State.data(), sizeof(draw.State), hash);
}

// Splits a draw into the variant, such as "Shader [Pass Mode] kw{A B}", and the numbers of its
// fixed state. BuildReport compares variants alone. A pass without a light mode has a negative id,
// which has no name to look up, and doesn't count as content.
MxPsoTrace::State Describe(const engine::RenderBackend::DrawState& draw) {
    const engine::PropertyId mode = draw.Pass->LightMode;
    std::string variant = draw.Shader->Name() + " [" + draw.Pass->Name +
                          (mode >= 0 ? " " + engine::NameOf(mode) : "") + "]";
    std::string keywords;
    for (const engine::PropertyId keyword : draw.Keywords) {
        keywords += (keywords.empty() ? "" : " ") + engine::NameOf(keyword);
    }
    if (!keywords.empty()) variant += " kw{" + keywords + "}";
    const auto& s = draw.State;
    return {variant,
            CompositeFormat("blend {0}>{1} {2} zwrite {3} ztest {4} cull {5} mask {6} stencil ref "
                            "{7} rw {8}/{9} compare {10} pass {11} fail {12}/{13}",
                            s[0], s[1], s[2], s[3], s[4], s[5], s[6], s[7], s[8], s[9], s[10],
                            s[11], s[12], s[13]),
            mode >= 0};
}

// The result is both a span's title and its identity: OnBeginFrame starts a new span when this
// text changes. It must therefore not contain anything that varies from frame to frame.
std::string DescribePhase() {
    using States = MxShaderPrewarmPhaseState;
    const States state = MxShaderPrewarmPhase::State();
    if (state == States::Active) return "prewarm window, drain running";
    if (state == States::Inactive) return "prewarm window, loading";
    if (MxShaderPrewarmPhase::CloseFrame() < 0) return "before prewarm window";
    const int frames = engine::Time().frame - MxShaderPrewarmPhase::CloseFrame();
    // The upper bounds are 2, 8, 32 and 128 frames. For example, 10 frames after the window isn't
    // below 2 or 8 but is below 32, which gives "+8-31". The growing ranges keep the number of
    // spans small.
    const char* const buckets[] = {"+0-1", "+2-7", "+8-31", "+32-127"};
    for (int i = 0, end = 2; i < 4; ++i, end *= 4) {
        if (frames < end) return std::string("after prewarm window ") + buckets[i];
    }
    return "after prewarm window +128 and later";
}

}  // namespace

MxPsoTrace& MxPsoTrace::Instance() {
    static MxPsoTrace trace;
    return trace;
}

void MxPsoTrace::StartRecording(engine::RenderBackend& backend) {
    // A recording that is under way continues with its own backend.
    if (_backend) return;
    _backend = &backend;
    _spans.clear();
    _seen.clear();
    backend.OnDraw = [this](const auto& draw) { OnDraw(draw); };
    // StopRecording ends the frame callback by dropping this token, so nothing else should hold on
    // to it.
    _callback = std::make_shared<int>();
    MxCallbacks::BeginFrame.Register(_callback, [this] { OnBeginFrame(); });
    // OnDraw and OnBeginFrame use the last span without checking that there is one, so the first
    // has to exist before either runs.
    BeginSpan(DescribePhase());
}

void MxPsoTrace::StopRecording() {
    if (!_backend) return;
    _backend->OnDraw = nullptr;
    _backend = nullptr;
    _fence = nullptr;
    _callback = nullptr;
}

void MxPsoTrace::BeginSpan(std::string name) {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Trace.BeginSpan");
    const int frame = engine::Time().frame;
    // Only the states of the span are forgotten. `_seen` lasts for the whole recording, so that a
    // state is first seen just once.
    _seenInSpan.clear();
    _spans.push_back({std::move(name), MxShaderPrewarmPhase::IsOpen(), frame, frame, 0, {}});
    // At most one fence is pending. A span that begins while an older one is awaited gets none,
    // and the older one keeps its start frame.
    if (_fence) return;
    _fence = _backend->SubmitFence();
    _fenceFrame = frame;
}

void MxPsoTrace::OnBeginFrame() {
    const MxPerfScope time = MxShaderPrewarmPerf::Time("Prewarm.Trace.Frame");
    // Comes before BeginSpan, so that a fence that has just completed makes room for a new one.
    CheckFence();
    static auto subState = MxRendererWorldSubStateId::Fight;
    // Change also stores the new value, so it has to be evaluated first. The report is thus
    // written on entering the results screen and not in each of its frames.
    if (MxMath::Change(subState, MxRendererWorldContext::SubStateId) &&
        subState == MxRendererWorldSubStateId::FightResultsScreen) {
        MxPsoTraceControl::WriteMissReport("fight results screen");
    }
    // Extends the span before it may be replaced, so that it ends in the frame in which the next
    // one starts.
    _spans.back().EndFrame = engine::Time().frame;
    if (std::string name = DescribePhase(); name != _spans.back().Name) BeginSpan(std::move(name));
}

void MxPsoTrace::CheckFence() {
    if (!_fence) return;
    const int frames = engine::Time().frame - _fenceFrame;
    // Completion is checked before the deadline, so a fence that is done counts as passed even
    // when this check comes late. One that is overdue is counted and then given up, which limits
    // the warnings to one per fence.
    if (_fence()) {
        ++_fencesPassed;
        _mostFrames = std::max(_mostFrames, frames);
    } else if (frames > MxShaderPrewarmPhase::DrainFrames()) {
        ++_fencesLate;
        engine::Log::Warning(CompositeFormat(
            "MxPsoTrace: GPU work still not complete after {0} frames, deadline {1}. Waiting a "
            "fixed number of frames may NOT be sufficient here.",
            frames, MxShaderPrewarmPhase::DrainFrames()));
    } else {
        return;
    }
    _fence = nullptr;
}

// Runs for every draw, so the text is only built for states that are new to the recording. A state
// drawn in two spans raises DistinctStates in both but is listed in FirstSeen of the earlier one
// alone.
void MxPsoTrace::OnDraw(const engine::RenderBackend::DrawState& draw) {
    const std::uint64_t hash = HashOf(draw);
    Span& span = _spans.back();
    if (!_seenInSpan.insert(hash).second) return;
    ++span.DistinctStates;
    if (_seen.insert(hash).second) span.FirstSeen.push_back(Describe(draw));
}

std::string MxPsoTrace::BuildReport() const {
    if (_spans.empty()) return {};
    std::set<std::string> warmed, missed;
    size_t duplicates = 0, all = 0;
    // All warmed variants are collected before any are compared, since spans outside the window
    // can precede it.
    for (const Span& span : _spans) {
        all += span.DistinctStates;
        if (!span.InsidePrewarmWindow) continue;
        for (const State& state : span.FirstSeen) warmed.insert(state.Variant);
    }
    for (const Span& span : _spans) {
        if (span.InsidePrewarmWindow) continue;
        for (const State& state : span.FirstSeen) {
            // A warmed variant may still turn up later with other state numbers. Such states are
            // counted separately and not listed as missed.
            warmed.contains(state.Variant) ? (void)++duplicates
                                           : (void)missed.insert(state.Variant);
        }
    }
    std::string text = IsRecording() ? "PSO trace (recording)\n\n" : "PSO trace\n\n";
    text +=
        "=== DIFFABLE === diff two runs on this block alone\n"
        "kept: shader, pass, keywords. collapsed: every state field.\n"
        "no frames, no timings, no ordering. sorted.\n"
        "everything below this block is raw and noisy on purpose.\n\n";
    text += CompositeFormat("warmed-by-window {0}\n", warmed.size());
    for (const std::string& variant : warmed) text += "  W " + variant + "\n";
    text += CompositeFormat("not-warmed {0}\n", missed.size());
    for (const std::string& variant : missed) text += "  N " + variant + "\n";
    text += "=== END DIFFABLE ===\n";
    if (all == 0) {
        text +=
            "\n!!! THIS TRACE RECORDED NOTHING. Every zero below is an absence of measurement,\n"
            "!!! not an absence of compilation. Do not read any of it as a result.\n";
    }
    text += CompositeFormat(
        "\ngpu waits {0} resolved, worst {1} frame(s), deadline {2}, LATE {3}\n", _fencesPassed,
        _mostFrames, MxShaderPrewarmPhase::DrainFrames(), _fencesLate);
    text += CompositeFormat("states whose variant was already warmed {0}\n\n", duplicates);

    // A negative width aligns to the left, a positive one to the right.
    constexpr const char* Row = "{0,-46}{1,8}{2,10}{3,12}{4,11}\n";
    text += CompositeFormat(Row, "span", "frames", "distinct", "first seen", "of content");
    for (const Span& span : _spans) {
        text += CompositeFormat(Row, span.Name, span.EndFrame - span.StartFrame,
                                span.DistinctStates, span.FirstSeen.size(),
                                std::ranges::count_if(span.FirstSeen, &State::IsContent));
    }
    for (const Span& span : _spans) {
        if (span.FirstSeen.empty()) continue;
        std::vector<std::string> lines;
        for (const State& state : span.FirstSeen) {
            lines.push_back("  " + state.Variant + " | " + state.Numbers + "\n");
        }
        // Sorted by variant, so that the order of draws doesn't affect the text.
        std::ranges::sort(lines);
        text += "\n--- first seen in '" + span.Name + "' ---\n";
        for (const std::string& line : lines) text += line;
    }
    return text;
}

namespace {
bool hasReported = false;
}

// Allows a new report as well, since the previous recording may have used up its own.
void MxPsoTraceControl::StartIfEnabled(engine::RenderBackend& backend) {
    if (!MxRenderingConfig::Instance.psoTraceEnabled) return;
    hasReported = false;
    MxPsoTrace::Instance().StartRecording(backend);
}

void MxPsoTraceControl::WriteMissReport(std::string_view reason) {
    const MxPsoTrace& trace = MxPsoTrace::Instance();
    // Returns before `hasReported` is set, so a call without a recording doesn't use up the
    // report.
    if (trace.Spans().empty()) return;
    const std::string title = "pso trace report (" + std::string(reason) + ")";
    // Sets the flag and tests its old value in one step: the first call gets false and writes,
    // later ones get true and only leave a note.
    if (std::exchange(hasReported, true)) {
        MxShaderPrewarmLog::Line(title +
                                 " suppressed - one was already written for this recording");
        return;
    }
    MxShaderPrewarmLog::Line(title);
    MxShaderPrewarmLog::Block("pso trace - read FIRST SEEN, not DISTINCT", trace.BuildReport());
}

}  // namespace render
