#pragma once

#include <exception>
#include <functional>
#include <mutex>
#include <vector>

namespace game {

/// Queue of work that the simulation leaves for the interface. Work can be added from any thread
/// and runs on the main thread in the same order.
class SimToUI {
public:
    using Work = std::function<void()>;

    void AddForUI(std::vector<Work> work);
    /// Runs all queued work. Work that is added in the meantime waits for the next call.
    void ExecuteInUI();

    /// Returns work that shows the error to developers, in a toast that stays until it is closed.
    /// Returns nothing if there is no error.
    static std::vector<Work> SimulationCrashToastr(const std::exception_ptr& error);

private:
    std::mutex _lock;
    std::vector<Work> _forUI;
};

}  // namespace game
