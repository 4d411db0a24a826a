#include "engine/services/CrashReporter.h"

#include "engine/device/Log.h"

namespace engine {
namespace {

std::shared_ptr<CrashReporter>& Instance() {
    static std::shared_ptr<CrashReporter> instance = std::make_shared<DesktopCrashReporter>();
    return instance;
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

void DesktopCrashReporter::RecordException(const std::exception_ptr& error) {
    Log::Exception(error, "Not fatal");
}

std::map<std::string, std::string> DesktopCrashReporter::CustomKeys() const {
    const std::lock_guard lock(_lock);
    return _customKeys;
}

}  // namespace engine
