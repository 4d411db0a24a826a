/*
 * Collects keys and log lines in memory and turns them into a text file when an error is recorded.
 * `RecordException` copies the collected state under the object's lock, then passes the text to
 * `WriteReport`, which has a lock of its own and makes room for the new file.
 */
#include "engine/services/CrashReporter.h"

#include <algorithm>
#include <vector>

#include "base/Clock.h"
#include "base/Files.h"
#include "base/Unhandled.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

std::shared_ptr<CrashReporter>& Instance() {
    static std::shared_ptr<CrashReporter> instance = std::make_shared<DesktopCrashReporter>();
    return instance;
}

void WriteReport(const std::string& text) {
    static std::mutex lock;  // otherwise two reports at once could exceed the maximum
    const std::lock_guard hold(lock);
    const std::string beginning = "crash_";
    const std::filesystem::path& folder = Device::Current().DataPath;
    std::vector<std::filesystem::path> reports;
    for (const auto& file : base::ListFiles(folder)) {
        if (file.Path.filename().string().starts_with(beginning)) reports.push_back(file.Path);
    }
    // Text order equals time order as long as the numbers in the names have equally many digits.
    std::ranges::sort(reports);  // their names contain the time
    // Leaves room for the report that follows: of 12 files, the oldest 3 go and 9 stay. The
    // addition avoids `size() - MostReports`, which would wrap around below ten files.
    for (size_t i = 0; i + DesktopCrashReporter::MostReports <= reports.size(); ++i) {
        base::DeleteFile(reports[i]);
    }
    const std::string name = std::to_string(base::Clock::Now().SinceYearOne().count());
    base::WriteFile(folder / (beginning + name + ".txt"), text);
}

}  // namespace

CrashReporter& CrashReporter::Current() { return *Instance(); }
void CrashReporter::SetCurrent(std::shared_ptr<CrashReporter> reporter) {
    Instance() = std::move(reporter);
}

void DesktopCrashReporter::SetCustomKey(const std::string& key, const std::string& value) {
    const std::lock_guard lock(_lock);
    _customKeys[key] = value;
}

void DesktopCrashReporter::Log(const std::string& line) {
    const std::lock_guard lock(_lock);
    // Checking before the line is added keeps the list at 200 lines at most.
    if (_lines.size() == MostLines) _lines.pop_front();
    _lines.push_back(line);
}

void DesktopCrashReporter::RecordException(const std::exception_ptr& error) {
    std::string text = base::MessageOf(error) + "\n\n";
    {
        // Held only while the state is copied, so other threads can go on logging during the slow
        // file access.
        const std::lock_guard lock(_lock);
        for (const auto& [key, value] : _customKeys) text += key + ": " + value + "\n";
        text += "\n";
        for (const std::string& line : _lines) text += line + "\n";
    }
    try {
        WriteReport(text);
    } catch (const std::exception& failure) {
        // An error report must not throw, not even if the disk is full.
        engine::Log::Warning(std::string("The crash report can't be written: ") + failure.what());
    }
}

}  // namespace engine
