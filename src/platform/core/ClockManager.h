#pragma once

#include <atomic>

#include "base/UtcTime.h"
#include "platform/core/Manager.h"
#include "platform/core/net/Interceptors.h"
#include "zek/services/clock/common/v1/clock.client.h"

namespace platform {

/// Tracks the server's clock, which decides everything that depends on the time. It learns the
/// offset from the device's clock from the reply headers of all calls. Thread-safe.
class ClockManager : public Manager, public IIncomingCallInterceptor {
public:
    explicit ClockManager(platform::Root& root);

    /// Returns the device's time until the first reply has arrived.
    base::UtcTime ServerNow() const;
    int64_t ServerNowUnix() const { return ServerNow().UnixSeconds(); }

    /// Makes a call only to receive the server's time with the reply.
    base::Task<> Sync();

    void InterceptIncoming(const std::string& service, const std::string& method,
                           const Metadata& headers) override;

private:
    const zek::services::clock::common::v1::ClockServiceClient _client;
    std::atomic<base::Ticks> _localOffset{};
};

/// Returns the new clock offset after a reply stamped with `serverTime`. The clock moves forward
/// immediately, but back only if it is more than a second ahead, since replies arrive late.
base::Ticks AdjustOffset(base::Ticks offset, base::UtcTime deviceTime, base::UtcTime serverTime);

}  // namespace platform
