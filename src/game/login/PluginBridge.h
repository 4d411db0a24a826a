#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "base/ConcurrentMap.h"
#include "base/Task.h"
#include "engine/services/Plugins.h"

namespace game {

/// Calls the methods of one plugin and tracks its pending requests. Instances must live until the
/// process ends, because a plugin can't be told that its callback is gone. Thread-safe.
class PluginBridge {
public:
    using Values = std::vector<engine::PluginValue>;

    /// `name` is used in the log, `service` in messages to the player.
    PluginBridge(std::string name, std::string service, std::string className);

    /// Returns the method's result. If the method fails, logs a warning and returns `otherwise`,
    /// which is also the result if there is no plugin. `operation` names the call in the log.
    engine::PluginValue Call(const std::string& operation, const std::string& method,
                             Values arguments, engine::PluginValue otherwise) const;
    bool CallBool(const std::string& operation, const std::string& method,
                  Values arguments = {}) const;

    /// Calls an asynchronous method. The plugin responds by calling a method of the callback, whose
    /// first argument is the request's id; the task returns the remaining arguments. The callback
    /// "onError" lets the task fail.
    base::Task<Values> Request(const std::string& method, Values arguments = {});

private:
    void Settle(const std::string& method, const Values& arguments);

    const std::string _name, _service, _className;
    const std::shared_ptr<const engine::PluginCallback> _callback;
    std::atomic<int> _lastRequestId = 0;
    base::ConcurrentMap<std::string, base::TaskCompletionSource<Values>> _pending;
};

}  // namespace game
