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

/// What to do with the sample that a `FightSampler` has filled.
enum class FightSampleResult {
    Report,
    Skip,           ///< there is nothing to report this time
    Stop,           ///< don't report anything, and take no more samples
    ReportAndStop,  ///< report this sample, and take no more
};

/// The dump of a frame in which the players' simulations differed.
struct DesyncFrameDumpUpload {
    int32_t ActorID = 0;
    std::string DumpJSON;
};

/// The server's reply to an upload.
struct FinalizeFightInfo {
    std::string FightID;
    std::string FightType;
    std::vector<std::string> DesyncFrameDumpURIs;
};

/// The player's heroes who defend one encounter of a mission. Either hero's ID may be empty.
struct PvpFightEncounterDefenders {
    std::string EncounterID;
    std::string MainDefenderID;
    std::string BenchDefenderID;
};

/// Handles all communication with the server about fights: starts them, reports their progress and
/// their result, and reads the fight data of missions. One fight at a time is active, from its
/// start until its result is reported or the player logs out. Main thread.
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
    /// Fills the sample, which is initially empty, with the state of the running fight.
    using FightSampler = std::function<FightSampleResult(FightSample& sample)>;

    explicit FightingManager(platform::Root& root);
    ~FightingManager() override;
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// Null if no fight is active.
    FightIdentifierPtr ActiveFight() const { return _activeFight.Value(); }
    base::Observable<FightIdentifierPtr> ActiveFightAsObservable() const { return _activeFight; }

    // These start a fight, which then replaces the active one. If starting fails, the active fight
    // stays the same. It also fails if the player logs out before the server has replied.

    /// The setup is null if no fight has started, for example because the move has led to another
    /// mission; the reply contains the details. The reply is null if the mission is unknown.
    base::Task<std::pair<FightSetupPtr, EncounterReplyPtr>> MoveToAndStartFight(
        std::string missionID, std::string nodeID, CharacterList heroes);
    base::Task<FightSetupPtr> StartStandaloneFight(std::string tutorialStageID,
                                                   std::string standaloneFightEncounterID,
                                                   uint32_t attempt);
    base::Task<FightSetupPtr> StartDebugFight(
        trov::services::fighting::diagnostic::DebugStartFightRequest request);

    // Called when another manager has started a fight.
    void OnDuelStarted(std::string fightID);
    void OnTrialFightStarted(std::string trialID, std::string fightID);

    /// Ends the fight without reporting a result. Does nothing if another fight is active.
    void DropFight(const std::string& fightID);

    // These start missions with a team of heroes.

    /// Ignores heroes whom the player doesn't own. Returns null if the mission has no fight data.
    base::Task<FightMissionDataPtr> StartFightMission(std::string missionID, Ids heroIDs);
    base::Task<MissionStatesResponse> StartFightMission(const std::string& missionID,
                                                        const CharacterList& heroes);
    /// Starts a mission against the defenders of another player.
    base::Task<MissionStatesResponse> StartPvpFightMission(const std::string& missionID,
                                                           const std::string& opponentEntityID,
                                                           const CharacterList& heroes);

    // These return the setup that a fight would have, without starting it.
    base::Task<FightSetupPtr> PreviewMissionFight(std::string missionID, std::string encounterID,
                                                  Ids playerHeroIDs);
    base::Task<FightSetupPtr> PreviewStandaloneFight(std::string standaloneFightEncounterID);

    /// Reports the result of the active fight. The report's ID is filled in. Returns null if no
    /// fight is active. Afterwards no fight is active, even if the server can't be reached.
    base::Task<FightEndPtr> EndActiveFight(FightResultState result,
                                           FightEncounterResolveData report);
    /// Returns whether the last report has failed with an error for which a retry makes sense.
    bool CanReportAgain() const;
    /// Sends the last report again. The server counts the fight only once, even if it has received
    /// the first report.
    base::Task<FightEndPtr> SendReport();
    /// Returns the result that still has to be finalized, or null.
    FightEndPtr WaitingForFinalization() const { return _waitingForFinalization; }
    base::Observable<FightEndPtr> FightEndAsObservable() const { return _fightEnd; }
    /// Uploads the data that the server wants to have of the finished fight, and discards the
    /// fight's result. Returns nothing if nothing was uploaded.
    base::Task<std::optional<FinalizeFightInfo>> FinalizeFight(
        std::string replayJSON, std::string combatLogJSON,
        std::vector<DesyncFrameDumpUpload> desyncFrameDumps = {}, std::string clientCommitSHA = "",
        std::string lattixCommitSHA = "");

    // The stream that reports the progress of the active fight to the server. Its errors don't
    // affect the fight.
    void SetFightSampler(FightSampler sampler) { _sampler = std::move(sampler); }
    /// Null until the config has loaded.
    std::shared_ptr<const FightingConfigMessage> FightingConfig() const { return _config; }
    uint32_t SamplePeriodSeconds() const;
    /// Breaks the stream as if the connection had been lost.
    void Debug_BreakFightTrackingStream();

    // These read the fight data of missions. They return null, false or an empty list if the
    // mission has none. The mission may be null.
    /// Fetches the data from the server.
    base::Task<FightMissionDataPtr> GetFightMission(std::string missionID);
    FightMissionDataPtr GetFightMissionFromData(const missions::MissionPayloadPtr& data) const;
    /// Returns the fight that the player has left and must continue.
    LockedFightPtr GetLockedFight(const missions::MissionPtr& mission) const;
    base::Observable<LockedFightPtr> ObserveLockedFight(const missions::MissionPtr& mission) const;
    CharacterList GetLockedFightCharacters(const missions::MissionPtr& mission) const;
    bool IsCharacterLockedIn(const missions::MissionPtr& mission, const std::string& heroID) const;
    bool HasFightOutstanding(const missions::MissionPtr& mission) const;
    Ids GetPreviouslyUsedCharacters(const missions::MissionPayloadPtr& data) const;
    Ids GetMissionCharacterIDs(const missions::MissionPtr& mission) const;
    /// Returns the fight on a node, or nothing if the node has no fight.
    std::optional<FightEncounter> GetFightEncounter(const missions::NodeWithState& node) const;
    bool IsFightEncounter(const missions::NodeWithState& node) const;

    // The player's heroes between the fights of a mission.
    /// Returns the team members whom the player still owns. Their health follows the mission's
    /// data.
    CharactersWithHealth GetFightEncounterTeam(const missions::MissionPtr& mission) const;
    base::Observable<Ids> ObserveTeamCharacters(const missions::MissionPtr& mission) const;

    // Opponents. These return null if there is no opponent or the config doesn't contain the hero.
    // `opponentsData` is the mission's data on a fight that has already begun. It may be null.
    using OpponentsData = google::protobuf::RepeatedPtrField<FightResolveCharacter>;
    /// Only has the data that portraits and lists need.
    CharacterWithHealthPtr GetFightEncounterOpponent(
        const FightEncounterCharacter& character,
        const OpponentsData* opponentsData = nullptr) const;
    /// Also has stats and buffs.
    CharacterWithHealthPtr GetFightEncounterOpponentWithFullDetails(
        const FightEncounterCharacter& character,
        const OpponentsData* opponentsData = nullptr) const;
    /// A fight in a tier of a trial. Either opponent may be null.
    struct TrialTierFight {
        int32_t Index = 0;  ///< its position on the tier's ladder
        bool Won = false;
        bool Current = false;
        CharacterWithHealthPtr Main, Bench;
    };
    std::vector<TrialTierFight> GetTrialTierOpponents(
        const trov::services::trials::game::v1::TrialState& state) const;
    CharacterWithHealthPtr BuildTrialOpponent(
        const trov::services::trials::game::v1::OpponentCharacter& opponent) const;
    /// Returns the opponents on all nodes. With `uniqueTemplates`, only the first opponent of each
    /// template is returned.
    CharactersWithHealth GetAllOpponents(const missions::MissionPtr& mission,
                                         bool uniqueTemplates) const;

    // Previews of the buffs that will apply in a fight, including those of the heroes themselves.
    // The first hero is the main fighter and the second one starts on the bench. If there is an
    // error, the preview is empty.
    using BuffsPreview = std::pair<FightBuffsPreview, std::exception_ptr>;
    BuffsPreview GetBuffPreviewForFightMission(const missions::MissionWithState& mission) const;
    BuffsPreview GetBuffPreviewForFightEncounter(const missions::MissionWithState& mission,
                                                 const missions::NodePtr& fightEncounterNode,
                                                 const CharacterList& characters) const;

    /// By mission ID.
    using MissionVars = std::map<std::string, std::shared_ptr<const FightingMissionVars>>;
    const MissionVars& FightingMissionIDsToVars() const { return _missionVars; }
    base::Observable<MissionVars> FightingMissionIDsToVarsAsObservable() const;

    // The heroes who defend a player's mission against other players. They are stored on the
    // server.
    using DefendersResponse = trov::services::fighting::game::v1::GetPvpMissionDefendersResponse;
    /// Fails if the list is empty.
    base::Task<> SaveDefendersForPvpMission(std::string missionID,
                                            std::vector<PvpFightEncounterDefenders> defenders);
    base::Task<> ClearAllDefendersForPvpMission(std::string missionID);
    base::Task<DefendersResponse> GetMyConfiguredDefendersForPvpMission(std::string missionID);
    base::Task<DefendersResponse> GetOpponentConfiguredDefendersForPvpMission(std::string missionID,
                                                                              std::string entityID);
    /// Allows other players to attack the mission.
    base::Task<> ActivatePvpMission(std::string missionID);
    base::Task<> DeactivatePvpMission(std::string missionID);

    base::Task<std::optional<economy::PresentationEntries>> TryGetPresentationEntry(
        economy::BrokerageEntryPtr entry, double quantity) override;

private:
    struct TrackedFight;
    using TrackedFightPtr = std::shared_ptr<TrackedFight>;
    using TrackFightRequest = trov::services::fighting::game::v1::TrackFightRequest;
    struct Report;

    /// Throws if the player has logged out since `session` was copied from `_session`.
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
    // These return false and log the error if writing fails.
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
    std::shared_ptr<Report> _report;  ///< not answered by the server yet
    int _session = 0;                 ///< changes with each logout and each new player
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};

    MissionVars _missionVars;
    const base::BehaviorSubject<base::Unit> _missionVarsChanges;

    std::optional<platform::TypedAssetBehaviorSubject<FightingConfigMessage>> _configAssets;
    std::shared_ptr<const FightingConfigMessage> _config;
    FightSampler _sampler;
    TrackedFightPtr _tracked;  ///< the fight whose stream is open
    base::DisposableCollection _subs;
};

}  // namespace modes
