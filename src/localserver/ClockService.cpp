/*
 * Answers `GetNow` with `server.Now()`, read anew for each call. The handler keeps a reference to
 * the server, which must outlive it.
 */
#include "localserver/ClockService.h"

#include "localserver/Server.h"
#include "zek/services/clock/common/v1/clock.methods.h"

namespace localserver {

namespace v1 = zek::services::clock::common::v1;

ClockService::ClockService(Server& server) {
    server.Handle(v1::ClockServiceMethods::GetNow, [&server](const v1::GetNowRequest&, Call&) {
        v1::GetNowResponse response;
        *response.mutable_now() = base::ToTimestamp(server.Now());
        return response;
    });
}

}  // namespace localserver
