/*
 * Writes the prewarm log file. `BeginRun` opens a new file, writes the header and starts listening
 * to the engine's log; from then on, `Line`, `Block` and the engine's messages other than
 * information all pass through `Write`, which holds the lock. `isOpen` lets callers skip the
 * formatting cheaply when there is no file. A failed write closes the file, and later texts are
 * dropped silently until the next `BeginRun`.
 */
#include "render/prewarm/MxShaderPrewarmLog.h"

#include <atomic>
#include <fstream>
#include <mutex>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/MainThread.h"
#include "base/Text.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/graphics/QualitySettings.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "render/prewarm/MxShaderPrewarmPhase.h"

namespace render {

using base::CompositeFormat;

namespace {

constexpr int Version = 13;
constexpr const char* VersionNote =
    "particle, trail and line renderers have a warm path, staged particle systems are primed so "
    "they actually draw, and the particle signature carries GPU instancing and vertex streams";

std::mutex lock;  // guards the file
std::ofstream file;
std::atomic<bool> isOpen = false;
std::filesystem::path path;
// Starts at 0 with each start of the app, so the files of an earlier session are overwritten one
// by one.
int runs = 0;
base::Subscription messages;

// Flush each text at once, since the next step may crash.
void Write(std::string_view text) {
    const std::scoped_lock hold(lock);
    // Checked again under the lock, since another thread may have closed the file after the
    // caller's own check.
    if (!isOpen) return;
    file << text << std::flush;
    if (file.good()) return;
    isOpen = false;  // for the rest of this run
    file.close();
}

// Accepts both kinds of line ends: "a\r\nb" gives "a" and "b".
std::vector<std::string_view> LinesOf(std::string_view text) {
    std::vector<std::string_view> lines;
    for (std::string_view line : base::Split(text, '\n')) {
        if (line.ends_with('\r')) line.remove_suffix(1);
        lines.push_back(line);
    }
    return lines;
}

// Nothing called from here may log a warning or an error itself, as that message would come back
// to this function. This is why `Write` fails silently.
void OnMessage(const engine::Log::Message& message) {
    using engine::LogType;
    if (message.Type == LogType::Information) return;
    // Indexed by the numeric value of the type, so the order must match that of `LogType`.
    constexpr const char* Names[] = {"Error", "Assert", "Warning", "Information", "Exception"};
    MxShaderPrewarmLog::Line(
        CompositeFormat("NORVU {0}: {1}", Names[static_cast<size_t>(message.Type)], message.Text));
    if (message.Type == LogType::Warning) return;
    for (const std::string_view line : LinesOf(message.StackTrace)) {
        if (!line.empty()) MxShaderPrewarmLog::Line("        " + std::string(line));
    }
}

// The placeholders are numbered by argument, and `what` is the last one. An argument inserted in
// between shifts the numbers of those after it.
std::string Header(std::string_view what) {
    const engine::Device& device = engine::Device::Current();
    const engine::QualitySettings& quality = engine::QualitySettings::Current();
    return CompositeFormat(
        "=== shader prewarm ===\n"
        "version    {0}  ({1})\n"
        "app        {2}\n"
        "graphics   {3} / {4}\n"
        "target     {5}\n"
        "pipeline   cascades 2 shadowDistance {6:F0} msaa {7} hdr {8}\n"
        "gpuqueue   maxQueuedFrames {9}, drain {10} frame(s)\n"
        "started    {11:yyyy-MM-dd HH:mm:ss}\n"
        "run        {12}\n"
        "======================\n\n",
        Version, VersionNote, device.AppVersion, device.GraphicsVersion, device.GraphicsName,
        device.OperatingSystem, quality.ShadowDistance, quality.Samples, quality.Hdr,
        quality.QueuedFrames, MxShaderPrewarmPhase::DrainFrames(), base::Clock::Now(), what);
}

}  // namespace

void MxShaderPrewarmLog::BeginRun(std::string_view what) {
    // Ends the previous run even if the config has disabled the log in the meantime.
    Close();
    if (!MxRenderingConfig::Instance.shaderPrewarmLogEnabled) return;
    path = engine::Device::Current().DataPath /
           ("shader-prewarm-v2-" + std::to_string(runs++) + ".log");
    std::error_code error;
    // The error is not examined, because a missing directory shows itself when the file can't be
    // opened.
    std::filesystem::create_directories(path.parent_path(), error);
    {
        const std::scoped_lock hold(lock);
        file = std::ofstream(path, std::ios::binary);
        isOpen = file.good();
    }
    if (!isOpen) {
        static bool hasWarned = false;
        // Warns once per session, not once per run.
        if (std::exchange(hasWarned, true)) return;
        engine::Log::Warning("ShaderPrewarm: could not open the log file (" + path.string() +
                             "). Console only.");
        return;
    }
    Write(Header(what));
    // Listening starts after the header is written, so that no message can precede it.
    messages = engine::Log::Listen(OnMessage);
    engine::Log::Information(
        CompositeFormat("ShaderPrewarm: logging to {0} (version {1})", path.string(), Version));
}

void MxShaderPrewarmLog::Close() {
    // Stop listening before the file is closed.
    messages = {};
    const std::scoped_lock hold(lock);
    isOpen = false;
    file.close();
}

bool MxShaderPrewarmLog::IsOpen() { return isOpen; }
std::filesystem::path MxShaderPrewarmLog::Path() { return path; }

void MxShaderPrewarmLog::Line(std::string_view text) {
    if (!isOpen) return;
    std::string frame = "-", since = "-";
    if (base::MainThread::IsCurrent()) {  // other threads don't know the frame number
        frame = std::to_string(engine::Time().frame);
        const auto frames = MxShaderPrewarmPhase::FramesSinceOpen();
        if (frames) since = "+" + std::to_string(*frames);
    }
    // Both numbers are padded to six characters. In frame 1200, with a window opened in frame
    // 1188, the line starts with "[  1200    +12]".
    Write(CompositeFormat("[{0,6} {1,6}] {2}\n", frame, since, text));
}

void MxShaderPrewarmLog::Block(std::string_view title, std::string_view body) {
    if (!isOpen || body.empty()) return;
    // The block is put together first and written in one call, so that lines from other threads
    // can't end up inside it.
    std::string text = "\n--- " + std::string(title) + " ---\n";
    for (const std::string_view line : LinesOf(body)) text += "  " + std::string(line) + "\n";
    Write(text + "\n");
}

}  // namespace render
