/*
 * Passes closures to the main thread through a vector guarded by a mutex, and turns a simulation
 * crash into a log entry and a closure that shows a toast.
 */
#include "game/fight/SimToUI.h"

#include <iterator>

#include "base/CompositeFormat.h"
#include "engine/device/Log.h"
#include "ui/foundation/toasts/ToastrService.h"

namespace game {

void SimToUI::AddForUI(std::vector<Work> work) {
    const std::lock_guard lock(_lock);
    std::ranges::move(work, std::back_inserter(_forUI));
}

void SimToUI::ExecuteInUI() {
    std::vector<Work> due;
    {
        const std::lock_guard lock(_lock);
        // Taking the queue under the lock but running it afterwards lets work call AddForUI
        // without locking the same mutex twice.
        due.swap(_forUI);
    }
    for (const Work& work : due) work();
}

std::vector<SimToUI::Work> SimToUI::SimulationCrashToastr(const std::exception_ptr& error) {
    if (!error) return {};
    engine::Log::Exception(error, "Simulation Crashed");
    return {[text = base::CompositeFormat("{0}", error)] {
        auto* const toasts = ui::ToastrService::Instance();
        if (!toasts) return;
        toasts->AddToast("Simulation Crashed",
                         {.Duration = ui::ToastrConfig::Indefinite, .Text = text});
    }};
}

}  // namespace game
