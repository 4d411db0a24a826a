#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/DisposableCollection.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "missions/state/MissionWithState.h"
#include "modes/fighting/CharacterWithHealth.h"
#include "modes/fighting/FightEnd.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "trov/assets/fighting/common/config.pb.h"
#include "trov/services/fighting/diagnostic/fighting.fwd.h"
#include "trov/services/fighting/game/v1/fighting.client.h"
#include "trov/services/fighting/game/v1/pvp.client.h"
#include "trov/services/trials/game/v1/trials.fwd.h"

namespace heroes {
struct CharacterProxyData;
}
namespace missions {
class MissionManager;
}

namespace modes {

class FightingMissionVars;
struct FightBuffsPreview;

/// What the sampler of a running fight wants to be done with its sample.
enum class FightSampleResult {
    Report,
    Skip,           ///< nothing to tell this time
    Stop,           ///< nor ever again
    ReportAndStop,  ///< the last one
};

/// A frame of a fight in which the players' simulations differed.
struct DesyncFrameDumpUpload {
    int32_t ActorID = 0;
    std::string DumpJSON;
};

/// What came of an upload.
struct FinalizeFightInfo {
    std::string FightID;
    std::string FightType;
    std::vector<std::string> DesyncFrameDumpURIs;
};

/// The player's heroes who defend one encounter of a mission; either id may be empty.
struct PvpFightEncounterDefenders {
    std::string EncounterID;
    std::string MainDefenderID;
    std::string BenchDefenderID;
};

/// Speaks with the server of all fights: starts them, tells how they go and how they have ended,
/// and knows what missions say of theirs. One fight at a time is active, from its start until its
/// end is reported or the player logs out. Main thread.
class FightingManager : public platform::Manager,
                        public platform::LoginCallbacks,
                        public economy::IBrokeragePresentationProvider {
public:
    using FightSetup = trov::services::fighting::common::v1::FightSetup;
    using FightSetupPtr = std::shared_ptr<const FightSetup>;
    using FightSample = trov::services::fighting::game::v1::FightSample;
    using FightEncounterResolveData =
        trov::assets::fighting::common::encounters::FightEncounterResolveData;
    using FightEncounter = trov::assets::fighting::common::encounters::FightEncounter;
    using FightEncounterCharacter =
        trov::assets::fighting::common::encounters::FightEncounterCharacter;
    using FightResolveCharacter = trov::assets::fighting::common::encounters::FightResolveCharacter;
    using FightMissionData = trov::assets::fighting::common::encounters::FightMissionData;
    using FightMissionDataPtr = std::shared_ptr<const FightMissionData>;
    using LockedFight = trov::assets::fighting::common::encounters::LockedFight;
    using LockedFightPtr = std::shared_ptr<const LockedFight>;
    using FightingConfigMessage = trov::assets::fighting::common::FightingConfig;
    using EncounterOpResponse = FightEnd::EncounterOpResponse;
    using EncounterReplyPtr = std::shared_ptr<const EncounterOpResponse>;
    using MissionStatesResponse = missions::services::missions::game::v1::MissionStatesResponse;
    using ResolveState = missions::services::missions::common::v1::ResolveState;
    using CharacterPtr = std::shared_ptr<const heroes::ICharacter>;
    using CharacterList = std::vector<CharacterPtr>;
    using Ids = std::vector<std::string>;
    /// Tells of the running fight: fills the sample, which is empty at first.
    using FightSampler = std::function<FightSampleResult(FightSample& sample)>;

    explicit FightingManager(platform::Root& root);
    ~FightingManager() override;
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Null while there is none.
    FightIdentifierPtr ActiveFight() const { return _activeFight.Value(); }
    base::Observable<FightIdentifierPtr> ActiveFightAsObservable() const { return _activeFight; }

    // Starts. The fight becomes the active one, in the place of any other; one that fails changes
    // nothing, and one that is answered after a logout fails.

    /// Without a setup nothing has started: the move may lead into another mission, as the reply
    /// tells. That is null where nobody knows the mission.
    base::Task<std::pair<FightSetupPtr, EncounterReplyPtr>> MoveToAndStartFight(
        std::string missionID, std::string nodeID, CharacterList heroes);
    base::Task<FightSetupPtr> StartStandaloneFight(std::string tutorialStageID,
                                                   std::string standaloneFightEncounterID,
                                                   uint32_t attempt);
    base::Task<FightSetupPtr> StartDebugFight(
        trov::services::fighting::diagnostic::DebugStartFightRequest request);

    // Others start these, and tell of it.
    void OnDuelStarted(std::string fightID);
    void OnTrialFightStarted(std::string trialID, std::string fightID);

    /// The fight is over, and there is nothing to report. Another one stays active.
    void DropFight(const std::string& fightID);

    // Starts of missions with their teams.

    /// Leaves out whom the player doesn't have. Null where the mission has no data of fights.
    base::Task<FightMissionDataPtr> StartFightMission(std::string missionID, Ids heroIDs);
    base::Task<MissionStatesResponse> StartFightMission(const std::string& missionID,
                                                        const CharacterList& heroes);
    /// Starts a mission against the defenders of another player.
    base::Task<MissionStatesResponse> StartPvpFightMission(const std::string& missionID,
                                                           const std::string& opponentEntityID,
                                                           const CharacterList& heroes);

    // What a fight would be like. Nothing starts.
    base::Task<FightSetupPtr> PreviewMissionFight(std::string missionID, std::string encounterID,
                                                  Ids playerHeroIDs);
    base::Task<FightSetupPtr> PreviewStandaloneFight(std::string standaloneFightEncounterID);

    /// Reports how the active fight has ended; the report needs no id. Null where there is none.
    /// From then on no fight is active, even if the server can't be reached.
    base::Task<FightEndPtr> EndActiveFight(FightResultState result,
                                           FightEncounterResolveData report);
    /// Whether the last report has failed in a way that another attempt may mend.
    bool CanReportAgain() const;
    /// Sends it once more. The server counts the fight once, even if it has got the first report.
    base::Task<FightEndPtr> SendReport();
    /// The end that is still to be finalized, or null.
    FightEndPtr WaitingForFinalization() const { return _waitingForFinalization; }
    base::Observable<FightEndPtr> FightEndAsObservable() const { return _fightEnd; }
    /// Uploads what the server wants to have of the fight that has ended, and forgets its end. None
    /// where nothing was sent.
    base::Task<std::optional<FinalizeFightInfo>> FinalizeFight(
        std::string replayJSON, std::string combatLogJSON,
        std::vector<DesyncFrameDumpUpload> desyncFrameDumps = {}, std::string clientCommitSHA = "",
        std::string lattixCommitSHA = "");

    // The stream that tells the server how the active fight goes. Whatever happens to it, the fight
    // doesn't notice.
    void SetFightSampler(FightSampler sampler) { _sampler = std::move(sampler); }
    /// Null before it is there.
    std::shared_ptr<const FightingConfigMessage> FightingConfig() const { return _config; }
    uint32_t SamplePeriodSeconds() const;
    /// Ends the tracking of the fight as if the connection broke.
    void Debug_BreakFightTrackingStream();

    // What missions say of their fights; null, false or empty where they say nothing. The mission
    // may be null.
    /// Asks the server.
    base::Task<FightMissionDataPtr> GetFightMission(std::string missionID);
    FightMissionDataPtr GetFightMissionFromData(const missions::MissionPayloadPtr& data) const;
    /// The fight that the player must go on with.
    LockedFightPtr GetLockedFight(const missions::MissionPtr& mission) const;
    base::Observable<LockedFightPtr> ObserveLockedFight(const missions::MissionPtr& mission) const;
    CharacterList GetLockedFightCharacters(const missions::MissionPtr& mission) const;
    bool IsCharacterLockedIn(const missions::MissionPtr& mission, const std::string& heroID) const;
    bool HasFightOutstanding(const missions::MissionPtr& mission) const;
    Ids GetPreviouslyUsedCharacters(const missions::MissionPayloadPtr& data) const;
    Ids GetMissionCharacterIDs(const missions::MissionPtr& mission) const;
    /// What is to be fought on a node; none where that is no fight.
    std::optional<FightEncounter> GetFightEncounter(const missions::NodeWithState& node) const;
    bool IsFightEncounter(const missions::NodeWithState& node) const;

    // The mission's heroes between its fights.
    /// The team that the player still has, with the health that the mission tells from now on.
    CharactersWithHealth GetFightEncounterTeam(const missions::MissionPtr& mission) const;
    base::Observable<Ids> ObserveTeamCharacters(const missions::MissionPtr& mission) const;

    // Opponents. Null for nobody, and for heroes whom config doesn't know. `opponentsData` is what
    // a mission tells of a fight that has begun; null for nothing.
    using OpponentsData = google::protobuf::RepeatedPtrField<FightResolveCharacter>;
    /// Enough for portraits and lists.
    CharacterWithHealthPtr GetFightEncounterOpponent(
        const FightEncounterCharacter& character,
        const OpponentsData* opponentsData = nullptr) const;
    /// With stats and buffs.
    CharacterWithHealthPtr GetFightEncounterOpponentWithFullDetails(
        const FightEncounterCharacter& character,
        const OpponentsData* opponentsData = nullptr) const;
    /// One fight of a trial's tier. Either opponent may be null.
    struct TrialTierFight {
        int32_t Index = 0;  ///< its place on the tier's ladder
        bool Won = false;
        bool Current = false;
        CharacterWithHealthPtr Main, Bench;
    };
    std::vector<TrialTierFight> GetTrialTierOpponents(
        const trov::services::trials::game::v1::TrialState& state) const;
    CharacterWithHealthPtr BuildTrialOpponent(
        const trov::services::trials::game::v1::OpponentCharacter& opponent) const;
    /// The opponents on all nodes; only one of each template if `uniqueTemplates`.
    CharactersWithHealth GetAllOpponents(const missions::MissionPtr& mission,
                                         bool uniqueTemplates) const;

    // The buffs that will hold, also those that the heroes bring along, of whom the first fights
    // and the second waits. With an error the preview is empty.
    using BuffsPreview = std::pair<FightBuffsPreview, std::exception_ptr>;
    BuffsPreview GetBuffPreviewForFightMission(const missions::MissionWithState& mission) const;
    BuffsPreview GetBuffPreviewForFightEncounter(const missions::MissionWithState& mission,
                                                 const missions::NodePtr& fightEncounterNode,
                                                 const CharacterList& characters) const;

    /// By the missions' ids.
    using MissionVars = std::map<std::string, std::shared_ptr<const FightingMissionVars>>;
    const MissionVars& FightingMissionIDsToVars() const { return _missionVars; }
    base::Observable<MissionVars> FightingMissionIDsToVarsAsObservable() const;

    // Heroes who defend a player's mission against others. The server keeps them.
    using DefendersResponse = trov::services::fighting::game::v1::GetPvpMissionDefendersResponse;
    /// Fails for an empty list.
    base::Task<> SaveDefendersForPvpMission(std::string missionID,
                                            std::vector<PvpFightEncounterDefenders> defenders);
    base::Task<> ClearAllDefendersForPvpMission(std::string missionID);
    base::Task<DefendersResponse> GetMyConfiguredDefendersForPvpMission(std::string missionID);
    base::Task<DefendersResponse> GetOpponentConfiguredDefendersForPvpMission(std::string missionID,
                                                                              std::string entityID);
    /// Lets others attack it.
    base::Task<> ActivatePvpMission(std::string missionID);
    base::Task<> DeactivatePvpMission(std::string missionID);

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

private:
    struct TrackedFight;
    using TrackedFightPtr = std::shared_ptr<TrackedFight>;
    using TrackFightRequest = trov::services::fighting::game::v1::TrackFightRequest;
    struct Report;

    /// Fails when the player has logged out since `_session` had that number.
    void ExpectSession(int session) const;
    void Forget();

    missions::MissionManager& Missions() const;
    FightMissionDataPtr DataOf(const missions::MissionPtr& mission) const;
    FightMissionData MissionTeam(const CharacterList& heroes) const;
    CharacterWithHealthPtr ShowOpponent(const std::string& templateID, const std::string& cosmetic,
                                        const heroes::CharacterProxyData& progression,
                                        float health) const;
    base::Task<FightEnd> Resolve(std::shared_ptr<const Report> report);
    base::Task<std::optional<FinalizeFightInfo>> Upload(FightEndPtr end, std::string replayJSON,
                                                        std::string combatLogJSON,
                                                        std::vector<DesyncFrameDumpUpload> dumps,
                                                        std::string clientCommitSHA,
                                                        std::string lattixCommitSHA);

    base::Observable<FightMissionDataPtr> ObserveData(const missions::MissionPtr& mission) const;
    void FollowMissionVars();
    void OnMission(const missions::MissionPtr& mission);

    void InitTracking();
    void ShutTracking();
    void OnActiveFight(const FightIdentifierPtr& fight);
    void MarkTrackedFightFinishing();
    base::Task<> Track(TrackedFightPtr fight);
    base::Task<> OnSampleTick(TrackedFightPtr fight);
    // False, and logged, for what can't be written.
    base::Task<bool> ConnectTracked(TrackedFightPtr fight, const char* what);
    base::Task<bool> WriteTracked(TrackedFightPtr fight, TrackFightRequest request,
                                  const char* what);
    base::Task<bool> ReopenTracked(TrackedFightPtr fight);
    void StopTracked(const TrackedFightPtr& fight);
    base::Task<> CompleteTracked(TrackedFightPtr fight);

    const trov::services::fighting::game::v1::FightingServiceClient _client;
    const trov::services::fighting::game::v1::FightingPvPServiceClient _pvpClient;
    const base::BehaviorSubject<FightIdentifierPtr> _activeFight;
    const base::BehaviorSubject<FightEndPtr> _fightEnd;
    FightEndPtr _waitingForFinalization;
    std::shared_ptr<Report> _report;  ///< the one that the server hasn't answered yet
    int _session = 0;                 ///< another number after each logout and for another player
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};

    MissionVars _missionVars;
    const base::BehaviorSubject<base::Unit> _missionVarsChanges;

    std::optional<platform::TypedAssetBehaviorSubject<FightingConfigMessage>> _configAssets;
    std::shared_ptr<const FightingConfigMessage> _config;
    FightSampler _sampler;
    TrackedFightPtr _tracked;  ///< the one whose stream is open
    base::DisposableCollection _subs;
};

}  // namespace modes
