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

/// What the methods of plugins take and give; `monostate` is their null.
using PluginValue =
    std::variant<std::monostate, bool, int32_t, std::string, std::shared_ptr<const PluginCallback>>;

/// An object for a plugin to call, on threads of the plugin's own.
struct PluginCallback {
    std::string Interface;
    std::function<void(const std::string& method, const std::vector<PluginValue>& arguments)> Call;
};

/// A class of the phone's own language that a build carries for one service. Any thread.
class Plugin {
public:
    virtual ~Plugin() = default;
    /// Calls a static method; fails as that does.
    virtual PluginValue Call(const std::string& method, std::vector<PluginValue> arguments) = 0;
};

/// The plugins of this build, by the names of their classes. Any thread.
class Plugins {
public:
    virtual ~Plugins() = default;

    /// The device's own, or what `SetCurrent` has put in its place until it is given null. A
    /// desktop has none.
    static Plugins& Current();
    static void SetCurrent(std::shared_ptr<Plugins> plugins);

    /// Null where there is none. Each class is looked up, and its absence logged, only once.
    std::shared_ptr<Plugin> Find(const std::string& className);

protected:
    /// Throws when there is none.
    virtual std::shared_ptr<Plugin> Load(const std::string& className) = 0;

private:
    std::mutex _lock;
    std::map<std::string, std::shared_ptr<Plugin>> _plugins;
};

}  // namespace engine
