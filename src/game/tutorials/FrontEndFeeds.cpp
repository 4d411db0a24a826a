/*
 * Turns events of the client into things that front-end scripts can react to: game messages for
 * what happens at one moment, and global variables for states that scripts can look up. The
 * constructor subscribes to the sources, and the callbacks hand their results to the scripting
 * manager. Names that come from the client are first translated by Find into ids of string assets.
 * The last screen is remembered so that PresentScreen can repeat it, and the map category stored
 * by OnFteEvent decides which mission FollowHealth reads.
 */
#include "game/tutorials/FrontEndFeeds.h"

#include <algorithm>

#include "economy/objectives/ObjectivesManager.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/tutorials/FrontEndScriptingManager.h"
#include "heroes/roster/CharactersManager.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionManager.h"
#include "modes/fighting/FightingManager.h"
#include "platform/assets/Fixed.h"
#include "platform/core/Root.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "screens/fightsetup/MissionStartHelper.h"
#include "simulation/scripts/messages/GameMessage.h"
#include "simulation/variables/VariableConstants.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {

using namespace simulation;
using namespace simulation::GameMessageConstants;

namespace {

constexpr const char* strings = "Lattix/DB/Strings/";

// Meant for enums and whole numbers: the cast to int32_t drops any fraction before the value
// becomes an FP.
template <class T>
FP Number(T value) {
    return FP(static_cast<int32_t>(value));
}

}  // namespace

// The callbacks capture this, so their subscriptions are kept in members. Without a current root
// only the screen and UI message feeds are set up, since the others need its managers.
FrontEndFeeds::FrontEndFeeds(FrontEndScriptingManager& scripting) : _scripting(scripting) {
    if (auto* const screens = ui::ScreenManager::Instance()) {
        _subs.Add(screens->ScreenState().Subscribe(
            [this](const ui::ScreenStateInfo& info) { OnScreenStateChanged(info); }));
    }
    _subs.Add(ui::GameUIManager::OnUIMessage<ui::TrovFteEventMessage>().Subscribe(
        [this](const ui::TrovFteEventMessage& message) { OnFteEvent(message); }));
    const auto root = ZEK::CurrentRoot();
    if (!root) return;
    // Skip must come before WhereNotNull, so that it drops the first value even if that is null.
    // The other way round, a null would be filtered out first and Skip would swallow the next real
    // fight end.
    _subs.Add(root->MustGetManagerOfType<modes::FightingManager>()
                  .FightEndAsObservable()
                  .Skip(1)  // the last fight has already been reported
                  .WhereNotNull()
                  .Subscribe([this](const modes::FightEndPtr& end) { OnFightEnd(*end); }));
    FollowMissions(*root);
    FollowObjectives(*root);
    FollowRankUps(*root);
    FollowHealth(*root);
}

// Translates a name into the id of its string asset, so "encounter" in "FightTypes/" is looked up
// as "Lattix/DB/Strings/FightTypes/encounter". An empty name gives an empty Text silently; a
// missing asset gives one too, but logs a warning. Callers can test Id to tell whether there was a
// match.
FrontEndFeeds::Text FrontEndFeeds::Find(const std::string& folder, const std::string& name) const {
    if (name.empty()) return {};
    const std::string path = strings + folder + name;
    if (_scripting.Content().Assets.FindByPath<SimString>(path)) {
        return Text(_scripting.Content().Assets.IdOf(path));
    }
    engine::Log::Warning("FrontEndScriptingManager: Missing " + path);
    return {};
}

FrontEndFeeds::Text FrontEndFeeds::ScreenText(const std::string& id) const {
    const std::string folder = "ScreenIDs/";
    if (id.empty()) return Find(folder, "NullOrEmpty");
    // Looked up here first because Find would log its own warning for a missing id.
    const bool isKnown =
        _scripting.Content().Assets.FindByPath<SimString>(strings + folder + id) != nullptr;
    if (isKnown) return Find(folder, id);
    // This overlay falls back to UnknownScreen as well, but without a warning.
    if (id != "ProcessingModal") {
        engine::Log::Warning("FrontEndScriptingManager: Missing Screen ID " + id +
                             " — falling back to UnknownScreen");
    }
    return Find(folder, "UnknownScreen");
}

FrontEndFeeds::Arguments FrontEndFeeds::ScreenArguments() const {
    return {{ARG_OnScreenChange_ScreenID, _screen},
            {ARG_OnScreenChange_ScreenState, Number(_screenState)}};
}

// Packs the last screen seen by OnScreenStateChanged into a command of its own, with the same
// arguments as the message sent at the time. The caller decides where the command goes.
std::shared_ptr<Command> FrontEndFeeds::PresentScreen() const {
    const auto command = std::make_shared<CommandGameMessage>();
    command->GameMessageType = OnScreenChange;
    command->Args = ScreenArguments();
    return command;
}

void FrontEndFeeds::OnScreenStateChanged(const ui::ScreenStateInfo& info) {
    const auto& screens = *ui::ScreenManager::Instance();
    // Both stack variables are updated on every event, whatever its type, and before the message
    // is sent, so that they aren't behind the message that a script reacts to.
    _scripting.SetGlobalVariable(VariableConstants::ScreenManager_TopOfScreenStack,
                                 ScreenText(screens.TopOfScreenStackID()));
    _scripting.SetGlobalVariable(VariableConstants::ScreenManager_TopOfOverlayStack,
                                 ScreenText(screens.TopOfOverlayStackID()));
    if (info.EventType == ui::ScreenEventType::Overlay) {
        // An event without a direction counts as Forward.
        const auto direction = info.TransitionDirection.value_or(ui::ScreenDirection::Forward);
        _scripting.SendGameMessage(OnScreenOverlayEvent,
                                   {{ARG_OnScreenChange_ScreenID, ScreenText(info.ScreenId)},
                                    {ARG_OnScreenOverlay_TransitionDirection, Number(direction)}});
    } else if (info.EventType == ui::ScreenEventType::Screen) {
        // Stored before sending, because ScreenArguments reads these fields. Overlay events leave
        // them alone, so PresentScreen repeats the last real screen.
        _screen = ScreenText(info.ScreenId);
        _screenState = info.ScreenState;
        _scripting.SendGameMessage(OnScreenChange, ScreenArguments());
    }
}

void FrontEndFeeds::OnFteEvent(const ui::TrovFteEventMessage& message) {
    const std::string folder = "FTEEventMessages/";
    const bool isMap = message.Type == ui::FteEventType::MissionMapReady;
    // Keeps the raw category, before any lookup can fail, because FollowHealth compares it with
    // the categories of activities and not with string assets.
    if (isMap && !message.Context.empty()) _mapCategory.SetValue(message.Context);
    const Text type = Find(folder, base::TextOf(message.Type));
    // A type without a string asset sends no message, as scripts would have nothing to compare.
    if (!type.Id) return;
    Arguments arguments = {{ARG_OnFTEEvent_Type, type}};
    // The context is optional: if it is empty or has no asset, the message goes out with the type
    // alone, and the map category variable keeps its former value.
    if (const Text context = Find(folder, message.Context); context.Id) {
        arguments.push_back({ARG_OnFTEEvent_Context, context});
        if (isMap) _scripting.SetGlobalVariable(VariableConstants::Mission_Map_Category, context);
    }
    _scripting.SendGameMessage(OnFTEEvent, std::move(arguments));
}

void FrontEndFeeds::OnFightEnd(const modes::FightEnd& end) {
    // The constant needs its namespace here, because the plain name would mean this method.
    _scripting.SendGameMessage(GameMessageConstants::OnFightEnd,
                               {{ARG_OnFightEnd_FightType, Find("FightTypes/", end.FightType)},
                                {ARG_OnFightEnd_ResolveState, Number(end.ResolveState)}});
    // Only encounters that carry a mission state belong to a mission node; they send a second
    // message after the general one.
    if (end.FightType == "encounter" && end.EncounterResult &&
        end.EncounterResult->has_mission_state()) {
        OnMissionNodeResolved(end);
    }
}

void FrontEndFeeds::OnMissionNodeResolved(const modes::FightEnd& end) {
    const auto& fighting = ManagerOf<modes::FightingManager>();
    const missions::MissionPtr mission = ManagerOf<missions::MissionManager>().GetMission(
        end.EncounterResult->mission_state().mission_i_d());
    // The map, the node and its encounter may each be absent; the fight then counts as not being
    // against a boss.
    const missions::NodePtr node = mission->Map() ? mission->Map()->HereNode() : nullptr;
    const auto encounter = node ? fighting.GetFightEncounter(*node) : std::nullopt;
    // Ends up as the lowest health in the team, starting from full health as 1. With heroes at 0.9
    // and 0.4 and one without a health value the result is 0.4; without fight data it stays 1.
    FP weakest = Number(1);
    if (const auto data = fighting.GetFightMissionFromData(mission->MissionData())) {
        for (const auto& hero : data->team_characters()) {
            // Empty positions have no hero to count, and a hero without a health value is taken to
            // be at full health, which can't lower the minimum.
            if (hero.character().empty() || !hero.has_health()) continue;
            weakest = std::min(weakest, zek::assets::fixedpoint::common::ToFP(hero.health()));
        }
    }
    _scripting.SendGameMessage(
        GameMessageConstants::OnMissionNodeResolved,
        {{ARG_OnMissionNodeResolved_Category,
          Find("FTEEventMessages/", ui::MissionStartHelper::GetActivityCategory(*mission))},
         {ARG_OnMissionNodeResolved_IsBoss, encounter && encounter->node_type() == "boss"},
         {ARG_OnMissionNodeResolved_ResolveState, Number(end.ResolveState)},
         {ARG_OnMissionNodeResolved_MinTeamHp, weakest}});
}

// Mirrors the completion of missions into script variables. A mission takes part if an asset named
// after its ID exists: for an ID "m1" that is "Variables/FTE/m1_complete" below the strings
// folder. The list can be published repeatedly, so _missions also records which missions are
// already followed.
void FrontEndFeeds::FollowMissions(platform::Root& root) {
    auto& missions = root.MustGetManagerOfType<missions::MissionManager>();
    _subs.Add(missions.MissionsAsObservable().Subscribe([this, &missions](const auto& all) {
        for (const auto& mission : all) {
            // Only a few missions have a variable.
            const std::string path =
                std::string(strings) + "Variables/FTE/" + mission->ID() + "_complete";
            auto& assets = _scripting.Content().Assets;
            if (_missions.contains(mission->ID()) || !assets.FindByPath<VariableDef>(path)) {
                continue;
            }
            // The asset reference is copied into the callback, since path and assets are local to
            // this loop.
            _missions[mission->ID()] = mission->IsCompleteAsObservable().Subscribe(
                [this, variable = AssetRef<VariableDef>(assets.IdOf(path))](bool isComplete) {
                    _scripting.SetGlobalVariable(variable, isComplete);
                });
            // Requested after subscribing, so that the callback is in place when the refreshed
            // state arrives. Nothing waits for the result.
            base::FireAndForget(missions.RefreshMission(mission->ID()));
        }
    }));
}

void FrontEndFeeds::FollowObjectives(platform::Root& root) {
    using economy::objectives::ObjectiveState;
    _subs.Add(root.MustGetManagerOfType<economy::objectives::ObjectivesManager>()
                  .ObjectivesAsObservable()
                  .Subscribe([this](const auto& all) {
                      for (const auto& objective : all) {
                          // The ID is inserted only if the objective is complete, and insert
                          // reports true only the first time. Later lists that still contain the
                          // objective therefore send nothing, nor does one that becomes complete
                          // again.
                          const bool isNew = objective->Now().State == ObjectiveState::Complete &&
                                             _completedObjectives.insert(objective->ID()).second;
                          if (!isNew) continue;
                          _scripting.SendGameMessage(
                              OnObjectiveComplete,
                              {{ARG_OnObjectiveComplete_Category,
                                Find("ObjectiveCategories/", objective->Category())}});
                      }
                  }));
}

// Keeps a variable that tells whether some hero is ready for the first rank-up. If a hero is
// already at rank 2 or higher when this runs, nothing is subscribed and the variable isn't
// touched.
void FrontEndFeeds::FollowRankUps(platform::Root& root) {
    const auto& roster = root.MustGetManagerOfType<heroes::CharactersManager>();
    // A player who has already ranked up a hero needs no hint.
    const auto hasRankedUp = [](const auto& hero) { return hero->Rank() >= 2; };
    const auto heroes = roster.Characters();
    if (std::ranges::any_of(heroes, hasRankedUp)) return;
    // With a level gate of 10, a rank 1 hero is ready at level 10 but not at level 9. After
    // ranking up, the hero no longer counts, because the rank must be exactly 1.
    const auto isReady = [](const heroes::ICharacter::ValuesPtr& hero) {
        return hero->Rank == 1 && hero->LevelXP.Level == hero->LevelGate;
    };
    _subs.Add(roster.CharactersAsObservable()
                  .SelectSwitch([isReady](const auto& all) {
                      // The constant false gives CombineLatest a source even when the roster is
                      // empty, and it can't change the result, which asks whether any value is
                      // true. Each new roster replaces the previous set of subscriptions.
                      std::vector<base::Observable<bool>> ready = {base::Return(false)};
                      for (const auto& hero : all) {
                          ready.push_back(hero->NowAsObservable().Select(isReady));
                      }
                      return base::CombineLatest(ready).Select([](const std::vector<bool>& each) {
                          return std::ranges::find(each, true) != each.end();
                      });
                  })
                  .DistinctUntilChanged()
                  .Subscribe([this](bool isAnyReady) {
                      _scripting.SetGlobalVariable(VariableConstants::character_rank_up_ready,
                                                   isAnyReady);
                  }));
}

// Publishes the health of the team in the mission whose map was opened last. The category is
// matched with an activity, the activity gives a mission ID, and the mission's data gives the
// team. A change at any of these stages updates the variables.
void FrontEndFeeds::FollowHealth(platform::Root& root) {
    using FightDataPtr = modes::FightingManager::FightMissionDataPtr;
    const auto& missions = root.MustGetManagerOfType<missions::MissionManager>();
    const auto& fighting = root.MustGetManagerOfType<modes::FightingManager>();
    // Takes the first activity of the category; an empty ID means that there is none.
    const auto missionOf = [](const pursuits::ActivitiesManager::List& activities,
                              const std::string& category) {
        const auto found =
            std::ranges::find(activities, category, &pursuits::ActivityWithState::Category);
        return found == activities.end() ? std::string() : found->ID;
    };
    // Set by OnFteEvent when a map is ready, so opening a map of another category can switch the
    // mission. An activity update that leads to the same ID is filtered out below and keeps the
    // current subscription.
    const base::Observable<std::string> category = _mapCategory;
    _subs.Add(base::CombineLatest(
                  missionOf,
                  root.MustGetManagerOfType<pursuits::ActivitiesManager>().ActivitiesAsObservable(),
                  category)
                  .DistinctUntilChanged()
                  .SelectSwitch([&](const std::string& id) -> base::Observable<FightDataPtr> {
                      // Null stands for "no mission" and resets the variables to -1. Null fight
                      // data from an existing mission is filtered out further down, so it leaves
                      // the variables as they are.
                      if (id.empty()) return base::Return(FightDataPtr());
                      return missions.GetMission(id)
                          ->MissionDataAsObservable()
                          .Select([&fighting](const missions::MissionPayloadPtr& data) {
                              return fighting.GetFightMissionFromData(data);
                          })
                          .WhereNotNull();
                  })
                  .Subscribe([this](const FightDataPtr& data) {
                      using namespace VariableConstants;
                      constexpr VariableConstants::Ref places[] = {
                          Mission_Fighter1_RemainingHp, Mission_Fighter2_RemainingHp,
                          Mission_Fighter3_RemainingHp, Mission_Fighter4_RemainingHp,
                          Mission_Fighter5_RemainingHp, Mission_Fighter6_RemainingHp};
                      // Position and variable go together by index. A team of a hero at 0.5, an
                      // empty position and a hero without a health value gives 0.5, -1, 1, and
                      // then -1 for the remaining variables.
                      int place = 0;
                      for (const auto variable : places) {
                          FP health = Number(-1);  // no hero in this position
                          // The team may be shorter than the list of variables; the rest must
                          // still be written, or they would keep values from an earlier team.
                          if (data && place < data->team_characters_size()) {
                              const auto& hero = data->team_characters(place);
                              if (!hero.character().empty()) {
                                  health =
                                      hero.has_health()
                                          ? zek::assets::fixedpoint::common::ToFP(hero.health())
                                          : Number(1);
                              }
                          }
                          _scripting.SetGlobalVariable(variable, health);
                          ++place;
                      }
                  }));
}

}  // namespace game
