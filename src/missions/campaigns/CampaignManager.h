#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/DisposableCollection.h"
#include "missions/campaigns/CampaignWithState.h"
#include "missions/services/campaigns/game/v1/campaigns.client.h"
#include "missions/services/missions/game/v1/mission.client.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"

namespace missions::campaigns {

/// The campaigns: which missions there are, which of them the player may play, and what he has
/// selected. Whether requirements hold is the server's decision, which it pushes when it is asked.
/// A logout forgets everything, a relogin nothing. Main thread.
///
/// Ids of campaigns and books may have the prefixes of their assets.
class CampaignManager : public platform::Manager,
                        public platform::LoginCallbacks,
                        public MissionRequirementKinds {
public:
    using Ids = std::vector<std::string>;
    using BookList = std::vector<BookPtr>;
    using CampaignList = std::vector<CampaignPtr>;
    using MissionList = std::vector<MissionPtr>;
    /// By the ids of missions; of several places of a mission the last counts.
    template <class T>
    using ByMission = std::map<std::string, std::shared_ptr<const T>>;

    explicit CampaignManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// The books by their ids, also those that the config data no longer has.
    BookList Books() const { return _bookList.Value(); }
    base::Observable<BookList> BooksAsObservable() const { return _bookList; }
    CampaignList Campaigns() const { return _campaignList.Value(); }
    base::Observable<CampaignList> CampaignsAsObservable() const { return _campaignList; }

    /// Whatever the case of the id; of several books that have it the first counts. Null if there
    /// is none.
    MissionPtr TryGetMissionDetails(const std::string& missionID) const;
    base::Observable<MissionList> AllMissionsAsObservable() const { return _missionList; }

    // Where the missions of all campaigns stand.
    base::Observable<ByMission<CampaignWithState>> MissionIDToCampaignMapAsObservable() const;
    base::Observable<ByMission<VolumeWithState>> MissionIDToVolumeMapAsObservable() const;
    base::Observable<ByMission<BookWithState>> MissionIDToBookMapAsObservable() const;
    base::Observable<ByMission<MissionWithState>> MissionIDToMissionMapAsObservable() const;

    /// Asks how often the player has completed the missions of these books.
    base::Task<> RefreshBookStatuses(Ids bookIds);
    /// Asks what the player has selected. With `evaluateMissions`, what isn't known yet of the
    /// campaign's requirements is asked for too; that comes later.
    base::Task<> RefreshCampaignState(std::string campaignId, bool evaluateMissions);
    /// An empty volume for none. The result is the campaign.
    base::Task<CampaignPtr> SelectVolume(std::string campaignId, const std::string& volumeId);
    base::Task<CampaignPtr> SelectBook(std::string campaignId, const std::string& volumeId,
                                       const std::string& bookId);

    // Ask the server whether requirements hold. The results are pushed, a little later than these
    // end.
    base::Task<> EvaluateMissionsRequirements(Ids missionIDs, bool shortcircuitOnFailure);
    /// Only what has no result yet, unless `force`.
    base::Task<> EvaluateMissionRequirementsForVolumes(std::vector<VolumePtr> volumes, bool force,
                                                       bool shortcircuitOnFailure);
    /// The ids of missions whose progress was pushed, once what depends on them has been asked for.
    base::Observable<std::string> MissionProgressHandledAsObservable() const {
        return _progressHandled;
    }

private:
    using Book = assets::campaigns::client::Book;
    using Campaign = assets::campaigns::client::Campaign;
    using CampaignState = services::campaigns::game::v1::CampaignState;
    using CampaignStateResponse = services::campaigns::game::v1::CampaignStateResponse;
    using BookStatus = services::campaigns::game::v1::BookStatus;
    using History = services::missions::game::v1::MissionCompletionHistoricalEvent;
    using Evaluation = services::missions::game::v1::MissionRequirementEvaluationEvent;
    struct Places {
        ByMission<CampaignWithState> Campaigns;
        ByMission<VolumeWithState> Volumes;
        ByMission<BookWithState> Books;
        ByMission<MissionWithState> Missions;
    };
    struct Entry {
        std::shared_ptr<BookWithState> Book;
        std::shared_ptr<MissionWithState> Mission;
    };

    void Forget();
    void OnAssets(const std::vector<platform::Asset>& assets);
    /// Gives each mission those whose category is named after it.
    void ApplyObjectives();
    void IndexMissions();
    void PublishLists();
    /// Lets the campaigns follow from their books, and then everybody know.
    void Publish();

    void ApplyBookStatuses(const google::protobuf::RepeatedPtrField<BookStatus>& statuses);
    /// What the question of that number has brought.
    void ApplyCampaignState(const CampaignState& state, int asked);
    base::Task<CampaignPtr> Select(std::string campaignId, base::Task<CampaignStateResponse> call);
    /// False if no campaign has the mission.
    bool OnHistory(const History& history);
    void OnEvaluation(const Evaluation& event);
    /// Has `tell` tell each mission of that id; false if there is none.
    template <class F>
    bool TellMissions(const std::string& missionID, const char* what, F tell);

    base::Task<> ReevaluateMissionsAffectedBy(std::string missionID, std::string from);
    /// The missions of the book that have no result yet.
    void EvaluateSelectedBook(const BookPtr& book);
    BookPtr SelectedBook(const CampaignWithState& campaign) const;
    /// Lets it run; a failure is only logged, after `what`.
    void RunInBackground(base::Task<> task, std::string what);

    const services::campaigns::game::v1::CampaignServiceClient _campaignsClient;
    const services::missions::game::v1::MissionServiceClient _missionsClient;
    std::optional<platform::AssetBehaviorSubject> _assets;

    BooksById _books;
    std::map<std::string, std::shared_ptr<CampaignWithState>> _campaigns;
    /// By the missions' ids in lower case, in the books' order.
    std::unordered_map<std::string, std::vector<Entry>> _missions;
    MissionWithState::ObjectiveList _objectives;
    std::map<std::string, std::shared_ptr<const History>> _histories;  ///< by the missions' ids

    const base::BehaviorSubject<BookList> _bookList;
    const base::BehaviorSubject<CampaignList> _campaignList;
    const base::BehaviorSubject<MissionList> _missionList;
    const base::BehaviorSubject<std::shared_ptr<const Places>> _places{
        std::make_shared<const Places>()};
    const base::Subject<std::string> _progressHandled;

    int _session = 0;  ///< another number after each time that all was forgotten
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::Subscription _config;  ///< while somebody is logged in
    base::DisposableCollection _subs;
};

}  // namespace missions::campaigns
