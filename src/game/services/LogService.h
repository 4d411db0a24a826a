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

/// Keeps the program's log in a file for each of the latest runs, and makes reports of it for support.
class LogService : public engine::IGameService {
public:
    static constexpr const char* ServiceName = "LogService";
    static constexpr size_t LogLinesCapacity = 1000;
    static constexpr size_t LogFilesCapacity = 10;

    /// A file that can't be opened is logged; the game goes on without.
    void Initialize(engine::IGameServiceProvider& services) override;
    void Shutdown() override;

    const std::filesystem::path& LogPath() const { return _logPath; }

    /// The build, the device, the server, and the latest lines of the log. Throws `IoError` when
    /// that can't be read.
    std::string BuildLog() const;

private:
    std::filesystem::path _logPath;
    std::string _serverUrl;
    base::Task<std::optional<platform::CloudBuildInfo>> _buildInfo;
    base::Subscription _logSub;
};

}  // namespace game
