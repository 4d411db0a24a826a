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

/// Sends reports of crashes, with the keys that are set at that moment. Any thread.
class CrashReporter {
public:
    virtual ~CrashReporter() = default;

    /// The device's own, or what `SetCurrent` has put in its place.
    static CrashReporter& Current();
    static void SetCurrent(std::shared_ptr<CrashReporter> reporter);

    /// Whose reports they are.
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    /// Reports an error after which the program goes on.
    virtual void RecordException(const std::exception_ptr& error) = 0;
    /// A line of the log that each report brings along.
    virtual void Log(const std::string& line) = 0;
    /// Whether reports get anywhere. What isn't there may be mended first.
    virtual base::Task<bool> IsAvailable() = 0;
    /// Errors that nobody catches count as the program's end.
    virtual void SetReportUncaughtExceptionsAsFatal(bool on) = 0;
};

/// The desktop's: writes each report into a file of the data folder, where the log is, too. There
/// are ten at most.
class DesktopCrashReporter : public CrashReporter {
public:
    static constexpr size_t MostReports = 10, MostLines = 200;

    void SetUserId(const std::string& id) override { SetCustomKey("user", id); }
    void SetCustomKey(const std::string& key, const std::string& value) override;
    void RecordException(const std::exception_ptr& error) override;
    void Log(const std::string& line) override;
    base::Task<bool> IsAvailable() override { co_return true; }
    /// The program ends with a message of its own then.
    void SetReportUncaughtExceptionsAsFatal(bool) override {}

private:
    std::mutex _lock;
    std::map<std::string, std::string> _customKeys;
    std::deque<std::string> _lines;
};

}  // namespace engine
