/*
 * Keeps one mission object per id and passes it definitions, encounter overrides and server
 * states. Init subscribes to the assets and to the server's events, which either change a mission
 * directly or request fresh data. Each received state goes through ApplyStateToMission, which
 * drops stale ones, updates the shared last states and the expiry watch, and then publishes. Login
 * fetches what changed while the player was away. A session number lets a login that is still
 * waiting notice that a logout or another player has overtaken it.
 */
#include "missions/state/MissionManager.h"

#include <algorithm>

#include "base/Text.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "missions/assets/missions/common/encounters/overrides.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "missions/services/missions/common/v1/errors.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"
#include "platform/data/AssetManager.h"
#include "zek/services/framework/common/richerror.pb.h"

namespace missions {

using namespace services::missions::game::v1;

namespace {

// Returns copies in key order, so the result is independent of later changes to the map.
template <class Map>
auto ValuesOf(const Map& map) {
    std::vector<typename Map::mapped_type> values;
    for (const auto& [key, value] : map) values.push_back(value);
    return values;
}

}  // namespace

MissionOutOfSyncException::MissionOutOfSyncException(const MissionOutOfSyncError& details,
                                                     const std::string& message)
    : CustomException(message), MissionID(details.mission_i_d()) {}

MissionManager::MissionManager(platform::Root& root)
    : Manager(root, "missions"),
      MissionKinds(root),
      _client{root.CallInvoker()},
      _lastStates(std::make_shared<MissionsTemplateSourceProvider::LastStates>()),
      _missionEnds(root,
                   [this](const Ids& ids) {
                       // The mission expires locally at once. The server is asked afterwards, and
                       // its reply brings the state that counts.
                       for (const auto& id : ids) GetMissionWithState(id).OnExpired();
                       RunBackgroundRefresh(RefreshMissions(ids),
                                            "mission expiry refresh: " + base::Join(ids, ", "));
                   }),
      _activationEnds(root, [this](const Ids& ids) { OnActivationsEnded(ids); }) {}

// Removes the prefix once and only at the start: "mission/m" becomes "m", while "m" and
// "my/mission/m" stay as they are.
std::string MissionManager::NormalizeMissionID(const std::string& missionID) {
    const std::string_view prefix = MissionAssetPrefix;
    return missionID.starts_with(prefix) ? missionID.substr(prefix.size()) : missionID;
}

void MissionManager::Init() {
    Root().RegisterException<MissionOutOfSyncException::MissionOutOfSyncError>(
        [](const auto& status, const auto& details) {
            return MissionOutOfSyncException(details, status.message());
        });

    _missionAssets.emplace(*this);
    _overrideAssets.emplace(*this);
    _difficultyAssets.emplace(*this);
    _subs.Add(_missionAssets->Subscribe([this](const auto& ids) { OnAssetIds(ids); }));
    _subs.Add(
        _overrideAssets->AllValues().Subscribe([this](const auto& all) { OnOverrides(all); }));
    _subs.Add(
        _difficultyAssets->AllValues().Subscribe([this](const auto& all) { OnDifficulties(all); }));

    auto& buffs = Root().MustGetManagerOfType<platform::BuffsManager>();
    // The provider shares _lastStates with this manager, so templates see each state that
    // ApplyStateToMission stores there.
    buffs.TryRegisterTemplateSourceProvider(
        MissionsTemplateSourceProvider::PROVIDER_TYPE,
        std::make_shared<MissionsTemplateSourceProvider>(_lastStates));
    // This manager is optional. Without it _buffsPresentation stays empty, which Shut has to check
    // for.
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        _buffsPresentation.emplace(buffs, presentation->MissingPresentationEntry);
        presentation->RegisterBrokeragePresentationProvider(MissionActivateBuffsBrokerType,
                                                            *_buffsPresentation);
        presentation->RegisterBrokeragePresentationProvider(MissionCompleteBrokerType, *this);
    }

    _feed.Follow<MissionForceAbandonedEvent>([this](const MissionForceAbandonedEvent& event) {
        GetMissionWithState(event.mission_id()).OnForceAbandoned(event.reason());
    });
    // The content of the event isn't used; the whole list of activations is requested again.
    _feed.Follow<MissionActivationChange>([this](const auto&) {
        RunBackgroundRefresh(RefreshMissionActivations(),
                             "mission activation notification refresh");
    });
    _feed.Follow<MissionProgressEvent>([this](const MissionProgressEvent& event) {
        // Without an id there is no mission to request.
        if (event.mission_id().empty()) return;
        RunBackgroundRefresh(RefreshMissions({NormalizeMissionID(event.mission_id())}),
                             "mission progress notification refresh: " + event.mission_id());
    });
}

base::Task<> MissionManager::Shut() {
    const auto end = OnLogout();
    _subs.Clear();
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        if (_buffsPresentation) {
            presentation->UnregisterBrokeragePresentationProvider(*_buffsPresentation);
        }
        presentation->UnregisterBrokeragePresentationProvider(*this);
    }
    if (auto* const buffs = Root().GetManagerOfType<platform::BuffsManager>()) {
        buffs->TryUnregisterTemplateSourceProvider(MissionsTemplateSourceProvider::PROVIDER_TYPE);
    }
    co_return;
}

base::Task<> MissionManager::OnLogin() {
    const auto hold = Hold();
    const auto* const login = Root().GetManagerOfType<platform::ILocalEntityProvider>();
    std::string player = login ? login->LocalEntityID() : "";
    // The same player keeps the known states after logging in again, so only a change of player
    // clears them.
    if (player != _player) ForgetStates();
    _player = std::move(player);
    // OnLogout cleared the watch, so the missions that were kept need their end times set again.
    for (const auto& [id, mission] : _missions) _missionEnds.Set(id, mission->ExpiresAt());

    // Must be read after ForgetStates, which changes the number. An earlier copy would differ from
    // _session after a change of player, and the login would stop at the first check below.
    const int session = _session;
    co_await _feed.Fetch(
        _client.GetActiveMissionStates({}).Response(), [this](const MissionStatesResponse& active) {
            ApplyStates(active);
            // All other started missions have ended while the player was offline.
            Ids ended = StartedMissions();
            // Example: a and b were started and the reply contains b and c. ApplyStates has
            // already updated b and c, so removing the ids in the reply leaves a, whose final
            // state is still unknown here.
            for (const MissionState& state : active.mission_states()) {
                std::erase(ended, state.mission_i_d());
            }
            if (ended.empty()) return;
            // Runs in the background so that the login doesn't wait for it.
            RunBackgroundRefresh(RefreshMissions(std::move(ended)),
                                 "refreshing the missions that ended before the login");
        });
    // A logout or another login may have happened during the wait. Going on would request data for
    // a session that is over.
    if (session != _session) co_return;
    co_await RefreshMissionActivations();
    // Checked again after the second wait: otherwise the subscription would start after OnLogout
    // had already ended it.
    if (session == _session) FollowBuffs();
}

// Ends everything that runs on its own but keeps the mission states, which OnLogin reuses if the
// same player returns. The new session number stops a login that is still waiting.
base::Task<> MissionManager::OnLogout() {
    ++_session;
    _feed.End();
    _buffs.End();
    _missionEnds.Clear();
    _activationEnds.Clear();
    co_return;
}

void MissionManager::ForgetStates() {
    ++_session;
    _lastStates->Clear();
    _missionEnds.Clear();
    _activationEnds.Clear();
    // Subscribers may request new ids and so add to _missions. The copy keeps both loops on the
    // same missions.
    const auto missions = _missions;
    // Clears every mission before the first is published, so a subscriber to one mission can't
    // find the previous player's state in another.
    for (const auto& [id, mission] : missions) mission->ForgetState();
    _activations.OnNext({});
    for (const auto& [id, mission] : missions) mission->Publish();
}

// Uses the id exactly as given, so "mission/m" and "m" would get separate objects; GetMission
// removes the prefix first. The map is mutable because even a const lookup may create the object.
MissionWithState& MissionManager::GetMissionWithState(const std::string& id) const {
    // Inserts a null pointer for an unknown id, which is filled below. The reference stays valid
    // if more missions are added, since std::map doesn't move its elements.
    auto& mission = _missions[id];
    if (!mission) {
        auto* const assets = Root().GetManagerOfType<platform::AssetManager>();
        mission = std::make_shared<MissionWithState>(
            id, *this, assets ? assets->Weak() : std::weak_ptr<platform::AssetManager>());
    }
    return *mission;
}

MissionPtr MissionManager::GetMission(const std::string& missionID) const {
    return GetMissionWithState(NormalizeMissionID(missionID)).shared_from_this();
}

// The result has one element per id in the same order; a repeated id yields the same object again.
MissionManager::MissionList MissionManager::GetMissions(const Ids& missionIDs) const {
    MissionList missions;
    for (const auto& id : missionIDs) missions.push_back(GetMission(id));
    return missions;
}

MissionManager::Ids MissionManager::StartedMissions() const {
    Ids started;
    for (const auto& [id, mission] : _missions) {
        if (mission->IsStarted()) started.push_back(id);
    }
    return started;
}

void MissionManager::OnAssetIds(const std::vector<platform::AssetId>& ids) {
    for (const auto& id : ids) {
        GetMissionWithState(base::ReplaceAll(id.Id(), MissionAssetPrefix, "")).OnAssetID(id);
    }
    const auto missions = ValuesOf(_missions);
    // Published once, after all ids have been passed on, and with every known mission rather than
    // only the changed ones.
    _published.OnNext({missions.begin(), missions.end()});
}

void MissionManager::OnOverrides(const std::vector<EncountersOverridePtr>& overrides) {
    // Adds or replaces by id. Overrides that are absent from the new list stay known.
    for (const auto& each : overrides) _overridesById[each->i_d()] = each;
    const auto missions = _missions;
    for (const auto& [id, mission] : missions) {
        // Without a state there is no override id to look up. ApplyStateToMission does the lookup
        // when the first state arrives.
        if (const auto& state = mission->LastState()) mission->OnOverrides(OverrideOf(*state));
    }
    // A separate pass, so that all missions have their new overrides before any subscriber runs.
    for (const auto& [id, mission] : missions) mission->Publish();
}

// Returns null if the state names no override or one that hasn't loaded yet. In the latter case
// OnOverrides passes it on later.
EncountersOverridePtr MissionManager::OverrideOf(const MissionState& state) const {
    const auto found = _overridesById.find(state.encounter_overrides_i_d());
    return found == _overridesById.end() ? nullptr : found->second;
}

void MissionManager::OnDifficulties(const DifficultyList& difficulties) {
    for (const auto& each : difficulties) _difficultiesById[each->i_d()] = each;
    DifficultyList sorted = ValuesOf(_difficultiesById);
    // Sorts by order, then by id, so that equal orders have a fixed sequence: (1, b), (1, a), (0,
    // z) becomes z, a, b. The views point into the definitions, which the list keeps alive.
    std::ranges::sort(sorted, {}, [](const auto& each) {
        return std::pair(each->sort_order(), std::string_view(each->i_d()));
    });
    _difficulties.OnNext(std::move(sorted));
}

MissionManager::Difficulty MissionManager::GetDifficulty(const std::string& id) const {
    const auto found = _difficultiesById.find(id);
    // An empty id means no difficulty, even if a definition has an empty id.
    return found == _difficultiesById.end() || id.empty() ? nullptr : found->second;
}

void MissionManager::ApplyStateToMission(const MissionState& state) {
    const std::string& id = state.mission_i_d();
    MissionWithState& mission = GetMissionWithState(id);
    // Read before OnState, which may change the progress; the comparison at the end needs the old
    // value.
    const ProgressState before = mission.ProgressState();
    // If the state of time 2 was applied and that of time 1 arrives late, the late one ends here:
    // no watch is changed and nothing is published.
    if (!mission.OnState(std::make_shared<const MissionState>(state), OverrideOf(state))) {
        Logger().Logf(platform::LogLevel::Debug,
                      "dropped stale mission state for {0}: generated at {1:o}, already applied "
                      "{2:o}",
                      id, base::ToUtcTime(state.generated_at()), *mission.LastStateGeneratedAt());
        return;
    }
    // The last states and the end time are updated before publishing, so subscribers that resolve
    // buffs already find the new state.
    _lastStates->Set(id, mission.LastState());
    _missionEnds.Set(id, mission.ExpiresAt());
    mission.Publish();
    if (mission.ProgressState() != before) _progress.OnNext({mission.shared_from_this(), before});
}

void MissionManager::ApplyStates(const MissionStatesResponse& reply) {
    for (const MissionState& state : reply.mission_states()) ApplyStateToMission(state);
}

base::Task<std::optional<economy::PresentationEntries>> MissionManager::TryGetPresentationEntry(
    economy::BrokerageEntryPtr entry, double) {
    // Nothing is returned for other types, which differs from the result below: an entry with an
    // empty name and no quantity.
    if (entry->Type() != MissionCompleteBrokerType) co_return std::nullopt;
    // Lists leave out an entry that has nothing to show.
    co_return economy::PresentationEntries{
        std::make_shared<economy::StandardPresentationEntry>(std::move(entry), "", 0)};
}

}  // namespace missions
