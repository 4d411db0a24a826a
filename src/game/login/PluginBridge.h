#pragma once

#include <atomic>
#include <memory>
#include <string>
#include <vector>

#include "base/ConcurrentMap.h"
#include "base/Task.h"
#include "engine/services/Plugins.h"

namespace game {

/// The way to one plugin, and the requests that it has yet to answer. Lives as long as the process,
/// since nothing tells a plugin that it is no longer waited for. Any thread.
class PluginBridge {
public:
    using Values = std::vector<engine::PluginValue>;

    /// `name` is for the log, `service` for the player's eyes.
    PluginBridge(std::string name, std::string service, std::string className);

    /// What the method returns; `otherwise`, with a warning, when it fails, and when there is no
    /// plugin. `operation` names the call in the log.
    engine::PluginValue Call(const std::string& operation, const std::string& method,
                             Values arguments, engine::PluginValue otherwise) const;
    bool CallBool(const std::string& operation, const std::string& method,
                  Values arguments = {}) const;

    /// Calls a method that answers later, through one of the callback's methods, each of which
    /// begins with the request's id: gives what follows that id. "onError" fails the request.
    base::Task<Values> Request(const std::string& method, Values arguments = {});

private:
    void Settle(const std::string& method, const Values& arguments);

    const std::string _name, _service, _className;
    const std::shared_ptr<const engine::PluginCallback> _callback;
    std::atomic<int> _lastRequestId = 0;
    base::ConcurrentMap<std::string, base::TaskCompletionSource<Values>> _pending;
};

}  // namespace game
