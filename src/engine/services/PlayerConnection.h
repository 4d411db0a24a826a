#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/Subscription.h"

namespace engine {

/// The connection between a developer's editor and the running program. Main thread only.
namespace PlayerConnection {
using Handler = std::function<void(std::string_view data)>;
/// Passes messages of one kind to the handler until the subscription ends. Not set if no editor can
/// connect, as in this build.
inline std::function<base::Subscription(const std::string& guid, Handler handler)> Listen;
}  // namespace PlayerConnection

}  // namespace engine
