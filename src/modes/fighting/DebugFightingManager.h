#pragma once

#include "platform/core/Manager.h"
#include "trov/services/fighting/common/v1/fighting.fwd.h"
#include "trov/services/fighting/diagnostic/fighting.client.h"

namespace modes {

/// Starts fights that developers have configured, and resolves encounters of missions without
/// playing them.
class DebugFightingManager : public platform::Manager {
public:
    using StartRequest = trov::services::fighting::diagnostic::DebugStartFightRequest;
    using ResolveRequest = trov::services::fighting::diagnostic::DebugResolveFightRequest;
    using ResolveResponse = trov::services::fighting::diagnostic::DebugResolveFightResponse;
    using AutoResolveRequest =
        trov::services::fighting::diagnostic::DebugAutoResolveEncounterRequest;
    using AutoResolveResponse =
        trov::services::fighting::diagnostic::DebugAutoResolveEncounterResponse;

    explicit DebugFightingManager(platform::Root& root);

    // Used by `FightingManager`.
    base::Task<trov::services::fighting::common::v1::FightSetup> Debug_StartFight(
        StartRequest request);
    base::Task<ResolveResponse> Debug_ResolveFight(ResolveRequest request,
                                                   platform::CallOptions options = {});

    /// Moves to the node and resolves its encounter with the requested result. If the move leads to
    /// another mission instead, nothing is resolved. Fails while a fight is active.
    base::Task<AutoResolveResponse> Debug_AutoResolvedEncounter(AutoResolveRequest request);

private:
    base::Task<AutoResolveResponse> ResolveFight(AutoResolveRequest request);
    base::Task<AutoResolveResponse> ResolvePlain(AutoResolveRequest request, bool isHere,
                                                 std::string encounterID);

    const trov::services::fighting::diagnostic::DebugFightingServiceClient _client;
};

}  // namespace modes
