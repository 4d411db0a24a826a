#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <variant>
#include <vector>

namespace engine {

struct PluginCallback;

/// An argument or result of a plugin's method. `monostate` stands for null.
using PluginValue =
    std::variant<std::monostate, bool, int32_t, std::string, std::shared_ptr<const PluginCallback>>;

/// An object that a plugin can call, on threads of its own.
struct PluginCallback {
    std::string Interface;
    std::function<void(const std::string& method, const std::vector<PluginValue>& arguments)> Call;
};

/// A class in the phone's native language that a build includes for one service. Can be used on any
/// thread.
class Plugin {
public:
    virtual ~Plugin() = default;
    /// Calls a static method, and throws if that fails.
    virtual PluginValue Call(const std::string& method, std::vector<PluginValue> arguments) = 0;
};

/// The plugins of this build, by class name. Can be used on any thread.
class Plugins {
public:
    virtual ~Plugins() = default;

    /// Returns the device's own implementation, or the one that was passed to `SetCurrent`. Passing
    /// null restores the device's own. On a desktop, there are no plugins.
    static Plugins& Current();
    static void SetCurrent(std::shared_ptr<Plugins> plugins);

    /// Returns null if there is no such plugin. Each class is looked up, and its absence logged,
    /// only once.
    std::shared_ptr<Plugin> Find(const std::string& className);

protected:
    /// Throws if there is no such plugin.
    virtual std::shared_ptr<Plugin> Load(const std::string& className) = 0;

private:
    std::mutex _lock;
    std::map<std::string, std::shared_ptr<Plugin>> _plugins;
};

}  // namespace engine
