#pragma once

#include <exception>
#include <functional>
#include <string>

#include "base/Task.h"
#include "platform/core/net/CallInvoker.h"

namespace game::UnansweredCalls {

/// Lets the player choose between trying again and giving up. Main thread.
void Offer(const std::string& description, std::function<void()> tryAgain,
           std::function<void()> giveUp);

/// Decides on a call that got no answer. What costs or gives something is offered to the player
/// once more: it is the same call, which the server does once, and whoever waits for it gets its
/// result. Once the player has given it up, it fails with a `CancelledError`, of which nobody has
/// to be told. Any other call fails with `error`. Any thread.
base::Task<> Decide(platform::Method method, std::exception_ptr error);

}  // namespace game::UnansweredCalls
