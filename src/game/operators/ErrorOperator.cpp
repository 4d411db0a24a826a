/*
 * Offers an error to the handlers, deepest class first, until one accepts it. `Process` calls
 * `Start` on the main thread, which rethrows the error to get at its object. What no handler
 * accepts, or a handler throws, comes back to `Process` and is logged.
 */
#include "game/operators/ErrorOperator.h"

#include <algorithm>

#include "base/MainThread.h"
#include "engine/device/Log.h"
#include "game/operators/OperatorFamilies.h"

namespace game {

ErrorOperator& ErrorOperator::Instance() {
    // Not deleted, so that it outlives other statics. A family must use the reference it gets,
    // since calling `Instance` there would re-enter this initialization.
    static ErrorOperator& instance = []() -> ErrorOperator& {
        auto& made = *new ErrorOperator;
        for (const auto family : OperatorFamilies::OfErrors) family(made);
        return made;
    }();
    return instance;
}

void ErrorOperator::Register(int distanceFromRoot, Handler handler) {
    // Equal distances keep their order of registration: a new 2 goes into 3, 2, 1 after the old 2.
    const auto next = std::find_if(_handlers.begin(), _handlers.end(), [&](const Entry& entry) {
        return entry.DistanceFromRoot < distanceFromRoot;
    });
    _handlers.insert(next, {distanceFromRoot, std::move(handler)});
}

base::Task<> ErrorOperator::Start(const std::exception_ptr& error,
                                  const ui::UIMessagePtr& message) const {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& raised) {
        base::Task<> task;
        for (const Entry& entry : _handlers) {
            if (entry.Handle(raised, message, task)) return task;
        }
        throw;
    }
}

base::Task<> ErrorOperator::Process(std::exception_ptr error, ui::UIMessagePtr message) {
    if (!error) co_return;
    co_await base::SwitchToMainThread();
    try {
        co_await Start(error, message);
    } catch (...) {
        engine::Log::Exception(std::current_exception());
    }
}

}  // namespace game
