/*
 * Answers each player's request with the first profile that `AssetsService` finds in the config
 * data. The service is looked up once, when the handler is registered, and must live as long as
 * the handler.
 */
#include "localserver/DevicePerformanceService.h"

#include "localserver/AssetsService.h"
#include "localserver/Server.h"
#include "performance/services/device_performance/game/v1/device_performance.methods.h"

namespace localserver {

using performance::assets::device_performance::common::DevicePerformanceProfile;
using namespace performance::services::device_performance::game::v1;

DevicePerformanceService::DevicePerformanceService(Server& server) {
    server.Handle(DevicePerformanceServiceMethods::GetPerformanceProfile,
                  [&assets = server.Get<AssetsService>()](const auto&, Player&) {
                      PerformanceProfileResponse reply;
                      const auto profiles = assets.All<DevicePerformanceProfile>();
                      // Without any profile, the field stays unset and the call still succeeds.
                      if (!profiles.empty()) *reply.mutable_profile() = *profiles.begin()->second;
                      return reply;
                  });
}

}  // namespace localserver
