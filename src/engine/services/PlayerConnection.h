#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/Subscription.h"

namespace engine {

/// The link by which a developer's editor speaks with the running program. Main thread.
namespace PlayerConnection {
using Handler = std::function<void(std::string_view data)>;
/// Hands messages of one kind to the handler until the subscription ends. Empty where no editor can
/// connect, as in this build.
inline std::function<base::Subscription(const std::string& guid, Handler handler)> Listen;
}  // namespace PlayerConnection

}  // namespace engine
