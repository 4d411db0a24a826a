#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

namespace render {

/// Says in the log once what has failed.
class MxFailures {
public:
    void Report(const char* name, const std::exception& error);

private:
    std::set<std::string> _reported;
};

/// What is called once a frame for as long as its owner lives. Main thread.
class MxCallbacks {
public:
    /// Before anything of a frame is drawn, and after all of it.
    static MxCallbacks BeginFrame, EndFrame;

    void Register(std::weak_ptr<const void> owner, std::function<void()> action);
    /// Those that were there at its begin. One that fails is left out; the log says so once.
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
