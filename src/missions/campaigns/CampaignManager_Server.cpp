/*
 * Sends campaign, book and mission requests to the server and feeds the replies into the books and
 * campaigns held in memory. A campaign reply is applied only if the session has not changed since
 * the request and the feed still counts it as news for that campaign. If applying it moves the
 * selected book, the missions of the new book that need evaluation are requested in the
 * background. Evaluation requests are awaited, but their replies are not read here.
 */
#include <algorithm>
#include <set>

#include "base/Containers.h"
#include "base/Exception.h"
#include "base/Text.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/services/campaigns/game/v1/campaigns.pb.h"
#include "missions/services/missions/game/v1/mission.pb.h"

/// The requests of the `CampaignManager` to the server.
namespace missions::campaigns {

using namespace services::campaigns::game::v1;
using platform::LogLevel;
using services::missions::game::v1::MissionsRequirementsEvaluationRequest;

// Not a coroutine: the request is filled before the function returns, and the caller awaits the
// feed's task. The handler captures `this`, so the manager must outlive that task.
base::Task<> CampaignManager::RefreshBookStatuses(Ids bookIds) {
    GetBookStatusesRequest request;
    request.mutable_book_ids()->Assign(bookIds.begin(), bookIds.end());
    return _feed.Ask(
        _campaignsClient.GetBookStatuses(std::move(request)).Response(),
        [this](const BookStatusesResponse& reply) { ApplyBookStatuses(reply.book_statuses()); });
}

// Applies each status on its own, so an unknown book or a rejected status is logged and the rest
// still take effect. Publish() runs once after the loop, even if entries were skipped.
void CampaignManager::ApplyBookStatuses(
    const google::protobuf::RepeatedPtrField<BookStatus>& statuses) {
    for (const BookStatus& status : statuses) {
        const auto book = _books.find(status.book_id());
        if (book == _books.end()) {
            Logger().Logf(LogLevel::Warn, "Book with ID {0} not found in BooksMap",
                          status.book_id());
            continue;
        }
        try {
            // The book keeps the status, so it gets its own copy instead of a pointer into the
            // reply. OnStatus() throws before changing anything, so a rejected status leaves the
            // book as it was.
            book->second->OnStatus(std::make_shared<const BookStatus>(status));
        } catch (const base::ArgumentError& error) {
            Logger().Logf(LogLevel::Error, "Failed to apply a status: {0}", error.what());
        }
    }
    Publish();
}

base::Task<> CampaignManager::RefreshCampaignState(std::string campaignId, bool evaluateMissions) {
    const auto hold = Hold();
    // Both values must be read before the wait; read afterwards, they could no longer show that
    // the session or the news had moved on.
    const int session = _session, asked = _feed.NextNews();
    GetCampaignStateRequest request;
    request.set_campaign_id(Helpers::GetCampaignAssetId(campaignId));
    const auto reply = co_await _campaignsClient.GetCampaignState(std::move(request));
    // A reply from an earlier session ends the task here: nothing is applied, published or
    // evaluated.
    if (session != _session) co_return;
    if (reply.has_campaign_state()) ApplyCampaignState(reply.campaign_state(), asked);
    PublishLists();
    if (!evaluateMissions) co_return;

    Logger().Logf(LogLevel::Info,
                  "Evaluating missions for campaign {0} after refreshing campaign "
                  "state.",
                  campaignId);
    // The request needs the prefixed id and the map the bare one, so the caller may pass either
    // form.
    const auto campaign = _campaigns.find(Helpers::GetCampaignId(campaignId));
    if (campaign == _campaigns.end()) {
        throw base::NotFoundError("Campaign with ID " + campaignId + " not found in CampaignsMap.");
    }
    // The caller does not wait for the evaluation. Without `force`, only missions that report
    // NeedsEvaluation() are sent.
    RunInBackground(
        EvaluateMissionRequirementsForVolumes(campaign->second->Volumes(), false, true),
        "evaluating missions for campaign " + campaignId + " after refreshing campaign state");
}

void CampaignManager::ApplyCampaignState(const CampaignState& state, int asked) {
    const std::string id = Helpers::GetCampaignId(state.campaign_id());
    if (!_feed.IsNews(id, asked)) return;
    const auto found = _campaigns.find(id);
    if (found == _campaigns.end()) {
        return Logger().Logf(LogLevel::Warn, "Campaign with ID {0} not found in CampaignsMap",
                             state.campaign_id());
    }
    const auto campaign = found->second;
    // Taken before ApplyState(), which may replace the current volume or its book; the comparison
    // below needs the old selection.
    const BookPtr before = SelectedBook(*campaign);
    campaign->ApplyState(state);
    campaign->Publish();
    // Compares book objects, so a state that repeats the selection starts no evaluation. The new
    // book may be null, which EvaluateSelectedBook() accepts.
    if (const BookPtr book = SelectedBook(*campaign); book != before) EvaluateSelectedBook(book);
}

// Gives null if no volume is selected or if the volume's current book is not in `_books`.
BookPtr CampaignManager::SelectedBook(const CampaignWithState& campaign) const {
    if (!campaign.CurrentVolume()) return nullptr;
    const auto book = _books.find(campaign.CurrentVolume()->CurrentBook());
    return book == _books.end() ? nullptr : book->second;
}

// The volume id is copied into the request before returning, so the reference need not outlive
// this call, although the returned task may.
base::Task<CampaignPtr> CampaignManager::SelectVolume(std::string campaignId,
                                                      const std::string& volumeId) {
    SelectVolumeRequest request;
    request.set_campaign_id(Helpers::GetCampaignAssetId(campaignId));
    request.set_volume_id(volumeId);
    return Select(std::move(campaignId),
                  _campaignsClient.SelectVolume(std::move(request)).Response());
}

base::Task<CampaignPtr> CampaignManager::SelectBook(std::string campaignId,
                                                    const std::string& volumeId,
                                                    const std::string& bookId) {
    SelectBookRequest request;
    request.set_campaign_id(Helpers::GetCampaignAssetId(campaignId));
    request.set_volume_id(volumeId);
    request.set_book_id(Helpers::GetBookAssetId(bookId));
    return Select(std::move(campaignId),
                  _campaignsClient.SelectBook(std::move(request)).Response());
}

// Shared end of both selections. Unlike in RefreshCampaignState(), a changed session only skips
// applying the state: the campaign is still looked up and returned. A reply without a state or an
// unknown campaign throws.
base::Task<CampaignPtr> CampaignManager::Select(std::string campaignId,
                                                base::Task<CampaignStateResponse> call) {
    const auto hold = Hold();
    const int session = _session, asked = _feed.NextNews();
    const auto reply = co_await std::move(call);
    if (!reply.has_campaign_state()) {
        throw base::InvalidOperationError("Campaign state is null in response.");
    }
    if (session == _session) ApplyCampaignState(reply.campaign_state(), asked);
    const auto campaign = _campaigns.find(Helpers::GetCampaignId(campaignId));
    if (campaign == _campaigns.end()) {
        throw base::NotFoundError("Campaign with ID " + campaignId + " not found in CampaignsMap.");
    }
    co_return campaign->second;
}

// Sends the ids in chunks of up to 20, one after another: 45 ids make requests of 20, 20 and 5. If
// one throws, the later chunks are not sent. The ids are taken by value so that they live across
// the waits.
base::Task<> CampaignManager::EvaluateMissionsRequirements(Ids missionIDs,
                                                           bool shortcircuitOnFailure) {
    const auto hold = Hold();
    int number = 0;
    for (const auto& chunk : base::Chunk(missionIDs, 20)) {
        MissionsRequirementsEvaluationRequest request;
        request.mutable_mission_i_d_s()->Assign(chunk.begin(), chunk.end());
        request.set_shortcircuit_on_failure(shortcircuitOnFailure);
        Logger().Logf(LogLevel::Info,
                      "Evaluating requirements for {0} missions. shortcircuitOnFailure={1} chunk "
                      "{2}",
                      chunk.size(), shortcircuitOnFailure, ++number);
        co_await _missionsClient.EvaluateMissionsRequirements(std::move(request));
    }
}

// Groups the missions by book, so that no request mixes missions of different books.
base::Task<> CampaignManager::EvaluateMissionRequirementsForVolumes(std::vector<VolumePtr> volumes,
                                                                    bool force,
                                                                    bool shortcircuitOnFailure) {
    const auto hold = Hold();
    std::map<std::string, Ids> byBook;
    size_t count = 0;
    for (const VolumePtr& volume : volumes) {
        for (const BookPtr& book : volume->BooksDetails()) {
            // A book listed in several volumes is collected once; otherwise its missions would be
            // sent twice.
            if (byBook.contains(book->ID())) continue;
            for (const MissionPtr& mission : book->Missions()) {
                // `force` adds missions that need no evaluation but do have requirements: with it,
                // a mission with 3 requirements is sent and one with 0 is still skipped.
                if (!mission->NeedsEvaluation() && (!force || mission->Counts().All == 0)) continue;
                byBook[book->ID()].push_back(mission->MissionID());
                ++count;
            }
        }
    }
    Logger().Logf(LogLevel::Info,
                  "Evaluating {0} missions for {1} books. force={2}, shortcircuitOnFailure={3}",
                  count, byBook.size(), force, shortcircuitOnFailure);
    for (const auto& [id, missions] : byBook) {
        co_await EvaluateMissionsRequirements(missions, shortcircuitOnFailure);
    }
}

void CampaignManager::EvaluateSelectedBook(const BookPtr& book) {
    Ids ids;
    // A null book yields an empty list, so clearing the selection sends no request.
    for (const MissionPtr& mission : book ? book->Missions() : MissionList()) {
        if (mission->NeedsEvaluation()) ids.push_back(mission->MissionID());
    }
    if (ids.empty()) return;
    Logger().Logf(LogLevel::Info, "Book selection changed, refreshing missions for {0} missions.",
                  ids.size());
    RunInBackground(EvaluateMissionsRequirements(std::move(ids), false),
                    "evaluating the missions of the selected book");
}

// Collects the missions that name this one as a prerequisite, then those with unsatisfied
// requirements in each book that holds it.
base::Task<> CampaignManager::ReevaluateMissionsAffectedBy(std::string missionID,
                                                           std::string from) {
    const auto hold = Hold();
    Ids ids;
    std::set<std::string> seen;
    const auto add = [&](const MissionWithState& mission) {
        const std::string& id = mission.MissionID();
        if (id.empty() || mission.Counts().All == 0) return;
        // Ids that differ only in case count as one mission; the first spelling found is sent.
        if (seen.insert(base::ToLowerAscii(id)).second) ids.push_back(id);
    };
    for (const auto& [_, entries] : _missions) {
        for (const Entry& entry : entries) {
            const auto& needed = entry.Mission->PrereqMissions();
            if (std::ranges::find(needed, missionID) != needed.end()) add(*entry.Mission);
        }
    }
    const auto places = _missions.find(base::ToLowerAscii(missionID));
    if (places != _missions.end()) {
        for (const Entry& entry : places->second) {
            for (const MissionPtr& mission : entry.Book->Missions()) {
                if (mission->Counts().Satisfied < mission->Counts().All) add(*mission);
            }
        }
    }
    try {
        // `ids` is copied, not moved, because the handler below still reads its size. Standard
        // exceptions from the evaluation end as a warning and do not reach the caller.
        co_await EvaluateMissionsRequirements(ids, false);
    } catch (const std::exception& error) {
        Logger().Logf(LogLevel::Warn, "Failed to re-evaluate {0} missions after {1} for {2}: {3}",
                      ids.size(), from, missionID, error.what());
    }
}

}  // namespace missions::campaigns
