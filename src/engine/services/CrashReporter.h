#pragma once

#include <deque>
#include <exception>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

#include "base/Task.h"

namespace engine {

/// Sends crash reports with the keys that are set at that moment. Can be used on any thread.
class CrashReporter {
public:
    virtual ~CrashReporter() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`.
    static CrashReporter& Current();
    static void SetCurrent(std::shared_ptr<CrashReporter> reporter);

    /// Sets the id of the player, which is included in the reports.
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    /// Reports an error after which the program continues.
    virtual void RecordException(const std::exception_ptr& error) = 0;
    /// Adds a log line to be included in later reports.
    virtual void Log(const std::string& line) = 0;
    /// Returns whether reports can be sent. This may repair missing dependencies first.
    virtual base::Task<bool> IsAvailable() = 0;
    /// Sets whether uncaught exceptions are reported as crashes.
    virtual void SetReportUncaughtExceptionsAsFatal(bool on) = 0;
};

/// The desktop's implementation: writes each report to a file in the data folder, where the log is
/// as well. Only the latest ten reports are kept.
class DesktopCrashReporter : public CrashReporter {
public:
    static constexpr size_t MostReports = 10, MostLines = 200;

    void SetUserId(const std::string& id) override { SetCustomKey("user", id); }
    void SetCustomKey(const std::string& key, const std::string& value) override;
    void RecordException(const std::exception_ptr& error) override;
    void Log(const std::string& line) override;
    base::Task<bool> IsAvailable() override { co_return true; }
    /// Does nothing, because the program then ends with a message of its own.
    void SetReportUncaughtExceptionsAsFatal(bool) override {}

private:
    std::mutex _lock;
    std::map<std::string, std::string> _customKeys;
    std::deque<std::string> _lines;
};

}  // namespace engine
