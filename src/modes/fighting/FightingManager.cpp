/*
 * Starts fights and fight missions on the server and remembers which fight is active. A start
 * method copies `_session`, awaits the reply, calls `ExpectSession` and only then publishes a
 * `FightIdentifier` through `_activeFight`, so a failed or outdated start leaves the previous
 * fight in place. For duels and trials another manager has made the request, and the methods here
 * just publish. Mission starts and previews return the server's data without touching the active
 * fight.
 */
#include "modes/fighting/FightingManager.h"

#include "economy/brokerage/BrokeragePresentationManager.h"
#include "heroes/roster/CharactersManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/DebugFightingManager.h"
#include "modes/fighting/FightPayloads.h"
#include "modes/fighting/MissionFightElements.h"
#include "platform/core/Root.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "trov/services/fighting/common/v1/fighting.pb.h"
#include "trov/services/fighting/diagnostic/fighting.pb.h"
#include "trov/services/fighting/game/v1/fighting.pb.h"

namespace modes {

using namespace trov::assets::fighting::common::encounters;
using namespace trov::services::fighting::game::v1;

namespace {

FightResolveCharacter TeamMember(const heroes::ICharacter& hero) {
    FightResolveCharacter member;
    member.set_character(hero.ID());
    member.set_template_(hero.TemplateID());
    return member;
}

/// Returns the reply's setup, which keeps the whole reply alive. Throws if the reply has none.
template <class Reply>
FightingManager::FightSetupPtr SetupIn(Reply reply) {
    if (!reply.has_fight_setup()) {
        throw base::InvalidOperationError("The server's response has no fight setup");
    }
    const auto whole = std::make_shared<const Reply>(std::move(reply));
    // This aliasing pointer points at the nested setup but shares ownership of the reply, so the
    // setup needs no copy.
    return {whole, &whole->fight_setup()};
}

}  // namespace

FightingManager::FightingManager(platform::Root& root)
    : Manager(root, "fighting"), _client{root.CallInvoker()}, _pvpClient{root.CallInvoker()} {}

FightingManager::~FightingManager() = default;

void FightingManager::Init() {
    AddMissionFightElements(Missions());
    FollowMissionVars();
    InitTracking();
    // The presentation manager is optional: a null result just skips the registration, whereas
    // `Missions` insists on its manager.
    if (auto* const presentation =
            Root().GetManagerOfType<economy::BrokeragePresentationManager>()) {
        presentation->RegisterBrokeragePresentationProvider("fmdp", *this);
        presentation->RegisterBrokeragePresentationProvider("fmda", *this);
    }
}

base::Task<> FightingManager::Shut() {
    ShutTracking();
    _subs.Clear();
    co_return;
}

base::Task<> FightingManager::OnLogin() {
    _feed.Begin();
    co_return;
}

base::Task<> FightingManager::OnLogout() {
    _feed.End();
    co_return;
}

void FightingManager::Forget() {
    // Invalidates the starts that are still waiting: one that copied session 4 finds 5 after its
    // reply and throws in `ExpectSession`.
    ++_session;
    _report = nullptr;
    _waitingForFinalization = nullptr;
    _activeFight.SetValue(nullptr);
    _fightEnd.SetValue(nullptr);
}

void FightingManager::ExpectSession(int session) const {
    if (session != _session) throw base::CancelledError("the player has logged out");
}

missions::MissionManager& FightingManager::Missions() const {
    return Root().MustGetManagerOfType<missions::MissionManager>();
}

base::Task<std::pair<FightingManager::FightSetupPtr, FightingManager::EncounterReplyPtr>>
FightingManager::MoveToAndStartFight(std::string missionID, std::string nodeID,
                                     CharacterList heroes) {
    const auto hold = Hold();
    FightEncounterStartData data;
    for (const auto& hero : heroes) data.add_characters(hero->ID());
    const int session = _session;
    auto reply = co_await Missions().MoveToAndStartEncounter(missionID, nodeID, &data);
    // Comes before the look at the reply, so that after a logout even a null reply ends in an
    // exception and not in an ordinary result.
    ExpectSession(session);
    if (!reply) co_return {};
    const auto result = std::make_shared<const EncounterOpResponse>(*std::move(reply));
    auto setup = FightPayloads::TryUnpack<FightSetup>(result->start_executor_data(), Logger());
    // Missing or damaged data means that no fight has begun. The active fight stays, and the
    // caller can look for the reason in the reply.
    if (!setup) co_return {nullptr, result};
    // Reads the fight's ID from `setup`, so it has to come before the last statement, which moves
    // the setup out. The two IDs can be moved because the request no longer needs them.
    _activeFight.OnNext(std::make_shared<const FightIdentifier>(FightIdentifier{
        FightType::Encounter, setup->fight_i_d(), std::move(missionID), std::move(nodeID)}));
    co_return {std::make_shared<const FightSetup>(*std::move(setup)), result};
}

base::Task<FightingManager::FightSetupPtr> FightingManager::StartStandaloneFight(
    std::string tutorialStageID, std::string standaloneFightEncounterID, uint32_t attempt) {
    const auto hold = Hold();
    StartStandaloneFightRequest request;
    // The IDs are copied into the request, not moved, because the identifier below needs them once
    // the reply has arrived.
    request.set_tutorial_stage_i_d(tutorialStageID);
    request.set_standalone_fight_encounter_i_d(standaloneFightEncounterID);
    request.set_attempt(attempt);
    const int session = _session;
    // Throws for a reply without a setup, before the active fight has changed.
    const auto setup = SetupIn(co_await _client.StartStandaloneFight(std::move(request)));
    ExpectSession(session);
    _activeFight.OnNext(std::make_shared<const FightIdentifier>(
        FightIdentifier{FightType::Standalone, setup->fight_i_d(), std::move(tutorialStageID),
                        std::move(standaloneFightEncounterID), attempt}));
    co_return setup;
}

base::Task<FightingManager::FightSetupPtr> FightingManager::StartDebugFight(
    trov::services::fighting::diagnostic::DebugStartFightRequest request) {
    const auto hold = Hold();
    const int session = _session;
    const auto setup = std::make_shared<const FightSetup>(
        co_await Root().MustGetManagerOfType<DebugFightingManager>().Debug_StartFight(
            std::move(request)));
    ExpectSession(session);
    _activeFight.OnNext(std::make_shared<const FightIdentifier>(
        FightIdentifier{FightType::Debug, setup->fight_i_d()}));
    co_return setup;
}

void FightingManager::OnDuelStarted(std::string fightID) {
    _activeFight.OnNext(std::make_shared<const FightIdentifier>(
        FightIdentifier{FightType::Duel, std::move(fightID)}));
}

void FightingManager::OnTrialFightStarted(std::string trialID, std::string fightID) {
    _activeFight.OnNext(std::make_shared<const FightIdentifier>(
        FightIdentifier{FightType::Trial, std::move(fightID), std::move(trialID)}));
}

void FightingManager::DropFight(const std::string& fightID) {
    const FightIdentifierPtr fight = _activeFight.Value();
    // Leaves a newer fight alone when a late call names an older one.
    if (fight && fight->FightID == fightID) _activeFight.OnNext(nullptr);
}

FightingManager::FightMissionData FightingManager::MissionTeam(const CharacterList& heroes) const {
    FightMissionData data;
    for (const auto& hero : heroes) *data.add_team_characters() = TeamMember(*hero);
    return data;
}

// Turns the IDs into heroes of the roster, lets the other overload send them, and reads the
// resulting data back from the first mission state in the reply. The result is null if there is no
// such state or its data can't be unpacked.
base::Task<FightingManager::FightMissionDataPtr> FightingManager::StartFightMission(
    std::string missionID, Ids heroIDs) {
    const auto hold = Hold();
    const auto& roster = Root().MustGetManagerOfType<heroes::CharactersManager>();
    CharacterList team;
    for (const std::string& id : heroIDs) {
        // An unknown ID gives null and is left out, so the team keeps the order of the list but
        // may be shorter, or even empty.
        if (auto hero = roster.TryGetCharacter(id)) team.push_back(std::move(hero));
    }
    const auto reply = co_await StartFightMission(missionID, team);
    if (reply.mission_states().empty()) co_return nullptr;
    auto data = FightPayloads::TryUnpack<FightMissionData>(reply.mission_states(0).mission_data(),
                                                           Logger());
    co_return data ? std::make_shared<const FightMissionData>(*std::move(data)) : nullptr;
}

base::Task<FightingManager::MissionStatesResponse> FightingManager::StartFightMission(
    const std::string& missionID, const CharacterList& heroes) {
    const FightMissionData data = MissionTeam(heroes);
    return Missions().StartMission(missionID, &data);
}

base::Task<FightingManager::MissionStatesResponse> FightingManager::StartPvpFightMission(
    const std::string& missionID, const std::string& opponentEntityID,
    const CharacterList& heroes) {
    FightMissionData data = MissionTeam(heroes);
    // The opponent's ID is all that is added to the team data of an ordinary fight mission.
    data.set_opponent_entity_i_d(opponentEntityID);
    return Missions().StartMission(missionID, &data);
}

base::Task<FightingManager::FightSetupPtr> FightingManager::PreviewMissionFight(
    std::string missionID, std::string encounterID, Ids playerHeroIDs) {
    PreviewMissionFightRequest request;
    request.set_mission_i_d(std::move(missionID));
    request.set_fight_encounter_i_d(std::move(encounterID));
    request.mutable_player_character_i_ds()->Assign(playerHeroIDs.begin(), playerHeroIDs.end());
    // A preview publishes no identifier, so it needs no session check either.
    co_return SetupIn(co_await _client.PreviewMissionFight(std::move(request)));
}

base::Task<FightingManager::FightSetupPtr> FightingManager::PreviewStandaloneFight(
    std::string standaloneFightEncounterID) {
    PreviewStandaloneFightRequest request;
    request.set_standalone_fight_encounter_i_d(std::move(standaloneFightEncounterID));
    co_return SetupIn(co_await _client.PreviewStandaloneFight(std::move(request)));
}

}  // namespace modes
