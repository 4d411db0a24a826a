#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokerageBuffs.h"
#include "economy/brokerage/ExchangeResult.h"
#include "missions/services/missions/common/v1/errors.fwd.h"
#include "missions/services/missions/game/v1/mission.client.h"
#include "missions/state/BuffPreviews.h"
#include "missions/state/MissionKinds.h"
#include "missions/state/MissionWithState.h"
#include "platform/core/EndsWatch.h"
#include "platform/core/Errors.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"

namespace missions {

/// The server refused a step because the client knows an older state of the mission than it does.
class MissionOutOfSyncException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    using MissionOutOfSyncError = services::missions::common::v1::MissionOutOfSyncError;

    MissionOutOfSyncException(const MissionOutOfSyncError& details, const std::string& message);

    std::string MissionID;  ///< to be refreshed
};

/// The player's missions. Only the server decides what comes of a step: each reply has the
/// mission's new state, and where something happens without the player, the manager asks for it.
/// Main thread.
///
/// Ids may begin with "mission/" wherever nothing else is said.
class MissionManager : public platform::Manager,
                       public platform::LoginCallbacks,
                       public economy::IBrokeragePresentationProvider,
                       public MissionKinds {
public:
    using Ids = std::vector<std::string>;
    using MissionList = std::vector<MissionPtr>;
    using Difficulty = std::shared_ptr<const assets::missions::common::MissionDifficulty>;
    using DifficultyList = std::vector<Difficulty>;
    using MissionActivation = services::missions::game::v1::MissionActivation;
    using ActivationList = std::vector<std::shared_ptr<const MissionActivation>>;
    using MissionStatesResponse = services::missions::game::v1::MissionStatesResponse;
    using EncounterOpResponse = services::missions::game::v1::EncounterOpResponse;
    using CompleteMissionResponse = services::missions::game::v1::CompleteMissionResponse;
    using MissionCompletionHistorical = services::missions::game::v1::MissionCompletionHistorical;
    using MissionRequirementEvaluationResponse =
        services::missions::game::v1::MissionRequirementEvaluationResponse;
    using MissionsRequirementsEvaluationResponse =
        services::missions::game::v1::MissionsRequirementsEvaluationResponse;
    using ResolveState = services::missions::common::v1::ResolveState;
    using Payload = const google::protobuf::Message*;  ///< borrowed for the call; null for none

    static constexpr const char* MissionCompleteBrokerType = "mission-complete";
    static constexpr const char* MissionActivateBuffsBrokerType = "mab";
    static constexpr const char* MissionActivationBrokerType = "mact";
    static constexpr const char* MissionAssetPrefix = "mission/";
    /// The id without one "mission/" at its beginning.
    static std::string NormalizeMissionID(const std::string& missionID);

    explicit MissionManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    /// What is known of another player's missions is forgotten.
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Never null: there is a mission for every id that anybody has mentioned.
    MissionPtr GetMission(const std::string& missionID) const;
    MissionList GetMissions(const Ids& missionIDs) const;
    /// The missions that the config data has had, and others mentioned before its last change.
    MissionList Missions() const { return _published.Value(); }
    base::Observable<MissionList> MissionsAsObservable() const { return _published; }

    /// A mission whose state has another progress than the one before, which is the second.
    using ProgressChange = std::pair<MissionPtr, ProgressState>;
    base::Observable<ProgressChange> ProgressChangedAsObservable() const { return _progress; }

    /// The difficulties by their order.
    DifficultyList Difficulties() const { return _difficulties.Value(); }
    base::Observable<DifficultyList> DifficultiesAsObservable() const { return _difficulties; }
    /// Null if there is none.
    Difficulty GetDifficulty(const std::string& id) const;

    /// The missions that are open to the player for some time.
    ActivationList MissionActivations() const { return _activations.Value(); }
    base::Observable<ActivationList> MissionActivationsAsObservable() const { return _activations; }

    // Ask the server.
    base::Task<MissionPtr> RefreshMission(std::string missionID);
    /// The ids are sent as they are.
    base::Task<> RefreshMissions(Ids missionIDs);
    base::Task<> RefreshMissionActivations();
    /// Takes a state that the reply to some other feature's call has brought.
    void ApplyStateToMission(const MissionState& state);

    // Steps of the player. They end once the mission has its new state, and fail without a change.
    base::Task<MissionStatesResponse> StartMission(const std::string& missionID,
                                                   Payload data = nullptr);
    base::Task<MissionStatesResponse> AbandonMission(const std::string& missionID);
    // From here on, ids are sent as they are.
    base::Task<CompleteMissionResponse> CompleteMission(const std::string& missionID,
                                                        bool claimRewards);
    base::Task<EncounterOpResponse> MoveToNode(const std::string& missionID,
                                               const std::string& nodeID);
    /// None, and nothing is sent, for a mission that nobody has mentioned yet.
    base::Task<std::optional<EncounterOpResponse>> MoveToAndStartEncounter(
        const std::string& missionID, const std::string& nodeID, Payload data = nullptr);
    base::Task<EncounterOpResponse> StartEncounter(const std::string& missionID,
                                                   const std::string& encounterID,
                                                   Payload data = nullptr);
    base::Task<EncounterOpResponse> ResolveEncounter(const std::string& missionID,
                                                     const std::string& encounterID,
                                                     ResolveState state, Payload data = nullptr,
                                                     platform::CallOptions options = {});

    // Whether requirements hold; nothing else comes of it.
    base::Task<MissionRequirementEvaluationResponse> EvaluateMissionRequirement(
        services::missions::game::v1::MissionRequirementEvaluationRequest request);
    base::Task<MissionsRequirementsEvaluationResponse> EvaluateMissionsRequirements(
        services::missions::game::v1::MissionsRequirementsEvaluationRequest request);

    /// What the player has ever completed in these missions, or in all, by their ids.
    base::Task<std::map<std::string, MissionCompletionHistorical>>
    GetMissionCompletionHistoricalData(Ids missionIDs = {});

    // What the player may go on with: the node where he stands, or those that follow it.
    static MapWithState::NodeList GetNextIncompleteNodes(const NodePtr& from, const MapPtr& map);
    /// Whenever he stands somewhere else. The mission must have a map.
    static base::Observable<MapWithState::NodeList> ObserveNextIncompleteNodes(
        const MissionPtr& mission);

    // The buffs that hold there now. With an error the preview is empty.
    using BuffsPreview = std::pair<EncounterBuffsPreview, std::exception_ptr>;
    BuffsPreview GetBuffPreviewForMission(const MissionWithState& mission) const;
    /// The buffs of an encounter; without a node, those that hold in all.
    BuffsPreview GetBuffPreviewForEncounter(const MissionWithState& mission,
                                            const NodePtr& encounterNode) const;
    /// For templates whose values depend on the mission.
    platform::BuffTemplateResolutionContext GetBuffTemplateResolutionContextForMission(
        const MissionWithState& mission) const;

    /// Whether the player may begin missions whose requirements don't hold. The game tells it.
    base::Observable<bool> RequirementsOverrideAsObservable() const {
        return _requirementsOverride;
    }
    void SetRequirementsOverride(bool isOn) { _requirementsOverride.SetValue(isOn); }

    // For developers; without an end the mission stays open.
    base::Task<economy::ExchangeResultPtr> Debug_ActivateMission(
        std::string missionID, std::optional<base::Ticks> expiresIn = {});
    base::Task<economy::ExchangeResultPtr> Debug_DeactivateMission(std::string missionID);
    /// Gives the player the entitlement to that, or takes it. Nothing if it is so already.
    base::Task<> Debug_SetRequirementOverrideAsync(bool overrideEnabled);

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

private:
    using EncountersOverride = assets::missions::common::encounters::EncountersOverride;
    using MissionBuffs = google::protobuf::RepeatedPtrField<assets::missions::common::MissionBuff>;

    MissionWithState& GetMissionWithState(const std::string& id) const;
    Ids StartedMissions() const;
    void OnAssetIds(const std::vector<platform::AssetId>& ids);
    void OnOverrides(const std::vector<EncountersOverridePtr>& overrides);
    void OnDifficulties(const DifficultyList& difficulties);
    EncountersOverridePtr OverrideOf(const MissionState& state) const;
    void ForgetStates();
    void FollowBuffs();

    template <class Reply>
    base::Task<Reply> ExecuteAndApplyState(base::Task<Reply> call, bool reschedule = false);
    void ApplyStates(const MissionStatesResponse& reply);
    /// Lets it run; a failure is only logged.
    void RunBackgroundRefresh(base::Task<> refresh, std::string operationName);
    void RescheduleLocalNotifications();
    base::Task<> FetchActivations(int request);
    void OnActivationsEnded(const Ids& missionIDs);

    /// The buffs that the server has activated on the mission.
    platform::ActiveBuffs::Buffs ActiveBuffsOn(const MissionWithState& mission) const;
    /// Adds to `instances` and returns null, or the error.
    std::exception_ptr Resolve(platform::BuffTemplateResolutionContext& context,
                               const MissionBuffs& buffs,
                               std::vector<MissionBuffInstance>& instances) const;

    const services::missions::game::v1::MissionServiceClient _client;
    mutable std::map<std::string, std::shared_ptr<MissionWithState>> _missions;
    const base::BehaviorSubject<MissionList> _published;
    const base::Subject<ProgressChange> _progress;
    /// For buffs, which are resolved on any thread.
    const std::shared_ptr<MissionsTemplateSourceProvider::LastStates> _lastStates;

    std::map<std::string, Difficulty> _difficultiesById;
    const base::BehaviorSubject<DifficultyList> _difficulties;
    std::map<std::string, EncountersOverridePtr> _overridesById;
    std::optional<platform::TypedAssetBehaviorSubject<missions::Mission>> _missionAssets;
    std::optional<platform::TypedAssetBehaviorSubject<EncountersOverride>> _overrideAssets;
    std::optional<platform::TypedAssetBehaviorSubject<assets::missions::common::MissionDifficulty>>
        _difficultyAssets;
    std::optional<economy::ActiveBuffsPresentation> _buffsPresentation;

    const base::BehaviorSubject<bool> _requirementsOverride;
    const base::BehaviorSubject<ActivationList> _activations;
    // Requests in their order. What comes after the answer to a later one is dropped; whoever has
    // asked for it waits for the latest.
    base::Task<> _activationsRefresh;
    int _lastActivationsRequest = 0;
    int _answeredActivationsRequest = 0;
    int _publishedActivationsRequest = 0;

    std::string _player;  ///< whose missions these are
    int _session = 0;     ///< another number after each logout and for another player
    platform::EndsWatch _missionEnds;
    platform::EndsWatch _activationEnds;
    platform::PlayerFeed _feed{*this};
    base::Subscription _buffs;
    base::DisposableCollection _subs;
};

}  // namespace missions
