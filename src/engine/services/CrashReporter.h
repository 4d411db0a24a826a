#pragma once

#include <exception>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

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
};

/// The desktop's: keeps the keys and writes the errors to the log.
class DesktopCrashReporter : public CrashReporter {
public:
    void SetUserId(const std::string& id) override { SetCustomKey("user", id); }
    void SetCustomKey(const std::string& key, const std::string& value) override;
    void RecordException(const std::exception_ptr& error) override;

    std::map<std::string, std::string> CustomKeys() const;

private:
    mutable std::mutex _lock;
    std::map<std::string, std::string> _customKeys;
};

}  // namespace engine
