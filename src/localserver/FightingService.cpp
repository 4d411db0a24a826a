/*
 * Previews, starts and resolves fights outside missions, previews those of missions, and records
 * what clients send about fights. The constructor registers the handlers, which look up an
 * encounter in the assets and let FightSetups turn it into a setup. A started fight is remembered
 * in the player's SavedFights, and resolving must match it and then clears it. Tracks and uploads
 * belong to the service rather than to a player, so each access to them holds _lock.
 */
#include "localserver/FightingService.h"

#include "localserver/AssetsService.h"
#include "localserver/FightSetups.h"
#include "localserver/MissionMessages.h"
#include "localserver/Server.h"
#include "localserver/fights.pb.h"
#include "missions/assets/missions/common/mission_map.pb.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/errors.pb.h"
#include "trov/services/fighting/game/v1/fighting.methods.h"

namespace localserver {

using namespace trov::services::fighting::game::v1;
using trov::assets::fighting::common::encounters::FightEncounter;
using trov::assets::fighting::common::encounters::StandaloneFightEncounter;
using trov::services::fighting::common::v1::FightError;

namespace {

constexpr size_t LargestTrack = 4 << 20;  // in bytes

// Attaches a FightError to the status, so that clients can read the fight's id from it. The id
// stays empty where no fight has been created yet.
Error Refuse(grpc::StatusCode code, const std::string& reason, const std::string& fightID = "") {
    FightError error;
    error.set_fight_id(fightID);
    return Error(code, reason).With(error);
}

/// Keeps only the latest items.
template <class T>
void Keep(std::vector<T>& latest, T one) {
    // The oldest item is at the front, so the 17th one pushes out the first. Callers must hold the
    // lock that guards the vector.
    if (latest.size() == 16) latest.erase(latest.begin());
    latest.push_back(std::move(one));
}

}  // namespace

FightingService::FightingService(Server& server)
    : _assets(server.Get<AssetsService>()), _setups(server.Get<FightSetups>()) {
    server.Handle(
        FightingServiceMethods::PreviewMissionFight,
        [this](const PreviewMissionFightRequest& request, Player& player) {
            PreviewMissionFightResponse reply;
            const auto mission = _assets.Find<missions::assets::missions::common::Mission>(
                "mission/" + request.mission_i_d());
            if (!mission) throw Refuse(grpc::NOT_FOUND, "there is no such mission");
            for (const auto& encounter : mission->encounters()) {
                if (encounter.i_d() != request.fight_encounter_i_d()) continue;
                const auto fight = UnpackAny<FightEncounter>(encounter.encounter_data().data());
                // If the matching encounter holds another kind of data, the search ends, and the
                // caller gets the same NOT_FOUND as for an unknown id.
                if (!fight) break;
                // Protobuf doesn't store repeated strings contiguously, but TeamOf takes a span,
                // so the ids are copied. Their order matters, because it decides who fights first.
                const auto& ids = request.player_character_i_ds();
                const std::vector<std::string> heroes(ids.begin(), ids.end());
                *reply.mutable_fight_setup() = _setups.Make(_setups.TeamOf(player, heroes), *fight);
                return reply;
            }
            throw Refuse(grpc::NOT_FOUND, "the mission has no such fight");
        });
    server.Handle(FightingServiceMethods::PreviewStandaloneFight,
                  [this](const PreviewStandaloneFightRequest& request, Player&) {
                      PreviewStandaloneFightResponse reply;
                      *reply.mutable_fight_setup() =
                          StandaloneSetup(request.standalone_fight_encounter_i_d());
                      return reply;
                  });
    server.Handle(FightingServiceMethods::StartStandaloneFight,
                  [this](const StartStandaloneFightRequest& request, Player& player) {
                      StartStandaloneFightResponse reply;
                      *reply.mutable_fight_setup() =
                          StandaloneSetup(request.standalone_fight_encounter_i_d());
                      // The setup is made first, so an unknown encounter throws before the state
                      // changes. There is room for one fight per player: starting another one
                      // replaces it, and the earlier one can't be resolved anymore.
                      auto& saved = player.State<SavedFights>();
                      *saved.mutable_standalone() = request;
                      saved.set_standalone_fight_i_d(reply.fight_setup().fight_i_d());
                      return reply;
                  });
    server.Handle(FightingServiceMethods::ResolveStandaloneFight,
                  [this](const ResolveStandaloneFightRequest& request, Player& player) {
                      return Resolve(player, request);
                  });
    server.Handle(FightingServiceMethods::UploadForFightEnd,
                  [this](const UploadForFightEndRequest& request, Call& call) {
                      Server::CheckPlayer(call);
                      UploadForFightEndResponse reply;
                      reply.set_fight_i_d(request.fight_i_d());
                      reply.set_fight_type(request.fight_type());
                      // Each dump gets its own address, made of the fight and the actor: actor 2
                      // of the fight "f1" gets "fights/f1/2". The reply lists them in the order of
                      // the dumps.
                      for (const auto& dump : request.desync_frame_dumps()) {
                          reply.add_desync_frame_dump_uris("fights/" + request.fight_i_d() + "/" +
                                                           std::to_string(dump.actor_i_d()));
                      }
                      const std::lock_guard lock(_lock);
                      Keep(_uploads, request);
                      return reply;
                  });
    HandleTracks(server);
    HandleDiagnostics(server);
}

// Both previewing and starting use this, so they build their setups in the same way. Unlike in
// missions, the left team comes from the encounter too, not from the player's heroes.
FightingService::FightSetup FightingService::StandaloneSetup(const std::string& encounterID) {
    const auto encounter = _assets.Find<StandaloneFightEncounter>(encounterID);
    if (!encounter) throw Refuse(grpc::NOT_FOUND, "there is no such fight: " + encounterID);
    trov::services::fighting::common::v1::FightSetupTeam team;
    *team.mutable_main() = _setups.Fighter(encounter->left_main_character());
    // Calling mutable_bench() would already mark the bench as present, so it is left alone if the
    // encounter has nobody there.
    if (encounter->has_left_bench_character()) {
        *team.mutable_bench() = _setups.Fighter(encounter->left_bench_character());
    }
    return _setups.Make(std::move(team), encounter->fight_encounter());
}

ResolveStandaloneFightResponse FightingService::Resolve(
    Player& player, const ResolveStandaloneFightRequest& request) {
    auto& saved = player.State<SavedFights>();
    const std::string& fightID = request.resolve_data().fight_i_d();
    const auto& started = saved.standalone();
    // Without a started fight, the saved id is empty and would equal an empty id in the request,
    // hence the first check. The others compare the request with the one that started the fight,
    // so a wrong stage or attempt is refused even if the id is right.
    if (fightID.empty() || fightID != saved.standalone_fight_i_d() ||
        started.standalone_fight_encounter_i_d() != request.standalone_fight_encounter_i_d() ||
        started.tutorial_stage_i_d() != request.tutorial_stage_i_d() ||
        started.attempt() != request.attempt()) {
        throw Refuse(grpc::FAILED_PRECONDITION, "this fight isn't being fought", fightID);
    }
    ResolveStandaloneFightResponse reply;
    reply.set_fight_i_d(fightID);
    reply.set_upload_replay(true);
    const auto encounter =
        _assets.Find<StandaloneFightEncounter>(request.standalone_fight_encounter_i_d());
    // The encounter only adds the keys to load. If it can't be found, the fight is still resolved,
    // just without them.
    if (encounter) {
        *reply.mutable_addressable_keys_to_load() = encounter->post_fight_addressable_keys();
    }
    // This must come after the checks, because `started` refers into this state. `fightID` refers
    // to the request and stays valid. Resolving the same fight again is refused, as the saved id
    // is now empty.
    saved.Clear();
    return reply;
}

void FightingService::HandleTracks(Server& server) {
    server.HandleDuplex(FightingServiceMethods::TrackFight, [this](const auto& stream) {
        // The track is shared by the list and the stream's callbacks, so a stream can go on
        // writing even after 16 newer ones have pushed its track out of the list.
        const auto track = std::make_shared<Track>();
        {
            const std::lock_guard lock(_lock);
            Keep(_tracks, track);
        }
        stream->OnMessage([this, track](const TrackFightRequest& message) {
            const std::lock_guard lock(_lock);
            // The size is added before the check, so after one refusal all further messages of
            // this stream are refused too. Exactly 4194304 bytes are still accepted; the message
            // that exceeds them isn't stored.
            track->Size += message.ByteSizeLong();
            if (track->Size > LargestTrack) throw BadRequest("this is too much data");
            track->Messages.push_back(message);
        });
        stream->OnComplete([this, track, stream] {
            {
                // The inner block releases the lock before the reply is sent, so a slow stream
                // doesn't hold up the others.
                const std::lock_guard lock(_lock);
                track->IsComplete = true;
            }
            stream->Send(TrackFightResponse());
        });
    });
}

// Copies the tracks themselves, not the pointers, so callers can read them without the lock while
// streams are still adding messages.
std::vector<FightingService::Track> FightingService::Tracks() const {
    const std::lock_guard lock(_lock);
    std::vector<Track> tracks;
    for (const auto& track : _tracks) tracks.push_back(*track);
    return tracks;
}

std::vector<UploadForFightEndRequest> FightingService::Uploads() const {
    const std::lock_guard lock(_lock);
    return _uploads;
}

}  // namespace localserver
