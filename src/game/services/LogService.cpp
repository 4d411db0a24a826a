/*
 * Writes the engine's log messages to a new file for each start, and builds a report from it on
 * request. `Initialize` removes old files, opens the new one and then listens for messages until
 * `Shutdown`. `BuildLog` puts facts about the build, the device and the server before the last
 * lines of that same file.
 */
#include "game/services/LogService.h"

#include <time.h>

#include <algorithm>

#include "base/Clock.h"
#include "base/CompositeFormat.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/config/GameConfig.h"

namespace game {
namespace {

std::string LogName() {
    const time_t now = base::Clock::Now().UnixSeconds();
    tm local{};
    localtime_r(&now, &local);
    char name[64];
    // The fields run from year to second with fixed widths, so sorting by name is sorting by time.
    // `DeleteOldLogs` relies on this and on the prefix and extension.
    strftime(name, sizeof name, "ZAVO_%Y_%m_%d_%H_%M_%S.log", &local);
    return name;
}

/// Deletes the oldest logs, so that there are at most `LogFilesCapacity` including the new one.
void DeleteOldLogs(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> logs;
    for (const auto& file : base::ListFiles(folder)) {
        const std::string name = file.Path.filename();
        // Other files in the folder are left alone.
        if (name.starts_with("ZAVO_") && name.ends_with(".log")) logs.push_back(file.Path);
    }
    std::ranges::sort(logs, std::greater());  // newest first, as their names contain the time
    // Leaves one place for the file that is opened next. With a capacity of 10 and 12 logs, those
    // at 9 to 11 are deleted and 9 remain.
    for (size_t i = LogService::LogFilesCapacity - 1; i < logs.size(); ++i) {
        base::DeleteFile(logs[i]);
    }
}

void AddDictionary(std::string& text, const std::string& title,
                   const std::vector<std::pair<std::string, std::string>>& entries) {
    // Aligns the colons two spaces after the longest key. With "Norvu Version" the width is 13 + 2
    // = 15, so "Branch" is followed by 9 spaces.
    size_t width = 0;
    for (const auto& [key, _] : entries) width = std::max(width, key.size() + 2);
    text += title + "\n";
    for (const auto& [key, value] : entries) {
        text += key + std::string(width - key.size(), ' ') + ": " + value + "\n";
    }
    text += "\n";
}

}  // namespace

void LogService::Initialize(engine::IGameServiceProvider& services) {
    _serverUrl = services.GetConfig().ZEK.ServerUrl();
    _buildInfo = platform::CloudBuildInfo::ParseFromResources();

    const engine::Device& device = engine::Device::Current();
    _logPath = device.DataPath / LogName();
    // Shared with the listener below, which keeps the stream open after this method has returned.
    const auto file = std::make_shared<std::ofstream>();
    try {
        base::CreateFolders(device.DataPath);
        // Runs before the new file is opened, because it doesn't count that file among the
        // existing ones.
        DeleteOldLogs(device.DataPath);
        file->open(_logPath, std::ios::app);
        if (!*file) throw base::IoError("Can't open " + _logPath.string());
        using enum std::filesystem::perms;
        // Only the owner may read or write the log.
        std::filesystem::permissions(_logPath, owner_read | owner_write);
    } catch (...) {
        // The game runs on without a log file. No listener is registered, so nothing is written to
        // the unusable stream.
        engine::Log::Exception(std::current_exception(), "The log file can't be written");
        return;
    }
    // `std::endl` flushes after each message, so the file is complete when `BuildLog` reads it,
    // and keeps the last messages if the game crashes.
    _logSub = engine::Log::Listen(
        [file](const engine::Log::Message& message) { *file << message.Text << std::endl; });
}

void LogService::Shutdown() { _logSub.End(); }

std::string LogService::BuildLog() const {
    const engine::Device& device = engine::Device::Current();
    std::string text;
    // `Get` is called only on a task that has ended without an error. Otherwise the report has no
    // build section.
    if (_buildInfo && _buildInfo.IsDone() && !_buildInfo.Error()) {
        if (const auto info = _buildInfo.Get()) {
            AddDictionary(text, "BUILD INFO",
                          {{"Build Number", std::to_string(info->BuildNumber)},
                           {"Branch", info->Branch},
                           {"CommitSHA", info->CommitSHA},
                           {"Norvu Version", info->NorvuVersion}});
        }
    }
    AddDictionary(text, "SYSTEM INFO",
                  {{"Device Model", device.Model},
                   {"Device Name", device.Name},
                   {"Device Type", device.Type},
                   {"Graphics Device Vendor", device.GraphicsVendor},
                   {"Graphics Device Version", device.GraphicsVersion},
                   {"Graphics Memory Size", std::to_string(device.GraphicsMemory)},
                   {"Operating System", device.OperatingSystem},
                   {"Operating System Family", device.OperatingSystemFamily},
                   {"System Memory Size", std::to_string(device.SystemMemory)}});
    AddDictionary(text, "ZEK", {{"Url", _serverUrl}});

    const std::string log = base::ReadFile(_logPath);
    // The lines are views into `log`, which therefore has to live until they have been copied into
    // `text`.
    std::vector<std::string_view> lines = base::Split(log, '\n');
    lines.pop_back();  // empty text after the last line break
    if (lines.size() > LogLinesCapacity) lines.erase(lines.begin(), lines.end() - LogLinesCapacity);
    // The number is taken after trimming, so a short log shows its real count and not the
    // capacity.
    text += base::CompositeFormat("LOG (LAST {0} LINES)\n...\n", lines.size());
    for (const std::string_view line : lines) text.append(line).append("\n");
    return text;
}

}  // namespace game
