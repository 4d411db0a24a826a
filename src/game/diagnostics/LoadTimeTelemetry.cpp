/*
 * Sends loading times to the server with details of the build and the installation.
 * `CaptureBuildContext` fills the shared `context` once, and every later report reads it. The
 * build number arrives asynchronously, so `Send` waits for it before it puts the event together,
 * logs it and hands it to the telemetry manager.
 */
#include "game/diagnostics/LoadTimeTelemetry.h"

#include "base/CompositeFormat.h"
#include "base/Text.h"
#include "base/Unhandled.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "platform/core/CloudBuildInfo.h"
#include "platform/core/Root.h"
#include "platform/services/ClientTelemetryManager.h"
#include "zek/telemetry/telemetry/client/v1/load_times.pb.h"

namespace game::LoadTimeTelemetry {
namespace {

using engine::Preferences::GetInt;

constexpr const char *HasLaunchedBefore = "loadtime_has_launched_before",
                     *LaunchCount = "loadtime_launch_count",
                     *FirstAppVersion = "loadtime_first_app_version";

struct {
    std::string AppVersion;
    std::string Platform;
    std::string BuildNumber;
    base::Task<> BuildNumberRead;
    bool IsFreshInstall = false;
    std::string LaunchCount;
} context;

// Reads the stored values before it overwrites them, since a run that has set the flag no longer
// looks like a fresh install. If the stored count is 4, this run is reported as launch 5. Needs
// `context.AppVersion` to be set already.
void CaptureInstallContext() {
    context.IsFreshInstall = GetInt(HasLaunchedBefore) != 1;
    const int count = GetInt(LaunchCount) + 1;
    context.LaunchCount = std::to_string(count);
    if (context.IsFreshInstall && !engine::Preferences::HasKey(FirstAppVersion)) {
        engine::Preferences::SetString(FirstAppVersion, context.AppVersion);
    }
    engine::Preferences::SetInt(HasLaunchedBefore, 1);
    engine::Preferences::SetInt(LaunchCount, count);
    engine::Preferences::Save();
}

base::Task<> ReadBuildNumber() {
    // The build number is optional: an error becomes a warning, the number stays empty, and
    // reports go out without it.
    try {
        const auto info = co_await platform::CloudBuildInfo::ParseFromResources();
        if (info) context.BuildNumber = std::to_string(info->BuildNumber);
    } catch (const std::exception& error) {
        engine::Log::Warning(
            std::string("Failed to parse cloud_build_info; build number will be empty. ") +
            error.what());
    }
}

// Takes its arguments by value, because the coroutine can go on after the caller's objects are
// gone.
base::Task<> Send(std::string loadType, base::Ticks loadTime, std::string fightId,
                  std::map<std::string, std::string> metadata) {
    // The first reports are sent while the build number is still being read.
    if (context.BuildNumberRead) co_await context.BuildNumberRead.Ended();
    // Looked up again after the wait, during which the connection may have ended.
    const auto root = ZEK::CurrentRoot();
    if (!root) co_return;

    zek::telemetry::telemetry::client::v1::LoadTimesEventData event;
    event.set_load_type(loadType);
    // Sent in seconds, with fractions.
    event.set_load_time(std::chrono::duration<float>(loadTime).count());
    if (!fightId.empty()) event.set_gameplay_i_d(fightId);

    std::vector<std::string> texts;
    // Adds a pair to the event and to the text for the log, so both show the same. Empty values
    // are skipped. Keys aren't checked for duplicates: if the caller passes `platform`, the event
    // has it twice.
    const auto add = [&](const std::string& key, const std::string& value) {
        if (value.empty()) return;
        auto& entry = *event.add_metadata();
        entry.set_key(key);
        entry.set_value(value);
        texts.push_back("\"" + key + "\": \"" + value + "\"");
    };
    for (const auto& [key, value] : metadata) add(key, value);
    add("app_version", context.AppVersion);
    add("platform", context.Platform);
    add("build", context.BuildNumber);
    add("is_fresh_install", context.IsFreshInstall ? "true" : "false");
    add("launch_count", context.LaunchCount);

    engine::Log::Information(base::CompositeFormat(
        "Sending load time telemetry; load type = {0}; load time = {1}{2}; metadata = {{{3}}}",
        loadType, loadTime, fightId.empty() ? "" : "; fight ID = \"" + fightId + "\"",
        base::Join(texts, ", ")));
    root->MustGetManagerOfType<platform::ClientTelemetryManager>().SendEvent(event);
}

}  // namespace

void CaptureBuildContext() {
    const engine::Device& device = engine::Device::Current();
    context.AppVersion = device.AppVersion;
    context.Platform = device.OperatingSystemFamily;
    // Started without waiting, so the launch isn't held up. `Send` waits for this task instead.
    context.BuildNumberRead = ReadBuildNumber();
    CaptureInstallContext();
}

void SendLoadTimeTelemetry(const std::string& loadType, base::Ticks loadTime,
                           const std::string& fightId,
                           const std::map<std::string, std::string>& metadata) {
    // Checked here too, so that no coroutine is started without a connection.
    if (ZEK::CurrentRoot()) base::FireAndForget(Send(loadType, loadTime, fightId, metadata));
}

}  // namespace game::LoadTimeTelemetry
