/*
 * Forwards calls to one plugin, either directly, with a fallback value if the plugin is missing or
 * fails, or as requests that are answered later through a shared callback. Each request puts a
 * completion source into the pending map under a fresh id; the answer brings that id back, which
 * takes the entry out and completes the task. The entry has to be in the map before the plugin is
 * called, because the answer may come before that call returns.
 */
#include "game/login/PluginBridge.h"

#include "base/CompositeFormat.h"
#include "base/Unhandled.h"
#include "engine/device/Log.h"

namespace game {

using engine::PluginValue;
using engine::Log::Warning;

// The callback's class name is built from the member `_className`, which is declared before
// `_callback` and so already has its value; the parameter has been moved from by then.
PluginBridge::PluginBridge(std::string name, std::string service, std::string className)
    : _name(std::move(name)),
      _service(std::move(service)),
      _className(std::move(className)),
      _callback(std::make_shared<engine::PluginCallback>(
          _className + "$Callback", [this](const std::string& method, const Values& arguments) {
              Settle(method, arguments);
          })) {}

PluginValue PluginBridge::Call(const std::string& operation, const std::string& method,
                               Values arguments, PluginValue otherwise) const {
    const auto plugin = engine::Plugins::Current().Find(_className);
    if (!plugin) return otherwise;
    try {
        return plugin->Call(method, std::move(arguments));
    } catch (...) {
        Warning(_name + "." + operation + " failed: " + base::MessageOf(std::current_exception()));
        return otherwise;
    }
}

bool PluginBridge::CallBool(const std::string& operation, const std::string& method,
                            Values arguments) const {
    const PluginValue answer = Call(operation, method, std::move(arguments), false);
    const bool* const value = std::get_if<bool>(&answer);
    // An answer of another type than bool counts as false.
    return value && *value;
}

base::Task<PluginBridge::Values> PluginBridge::Request(const std::string& method,
                                                       Values arguments) {
    const auto plugin = engine::Plugins::Current().Find(_className);
    if (!plugin) {
        return base::Task<Values>::FromError(
            std::make_exception_ptr(base::InvalidOperationError(_service + " unavailable")));
    }
    const std::string id = std::to_string(++_lastRequestId);
    const base::TaskCompletionSource<Values> answer;
    _pending.Set(id, answer);
    // The method gets the id first and the callback last: {x} becomes {"1", x, callback}.
    arguments.insert(arguments.begin(), id);
    arguments.push_back(_callback);
    try {
        plugin->Call(method, std::move(arguments));
    } catch (...) {
        _pending.Remove(id);
        Warning(_name + "." + method +
                " failed to dispatch: " + base::MessageOf(std::current_exception()));
        // The plugin may have answered before it threw, so the task can already be complete.
        answer.TrySetError(std::current_exception());
    }
    return answer.Task();
}

void PluginBridge::Settle(const std::string& method, const Values& arguments) {
    const auto text = [&](size_t i) {
        const auto* value =
            i < arguments.size() ? std::get_if<std::string>(&arguments[i]) : nullptr;
        return value ? *value : "";
    };
    // Taking the entry out makes the first answer count; a repeated or unknown id finds nothing.
    const auto answer = _pending.Remove(text(0));
    if (!answer) return;
    if (method == "onError") {
        Warning(base::CompositeFormat("{0}: request {1} failed: {2}", _name, text(0), text(1)));
        answer->TrySetError(std::make_exception_ptr(base::InvalidOperationError(text(1))));
    } else {
        answer->TrySetResult(Values(arguments.begin() + 1, arguments.end()));
    }
}

}  // namespace game
