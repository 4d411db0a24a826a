#include "localserver/ClockService.h"

#include "localserver/Server.h"
#include "zek/services/clock/common/v1/clock.pb.h"

namespace localserver {

namespace v1 = zek::services::clock::common::v1;

ClockService::ClockService(Server& server) {
    server.Handle<v1::GetNowRequest, v1::GetNowResponse>(
        "zek.services.clock.common.v1.ClockService", "GetNow",
        [&server](const v1::GetNowRequest&, Call&) {
            const auto now = server.Now().time_since_epoch();
            const auto seconds = std::chrono::floor<std::chrono::seconds>(now);
            v1::GetNowResponse response;
            response.mutable_now()->set_seconds(seconds.count());
            response.mutable_now()->set_nanos(std::chrono::nanoseconds(now - seconds).count());
            return response;
        });
}

}  // namespace localserver
