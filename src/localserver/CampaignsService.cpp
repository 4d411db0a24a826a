/*
 * Remembers which volume and book a player has selected in each campaign, and reports the player's
 * progress in books. Selections are stored in the player's state and reached through Of, which
 * checks the campaign and creates its state on first use. Progress isn't stored here: StatusOf
 * assembles it from the book's missions and the counts of MissionsService. When that service
 * reports the end of a mission, the status of the books containing it is pushed to the player.
 */
#include "localserver/CampaignsService.h"

#include <algorithm>

#include "localserver/AssetsService.h"
#include "localserver/MissionsService.h"
#include "localserver/Server.h"
#include "missions/assets/campaigns/client/campaigns.pb.h"
#include "missions/services/campaigns/game/v1/campaigns.methods.h"
#include "missions/services/campaigns/game/v1/events.pb.h"

namespace localserver {

using namespace missions::services::campaigns::game::v1;
using missions::assets::campaigns::client::Book;
using missions::assets::campaigns::client::Campaign;
using missions::assets::campaigns::client::Volume;

CampaignsService::CampaignsService(Server& server)
    : _assets(server.Get<AssetsService>()), _missions(server.Get<MissionsService>()) {
    server.Handle(CampaignServiceMethods::GetCampaignState,
                  [this](const GetCampaignStateRequest& request, Player& player) {
                      CampaignStateResponse reply;
                      *reply.mutable_campaign_state() = Of(player, request.campaign_id());
                      return reply;
                  });

    // Finds a volume or throws. It dereferences the campaign without a check, so call Of first,
    // which rejects unknown campaigns. The result is a copy and stays valid after the campaign's
    // asset is released.
    const auto volumeOf = [this](const std::string& campaignId, const std::string& volumeId) {
        const auto campaign = _assets.Find<Campaign>(campaignId);
        const auto volume = std::ranges::find(campaign->volumes(), volumeId, &Volume::i_d);
        if (volume == campaign->volumes().end()) throw BadRequest("no such volume: " + volumeId);
        return *volume;
    };
    // The handlers outlive this constructor, so they capture the local lookup function by value.
    server.Handle(CampaignServiceMethods::SelectVolume,
                  [=, this](const SelectVolumeRequest& request, Player& player) {
                      CampaignState& state = Of(player, request.campaign_id());
                      // An empty id is accepted and clears the selection. Otherwise the lookup is
                      // made just for its exception, and its result isn't used.
                      if (!request.volume_id().empty())
                          volumeOf(request.campaign_id(), request.volume_id());
                      state.set_current_volume(request.volume_id());
                      CampaignStateResponse reply;
                      *reply.mutable_campaign_state() = state;
                      return reply;
                  });
    server.Handle(CampaignServiceMethods::SelectBook, [=, this](const SelectBookRequest& request,
                                                                Player& player) {
        CampaignState& state = Of(player, request.campaign_id());
        const Volume volume = volumeOf(request.campaign_id(), request.volume_id());
        if (std::ranges::find(volume.books(), request.book_id()) == volume.books().end()) {
            throw BadRequest("no such book: " + request.book_id());
        }
        auto& volumes = *state.mutable_volumes();
        const auto known = std::ranges::find(volumes, request.volume_id(), &VolumeState::volume_id);
        // Keeps one selection per volume: a second choice in the same volume overwrites the first,
        // while choices in other volumes remain. The campaign's current volume isn't changed by
        // this.
        VolumeState& selection = known == volumes.end() ? *volumes.Add() : *known;
        selection.set_volume_id(request.volume_id());
        selection.set_current_book(request.book_id());
        CampaignStateResponse reply;
        *reply.mutable_campaign_state() = state;
        return reply;
    });

    server.Handle(CampaignServiceMethods::GetBookStatus,
                  [this](const GetBookStatusRequest& request, Player& player) {
                      BookStatusResponse reply;
                      *reply.mutable_book_status() = StatusOf(player, request.book_id());
                      return reply;
                  });
    server.Handle(CampaignServiceMethods::GetBookStatuses,
                  [this](const GetBookStatusesRequest& request, Player& player) {
                      BookStatusesResponse reply;
                      // The reply has one status per requested id, in the same order. An unknown
                      // book gets a status without missions, so the positions still match.
                      for (const std::string& id : request.book_ids()) {
                          *reply.add_book_statuses() = StatusOf(player, id);
                      }
                      return reply;
                  });
    // This is an assignment, so it replaces a callback that was set before.
    _missions.Ended = [this](Player& player, const std::string& missionID) {
        // Searches the missions of all books, since nothing maps a mission back to its books. A
        // mission that is part of two books causes two events.
        for (const auto& [id, book] : _assets.All<Book>()) {
            const auto& missions = book->missions();
            if (std::ranges::none_of(missions, [&](const auto& mission) {
                    return mission.mission_i_d() == missionID;
                })) {
                continue;
            }
            BookStatusEvent event;
            *event.mutable_book_status() = StatusOf(player, book->i_d());
            player.Push(event);
        }
    };
}

CampaignState& CampaignsService::Of(Player& player, const std::string& campaignId) {
    const auto campaign = _assets.Find<Campaign>(campaignId);
    if (!campaign) throw BadRequest("no such campaign: " + campaignId);
    // The map's operator creates an empty state if there is none yet.
    CampaignState& state = (*player.State<SavedCampaigns>().mutable_campaigns())[campaignId];
    // An empty campaign id marks a state that was just created. Testing the current volume instead
    // would bring back the first volume after the player has cleared the selection.
    if (state.campaign_id().empty()) {
        state.set_campaign_id(campaignId);
        // A new state starts at the first volume; in a campaign without volumes, nothing is
        // selected.
        if (!campaign->volumes().empty()) state.set_current_volume(campaign->volumes(0).i_d());
    }
    return state;
}

BookStatus CampaignsService::StatusOf(Player& player, const std::string& bookId) {
    BookStatus status;
    status.set_book_id(bookId);
    // Assets of books are filed under a prefix that the book's own id lacks: the id "x" is looked
    // up as "book/x". Callers pass the id without it.
    const auto book = _assets.Find<Book>("book/" + bookId);
    // An unknown book isn't an error, unlike an unknown campaign in Of. The status then contains
    // just the id.
    if (!book) return status;
    for (const auto& details : book->missions()) {
        MissionStatus& mission = *status.add_missions();
        mission.set_mission_id(details.mission_i_d());
        // The counts are queried anew on each call, so a status sent after a mission reflects what
        // MissionsService reports at that moment.
        mission.set_successful_completions(_missions.Completions(player, details.mission_i_d()));
        mission.set_abandons(_missions.Abandons(player, details.mission_i_d()));
    }
    return status;
}

}  // namespace localserver
