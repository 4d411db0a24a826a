/*
 * Fetches mission states and activations and applies the replies, both for callers that wait and
 * for refreshes set off by ended activations or buff changes, which run detached and log their
 * errors. Replies can come late: the session number, captured before a request, keeps out those of
 * an earlier session, and numbered activation requests keep an overtaken reply from replacing a
 * newer list. The debug methods give or take items of the player, and those for activations fetch
 * the list again before they finish.
 */
#include <set>

#include "base/Operators.h"
#include "base/Text.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"

/// Keeps missions up to date when they change without an action of the player.
namespace missions {

using namespace services::missions::game::v1;
using namespace std::chrono_literals;

void MissionManager::RunBackgroundRefresh(base::Task<> refresh, std::string operationName) {
    base::FireAndForget(std::move(refresh), [hold = Hold(), this,
                                             operationName](const std::exception_ptr& error) {
        auto level = platform::LogLevel::Warn;
        // Rethrowing is how the type is found: a cancelled call is logged at debug level, other
        // errors as warnings. The empty catch keeps those from escaping the handler.
        try {
            std::rethrow_exception(error);
        } catch (const platform::RpcException& rpc) {
            if (rpc.Code() == grpc::CANCELLED) level = platform::LogLevel::Debug;
        } catch (...) {
        }
        Logger().Logf(level, "mission background refresh failed ({0}): {1}", operationName, error);
    });
}

base::Task<> MissionManager::RefreshMissions(Ids missionIDs) {
    const auto hold = Hold();
    const int session = _session;
    MissionStatesRequest request;
    request.mutable_mission_i_ds()->Assign(missionIDs.begin(), missionIDs.end());
    const auto reply = co_await _client.GetMissionStates(std::move(request));
    // A reply from an earlier session is dropped without an error, so a caller can't take
    // completion as proof of new data. A failed call throws to the caller before anything is
    // applied.
    if (session == _session) ApplyStates(reply);
}

base::Task<MissionPtr> MissionManager::RefreshMission(std::string missionID) {
    const auto hold = Hold();
    missionID = NormalizeMissionID(missionID);
    co_await RefreshMissions({missionID});
    co_return GetMission(missionID);
}

base::Task<> MissionManager::RefreshMissionActivations() {
    // The newest task is stored so that an overtaken request can wait for it.
    _activationsRefresh = FetchActivations(++_lastActivationsRequest);
    return _activationsRefresh;
}

base::Task<> MissionManager::FetchActivations(int request) {
    const auto hold = Hold();
    const int session = _session;
    const auto reply = co_await _client.GetMissionActivations(MissionActivationsRequest());
    if (session != _session) co_return;
    // If reply 2 comes before reply 1, request 1 ignores its own and finishes together with the
    // newest one. It can't wait for itself, since a higher number has already been answered.
    if (request < _answeredActivationsRequest) co_return co_await _activationsRefresh;
    _answeredActivationsRequest = request;

    const auto all = std::make_shared<const MissionActivationsResponse>(reply);
    ActivationList activations;
    std::map<std::string, std::optional<base::UtcTime>> ends;
    // Missions listed so far start without an end, so one that is missing from the reply gets its
    // old end cleared below.
    for (const auto& known : _activations.Value()) ends[NormalizeMissionID(known->mission_i_d())];
    Ids ids;
    std::set<std::string> seen;
    for (const MissionActivation& activation : all->mission_activations()) {
        // Points into the shared reply and keeps it alive, so the message is not copied.
        activations.emplace_back(all, &activation);
        const std::string& id = activation.mission_i_d();
        // An activation without an id is published but not refreshed. Among equal ids the first
        // one sets the end.
        if (id.empty() || !seen.insert(id).second) continue;
        ids.push_back(id);
        auto& end = ends[NormalizeMissionID(id)];
        end.reset();
        if (activation.has_expires_at()) end = base::ToUtcTime(activation.expires_at());
    }
    for (const auto& [id, end] : ends) _activationEnds.Set(id, end);
    // Comes before publishing, so that observers of the activations find the missions refreshed.
    // If it throws, the list is not published.
    if (!ids.empty()) co_await RefreshMissions(std::move(ids));
    // A newer request may have published during the wait: once 2 is out, 1 > 2 fails and the older
    // list is dropped.
    if (session == _session && request > _publishedActivationsRequest) {
        _publishedActivationsRequest = request;
        _activations.OnNext(std::move(activations));
    }
}

// The inner coroutine takes the manager and the ids as parameters instead of captures, because it
// can still be running when the lambda and missionIDs are gone.
void MissionManager::OnActivationsEnded(const Ids& missionIDs) {
    // Missions that have ended are no longer among the activations, so refresh them separately.
    const auto refresh = [](MissionManager& self, Ids ids) -> base::Task<> {
        const auto hold = self.Hold();
        co_await self.RefreshMissionActivations();
        co_await self.RefreshMissions(std::move(ids));
    };
    RunBackgroundRefresh(refresh(*this, missionIDs),
                         "mission activation expiry: " + base::Join(missionIDs, ", "));
}

/// Refreshes the started missions when the player's buffs change, since gates can depend on these.
void MissionManager::FollowBuffs() {
    using BuffsPtr = platform::BuffsManager::ActiveBuffsPtr;
    const auto buffs =
        Root().MustGetManagerOfType<platform::BuffsManager>().ActiveBuffsAsObservable();
    const auto now = [](const auto&) { return base::Unit(); };
    // Skip(1) leaves out the list that is current on subscribing. SelectSwitch follows starts and
    // expiries within the latest list and lets go of the previous one.
    _buffs = base::Merge(buffs.Skip(1).Select(now),
                         buffs.WhereNotNull().SelectSwitch([now](const BuffsPtr& active) {
                             return base::Merge(active->BuffExpiredObservable(),
                                                active->BuffStartedObservable())
                                 .Select(now);
                         }))
                 .Debounce(50ms)
                 .Subscribe([this] {
                     // Asked for when the wait is over, so missions started or ended in the
                     // meantime are treated correctly.
                     Ids started = StartedMissions();
                     if (started.empty()) return;
                     RunBackgroundRefresh(RefreshMissions(std::move(started)),
                                          "active buff gate refresh");
                 });
}

// Gives the activation as an item, with expires_in as an extra if it is to end. Gives null when
// there is no debug brokerage manager.
base::Task<economy::ExchangeResultPtr> MissionManager::Debug_ActivateMission(
    std::string missionID, std::optional<base::Ticks> expiresIn) {
    const auto hold = Hold();
    auto* const brokerage = Root().GetManagerOfType<economy::DebugBrokerageManager>();
    if (!brokerage) co_return nullptr;
    auto entry = zek::assets::brokerage::common::NewBrokerageEntry(
        MissionActivationBrokerType, NormalizeMissionID(missionID), 1);
    if (expiresIn) {
        auto& extra = *entry.add_extras();
        extra.set_key("expires_in");
        extra.mutable_value()->set_string_value(base::ToDurationString(*expiresIn));
    }
    auto result = co_await brokerage->DEBUG_GiveMeItems({std::move(entry)});
    co_await RefreshMissionActivations();
    co_return result;
}

base::Task<economy::ExchangeResultPtr> MissionManager::Debug_DeactivateMission(
    std::string missionID) {
    const auto hold = Hold();
    auto* const brokerage = Root().GetManagerOfType<economy::DebugBrokerageManager>();
    if (!brokerage) co_return nullptr;
    auto result = co_await brokerage->DEBUG_TakeItemsFromMe(
        {zek::assets::brokerage::common::NewBrokerageEntry(MissionActivationBrokerType,
                                                           NormalizeMissionID(missionID), 1)});
    co_await RefreshMissionActivations();
    co_return result;
}

base::Task<> MissionManager::Debug_SetRequirementOverrideAsync(bool overrideEnabled) {
    // Giving or taking the item is skipped when the override already has the wanted value. The
    // method does not set _requirementsOverride itself.
    if (_requirementsOverride.Value() == overrideEnabled) co_return;
    auto entry = zek::assets::brokerage::common::NewBrokerageEntry(
        "ent", "missions-requirements-override", 1);
    if (overrideEnabled) {
        co_await economy::DebugGive(Root(), std::move(entry));
    } else {
        co_await economy::DebugTake(Root(), std::move(entry));
    }
}

}  // namespace missions
