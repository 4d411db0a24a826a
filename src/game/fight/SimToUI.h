#pragma once

#include <exception>
#include <functional>
#include <mutex>
#include <vector>

namespace game {

/// Work that the simulation's side leaves for the interface. Any thread may add some; it is done on
/// the main thread, in that order.
class SimToUI {
public:
    using Work = std::function<void()>;

    void AddForUI(std::vector<Work> work);
    /// What is added meanwhile waits for the next call.
    void ExecuteInUI();

    /// Tells developers, until they close the toast. Nothing without an error.
    static std::vector<Work> SimulationCrashToastr(const std::exception_ptr& error);

private:
    std::mutex _lock;
    std::vector<Work> _forUI;
};

}  // namespace game
