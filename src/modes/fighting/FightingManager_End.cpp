/*
 * Ends a fight, reports its result to the server and afterwards uploads its recordings.
 * EndActiveFight turns the active fight into a report, SendReport delivers it through the service
 * for its fight type and publishes the reply, and FinalizeFight then uploads what that reply asked
 * for and resets the state. The three share _report, _waitingForFinalization and _fightEnd, which
 * can change while a call is being awaited, so results are compared with the current state before
 * it is overwritten. A report whose delivery failed stays in _report until it is sent again,
 * replaced or dropped.
 */
#include "base/Guid.h"
#include "base/Unhandled.h"
#include "base/WorkerPool.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "missions/state/MissionMessages.h"
#include "modes/duels/DuelsManager.h"
#include "modes/fighting/DebugFightingManager.h"
#include "modes/fighting/FightPayloads.h"
#include "modes/fighting/FightingManager.h"
#include "modes/trials/TrialsManager.h"
#include "platform/core/Root.h"
#include "platform/core/net/UploadToStorage.h"
#include "platform/login/LoginErrors.h"
#include "platform/login/device/DeviceAuthenticator.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"
#include "trov/services/fighting/game/v1/fighting.pb.h"
#include "trov/services/trials/game/v1/trials.pb.h"
#include "zek/assets/device/common/device.pb.h"

namespace modes {

using namespace trov::services::fighting::game::v1;
using missions::services::missions::common::v1::RESOLVE_STATE_FAILED;
using missions::services::missions::common::v1::RESOLVE_STATE_SUCCESS;

namespace {

/// Reads the fields that the replies for all types of fights have in common.
template <class Reply>
FightEnd EndOf(const char* type, const Reply& reply) {
    // The type string is not just for display: Upload sends it back to the server as the fight
    // type. The transaction and the encounter result are left for Resolve to fill in.
    FightEnd end;
    end.FightType = type;
    end.FightID = reply.fight_i_d();
    end.UploadReplay = reply.upload_replay();
    end.UploadCombatLog = reply.upload_combat_log();
    return end;
}

template <class Reply>
void ReadPostMatch(const Reply& reply, FightEnd& end) {
    // Kept apart from EndOf because encounters and trials carry these fields in their
    // EncounterOpResponse, while the fight ID and the upload flags come from a different message.
    end.PostMatchExtractName = reply.post_match_extract_name();
    const auto& keys = reply.addressable_keys_to_load();
    end.AddressableKeysToLoad.assign(keys.begin(), keys.end());
}

/// Fetches the current state of the mission or trial that the fight belongs to.
base::AnyTask Refresh(platform::Root& root, const FightIdentifier& fight) {
    // For a trial, MissionID holds the ID of the trial. The other fight types belong to neither,
    // so they get a task that is already complete.
    if (fight.FightType == FightType::Encounter) {
        return root.MustGetManagerOfType<missions::MissionManager>().RefreshMission(
            fight.MissionID);
    }
    if (fight.FightType == FightType::Trial) {
        return root.MustGetManagerOfType<TrialsManager>().GetTrialState(fight.MissionID);
    }
    return base::Task<>::FromResult();
}

}  // namespace

/// The result of a fight, kept until the server has replied to it.
struct FightingManager::Report {
    FightIdentifier Fight;
    FightingManager::ResolveState State{};
    FightEncounterResolveData Data;
    /// The same for all attempts. The server then counts the fight only once, and repeats its reply
    /// if the first one was lost.
    std::string Nonce = base::NewGuid();
    // True only after an attempt has failed with a transient error. It is false while an attempt
    // is running, which keeps CanReportAgain from offering a second one in parallel.
    bool CanBeRepeated = false;
};

base::Task<FightEndPtr> FightingManager::EndActiveFight(FightResultState result,
                                                        FightEncounterResolveData report) {
    const auto hold = Hold();
    // A fight end that was never finalized is dropped here, even if no fight is active, so that a
    // later FinalizeFight can't upload this fight's replay under the previous fight's ID.
    _waitingForFinalization = nullptr;
    const FightIdentifierPtr fight = _activeFight.Value();
    if (!fight) co_return nullptr;
    // This must come before the active fight is cleared. Clearing it makes OnActiveFight stop the
    // tracking, and StopTracked then looks at the mark to decide whether to complete the stream or
    // just dispose of it.
    MarkTrackedFightFinishing();
    _activeFight.OnNext(nullptr);

    report.set_fight_i_d(fight->FightID);
    // The resolve state knows only success and failure, so an abandoned fight is reported as
    // failed and told apart by this flag.
    if (result == FightResultState::Abandon) report.set_abandoned(true);
    // Building the report also creates its nonce, so each ended fight gets a new one while
    // repeated sends of the same report share it. An older report that was still waiting is
    // replaced.
    _report = std::make_shared<Report>(Report{
        *fight, result == FightResultState::Win ? RESOLVE_STATE_SUCCESS : RESOLVE_STATE_FAILED,
        std::move(report)});
    co_return co_await SendReport();
}

bool FightingManager::CanReportAgain() const { return _report && _report->CanBeRepeated; }

base::Task<FightEndPtr> FightingManager::SendReport() {
    const auto hold = Hold();
    // The local pointer keeps the report alive during the call and later shows whether _report is
    // still the same one.
    const auto report = _report;
    if (!report) co_return nullptr;
    report->CanBeRepeated = false;
    // Noted before the wait and handed to ExpectSession once the reply is in, before any shared
    // state is changed.
    const int session = _session;
    FightEnd end;
    try {
        end = co_await Resolve(report);
    } catch (...) {
        // The report stays in _report either way. After a lasting error CanReportAgain returns
        // false, and the report remains until FinalizeFight drops it or another fight replaces it.
        report->CanBeRepeated = platform::IsTransient(std::current_exception());
        throw;
    }
    ExpectSession(session);
    const auto published = std::make_shared<const FightEnd>(std::move(end));
    // The same happens if FinalizeFight has dropped the report during the call. The caller still
    // gets its result, but the shared state is left alone.
    if (_report != report) co_return published;  // another fight has ended in the meantime
    _report = nullptr;
    // Set before publishing, so that an observer of _fightEnd who finalizes at once already finds
    // the fight end here.
    _waitingForFinalization = published;
    _fightEnd.OnNext(published);
    co_return published;
}

// Sends the report to the service for its fight type and brings the different replies into one
// FightEnd. It changes no state of the manager, and the report is const because a later attempt
// may need it unchanged.
base::Task<FightEnd> FightingManager::Resolve(std::shared_ptr<const Report> report) {
    const FightIdentifier& fight = report->Fight;
    const ResolveState state = report->State;
    platform::CallOptions options;
    options.Headers.Add("zek-nonce", report->Nonce);
    options.HandlesNoResponse = true;
    FightEnd end;
    switch (fight.FightType) {
        case FightType::Encounter: {
            const auto reply =
                std::make_shared<const EncounterOpResponse>(co_await Missions().ResolveEncounter(
                    fight.MissionID, fight.NodeID, state, &report->Data, options));
            // The fight's own reply is packed inside the encounter's reply. If it can't be
            // unpacked, the defaults apply: no upload is requested, and the encounter's ID serves
            // as the fight ID.
            const auto told = FightPayloads::TryUnpack<EncounterFightEnd>(
                reply->resolve_completion_data(), Logger());
            end = EndOf("encounter", told.value_or(EncounterFightEnd()));
            if (!told) end.FightID = reply->encounter_i_d();
            ReadPostMatch(*reply, end);
            end.Transaction = Exchange(*reply);
            end.EncounterResult = reply;
            break;
        }
        case FightType::Duel: {
            const auto reply = co_await Root().MustGetManagerOfType<DuelsManager>().ResolveDuel(
                state, report->Data, options);
            end = EndOf("duel", reply);
            ReadPostMatch(reply, end);
            // Without an exchange result the transaction stays unset.
            if (reply.has_exchange_result()) {
                end.Transaction =
                    std::make_shared<const economy::ExchangeResult>(reply.exchange_result());
            }
            break;
        }
        case FightType::Trial: {
            const auto reply = co_await Root().MustGetManagerOfType<TrialsManager>().ResolveFight(
                fight.MissionID, state, report->Data, options);
            end = EndOf("trial", reply);
            // Without an encounter result only the fields read by EndOf are filled in. The break
            // still leads to the resolve state being set below the switch.
            if (!reply.has_encounter_result()) break;
            end.EncounterResult =
                std::make_shared<const EncounterOpResponse>(reply.encounter_result());
            ReadPostMatch(*end.EncounterResult, end);
            end.Transaction = Exchange(*end.EncounterResult);
            break;
        }
        case FightType::Debug: {
            trov::services::fighting::diagnostic::DebugResolveFightRequest request;
            // The resolve data is copied into the request, not moved, since the same report may
            // have to be sent again.
            request.set_resolve_state(state);
            *request.mutable_resolve_data() = report->Data;
            const auto reply =
                co_await Root().MustGetManagerOfType<DebugFightingManager>().Debug_ResolveFight(
                    std::move(request), options);
            end = EndOf("debug", reply);
            ReadPostMatch(reply, end);
            break;
        }
        case FightType::Standalone: {
            ResolveStandaloneFightRequest request;
            // A standalone fight has no mission: MissionID carries the tutorial stage and NodeID
            // the encounter.
            request.set_tutorial_stage_i_d(fight.MissionID);
            request.set_standalone_fight_encounter_i_d(fight.NodeID);
            request.set_attempt(fight.Attempt);
            request.set_resolve_state(state);
            *request.mutable_resolve_data() = report->Data;
            const auto reply = co_await _client.ResolveStandaloneFight(std::move(request), options);
            end = EndOf("standalone", reply);
            ReadPostMatch(reply, end);
            break;
        }
    }
    // This is the state that was reported, not one read from the reply.
    end.ResolveState = state;
    co_return end;
}

base::Task<std::optional<FinalizeFightInfo>> FightingManager::FinalizeFight(
    std::string replayJSON, std::string combatLogJSON,
    std::vector<DesyncFrameDumpUpload> desyncFrameDumps, std::string clientCommitSHA,
    std::string lattixCommitSHA) {
    const auto hold = Hold();
    // If the player continues without a reply, the report is dropped. The server may have counted
    // the fight all the same, so fetch the current state.
    if (const auto report = std::exchange(_report, nullptr)) {
        base::FireAndForget(Refresh(Root(), report->Fight), [hold](const std::exception_ptr&) {});
    }
    // Both values are remembered before the upload so that only this fight's state is cleared
    // after it.
    const FightEndPtr end = _waitingForFinalization;
    const FightEndPtr published = _fightEnd.Value();
    std::optional<FinalizeFightInfo> result;
    try {
        // Without a reply from the server there is no fight end, so nothing is uploaded and the
        // result stays empty.
        if (end) {
            result = co_await Upload(end, std::move(replayJSON), std::move(combatLogJSON),
                                     std::move(desyncFrameDumps), std::move(clientCommitSHA),
                                     std::move(lattixCommitSHA));
        }
    } catch (...) {
        // The error goes no further than the log, so the state below is reset and the player can
        // move on even if the upload fails.
        Logger().Logf(platform::LogLevel::Error,
                      "Failed to upload fight end data for fight {0}: {1}", end->FightID,
                      base::MessageOf(std::current_exception()));
    }
    // Another fight may have ended during the upload.
    if (_waitingForFinalization == end) _waitingForFinalization = nullptr;
    if (_fightEnd.Value() == published) _fightEnd.OnNext(nullptr);
    co_return result;
}

base::Task<std::optional<FinalizeFightInfo>> FightingManager::Upload(
    FightEndPtr end, std::string replayJSON, std::string combatLogJSON,
    std::vector<DesyncFrameDumpUpload> dumps, std::string clientCommitSHA,
    std::string lattixCommitSHA) {
    using namespace zek::assets::device::common;
    const Platform platform = platform::PlatformUtils::GetPlatform();
    // Without a fight ID the data couldn't be assigned to a fight. The platforms listed here
    // upload nothing at all.
    if (end->FightID.empty() || platform == PLATFORM_UNSPECIFIED || platform == PLATFORM_WEB ||
        platform == PLATFORM_CLI) {
        co_return std::nullopt;
    }

    UploadForFightEndRequest request;
    request.set_fight_i_d(end->FightID);
    request.set_fight_type(end->FightType);
    request.set_client_commit_s_h_a(std::move(clientCommitSHA));
    request.set_lattix_commit_s_h_a(std::move(lattixCommitSHA));
    // The lambda may capture locals by reference because this coroutine waits until the worker has
    // finished.
    request.set_platform(platform);
    // Packing a replay takes longer than a frame.
    const bool hasContent = co_await base::RunOnWorker([&] {
        using platform::UploadToStorage::JSONContentForUpload;
        // Replay and combat log are packed only if the server asked for them. Desync dumps are
        // packed regardless: with both flags off and one usable dump, the request is still sent.
        if (end->UploadReplay) {
            if (auto content = JSONContentForUpload(std::move(replayJSON))) {
                *request.mutable_replay() = *std::move(content);
            }
        }
        if (end->UploadCombatLog) {
            if (auto content = JSONContentForUpload(std::move(combatLogJSON))) {
                *request.mutable_combat_log() = *std::move(content);
            }
        }
        for (DesyncFrameDumpUpload& dump : dumps) {
            auto content = JSONContentForUpload(std::move(dump.DumpJSON));
            // Checked before the entry is added, so that an unusable dump leaves no blank entry in
            // the request.
            if (!content) continue;
            auto& packed = *request.add_desync_frame_dumps();
            packed.set_actor_i_d(dump.ActorID);
            *packed.mutable_content() = *std::move(content);
        }
        return request.has_replay() || request.has_combat_log() ||
               !request.desync_frame_dumps().empty();
    });
    // If nothing could be packed, the server isn't called.
    if (!hasContent) co_return std::nullopt;

    const auto reply = co_await _client.UploadForFightEnd(std::move(request));
    const auto& uris = reply.desync_frame_dump_uris();
    co_return FinalizeFightInfo{reply.fight_i_d(), end->FightType, {uris.begin(), uris.end()}};
}

}  // namespace modes
