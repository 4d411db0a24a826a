/*
 * Declares the values of RootState that can be passed to the store's Select, and the connectors
 * for its entity collections. The objects are defined in RootSelectors.cpp and shared by the files
 * that include this header. C++ doesn't fix the order in which different source files initialize
 * such globals, so the initializer of a global elsewhere can't rely on them being constructed yet.
 * To expose another field, declare its selector here and define it there with the same type.
 */
#pragma once

#include "economy/objectives/ObjectivesStore.h"
#include "heroes/gears/GearTemplates.h"
#include "heroes/roster/Characters.h"
#include "platform/statestore/StandardEntityConnector.h"
#include "pursuits/entitlements/EntitlementWithState.h"
#include "ui/core/store/RootState.h"

/// Selectors for the interface's state. `GameUIManager::Instance().Store.Select(selector)` emits
/// the current value, and again whenever it changes. A connector copies the entities of a manager
/// into the state.
namespace ui::RootSelectors {

// Fixes the state type to RootState, so the declarations below only name the type of the selected
// value.
template <class T>
using Selector = platform::Selector<RootState, T>;
using Names = std::vector<std::string>;
// For collections with string keys whose entities come from a manager. An extern declaration
// doesn't instantiate the template, so the forward declarations in RootState.h are enough for
// TEntity here.
template <class TEntity>
using Connector = platform::StandardEntityConnector<RootState, TEntity>;

// True in the initial state, while the visibility of the in-world interface and of the AI toggle
// starts as false.
extern const Selector<bool> SelectHudVisiblity;
extern const Selector<Names> SelectHiddenHudElements;
extern const Selector<Names> SelectVisibleHudElements;
// No value, as in the initial state, differs from an empty list, which names no element that stays
// enabled.
extern const Selector<std::optional<Names>> SelectDisabledHomeExceptions;
extern const Selector<bool> SelectInWorldUIVisiblity;
extern const Selector<bool> SelectAIToggleVisiblity;
extern const Selector<bool> SelectInWorldDebugView;
extern const Selector<std::string> SelectInWorldTestText;
extern const Selector<Names> SelectHelpScreens;
extern const Selector<PlayerPosition> SelectPlayerPosition;
extern const economy::BrokerageChoices<RootState> BrokerageChoicesConnector;
// Has three states, and has no value initially. Testing the optional itself only tells whether it
// is known: one that holds false still converts to true, so check the contained value as well.
extern const Selector<std::optional<bool>> SelectIsNetworkGame;
extern const Selector<bool> SelectIsPausingDisabled;
extern const Selector<std::vector<Objective>> SelectObjectivesList;
extern const Selector<std::string> SelectGameState;
extern const Selector<std::string> SelectPlaytestIdentifier;
extern const Selector<EntityDataState> SelectInWorldEntitiesState;
// Keyed by EntityID, a number, unlike the collections of the connectors, which have string keys.
extern const platform::EntitySelectors<RootState, uint32_t, EntityData> InWorldEntitiesSelectors;
extern const Selector<EntityDataState>& SelectInWorldMap;
extern const Selector<IdsByCategory> SelectSelectedCharacterIDsByCategoryMap;
/// Takes the category. Empty if no heroes have been selected for it.
extern const platform::SelectorWithProps<RootState, std::string, Names>
    SelectSelectedCharacterIDsByCategory;
extern const platform::ClientConfigs<RootState> ClientConfigsConnector;
// Spelled out because RootState.h forward-declares the InventoryState template and its kinds, but
// not the alias InventoryItemState that the definition uses.
extern const Connector<economy::InventoryState<economy::InventoryItemKind>> InventoryItemsConnector;
extern const Connector<economy::InventoryState<economy::InventoryResourceKind>>
    InventoryResourcesConnector;
extern const Connector<economy::DropboxWithState> DropboxConnector;
extern const heroes::Characters<RootState> CharactersConnector;
extern const Connector<heroes::GearWithState> GearConnector;
extern const heroes::GearTemplates<RootState> GearTemplatesConnector;
extern const Connector<missions::MissionWithState> MissionsConnector;
// Null in the initial state, like the other shared pointers selected here, so check it before use.
// The pointee is const: changes go through the store's actions.
extern const Selector<std::shared_ptr<const missions::MissionWithState>> SelectActiveMission;
extern const Selector<std::shared_ptr<const missions::services::missions::game::v1::MoveRedirected>>
    SelectMissionMoveRedirected;
extern const Selector<std::shared_ptr<const MissionMapNodeInfo>> SelectSelectedMapNode;
extern const Connector<missions::assets::backgrounds::common::Background> BackgroundsConnector;
extern const Connector<missions::campaigns::CampaignWithState> CampaignsConnector;
extern const Connector<missions::campaigns::BookWithState> BooksConnector;
extern const Connector<platform::TagWithState> TagsConnector;
extern const Connector<platform::Environment> EnvironmentsConnector;
extern const Connector<trov::assets::ai_profiles::client::AIProfile> AIProfilesConnector;
extern const pursuits::Entitlements<RootState> EntitlementsConnector;
extern const economy::objectives::Objectives<RootState> ObjectivesConnector;
extern const economy::objectives::ObjectiveGroups<RootState> ObjectiveGroupsConnector;
extern const economy::objectives::ObjectiveCategories<RootState> ObjectiveCategoriesConnector;
extern const Selector<std::shared_ptr<const pursuits::BattlepassWithState>> SelectActiveBattlepass;
extern const Connector<modes::IInvite> InvitesConnector;
extern const Selector<std::shared_ptr<const modes::IDuoLobby>> SelectCurrentDuoLobby;
extern const Connector<engagement::BulletinWithState> BulletinConnector;
extern const Connector<engagement::IPanel> HomeScreenPanelsConnector;
extern const Connector<engagement::SideNav> HomeSideNavsConnector;
extern const Selector<std::shared_ptr<const engagement::Layout>> SelectHomeScreenLayout;
extern const Connector<engagement::MotdMessage> MotdMessagesConnector;
extern const Selector<Names> SelectPendingRequests;
extern const Selector<PlayerData> SelectPlayerData;
extern const Selector<std::shared_ptr<const PresentableFightData>> SelectFightPresentableData;
extern const Selector<std::vector<GameStat>> SelectGameStats;
extern const Selector<std::string> SelectAppVersion;
extern const Selector<std::shared_ptr<const zek::services::login::game::v1::ServerInfo>>
    SelectServerInfo;
extern const Selector<bool> SelectAgeGatePassed;
extern const Selector<std::string> SelectCountry;
// The state holds a single update rather than one for each hero, and none at first. Compare
// CharacterAddressable or RequestId before relying on the status, as it may be about another hero
// or an earlier request.
extern const Selector<std::optional<HeroModelStatusUpdate>> SelectHeroModelStatus;
// Two entries can have the same extract name and fight type; tell them apart by their Id, which is
// generated when the entry is constructed.
extern const Selector<std::vector<PendingFightTransactionPtr>> SelectPendingFightTransactions;

}  // namespace ui::RootSelectors
