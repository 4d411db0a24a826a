#pragma once

#include <exception>
#include <functional>
#include <string>

#include "base/Task.h"
#include "platform/core/net/CallInvoker.h"

namespace game::UnansweredCalls {

/// Shows a dialog in which the player can try again or give up. Main thread only.
void Offer(const std::string& title, const std::string& description, std::function<void()> tryAgain,
           std::function<void()> giveUp);

/// Decides what happens to a call that got no response. If the call spends or gains something, the
/// player is asked whether to try again. Completing the task repeats the same call, which the
/// server executes only once, and the caller gets its result. If the player gives up, the call
/// fails with a `CancelledError`, which needs no error message. All other calls fail with `error`.
/// Can be called from any thread.
base::Task<> Decide(platform::Method method, std::exception_ptr error);

}  // namespace game::UnansweredCalls
