/*
 * Keeps the player's books, campaigns and missions in step with assets, server pushes and
 * objectives. Assets create or update the state objects in _books and _campaigns, from which the
 * mission index and the published lists are then rebuilt. Pushes look a mission up in that index
 * and change its entry in each book that contains it. Campaigns are brought up to date before
 * subscribers are told. Since a subscriber can log out in the middle of this, the loops that
 * publish run over copies.
 */
#include "missions/campaigns/CampaignManager.h"

#include "base/Text.h"
#include "economy/objectives/ObjectivesManager.h"
#include "missions/assets/campaigns/client/campaigns.pb.h"
#include "missions/services/campaigns/game/v1/events.pb.h"
#include "missions/services/missions/game/v1/events.pb.h"
#include "missions/state/MissionManager.h"
#include "missions/state/MissionMessages.h"
#include "platform/core/Root.h"

namespace missions::campaigns {

using namespace services::campaigns::game::v1;
using namespace services::missions::game::v1;
using platform::LogLevel;

CampaignManager::CampaignManager(platform::Root& root)
    : Manager(root, "campaigns"),
      MissionRequirementKinds(root),
      _campaignsClient{root.CallInvoker()},
      _missionsClient{root.CallInvoker()} {}

void CampaignManager::Init() {
    auto& data = Root().MustGetManagerOfType<platform::AssetManager>();
    data.AddType(*Book::descriptor());
    data.AddType(*Campaign::descriptor());
    _assets.emplace(*this);

    _feed.Follow<BookStatusEvent>([this](const BookStatusEvent& event) {
        google::protobuf::RepeatedPtrField<BookStatus> statuses;
        if (event.has_book_status()) *statuses.Add() = event.book_status();
        ApplyBookStatuses(statuses);
    });
    _feed.Follow<History>([this](const History& history) {
        // OnHistory stores the record even if it returns false, so a mission that a later asset
        // update brings in still gets its completion. The warning doesn't mean that the record is
        // lost.
        if (OnHistory(history)) return;
        Logger().Logf(LogLevel::Warn, "Mission with ID {0} not found in AllMissions.",
                      history.mission_id());
    });
    _feed.Follow<Evaluation>([this](const Evaluation& event) { OnEvaluation(event); });
    _feed.Follow<MissionProgressEvent>([this](const MissionProgressEvent& event) {
        base::FireAndForget(
            ReevaluateMissionsAffectedBy(event.mission_id(), "mission progress event"), {},
            [hold = Hold(), this, id = event.mission_id()] { _progressHandled.OnNext(id); });
    });
    const auto& missions = Root().MustGetManagerOfType<MissionManager>();
    _subs.Add(missions.ProgressChangedAsObservable().Subscribe(
        [this](const MissionManager::ProgressChange& change) {
            const auto& [mission, before] = change;
            // Only a change from an active state to completion counts. Other changes of a mission
            // that is complete would request the same evaluations again.
            if (!mission->IsComplete() || !ProgressStateUtils::IsActiveForState(before)) return;
            base::FireAndForget(ReevaluateMissionsAffectedBy(mission->ID(), "mission completion"));
        }));
    _subs.Add(missions.RequirementsOverrideAsObservable().Skip(1).Subscribe([this](bool isOn) {
        std::vector<VolumePtr> volumes;
        for (const auto& [id, campaign] : _campaigns) {
            volumes.insert(volumes.end(), campaign->Volumes().begin(), campaign->Volumes().end());
        }
        Logger().Logf(LogLevel::Info,
                      "Re-evaluating mission requirements for {0} volumes due to prerequisites "
                      "override change to {1}",
                      volumes.size(), isOn);
        // The first `true` forces the evaluation. Missions with results would otherwise be
        // skipped, and those are the results that the override can change.
        RunInBackground(EvaluateMissionRequirementsForVolumes(std::move(volumes), true, true),
                        "evaluating all missions");
    }));
    if (const auto* const objectives =
            Root().GetManagerOfType<economy::objectives::ObjectivesManager>()) {
        _subs.Add(objectives->ObjectivesAsObservable().Subscribe([this](const auto& visible) {
            _objectives = visible;
            ApplyObjectives();
            Publish();
        }));
    }
}

base::Task<> CampaignManager::Shut() {
    _feed.End();
    _subs.Clear();
    co_return;
}

base::Task<> CampaignManager::OnLogin() {
    const auto hold = Hold();
    // Awaited only at the end, so a slow reply doesn't hold up the assets. Records that arrive
    // before their books wait in _histories until OnAssets applies them.
    const auto fetching =
        _feed.Fetch(_missionsClient.GetHistoricalCompletionForMissions({}).Response(),
                    [this](const MissionCompletionHistoricalResponse& all) {
                        for (const auto& record : all.mission_completions()) {
                            if (record.mission_i_d().empty()) continue;
                            History history;
                            history.set_mission_id(record.mission_i_d());
                            *history.mutable_completed_encounters() = record.completed_encounters();
                            OnHistory(history);
                        }
                    });
    if (_config) {
        // The same player has logged in again. Request what may have been pushed and lost in the
        // meantime.
        Ids books, missions;
        for (const auto& [id, book] : _books) {
            books.push_back(id);
            for (const MissionPtr& mission : book->Missions()) {
                const auto& counts = mission->Counts();
                // Picks missions with an unmet result, which may be met by now: 1 of 2 satisfied
                // is asked again, 2 of 2 isn't. With 0 of 0 there is no result yet, which
                // EvaluateSelectedBook handles below for the selected book.
                if (counts.Satisfied < counts.Evaluated) missions.push_back(mission->MissionID());
            }
        }
        RunInBackground(RefreshBookStatuses(books), "fetching the statuses of books");
        RunInBackground(EvaluateMissionsRequirements(missions, false), "evaluating missions");
        for (const auto& [id, campaign] : _campaigns) EvaluateSelectedBook(SelectedBook(*campaign));
    } else {
        _config = _assets->All().Subscribe([this](const auto& assets) { OnAssets(assets); });
    }
    co_await fetching;
}

// Clears the data indirectly: Forget is the callback that _feed was constructed with.
base::Task<> CampaignManager::OnLogout() {
    _feed.End();
    co_return;
}

// Ends _config early, so that no further assets refill the maps and the next OnLogin subscribes
// anew. The index is rebuilt after _books is empty, because its entries share ownership of books
// and missions and would keep them findable.
void CampaignManager::Forget() {
    ++_session;
    _config.End();
    _books.clear();
    _campaigns.clear();
    _histories.clear();
    IndexMissions();
    PublishLists();
}

// Updates known objects in place instead of replacing them, so that results and completions
// survive a changed definition and pointers held elsewhere stay current. Books that are missing
// from the new assets are kept.
void CampaignManager::OnAssets(const std::vector<platform::Asset>& assets) {
    for (const auto& asset : platform::OfType<Book>(assets)) {
        auto& book = _books[asset.Value->i_d()];
        if (book) {
            book->OnAsset(asset.Value);
        } else {
            book = std::make_shared<BookWithState>(*this, asset.Value);
        }
    }
    // Campaigns come after the books, because they look their books up in _books.
    for (const auto& asset : platform::OfType<Campaign>(assets)) {
        auto& campaign = _campaigns[asset.Value->i_d()];
        if (campaign) {
            campaign->OnCampaignAsset(asset, _books);
        } else {
            campaign = std::make_shared<CampaignWithState>(asset, _books);
        }
    }
    // The index must be current before the steps below: TellMissions and ApplyObjectives find
    // missions through it, and the update can have added or removed some.
    IndexMissions();
    for (const auto& [id, history] : _histories) {
        TellMissions(id, "completion", [&history](MissionWithState& mission) {
            // Missions that already have a completion record keep it. This is for those that the
            // update has added.
            if (!mission.CompletedEncountersAcrossAllCompletions()) {
                mission.OnMissionCompletionHistorical(*history);
            }
        });
    }
    ApplyObjectives();
    Publish();
    PublishLists();
    Logger().Logf(LogLevel::Info, "Loaded {0} books", _books.size());
    Logger().Logf(LogLevel::Info, "Loaded {0} campaigns", _campaigns.size());

    Ids unknown;
    for (const auto& [id, book] : _books) {
        if (!book->Status()) unknown.push_back(id);
    }
    if (!unknown.empty()) {
        RunInBackground(RefreshBookStatuses(unknown), "fetching the statuses of books");
    }
    for (const auto& [id, campaign] : _campaigns) EvaluateSelectedBook(SelectedBook(*campaign));
}

void CampaignManager::ApplyObjectives() {
    std::map<std::string, MissionWithState::ObjectiveList> byMission;
    for (const auto& objective : _objectives) {
        byMission[base::ToLowerAscii(objective->Category())].push_back(objective);
    }
    for (const auto& [id, entries] : _missions) {
        // The keys of _missions are in lower case too, so a mission Cave matches the category
        // cave. Without objectives, byMission[id] creates an empty list, which replaces the one
        // that the mission had before.
        for (const Entry& entry : entries) entry.Mission->OnObjectives(byMission[id]);
    }
}

// Has to run after each change to _books or the missions in it, or lookups return stale entries. A
// list is created only together with its first entry, so TryGetMissionDetails can call front()
// without a check. Missions without an id are left out.
void CampaignManager::IndexMissions() {
    _missions.clear();
    for (const auto& [id, book] : _books) {
        for (const auto& mission : book->MissionsToChange()) {
            if (mission->MissionID().empty()) continue;
            _missions[base::ToLowerAscii(mission->MissionID())].push_back({book, mission});
        }
    }
}

void CampaignManager::PublishLists() {
    MissionList missions;
    BookList books;
    for (const auto& [_, book] : _books) {
        books.push_back(book);
        for (const MissionPtr& mission : book->Missions()) {
            // Adds a mission that is in several books just once, with the first one's entry.
            // Entries without an id are dropped too, since the lookup returns null.
            if (TryGetMissionDetails(mission->MissionID()) == mission) missions.push_back(mission);
        }
    }
    CampaignList campaigns;
    const auto places = std::make_shared<Places>();
    for (const auto& [_, campaign] : _campaigns) {
        campaigns.push_back(campaign);
        for (const VolumePtr& volume : campaign->Volumes()) {
            for (const BookPtr& book : volume->BooksDetails()) {
                for (const MissionPtr& mission : book->Missions()) {
                    const std::string& id = mission->MissionID();
                    if (id.empty()) continue;
                    // Later places overwrite earlier ones: if a book is in volumes v and w, in
                    // this order, its missions map to w. Unlike in the index, case counts here, so
                    // m and M are separate keys.
                    places->Campaigns[id] = campaign;
                    places->Volumes[id] = volume;
                    places->Books[id] = book;
                    places->Missions[id] = mission;
                }
            }
        }
    }
    _missionList.OnNext(std::move(missions));
    _bookList.OnNext(std::move(books));
    _places.OnNext(places);
    _campaignList.OnNext(std::move(campaigns));
}

void CampaignManager::Publish() {
    // All campaigns are updated before the first notification, so a subscriber to a book doesn't
    // find campaigns that lag behind it.
    for (const auto& [id, campaign] : _campaigns) campaign->Update();
    // Copy the maps, since a subscriber can log out and thereby clear them.
    const auto books = _books;
    const auto campaigns = _campaigns;
    for (const auto& [id, book] : books) book->Publish();
    for (const auto& [id, campaign] : campaigns) campaign->Publish();
}

MissionPtr CampaignManager::TryGetMissionDetails(const std::string& missionID) const {
    const auto found = _missions.find(base::ToLowerAscii(missionID));
    return found == _missions.end() ? nullptr : found->second.front().Mission;
}

base::Observable<CampaignManager::ByMission<CampaignWithState>>
CampaignManager::MissionIDToCampaignMapAsObservable() const {
    return _places.Select([](const auto& places) { return places->Campaigns; });
}

base::Observable<CampaignManager::ByMission<VolumeWithState>>
CampaignManager::MissionIDToVolumeMapAsObservable() const {
    return _places.Select([](const auto& places) { return places->Volumes; });
}

base::Observable<CampaignManager::ByMission<BookWithState>>
CampaignManager::MissionIDToBookMapAsObservable() const {
    return _places.Select([](const auto& places) { return places->Books; });
}

base::Observable<CampaignManager::ByMission<MissionWithState>>
CampaignManager::MissionIDToMissionMapAsObservable() const {
    return _places.Select([](const auto& places) { return places->Missions; });
}

template <class F>
bool CampaignManager::TellMissions(const std::string& missionID, const char* what, F tell) {
    const auto found = _missions.find(base::ToLowerAscii(missionID));
    if (found == _missions.end()) return false;
    // A copy, because `tell` can notify a subscriber who logs out, which clears _missions. Its
    // shared pointers also keep the books and missions alive during the loop.
    const auto entries = found->second;
    for (const auto& [book, mission] : entries) {
        try {
            book->Change(*mission, tell);
        } catch (const std::exception& error) {
            Logger().Logf(LogLevel::Error, "Failed to apply {0} for {1}: {2}", what, missionID,
                          error.what());
        }
    }
    return true;
}

bool CampaignManager::OnHistory(const History& history) {
    _histories[history.mission_id()] = std::make_shared<const History>(history);
    return TellMissions(history.mission_id(), "completion", [&](MissionWithState& mission) {
        mission.OnMissionCompletionHistorical(history);
        mission.Publish();
    });
}

void CampaignManager::OnEvaluation(const Evaluation& event) {
    const std::string& id = event.mission_id();
    if (!event.has_result()) {
        return Logger().Logf(LogLevel::Warn, "The evaluation of mission {0} has no result", id);
    }
    Logger().Logf(LogLevel::Debug,
                  "Received MissionRequirementEvaluationEvent for MissionID {0}, Satisfied {1}", id,
                  event.result().satisfied());
    const auto found = _missions.find(base::ToLowerAscii(id));
    if (found == _missions.end()) {
        return Logger().Logf(LogLevel::Warn, "Mission with ID {0} not found in any book.", id);
    }
    const auto entries = found->second;
    // Counts the entries whose book is locked. If book a holds m and n, an unmet n leaves it open
    // and the count at 0. When m is unmet as well, a is locked and the count goes from 0 to 1.
    const auto locked = [&entries] {
        return std::ranges::count_if(entries, [](const auto& e) { return e.Book->IsLocked(); });
    };
    const auto before = locked();
    TellMissions(id, "requirement evaluation", [&](MissionWithState& mission) {
        mission.OnMissionRequirementEvaluation(event.result());
    });
    // A changed count means that a book's lock has changed, which can affect volumes and
    // campaigns. Otherwise the map stays empty and no campaign is updated or published, which
    // keeps most of the work out of a push.
    const auto concerned = locked() == before ? decltype(_campaigns)() : _campaigns;
    for (const auto& [_, campaign] : concerned) campaign->Update();
    for (const auto& [book, mission] : entries) book->Publish(*mission);
    for (const auto& [_, campaign] : concerned) campaign->Publish();
}

void CampaignManager::RunInBackground(base::Task<> task, std::string what) {
    base::FireAndForget(std::move(task),
                        [hold = Hold(), this, what](const std::exception_ptr& error) {
                            Logger().Logf(LogLevel::Error, "Error {0}: {1}", what, error);
                        });
}

}  // namespace missions::campaigns
