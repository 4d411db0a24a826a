/*
 * Builds the constants through which the interface reads its store: selectors that return one
 * field of RootState, a few that are derived from those, and connectors that are each bound to one
 * entity collection. They are constructed during static initialization, from top to bottom, so a
 * definition that uses another one has to stand below it. Pointers to members tie them to the
 * fields, which means that renaming a field in RootState breaks the build here. The entities' own
 * headers are included because RootState.h only forward-declares many of these types, while the
 * key functions call their methods.
 */
#include "ui/core/store/RootSelectors.h"

#include "economy/drops/DropboxManager.h"
#include "economy/inventory/InventoryState.h"
#include "engagement/bulletins/BulletinWithState.h"
#include "engagement/home/HomeLayout.h"
#include "engagement/motd/MotdManager.h"
#include "heroes/gears/GearWithState.h"
#include "missions/assets/backgrounds/common/backgrounds.pb.h"
#include "missions/campaigns/CampaignWithState.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MissionWithState.h"
#include "modes/invites/IInvite.h"
#include "modes/lobbies/IDuoLobby.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "platform/catalogs/TagsManager.h"
#include "trov/assets/ai_profiles/client/ai_profiles.pb.h"
#include "ui/core/store/RootReducers.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace ui::RootSelectors {
namespace {

// T is deduced from the pointer to member, so `Of(&RootState::GameState)` gives a
// `Selector<std::string>` without naming the type again.
template <class T>
Selector<T> Of(T RootState::*field) {
    // The explicit return type makes the lambda hand out a reference into the state. With a
    // deduced one, each call would copy the field, which is costly for vectors and entity
    // collections. The pointer to member is captured by value because the lambda outlives this
    // function's parameter.
    return platform::Selectors::CreateSelector(
        [field](const RootState& state) -> const T& { return state.*field; });
}

// The key function for entities that have an `ID()` method. It is generic, so one lambda serves
// all of these types. The deduced return type drops a reference, so the key is returned by value.
constexpr auto Id = [](const auto& entity) { return entity.ID(); };

}  // namespace

// A const variable at namespace scope has internal linkage unless an earlier declaration makes it
// extern. The header does that for the names below, so a new constant that is only defined here
// couldn't be linked from other files.
const Selector<bool> SelectHudVisiblity = Of(&RootState::HudVisibility);
const Selector<Names> SelectHiddenHudElements = Of(&RootState::HiddenHudElements);
const Selector<Names> SelectVisibleHudElements = Of(&RootState::VisibleHudElements);
const Selector<std::optional<Names>> SelectDisabledHomeExceptions =
    Of(&RootState::DisabledHomeExceptions);
const Selector<bool> SelectInWorldUIVisiblity = Of(&RootState::InWorldUIVisibility);
const Selector<bool> SelectAIToggleVisiblity = Of(&RootState::AIToggleVisibility);
const Selector<bool> SelectInWorldDebugView = Of(&RootState::InWorldDebugView);
const Selector<std::string> SelectInWorldTestText = Of(&RootState::InWorldTestText);
const Selector<Names> SelectHelpScreens = Of(&RootState::HelpScreens);
// The field has the same name as its type: the template argument is the enum `ui::PlayerPosition`,
// the argument of `Of` is the member.
const Selector<PlayerPosition> SelectPlayerPosition = Of(&RootState::PlayerPosition);
// Connectors with a class of their own, like this one, take only the field. A
// StandardEntityConnector also has to be given the function that returns an entity's key.
const economy::BrokerageChoices<RootState> BrokerageChoicesConnector(&RootState::BrokerageChoices);
const Selector<std::optional<bool>> SelectIsNetworkGame = Of(&RootState::IsNetworkGame);
const Selector<bool> SelectIsPausingDisabled = Of(&RootState::PausingDisabled);
const Selector<std::vector<Objective>> SelectObjectivesList = Of(&RootState::ObjectivesList);
const Selector<std::string> SelectGameState = Of(&RootState::GameState);
const Selector<std::string> SelectPlaytestIdentifier = Of(&RootState::PlaytestIdentifier);
const Selector<EntityDataState> SelectInWorldEntitiesState = Of(&RootState::InWorld);
// Combines the adapter, which knows that the key is EntityID, with the selector of the collection.
// It reads SelectInWorldEntitiesState while it is being constructed, so that has to be defined
// above.
const platform::EntitySelectors<RootState, uint32_t, EntityData> InWorldEntitiesSelectors =
    PlayerEntities::InWorldAdapter().GetSelectors(SelectInWorldEntitiesState);
// A reference to a member of InWorldEntitiesSelectors, so it has to stay below that object.
const Selector<EntityDataState>& SelectInWorldMap = InWorldEntitiesSelectors.SelectCollection;
const Selector<IdsByCategory> SelectSelectedCharacterIDsByCategoryMap =
    Of(&RootState::SelectedCharacterIdsByCategory);
// For a blank category, the heroes stored under "uncategorized" are returned. Any other category
// is looked up as it is, but the map's IgnoreCase ordering lets "Duel" find the heroes stored
// under "duel". The result is a copy, so it doesn't depend on the lifetime of the state.
const platform::SelectorWithProps<RootState, std::string, Names>
    SelectSelectedCharacterIDsByCategory =
        platform::Selectors::CreateSelectorWithProps<std::string>(
            SelectSelectedCharacterIDsByCategoryMap,
            [](const IdsByCategory& map, const std::string& category) {
                // The key has to go through GetMissionCategory, as it does for storing, or a blank
                // category would miss its entry. `find` leaves the map unchanged if there is no
                // such key, whereas `operator[]` would add one and isn't available on a const map.
                const auto found = map.find(GetMissionCategory(category));
                return found == map.end() ? Names() : found->second;
            });
const platform::ClientConfigs<RootState> ClientConfigsConnector(&RootState::ClientConfigs);
// InventoryItemState has to be the same type as the `InventoryState<InventoryItemKind>` in the
// header, since both declare this one variable. The same holds for the resources below.
const Connector<economy::InventoryItemState> InventoryItemsConnector(&RootState::InventoryItems,
                                                                     Id);
const Connector<economy::InventoryResourceState> InventoryResourcesConnector(
    &RootState::InventoryResources, Id);
const Connector<economy::DropboxWithState> DropboxConnector(&RootState::Dropboxes, Id);
const heroes::Characters<RootState> CharactersConnector(&RootState::Characters);
const Connector<heroes::GearWithState> GearConnector(&RootState::Gear, Id);
const heroes::GearTemplates<RootState> GearTemplatesConnector(&RootState::GearTemplates);
const Connector<missions::MissionWithState> MissionsConnector(&RootState::Missions, Id);
const Selector<std::shared_ptr<const missions::MissionWithState>> SelectActiveMission =
    Of(&RootState::ActiveMission);
const Selector<std::shared_ptr<const missions::services::missions::game::v1::MoveRedirected>>
    SelectMissionMoveRedirected = Of(&RootState::MissionMoveRedirected);
const Selector<std::shared_ptr<const MissionMapNodeInfo>> SelectSelectedMapNode =
    Of(&RootState::SelectedMapNode);
// Background is a generated protobuf class, whose accessor for the key is `i_d()`, so Id can't be
// used. AIProfile below needs its own function for the same reason.
const Connector<missions::assets::backgrounds::common::Background> BackgroundsConnector(
    &RootState::Backgrounds, [](const auto& background) { return background.i_d(); });
const Connector<missions::campaigns::CampaignWithState> CampaignsConnector(&RootState::Campaigns,
                                                                           Id);
const Connector<missions::campaigns::BookWithState> BooksConnector(&RootState::Books, Id);
const Connector<platform::TagWithState> TagsConnector(&RootState::Tags, Id);
const Connector<platform::Environment> EnvironmentsConnector(&RootState::Environments, Id);
const Connector<trov::assets::ai_profiles::client::AIProfile> AIProfilesConnector(
    &RootState::AIProfiles, [](const auto& profile) { return profile.i_d(); });
const pursuits::Entitlements<RootState> EntitlementsConnector(&RootState::Entitlements);
const economy::objectives::Objectives<RootState> ObjectivesConnector(&RootState::Objectives);
const economy::objectives::ObjectiveGroups<RootState> ObjectiveGroupsConnector(
    &RootState::ObjectiveGroups);
const economy::objectives::ObjectiveCategories<RootState> ObjectiveCategoriesConnector(
    &RootState::ObjectiveCategories);
const Selector<std::shared_ptr<const pursuits::BattlepassWithState>> SelectActiveBattlepass =
    Of(&RootState::ActiveBattlepass);
const Connector<modes::IInvite> InvitesConnector(&RootState::ReceivedInvites, Id);
// The selected value is the pointer. As the lobby is updated in place, its contents can change
// while the pointer stays equal, so an unchanged pointer doesn't mean an unchanged lobby.
const Selector<std::shared_ptr<const modes::IDuoLobby>> SelectCurrentDuoLobby =
    Of(&RootState::CurrentDuoLobby);
const Connector<engagement::BulletinWithState> BulletinConnector(&RootState::Bulletins, Id);
const Connector<engagement::IPanel> HomeScreenPanelsConnector(&RootState::HomeScreenPanels, Id);
const Connector<engagement::SideNav> HomeSideNavsConnector(&RootState::HomeScreenSideNavs, Id);
const Selector<std::shared_ptr<const engagement::Layout>> SelectHomeScreenLayout =
    Of(&RootState::HomeScreenLayout);
const Connector<engagement::MotdMessage> MotdMessagesConnector(&RootState::MotdMessages, Id);
const Selector<Names> SelectPendingRequests = Of(&RootState::PendingRequests);
// Selects the player's data as a whole: a change of XP alone makes a different value, even for a
// subscriber that only shows the name.
const Selector<PlayerData> SelectPlayerData = Of(&RootState::LocalPlayerData);
const Selector<std::shared_ptr<const PresentableFightData>> SelectFightPresentableData =
    Of(&RootState::FightPresentableData);
const Selector<std::vector<GameStat>> SelectGameStats = Of(&RootState::GameStats);
const Selector<std::string> SelectAppVersion = Of(&RootState::AppVersion);
const Selector<std::shared_ptr<const zek::services::login::game::v1::ServerInfo>> SelectServerInfo =
    Of(&RootState::ServerInfo);
const Selector<bool> SelectAgeGatePassed = Of(&RootState::AgeGatePassed);
const Selector<std::optional<HeroModelStatusUpdate>> SelectHeroModelStatus =
    Of(&RootState::HeroModelStatus);
const Selector<std::string> SelectCountry = Of(&RootState::Country);
const Selector<std::vector<PendingFightTransactionPtr>> SelectPendingFightTransactions =
    Of(&RootState::PendingFightTransactions);

}  // namespace ui::RootSelectors
