#pragma once

#include <functional>
#include <mutex>
#include <utility>

namespace base {

/// A callback that runs at most once, and never after `End` has returned. If another thread is
/// running the callback, `End` waits for it. Inside the callback itself, `End` returns immediately.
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
