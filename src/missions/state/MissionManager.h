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

/// Thrown if the server rejects a step because the client's state of the mission is outdated.
class MissionOutOfSyncException : public platform::CustomException {
public:
    using Base = platform::CustomException;
    using MissionOutOfSyncError = services::missions::common::v1::MissionOutOfSyncError;

    MissionOutOfSyncException(const MissionOutOfSyncError& details, const std::string& message);

    std::string MissionID;  ///< the mission to refresh
};

/// The player's missions. The server decides the outcome of every step, and each reply contains the
/// mission's new state. The manager requests the state when a mission changes without an action of
/// the player. Main thread.
///
/// Ids may begin with "mission/", unless noted otherwise.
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
    /// Used only during the call; null if there is none.
    using Payload = const google::protobuf::Message*;

    static constexpr const char* MissionCompleteBrokerType = "mission-complete";
    static constexpr const char* MissionActivateBuffsBrokerType = "mab";
    static constexpr const char* MissionActivationBrokerType = "mact";
    static constexpr const char* MissionAssetPrefix = "mission/";
    /// Removes a leading "mission/" from the id.
    static std::string NormalizeMissionID(const std::string& missionID);

    explicit MissionManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    /// Clears the states of the missions if another player has logged in.
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Never null: creates a mission object for any id that it doesn't know yet.
    MissionPtr GetMission(const std::string& missionID) const;
    MissionList GetMissions(const Ids& missionIDs) const;
    /// The missions that are or were in the config data, and others that were requested before its
    /// last change.
    MissionList Missions() const { return _published.Value(); }
    base::Observable<MissionList> MissionsAsObservable() const { return _published; }

    /// A mission whose new state has a different progress, and its previous progress.
    using ProgressChange = std::pair<MissionPtr, ProgressState>;
    base::Observable<ProgressChange> ProgressChangedAsObservable() const { return _progress; }

    /// Sorted by their configured order.
    DifficultyList Difficulties() const { return _difficulties.Value(); }
    base::Observable<DifficultyList> DifficultiesAsObservable() const { return _difficulties; }
    /// Null if there is none.
    Difficulty GetDifficulty(const std::string& id) const;

    /// The missions that are open to the player for a limited time.
    ActivationList MissionActivations() const { return _activations.Value(); }
    base::Observable<ActivationList> MissionActivationsAsObservable() const { return _activations; }

    // Requests to the server.
    base::Task<MissionPtr> RefreshMission(std::string missionID);
    /// Sends the ids unchanged.
    base::Task<> RefreshMissions(Ids missionIDs);
    base::Task<> RefreshMissionActivations();
    /// Applies a state that was received in the reply to another feature's request.
    void ApplyStateToMission(const MissionState& state);

    // Actions of the player. The tasks complete after the mission has received its new state. If
    // they fail, the mission is unchanged.
    base::Task<MissionStatesResponse> StartMission(const std::string& missionID,
                                                   Payload data = nullptr);
    base::Task<MissionStatesResponse> AbandonMission(const std::string& missionID);
    // The functions below send ids unchanged.
    base::Task<CompleteMissionResponse> CompleteMission(const std::string& missionID,
                                                        bool claimRewards);
    base::Task<EncounterOpResponse> MoveToNode(const std::string& missionID,
                                               const std::string& nodeID);
    /// Returns nothing, without a request, if there is no object for the mission yet.
    base::Task<std::optional<EncounterOpResponse>> MoveToAndStartEncounter(
        const std::string& missionID, const std::string& nodeID, Payload data = nullptr);
    base::Task<EncounterOpResponse> StartEncounter(const std::string& missionID,
                                                   const std::string& encounterID,
                                                   Payload data = nullptr);
    base::Task<EncounterOpResponse> ResolveEncounter(const std::string& missionID,
                                                     const std::string& encounterID,
                                                     ResolveState state, Payload data = nullptr,
                                                     platform::CallOptions options = {});

    // Evaluate requirements, without any other effect.
    base::Task<MissionRequirementEvaluationResponse> EvaluateMissionRequirement(
        services::missions::game::v1::MissionRequirementEvaluationRequest request);
    base::Task<MissionsRequirementsEvaluationResponse> EvaluateMissionsRequirements(
        services::missions::game::v1::MissionsRequirementsEvaluationRequest request);

    /// Returns what the player has ever completed in these missions, by mission id. An empty list
    /// stands for all missions.
    base::Task<std::map<std::string, MissionCompletionHistorical>>
    GetMissionCompletionHistoricalData(Ids missionIDs = {});

    // The nodes where the player can continue: the current node or, if it is completed, the nodes
    // after it.
    static MapWithState::NodeList GetNextIncompleteNodes(const NodePtr& from, const MapPtr& map);
    /// Emits each time the player moves to another node. The mission must have a map.
    static base::Observable<MapWithState::NodeList> ObserveNextIncompleteNodes(
        const MissionPtr& mission);

    // The buffs that currently apply. If there is an error, the preview is empty.
    using BuffsPreview = std::pair<EncounterBuffsPreview, std::exception_ptr>;
    BuffsPreview GetBuffPreviewForMission(const MissionWithState& mission) const;
    /// Returns the buffs of the node's encounter. Without a node, returns those that apply to all
    /// encounters.
    BuffsPreview GetBuffPreviewForEncounter(const MissionWithState& mission,
                                            const NodePtr& encounterNode) const;
    /// Returns the context for templates whose values depend on the mission.
    platform::BuffTemplateResolutionContext GetBuffTemplateResolutionContextForMission(
        const MissionWithState& mission) const;

    /// Whether the player may start missions whose requirements aren't met. The game sets this.
    base::Observable<bool> RequirementsOverrideAsObservable() const {
        return _requirementsOverride;
    }
    void SetRequirementsOverride(bool isOn) { _requirementsOverride.SetValue(isOn); }

    // For developers. Without `expiresIn`, the mission stays open.
    base::Task<economy::ExchangeResultPtr> Debug_ActivateMission(
        std::string missionID, std::optional<base::Ticks> expiresIn = {});
    base::Task<economy::ExchangeResultPtr> Debug_DeactivateMission(std::string missionID);
    /// Grants or revokes the entitlement to ignore requirements. Does nothing if the player's state
    /// already matches.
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
    /// Runs the task in the background. Errors are only logged.
    void RunBackgroundRefresh(base::Task<> refresh, std::string operationName);
    void RescheduleLocalNotifications();
    base::Task<> FetchActivations(int request);
    void OnActivationsEnded(const Ids& missionIDs);

    /// Returns the buffs that the server has activated on the mission.
    platform::ActiveBuffs::Buffs ActiveBuffsOn(const MissionWithState& mission) const;
    /// Adds the resolved buffs to `instances`. Returns null on success, or the error.
    std::exception_ptr Resolve(platform::BuffTemplateResolutionContext& context,
                               const MissionBuffs& buffs,
                               std::vector<MissionBuffInstance>& instances) const;

    const services::missions::game::v1::MissionServiceClient _client;
    mutable std::map<std::string, std::shared_ptr<MissionWithState>> _missions;
    const base::BehaviorSubject<MissionList> _published;
    const base::Subject<ProgressChange> _progress;
    /// Shared with the buff templates, which are resolved on any thread.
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
    // The numbers of requests, in the order in which they were sent. A reply is dropped if a later
    // request was answered first; its caller then waits for the latest request.
    base::Task<> _activationsRefresh;
    int _lastActivationsRequest = 0;
    int _answeredActivationsRequest = 0;
    int _publishedActivationsRequest = 0;

    std::string _player;  ///< the player to whom the states belong
    int _session = 0;     ///< changes with each logout, and when another player logs in
    platform::EndsWatch _missionEnds;
    platform::EndsWatch _activationEnds;
    platform::PlayerFeed _feed{*this};
    base::Subscription _buffs;
    base::DisposableCollection _subs;
};

}  // namespace missions
