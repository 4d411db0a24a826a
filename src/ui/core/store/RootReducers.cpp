/*
 * Defines how the store gets from one state to the next. `ActionReducers` pairs action types with
 * changes to `RootState`, and `CreateReducers` joins them with the reducers of the connectors in
 * `RootSelectors`; `GameUIManager` builds its store from the result. Plain fields go through `Set`
 * and `SetPlayer`, fighters through `ChangeEntity` and removals from the queues through `Dequeue`.
 * Apart from `Dequeue`, the reducers written here just edit the `next` state they are given.
 * `Dequeue` picks the returned state itself, because callers compare states to learn whether
 * something was removed.
 */
#include "ui/core/store/RootReducers.h"

#include <algorithm>

#include "player/services/level_rewards/common/v1/level_rewards.pb.h"
#include "pursuits/leaderboards/LeaderboardPayouts.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/RootSelectors.h"

namespace ui {
namespace {

using platform::StatePtr;
using platform::Reducers::On;
using Names = std::vector<std::string>;

/// Copies a value from the action to a field of the state.
template <class TAction, class TField, class TValue>
platform::On<RootState> Set(TField RootState::*field, TValue TAction::*value) {
    // The two types may differ as long as the assignment converts, as for `LastSeenLevel`, which
    // can be empty in the state but is a plain number in the action.
    return On<TAction>(
        [=](RootState& next, const TAction& action) { next.*field = action.*value; });
}

/// Copies a value from the action to a field of the local player.
template <class TAction, class TValue>
platform::On<RootState> SetPlayer(TValue PlayerData::*field, TValue TAction::*value) {
    // Writes a single member, so the rest of the player's data stays as it was.
    return On<TAction>([=](RootState& next, const TAction& action) {
        next.LocalPlayerData.*field = action.*value;
    });
}

/// Changes the data of the fighter in the action. Adds the fighter if it is new.
template <class TAction, class F>
platform::On<RootState> ChangeEntity(F change) {
    return On<TAction>([=](RootState& next, const TAction& action) {
        // The adapter gets the current fighters as its last argument, and its result replaces
        // them.
        next.InWorld = PlayerEntities::InWorldAdapter().UpsertOne(
            action.EntityID,
            [&](EntityData& entity) {
                // Set on each change, so that a fighter who has just been added also carries the
                // id under which it is stored.
                entity.EntityID = action.EntityID;
                change(entity, action);
            },
            next.InWorld);
    });
}

bool Contains(const Names& names, const std::string& name) {
    return std::find(names.begin(), names.end(), name) != names.end();
}

// Removes every occurrence. Names that aren't in the list are ignored, and an empty `removed`
// changes nothing.
void Remove(Names& names, const Names& removed) {
    std::erase_if(names, [&](const std::string& name) { return Contains(removed, name); });
}

void ShowOrHide(RootState& next, const SetHudElementVisibility& action) {
    // Needed for hiding as well: the list of hidden names describes exceptions to a visible HUD,
    // so the HUD itself has to be on.
    next.HudVisibility = true;
    auto& hidden = next.HiddenHudElements;
    if (!action.ElementNames) {
        hidden.clear();
    } else if (action.Visible) {
        Remove(hidden, *action.ElementNames);
    } else {
        for (const auto& name : *action.ElementNames) {
            // Keeps the list free of empty and repeated names. If A is hidden and the action hides
            // B, an empty name and A, the list becomes A, B; showing A then leaves B.
            if (!name.empty() && !Contains(hidden, name)) hidden.push_back(name);
        }
    }
}

/// Removes the first element with the action's id from a queue. Returns the same state if there is
/// none.
template <class TAction, class TPending, class TId>
platform::On<RootState> Dequeue(std::vector<std::shared_ptr<const TPending>> RootState::*queue,
                                TId TPending::*pendingId, std::string TAction::*id) {
    // Written without the `On` function because its callbacks return nothing and so can't report
    // that nothing changed. The cast below relies on the type list at the end, which ties this
    // reducer to `TAction`.
    return {[=](const StatePtr<RootState>& state, const ReduxAction& action) {
                const auto& waiting = (*state).*queue;
                // Searches from the front, so the oldest match is found. This matters for
                // milestone rewards, where the id is that of the leaderboard and can occur
                // repeatedly. Entries are dereferenced unchecked, so the queue must not contain
                // null.
                const auto found =
                    std::ranges::find(waiting, static_cast<const TAction&>(action).*id,
                                      [=](const auto& pending) { return (*pending).*pendingId; });
                // Returns the same pointer, not an equal copy: `PendingFightTransactions::TryTake`
                // takes any other pointer as a successful removal.
                if (found == waiting.end()) return state;
                // The current state is const and shared with its readers, so the removal happens
                // in a copy. `found` points into the old vector and can't be used on the new one,
                // hence the conversion to an index: a match in third place gives 2.
                const auto next = std::make_shared<RootState>(*state);
                ((*next).*queue).erase(((*next).*queue).begin() + (found - waiting.begin()));
                return StatePtr<RootState>(next);
            },
            {typeid(TAction)}};
}

// Assigns field by field instead of building new player data, which would lose the `XP` and
// `MaxXP` set by `ShowLevel`.
void ShowProfile(RootState& next, const SetPlayerProfile& action) {
    PlayerData& player = next.LocalPlayerData;
    player.Avatar = action.Profile.ProfileImage;
    player.Name = action.Profile.Name;
    player.Level = action.Profile.Level;
    player.Username = action.Profile.Username;
    player.Frame = action.Profile.Frame();
}

void ShowLevel(RootState& next, const SetPlayerDataFromPlayerLevel& action) {
    if (!action.Data) {
        // Also clears what came from the profile, such as the name and avatar, not just the level
        // and XP.
        next.LocalPlayerData = {};
        // Has to be emptied too, since the last line of this function fills it only if it is
        // empty. Otherwise the next player would inherit the level that the previous one had seen.
        next.LastSeenLevel.reset();
        return;
    }
    const auto& level = *action.Data;
    // The server counts XP in total, while the player sees the progress within the level. If a
    // level starts at 1000 and ends at 1500, a total of 1200 gives differences of 200 for `XP` and
    // 500 for `MaxXP`.
    const auto inLevel = [&](int64_t xp) {
        return economy::WholeQuantity(static_cast<double>(xp) - level.level_start_x_p());
    };
    next.LocalPlayerData.Level = level.level();
    next.LocalPlayerData.XP = inLevel(level.x_p());
    next.LocalPlayerData.MaxXP = inLevel(level.level_end_x_p());
    // Only the first level after a reset counts as seen. If the player arrives at level 7 and
    // later reaches 8, `Level` becomes 8 and this stays 7 until `SetLastSeenLevel`, so the two
    // values reveal the level-up.
    if (!next.LastSeenLevel) next.LastSeenLevel = level.level();
}

std::vector<platform::On<RootState>> ActionReducers() {
    return {
        On<SetHudVisibility>([](RootState& next, const SetHudVisibility& action) {
            next.HudVisibility = action.Visible;
            // Both lists start afresh, so names that were hidden or excepted earlier have no
            // effect when the HUD is shown again.
            next.HiddenHudElements.clear();
            next.VisibleHudElements.clear();
        }),
        On<SetHudElementVisibility>(ShowOrHide),
        On<SetHudInvisibleExcept>([](RootState& next, const SetHudInvisibleExcept& action) {
            next.HudVisibility = true;
            // Replaces the earlier exceptions: A and B followed by A leaves only A.
            next.VisibleHudElements = action.ElementNames;
            // A name that was hidden before would otherwise be in both lists, hidden and excepted
            // at once.
            Remove(next.HiddenHudElements, action.ElementNames);
        }),
        Set(&RootState::DisabledHomeExceptions, &SetHomeDisabledExceptions::ElementNames),
        Set(&RootState::InWorldUIVisibility, &SetInWorldUIVisibility::IsVisible),
        Set(&RootState::InWorldDebugView, &SetInWorldDebugView::Visible),
        Set(&RootState::AIToggleVisibility, &SetAIToggleVisibility::UseToggle),
        Set(&RootState::InWorldTestText, &SetInWorldTestText::Text),
        Set(&RootState::HelpScreens, &SetHelpScreens::Screens),
        Set(&RootState::LocalPlayerData, &SetPlayerData::Data),
        On<SetPlayerProfile>(ShowProfile),
        On<SetPlayerDataFromPlayerLevel>(ShowLevel),
        SetPlayer(&PlayerData::Avatar, &SetPlayerAvatar::Avatar),
        SetPlayer(&PlayerData::Frame, &SetPlayerFrame::Frame),
        ChangeEntity<SetEntityHealthComplete>([](EntityData& entity, const auto& action) {
            entity.EntityHealth = action.Health;
            entity.MaxHealth = action.MaxHealth;
        }),
        ChangeEntity<SetEntityHealth>(
            [](EntityData& entity, const auto& action) { entity.EntityHealth = action.Health; }),
        ChangeEntity<SetEntityMaxHealth>(
            [](EntityData& entity, const auto& action) { entity.MaxHealth = action.MaxHealth; }),
        ChangeEntity<SetEntityPresentables>([](EntityData& entity, const auto& action) {
            entity.EntityName = action.Name;
            entity.EntityColour = action.Colour;
        }),
        ChangeEntity<SetEntityHealthText>(
            [](EntityData& entity, const auto& action) { entity.EntityHealthText = action.Text; }),
        Set(&RootState::PlayerPosition, &SetPlayerPosition::Position),
        Set(&RootState::IsNetworkGame, &SetIsNetworkGame::IsNetworkGame),
        Set(&RootState::PausingDisabled, &SetPausingDisabled::PausingDisabled),
        Set(&RootState::ObjectivesList, &SetObjectivesList::ObjectivesList),
        Set(&RootState::GameState, &SetGameState::GameState),
        Set(&RootState::PlaytestIdentifier, &SetPlaytestIdentifier::PlaytestIdentifier),
        Set(&RootState::ZEKRoot, &SetZEKRoot::Root),
        On<ClearDataFromSim>([](RootState& next) { next.InWorld = {}; }),
        On<AddPendingRequest>([](RootState& next, const AddPendingRequest& action) {
            next.PendingRequests.push_back(action.RequestToAdd);
        }),
        On<CompletePendingRequest>([](RootState& next, const CompletePendingRequest& action) {
            // Erases by value: completing A in a list of A, B, A leaves B.
            std::erase(next.PendingRequests, action.RequestToRemove);
        }),
        On<EnqueuePendingFightTransaction>(
            [](RootState& next, const EnqueuePendingFightTransaction& action) {
                // Keeps null out of the queue, because `Dequeue` and the search by name in
                // `PendingFightTransactions` dereference its entries without a check.
                if (action.Pending) next.PendingFightTransactions.push_back(action.Pending);
            }),
        Dequeue(&RootState::PendingFightTransactions, &PendingFightTransaction::Id,
                &DequeuePendingFightTransaction::Id),
        On<EnqueueMilestoneReward>([](RootState& next, const EnqueueMilestoneReward& action) {
            // The same rule as for the transactions, since `Dequeue` reads the `LeaderboardId` of
            // the entries.
            if (action.Milestone) next.PendingMilestoneRewards.push_back(action.Milestone);
        }),
        Dequeue(&RootState::PendingMilestoneRewards, &pursuits::MilestoneReached::LeaderboardId,
                &DequeueMilestoneReward::LeaderboardId),
        Set(&RootState::LastSeenLevel, &SetLastSeenLevel::LastSeen),
        On<SetSelectedCharacterIds>([](RootState& next, const SetSelectedCharacterIds& action) {
            // Adds the category if it is new and overwrites its selection otherwise. The key is
            // normalised here, so readers have to pass theirs through `GetMissionCategory` too.
            next.SelectedCharacterIdsByCategory[GetMissionCategory(action.MissionCategory)] =
                action.SelectedCharacterIds;
        }),
        Set(&RootState::ActiveMission, &SetActiveMission::Mission),
        Set(&RootState::HomeScreenLayout, &SetHomeScreenLayout::Layout),
        Set(&RootState::CurrentDuoLobby, &SetCurrentDuoLobby::DuoLobby),
        Set(&RootState::ActiveBattlepass, &SetActiveBattlepass::Battlepass),
        Set(&RootState::MissionMoveRedirected, &SetMissionMoveRedirected::MoveRedirected),
        Set(&RootState::SelectedMapNode, &SetSelectedMapNode::SelectedNode),
        Set(&RootState::FightPresentableData, &SetPresentableFightData::FightPresentables),
        Set(&RootState::GameStats, &SetGameStats::StatsData),
        Set(&RootState::AppVersion, &SetAppVersion::Version),
        Set(&RootState::ServerInfo, &SetServerInfo::ServerInfo),
        On<EndSession>([](RootState& next) {
            // The player's data and `LastSeenLevel` are missing from this list because a null
            // `SetPlayerDataFromPlayerLevel` resets them.
            next.ServerInfo = nullptr;
            next.SelectedCharacterIdsByCategory.clear();
            next.MissionMoveRedirected = nullptr;
            next.SelectedMapNode = nullptr;
            // Emptied rather than set to an empty list: no value enables the whole home screen,
            // whereas a list without names would exempt nothing from being disabled.
            next.DisabledHomeExceptions.reset();
            // Rewards that haven't been shown yet are dropped from both queues, so that they don't
            // appear for the next player.
            next.PendingMilestoneRewards.clear();
            next.PendingFightTransactions.clear();
        }),
        Set(&RootState::AgeGatePassed, &SetAgeGatePassed::Passed),
        Set(&RootState::HeroModelStatus, &SetHeroModelStatus::Update),
        Set(&RootState::Country, &SetCountry::Country),
        Set(&RootState::LoginTime, &SetLoginTime::LoginTime),
    };
}

}  // namespace

// Gives missions without a category a common key. Trimming serves only the test for blankness: a
// category of two spaces becomes "uncategorized", while one with text is returned unchanged,
// including any spaces around it.
std::string GetMissionCategory(const std::string& category) {
    return base::Trim(category).empty() ? "uncategorized" : category;
}

std::vector<platform::On<RootState>> RootReducers::CreateReducers() {
    // The store receives no reducers besides these, so a connector added to `RootSelectors` has to
    // be listed here as well for its reducers to take part.
    return platform::Reducers::CombineReducers(
        ActionReducers(), RootSelectors::ClientConfigsConnector.CreateReducers(),
        RootSelectors::BrokerageChoicesConnector.CreateReducers(),
        RootSelectors::InventoryItemsConnector.CreateReducers(),
        RootSelectors::InventoryResourcesConnector.CreateReducers(),
        RootSelectors::DropboxConnector.CreateReducers(),
        RootSelectors::CharactersConnector.CreateReducers(),
        RootSelectors::GearConnector.CreateReducers(),
        RootSelectors::GearTemplatesConnector.CreateReducers(),
        RootSelectors::InvitesConnector.CreateReducers(),
        RootSelectors::HomeScreenPanelsConnector.CreateReducers(),
        RootSelectors::HomeSideNavsConnector.CreateReducers(),
        RootSelectors::MotdMessagesConnector.CreateReducers(),
        RootSelectors::BulletinConnector.CreateReducers(),
        RootSelectors::MissionsConnector.CreateReducers(),
        RootSelectors::BackgroundsConnector.CreateReducers(),
        RootSelectors::CampaignsConnector.CreateReducers(),
        RootSelectors::BooksConnector.CreateReducers(),
        RootSelectors::EntitlementsConnector.CreateReducers(),
        RootSelectors::ObjectivesConnector.CreateReducers(),
        RootSelectors::ObjectiveGroupsConnector.CreateReducers(),
        RootSelectors::ObjectiveCategoriesConnector.CreateReducers(),
        RootSelectors::TagsConnector.CreateReducers(),
        RootSelectors::EnvironmentsConnector.CreateReducers(),
        RootSelectors::AIProfilesConnector.CreateReducers());
}

}  // namespace ui
