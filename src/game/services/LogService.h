#pragma once

#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>
#include <string>

#include "base/Subscription.h"
#include "engine/core/GameServices.h"
#include "platform/core/CloudBuildInfo.h"

namespace game {

/// Writes the log to a file, keeps those of the latest sessions, and builds reports for support.
class LogService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "LogService";
    static constexpr size_t LogLinesCapacity = 1000;
    static constexpr size_t LogFilesCapacity = 10;

    /// If the log file can't be opened, logs the error and continues without one.
    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override;

    const std::filesystem::path& LogPath() const { return _logPath; }

    /// Returns details of the build, the device and the server, and the latest lines of the log.
    /// Throws `IoError` if the log can't be read.
    std::string BuildLog() const;

private:
    std::filesystem::path _logPath;
    std::string _serverUrl;
    base::Task<std::optional<platform::CloudBuildInfo>> _buildInfo;
    base::Subscription _logSub;
};

}  // namespace game
