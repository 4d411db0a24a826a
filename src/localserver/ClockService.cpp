#include "localserver/ClockService.h"

#include "localserver/Server.h"
#include "zek/services/clock/common/v1/clock.pb.h"

namespace localserver {

namespace v1 = zek::services::clock::common::v1;

ClockService::ClockService(Server& server) {
    server.Handle<v1::GetNowRequest, v1::GetNowResponse>(
        "zek.services.clock.common.v1.ClockService", "GetNow",
        [&server](const v1::GetNowRequest&, Call&) {
            v1::GetNowResponse response;
            *response.mutable_now() = base::ToTimestamp(server.Now());
            return response;
        });
}

}  // namespace localserver
