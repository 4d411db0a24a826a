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

/// The campaigns: their missions, which of them the player can play, and what the player has
/// selected. The server decides whether requirements are met, and pushes the results after it was
/// asked. A logout clears all data, while a relogin of the same player keeps it. Main thread.
///
/// Ids of campaigns and books can be given with or without the prefixes of their assets.
class CampaignManager : public platform::Manager,
                        public platform::LoginCallbacks,
                        public MissionRequirementKinds {
public:
    using Ids = std::vector<std::string>;
    using BookList = std::vector<BookPtr>;
    using CampaignList = std::vector<CampaignPtr>;
    using MissionList = std::vector<MissionPtr>;
    /// Indexed by mission id. If a mission appears in several places, the last one counts.
    template <class T>
    using ByMission = std::map<std::string, std::shared_ptr<const T>>;

    explicit CampaignManager(platform::Root& root);
    void Init() override;
    base::Task<> Shut() override;
    base::Task<> OnLogin() override;
    base::Task<> OnLogout() override;

    /// All books, sorted by id, including those that are no longer in the config data.
    BookList Books() const { return _bookList.Value(); }
    base::Observable<BookList> BooksAsObservable() const { return _bookList; }
    CampaignList Campaigns() const { return _campaignList.Value(); }
    base::Observable<CampaignList> CampaignsAsObservable() const { return _campaignList; }

    /// Ignores the case of the id. If several books contain the mission, returns the first one's
    /// entry. Null if there is none.
    MissionPtr TryGetMissionDetails(const std::string& missionID) const;
    base::Observable<MissionList> AllMissionsAsObservable() const { return _missionList; }

    // The campaign, volume, book and entry that contain each mission.
    base::Observable<ByMission<CampaignWithState>> MissionIDToCampaignMapAsObservable() const;
    base::Observable<ByMission<VolumeWithState>> MissionIDToVolumeMapAsObservable() const;
    base::Observable<ByMission<BookWithState>> MissionIDToBookMapAsObservable() const;
    base::Observable<ByMission<MissionWithState>> MissionIDToMissionMapAsObservable() const;

    /// Requests how often the player has completed the missions of these books.
    base::Task<> RefreshBookStatuses(Ids bookIds);
    /// Requests the player's current selection. With `evaluateMissions`, also asks for the results
    /// that the campaign's requirements don't have yet; these arrive after the task has completed.
    base::Task<> RefreshCampaignState(std::string campaignId, bool evaluateMissions);
    /// An empty volume id clears the selection. Returns the campaign.
    base::Task<CampaignPtr> SelectVolume(std::string campaignId, const std::string& volumeId);
    base::Task<CampaignPtr> SelectBook(std::string campaignId, const std::string& volumeId,
                                       const std::string& bookId);

    // Ask the server to evaluate requirements. It pushes the results shortly after these tasks have
    // completed.
    base::Task<> EvaluateMissionsRequirements(Ids missionIDs, bool shortcircuitOnFailure);
    /// Skips missions that already have results, unless `force` is set.
    base::Task<> EvaluateMissionRequirementsForVolumes(std::vector<VolumePtr> volumes, bool force,
                                                       bool shortcircuitOnFailure);
    /// Emits the id of each mission whose progress was pushed, after the missions that depend on it
    /// have been evaluated again.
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
    /// Gives each mission the objectives whose category is the mission's id.
    void ApplyObjectives();
    void IndexMissions();
    void PublishLists();
    /// Updates the campaigns from their books, then notifies all subscribers.
    void Publish();

    void ApplyBookStatuses(const google::protobuf::RepeatedPtrField<BookStatus>& statuses);
    /// Applies the reply to the request with the number `asked`, unless a newer state is known.
    void ApplyCampaignState(const CampaignState& state, int asked);
    base::Task<CampaignPtr> Select(std::string campaignId, base::Task<CampaignStateResponse> call);
    /// Returns false if no book contains the mission.
    bool OnHistory(const History& history);
    void OnEvaluation(const Evaluation& event);
    /// Calls `tell` for each entry with this mission id. Returns false if there is none. Errors are
    /// logged, with `what` as the description.
    template <class F>
    bool TellMissions(const std::string& missionID, const char* what, F tell);

    base::Task<> ReevaluateMissionsAffectedBy(std::string missionID, std::string from);
    /// Requests results for the book's missions that have none yet.
    void EvaluateSelectedBook(const BookPtr& book);
    BookPtr SelectedBook(const CampaignWithState& campaign) const;
    /// Runs the task in the background. Errors are only logged, with `what` as the description.
    void RunInBackground(base::Task<> task, std::string what);

    const services::campaigns::game::v1::CampaignServiceClient _campaignsClient;
    const services::missions::game::v1::MissionServiceClient _missionsClient;
    std::optional<platform::AssetBehaviorSubject> _assets;

    BooksById _books;
    std::map<std::string, std::shared_ptr<CampaignWithState>> _campaigns;
    /// By mission id in lower case, in the order of the books.
    std::unordered_map<std::string, std::vector<Entry>> _missions;
    MissionWithState::ObjectiveList _objectives;
    std::map<std::string, std::shared_ptr<const History>> _histories;  ///< by mission id

    const base::BehaviorSubject<BookList> _bookList;
    const base::BehaviorSubject<CampaignList> _campaignList;
    const base::BehaviorSubject<MissionList> _missionList;
    const base::BehaviorSubject<std::shared_ptr<const Places>> _places{
        std::make_shared<const Places>()};
    const base::Subject<std::string> _progressHandled;

    int _session = 0;  ///< changes each time that all data is cleared
    platform::PlayerFeed _feed{*this, [this] { Forget(); }};
    base::Subscription _config;  ///< active while a player is logged in
    base::DisposableCollection _subs;
};

}  // namespace missions::campaigns
