/*
 * Carries requested changes to the interface's state as plain values. Code builds an action and
 * passes it to `GameUIManager::Instance().Store.Dispatch`, and the reducer listed for that type in
 * `ActionReducers` writes its fields into the next `RootState`. The constructors only store their
 * arguments, so null, blank and duplicate values are dealt with by the reducers. Larger objects
 * travel as a `shared_ptr` to const, so that the action and the state can share one object that
 * neither changes through it. A new action type also needs a reducer, or dispatching it leaves the
 * state's fields as they are.
 */
#pragma once

#include "platform/statestore/ReduxAction.h"
#include "player/services/level_rewards/common/v1/level_rewards.fwd.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "ui/core/store/RootState.h"

/// The actions of the interface's store. `RootReducers` defines how they change the state.
namespace ui {

using platform::ReduxAction;

// Switches the whole HUD on or off. It also empties the lists of hidden and excepted elements, so
// it undoes earlier uses of `SetHudElementVisibility` and `SetHudInvisibleExcept`.
struct SetHudVisibility : ReduxAction {
    explicit SetHudVisibility(bool visible) : Visible(visible) {}
    bool Visible;
};

/// Adds elements to the hidden ones, or removes them. `std::nullopt` in place of names shows all
/// elements.
struct SetHudElementVisibility : ReduxAction {
    // The reducer tests for missing names before it looks at `Visible`, so both values of
    // `visible` give the same result here.
    SetHudElementVisibility(bool visible, std::nullopt_t) : Visible(visible) {}
    // The HUD as a whole is switched on even if `visible` is false, since hiding works through the
    // list of names. Empty names are skipped when hiding.
    SetHudElementVisibility(bool visible, std::vector<std::string> elementNames)
        : Visible(visible), ElementNames(std::move(elementNames)) {}
    bool Visible;
    std::optional<std::vector<std::string>> ElementNames;
};

// Switches the HUD on and replaces the previous exceptions instead of adding to them. The given
// names also leave the list of hidden elements; other hidden names stay in it.
struct SetHudInvisibleExcept : ReduxAction {
    explicit SetHudInvisibleExcept(std::vector<std::string> elementNames)
        : ElementNames(std::move(elementNames)) {}
    std::vector<std::string> ElementNames;
};

/// Disables the home screen's elements except for these. `std::nullopt` enables all of them.
struct SetHomeDisabledExceptions : ReduxAction {
    explicit SetHomeDisabledExceptions(std::optional<std::vector<std::string>> elementNames)
        : ElementNames(std::move(elementNames)) {}
    std::optional<std::vector<std::string>> ElementNames;
};

struct SetInWorldUIVisibility : ReduxAction {
    explicit SetInWorldUIVisibility(bool isVisible) : IsVisible(isVisible) {}
    bool IsVisible;
};

struct SetInWorldDebugView : ReduxAction {
    explicit SetInWorldDebugView(bool visible) : Visible(visible) {}
    bool Visible;
};

struct SetAIToggleVisibility : ReduxAction {
    explicit SetAIToggleVisibility(bool useToggle) : UseToggle(useToggle) {}
    bool UseToggle;
};

struct SetInWorldTestText : ReduxAction {
    explicit SetInWorldTestText(std::string text) : Text(std::move(text)) {}
    std::string Text;
};

struct SetHelpScreens : ReduxAction {
    explicit SetHelpScreens(std::vector<std::string> screens) : Screens(std::move(screens)) {}
    std::vector<std::string> Screens;
};

// Replaces the local player's data as a whole. Fields that the caller leaves at their defaults
// overwrite what the state held, so use the narrower actions below to change a part.
struct SetPlayerData : ReduxAction {
    explicit SetPlayerData(PlayerData data) : Data(std::move(data)) {}
    PlayerData Data;
};

// Changes the avatar, name, level, username and frame, but leaves the XP as it is.
// `SetPlayerDataFromPlayerLevel` sets the level too, so the action dispatched last decides it.
struct SetPlayerProfile : ReduxAction {
    explicit SetPlayerProfile(pursuits::TrovPlayerProfile profile) : Profile(std::move(profile)) {}
    pursuits::TrovPlayerProfile Profile;
};

/// Null when the player logs out, which resets the player's data.
struct SetPlayerDataFromPlayerLevel : ReduxAction {
    using PlayerLevelInfo = player::services::level_rewards::common::v1::PlayerLevelInfo;
    explicit SetPlayerDataFromPlayerLevel(std::shared_ptr<const PlayerLevelInfo> data)
        : Data(std::move(data)) {}
    std::shared_ptr<const PlayerLevelInfo> Data;
};

// Lasts until the next `SetPlayerProfile`, which overwrites the avatar with the profile's image.
struct SetPlayerAvatar : ReduxAction {
    explicit SetPlayerAvatar(std::string avatar) : Avatar(std::move(avatar)) {}
    std::string Avatar;
};

struct SetPlayerFrame : ReduxAction {
    explicit SetPlayerFrame(std::string frame) : Frame(std::move(frame)) {}
    std::string Frame;
};

// Sets both values in one change, so no subscriber sees the new health next to the old maximum.
// Like the other actions with an `EntityID`, it adds the fighter if the id is new.
struct SetEntityHealthComplete : ReduxAction {
    SetEntityHealthComplete(uint32_t entityId, float health, float maxHealth)
        : EntityID(entityId), Health(health), MaxHealth(maxHealth) {}
    uint32_t EntityID;
    float Health;
    float MaxHealth;
};

// The value is stored as given, without limiting it to the maximum: 120 stays 120 for a fighter
// whose `MaxHealth` is 100.
struct SetEntityHealth : ReduxAction {
    SetEntityHealth(uint32_t entityId, float health) : EntityID(entityId), Health(health) {}
    uint32_t EntityID;
    float Health;
};

// Doesn't rescale the current health. A fighter with 50 of 100 has 50 of 200 after a new maximum
// of 200.
struct SetEntityMaxHealth : ReduxAction {
    SetEntityMaxHealth(uint32_t entityId, float maxHealth)
        : EntityID(entityId), MaxHealth(maxHealth) {}
    uint32_t EntityID;
    float MaxHealth;
};

// May come before or after the actions for health, since whichever arrives first adds the fighter
// and the others fill in their own fields.
struct SetEntityPresentables : ReduxAction {
    SetEntityPresentables(uint32_t entityId, std::string name, std::string colour)
        : EntityID(entityId), Name(std::move(name)), Colour(std::move(colour)) {}
    uint32_t EntityID;
    std::string Name;
    std::string Colour;
};

// The text is kept apart from the numbers. A change of health doesn't update it, so the sender has
// to dispatch both.
struct SetEntityHealthText : ReduxAction {
    SetEntityHealthText(uint32_t entityId, std::string text)
        : EntityID(entityId), Text(std::move(text)) {}
    uint32_t EntityID;
    std::string Text;
};

struct SetPlayerPosition : ReduxAction {
    explicit SetPlayerPosition(PlayerPosition position) : Position(position) {}
    PlayerPosition Position;
};

struct SetIsNetworkGame : ReduxAction {
    explicit SetIsNetworkGame(bool isNetworkGame) : IsNetworkGame(isNetworkGame) {}
    bool IsNetworkGame;
};

struct SetPausingDisabled : ReduxAction {
    explicit SetPausingDisabled(bool pausingDisabled) : PausingDisabled(pausingDisabled) {}
    bool PausingDisabled;
};

// Replaces the whole list. To complete one objective, send all of them again with that one
// changed.
struct SetObjectivesList : ReduxAction {
    explicit SetObjectivesList(std::vector<Objective> objectivesList)
        : ObjectivesList(std::move(objectivesList)) {}
    std::vector<Objective> ObjectivesList;
};

struct SetGameState : ReduxAction {
    explicit SetGameState(std::string gameState) : GameState(std::move(gameState)) {}
    std::string GameState;
};

struct SetPlaytestIdentifier : ReduxAction {
    explicit SetPlaytestIdentifier(std::string playtestIdentifier)
        : PlaytestIdentifier(std::move(playtestIdentifier)) {}
    std::string PlaytestIdentifier;
};

// Held weakly, so the state doesn't keep the client alive. Readers have to lock it and handle
// null, as `GameUIManager::ManagerOfType` does.
struct SetZEKRoot : ReduxAction {
    explicit SetZEKRoot(std::weak_ptr<platform::Root> root) : Root(std::move(root)) {}
    std::weak_ptr<platform::Root> Root;
};

// Drops all fighters' data. An action for a fighter that arrives afterwards adds that fighter
// again with only the fields it sets.
struct ClearDataFromSim : ReduxAction {};

// Appends the name without looking for an equal one, so the list can hold it more than once.
struct AddPendingRequest : ReduxAction {
    explicit AddPendingRequest(std::string requestToAdd) : RequestToAdd(std::move(requestToAdd)) {}
    std::string RequestToAdd;
};

// Removes all entries equal to the name, not just one. A name that isn't waiting changes nothing
// in the list.
struct CompletePendingRequest : ReduxAction {
    explicit CompletePendingRequest(std::string requestToRemove)
        : RequestToRemove(std::move(requestToRemove)) {}
    std::string RequestToRemove;
};

// Appends to the end of the queue; null is ignored. `PendingFightTransactions::Enqueue` filters
// out nameless and empty transactions before it dispatches this, and a direct dispatch skips that
// filter.
struct EnqueuePendingFightTransaction : ReduxAction {
    explicit EnqueuePendingFightTransaction(PendingFightTransactionPtr pending)
        : Pending(std::move(pending)) {}
    PendingFightTransactionPtr Pending;
};

// If no transaction has this id, the store keeps the very same state object.
// `PendingFightTransactions::TryTake` relies on that to tell whether it removed something.
struct DequeuePendingFightTransaction : ReduxAction {
    explicit DequeuePendingFightTransaction(std::string id) : Id(std::move(id)) {}
    std::string Id;
};

// Appends to the end of the queue; null is ignored. Several rewards of one leaderboard can wait at
// once and leave in the order in which they came.
struct EnqueueMilestoneReward : ReduxAction {
    explicit EnqueueMilestoneReward(std::shared_ptr<const pursuits::MilestoneReached> milestone)
        : Milestone(std::move(milestone)) {}
    std::shared_ptr<const pursuits::MilestoneReached> Milestone;
};

/// Removes the first reward of that leaderboard.
struct DequeueMilestoneReward : ReduxAction {
    explicit DequeueMilestoneReward(std::string leaderboardId)
        : LeaderboardId(std::move(leaderboardId)) {}
    std::string LeaderboardId;
};

// Overwrites the level unconditionally, whereas `SetPlayerDataFromPlayerLevel` fills it in only
// while it is empty.
struct SetLastSeenLevel : ReduxAction {
    explicit SetLastSeenLevel(int32_t lastSeen) : LastSeen(lastSeen) {}
    int32_t LastSeen;
};

// Replaces the selection for one category and leaves the others alone. A blank category is stored
// under "uncategorized", so look it up through `GetMissionCategory`.
struct SetSelectedCharacterIds : ReduxAction {
    SetSelectedCharacterIds(std::string missionCategory,
                            std::vector<std::string> selectedCharacterIds)
        : MissionCategory(std::move(missionCategory)),
          SelectedCharacterIds(std::move(selectedCharacterIds)) {}
    std::string MissionCategory;
    std::vector<std::string> SelectedCharacterIds;
};

struct SetActiveMission : ReduxAction {
    explicit SetActiveMission(std::shared_ptr<const missions::MissionWithState> mission)
        : Mission(std::move(mission)) {}
    std::shared_ptr<const missions::MissionWithState> Mission;
};

struct SetHomeScreenLayout : ReduxAction {
    explicit SetHomeScreenLayout(std::shared_ptr<const engagement::Layout> layout)
        : Layout(std::move(layout)) {}
    std::shared_ptr<const engagement::Layout> Layout;
};

struct SetCurrentDuoLobby : ReduxAction {
    explicit SetCurrentDuoLobby(std::shared_ptr<const modes::IDuoLobby> duoLobby)
        : DuoLobby(std::move(duoLobby)) {}
    std::shared_ptr<const modes::IDuoLobby> DuoLobby;
};

/// Announces that an invite has been received, removed or changed. Null for none. The state doesn't
/// change.
struct SetInviteEvent : ReduxAction {
    explicit SetInviteEvent(std::shared_ptr<const modes::IInvite> inviteEvent)
        : InviteEvent(std::move(inviteEvent)) {}
    std::shared_ptr<const modes::IInvite> InviteEvent;
};

struct SetActiveBattlepass : ReduxAction {
    explicit SetActiveBattlepass(std::shared_ptr<const pursuits::BattlepassWithState> battlepass)
        : Battlepass(std::move(battlepass)) {}
    std::shared_ptr<const pursuits::BattlepassWithState> Battlepass;
};

// Stays in the state until another one replaces it or `EndSession` sets it to null.
struct SetMissionMoveRedirected : ReduxAction {
    using Redirection = missions::services::missions::game::v1::MoveRedirected;
    explicit SetMissionMoveRedirected(std::shared_ptr<const Redirection> moveRedirected)
        : MoveRedirected(std::move(moveRedirected)) {}
    std::shared_ptr<const Redirection> MoveRedirected;
};

/// Null for none.
struct SetSelectedMapNode : ReduxAction {
    explicit SetSelectedMapNode(std::shared_ptr<const MissionMapNodeInfo> selectedNode)
        : SelectedNode(std::move(selectedNode)) {}
    std::shared_ptr<const MissionMapNodeInfo> SelectedNode;
};

struct SetPresentableFightData : ReduxAction {
    explicit SetPresentableFightData(std::shared_ptr<const PresentableFightData> fightPresentables)
        : FightPresentables(std::move(fightPresentables)) {}
    std::shared_ptr<const PresentableFightData> FightPresentables;
};

struct SetGameStats : ReduxAction {
    explicit SetGameStats(std::vector<GameStat> statsData) : StatsData(std::move(statsData)) {}
    std::vector<GameStat> StatsData;
};

struct SetAppVersion : ReduxAction {
    explicit SetAppVersion(std::string version) : Version(std::move(version)) {}
    std::string Version;
};

struct SetServerInfo : ReduxAction {
    explicit SetServerInfo(
        std::shared_ptr<const zek::services::login::game::v1::ServerInfo> serverInfo)
        : ServerInfo(std::move(serverInfo)) {}
    std::shared_ptr<const zek::services::login::game::v1::ServerInfo> ServerInfo;
};

/// Resets the player's data that no manager keeps up to date, since the next player may be a
/// different one.
struct EndSession : ReduxAction {};

// Isn't among the fields that `EndSession` resets, so it outlasts a change of player unless it is
// dispatched again.
struct SetAgeGatePassed : ReduxAction {
    explicit SetAgeGatePassed(bool passed) : Passed(passed) {}
    bool Passed;
};

struct SetCountry : ReduxAction {
    explicit SetCountry(std::string country) : Country(std::move(country)) {}
    std::string Country;
};

struct SetHeroModelStatus : ReduxAction {
    explicit SetHeroModelStatus(HeroModelStatusUpdate update) : Update(std::move(update)) {}
    HeroModelStatusUpdate Update;
};

// `EndSession` leaves the old time in place; the next dispatch replaces it.
struct SetLoginTime : ReduxAction {
    explicit SetLoginTime(base::UtcTime loginTime) : LoginTime(loginTime) {}
    base::UtcTime LoginTime;
};

}  // namespace ui
