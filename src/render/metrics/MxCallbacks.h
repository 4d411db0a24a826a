#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace render {

/// Logs failures, but only the first one of each name.
class MxFailures {
public:
    void Report(const char* name, const std::exception& error);

private:
    std::set<std::string> _reported;
};

/// Functions to call once a frame, each as long as its owner exists. Main thread only.
class MxCallbacks {
public:
    /// Called before anything of a frame is drawn, and after all of it.
    static MxCallbacks BeginFrame, EndFrame;

    void Register(std::weak_ptr<const void> owner, std::function<void()> action);
    /// Calls the functions that were registered before this call. If one throws, the others are
    /// still called, and the failure is logged once.
    void Invoke(bool reverse = false);

private:
    struct Callback {
        std::weak_ptr<const void> Owner;
        std::function<void()> Action;
    };
    std::vector<std::shared_ptr<const Callback>> _callbacks;
    MxFailures _failures;
};

}  // namespace render
