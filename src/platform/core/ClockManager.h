#pragma once

#include <atomic>

#include "base/UtcTime.h"
#include "platform/core/Manager.h"
#include "platform/core/net/Interceptors.h"
#include "zek/services/clock/common/v1/clock.client.h"

namespace platform {

/// The server's clock, by which everything is decided that depends on the time. Learns it from the
/// replies to all calls. Any thread.
class ClockManager : public Manager, public IIncomingCallInterceptor {
public:
    explicit ClockManager(platform::Root& root);

    /// The device's time until a reply has told better.
    base::UtcTime ServerNow() const;
    int64_t ServerNowUnix() const { return ServerNow().UnixSeconds(); }

    /// Calls the server for the sake of the time on its reply.
    base::Task<> Sync();

    void InterceptIncoming(const std::string& service, const std::string& method,
                           const Metadata& headers) override;

private:
    const zek::services::clock::common::v1::ClockServiceClient _client;
    std::atomic<base::Ticks> _localOffset{};
};

/// The offset to keep once the server has stamped a reply with `serverTime`: forward it moves at
/// once, back only by more than a second, since replies come late.
base::Ticks AdjustOffset(base::Ticks offset, base::UtcTime deviceTime, base::UtcTime serverTime);

}  // namespace platform
