/*
 * Finds plugins by class name and remembers each answer, including failures. `Find` asks the
 * current implementation's `Load`, which throws for an unknown name, and turns the exception into
 * null. The answers belong to the `Plugins` object, so another one passed to `SetCurrent` has its
 * own.
 */
#include "engine/services/Plugins.h"

#include "base/Exception.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"

namespace engine {
namespace {

class NoPlugins : public Plugins {
    std::shared_ptr<Plugin> Load(const std::string&) override {
        throw base::InvalidOperationError("This device has no plugins");
    }
};

std::shared_ptr<Plugins>& Instance() {
    static std::shared_ptr<Plugins> instance = std::make_shared<NoPlugins>();
    return instance;
}

}  // namespace

Plugins& Plugins::Current() { return *Instance(); }
void Plugins::SetCurrent(std::shared_ptr<Plugins> plugins) {
    Instance() = plugins ? std::move(plugins) : std::make_shared<NoPlugins>();
}

std::shared_ptr<Plugin> Plugins::Find(const std::string& className) {
    // Further callers wait until the first one has an answer.
    const std::lock_guard lock(_lock);
    // Inserts null first. If `Load` throws, that null stays and prevents another attempt.
    const auto [entry, isNew] = _plugins.try_emplace(className);
    if (isNew) {
        try {
            // Runs under the lock, so `Load` mustn't call `Find` on the same object: the mutex
            // isn't recursive.
            entry->second = Load(className);
            Log::Information("Found the plugin " + className);
        } catch (...) {
            Log::Warning(className + " unavailable: " + base::MessageOf(std::current_exception()));
        }
    }
    return entry->second;
}

}  // namespace engine
