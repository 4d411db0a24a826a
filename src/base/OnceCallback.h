#pragma once

#include <functional>
#include <mutex>
#include <utility>

namespace base {

/// A callback that runs at most once, and never after `End` has returned: `End` waits for another
/// thread that is just running it. Inside the callback itself `End` returns at once.
class OnceCallback {
public:
    explicit OnceCallback(std::function<void()> callback) : _callback(std::move(callback)) {}

    void Run() {
        const std::lock_guard lock(_running);
        if (const auto callback = std::exchange(_callback, nullptr)) {
            callback();
        }
    }

    void End() {
        const std::lock_guard lock(_running);
        const auto callback = std::exchange(_callback, nullptr);
    }

private:
    std::recursive_mutex _running;
    std::function<void()> _callback;
};

}  // namespace base
