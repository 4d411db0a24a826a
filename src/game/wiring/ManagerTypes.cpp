/*
 * Keeps the table from which the client is put together: a list of plain function pointers, one
 * for each listed manager class, which take the platform's Root and return the manager behind a
 * shared pointer to its base class. Code that has a Root can walk through the list without knowing
 * the concrete classes, which is why so many headers come together here. The table holds no
 * managers and depends on no particular Root, so it can be built before a client exists and be
 * used again for another one. A class without an entry isn't created through this list.
 */
#include "game/wiring/ManagerTypes.h"

#include "economy/brokerage/BrokerageChoicesManager.h"
#include "economy/brokerage/BrokerageManager.h"
#include "economy/brokerage/BrokeragePresentationManager.h"
#include "economy/brokerage/DebugBrokerageManager.h"
#include "economy/drops/DropboxManager.h"
#include "economy/drops/WeightedPickManager.h"
#include "economy/drops/WishlistsManager.h"
#include "economy/gamestore/GamestoreManager.h"
#include "economy/inventory/InventoryManager.h"
#include "economy/objectives/DebugObjectivesManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "economy/offers/OffersManager.h"
#include "economy/promocodes/PromoCodesManager.h"
#include "economy/purchases/IAPManager.h"
#include "economy/trovinventory/TrovInventoryManager.h"
#include "engagement/bulletins/BulletinManager.h"
#include "engagement/home/HomeScreenManager.h"
#include "engagement/motd/MotdManager.h"
#include "engagement/reddots/RedDotManager.h"
#include "game/client/TrovAppReviewManager.h"
#include "game/downloads/DownloadInfoManager.h"
#include "heroes/gears/GearsManager.h"
#include "heroes/roster/CharactersManager.h"
#include "heroes/roster/DebugCharactersManager.h"
#include "heroes/summoning/SummoningManager.h"
#include "missions/backgrounds/BackgroundsManager.h"
#include "missions/campaigns/CampaignManager.h"
#include "missions/state/MissionManager.h"
#include "modes/duels/DuelsManager.h"
#include "modes/fighting/DebugFightingManager.h"
#include "modes/fighting/FightingAssetManager.h"
#include "modes/fighting/FightingManager.h"
#include "modes/fighting/MissionInterludeManager.h"
#include "modes/lobbies/DuoLobbyManager2.h"
#include "modes/matchmaking/MatchMakingManager.h"
#include "modes/relay/FerroxManager.h"
#include "modes/rifts/RiftsManager.h"
#include "modes/trials/DebugTrialsManager.h"
#include "modes/trials/TrialsManager.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/catalogs/AIProfilesManager.h"
#include "platform/catalogs/EnvironmentsManager.h"
#include "platform/catalogs/StatTypesManager.h"
#include "platform/catalogs/TagsManager.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Config.h"
#include "platform/data/AssetManager.h"
#include "platform/data/ClientConfigsManager.h"
#include "platform/localization/ClientStringsAssetManager.h"
#include "platform/localization/LocalizationManager.h"
#include "platform/login/LoginManager.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "platform/services/ClientTelemetryManager.h"
#include "platform/services/DebugTrovDebugManager.h"
#include "platform/services/DevicePerformanceManager.h"
#include "platform/services/PxManager.h"
#include "platform/services/WorkflowsManager.h"
#include "pursuits/activities/ActivitiesManager.h"
#include "pursuits/appreview/AppReviewManager.h"
#include "pursuits/battlepasses/BattlepassesManager.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "pursuits/leaderboards/GameStatsManager.h"
#include "pursuits/leaderboards/LeaderboardsManager.h"
#include "pursuits/level_rewards/LevelRewardsManager.h"
#include "pursuits/tutorials/DebugTutorialsManager.h"
#include "pursuits/tutorials/TutorialsManager.h"
#include "pursuits/username/UsernameManager.h"
#include "render/device/RenderingPerformanceManager.h"
#include "simulation/schemas/LattixManager.h"
#include "simulation/schemas/VisualScriptsManager.h"
#include "social/discord/DiscordDebugManager.h"
#include "social/discord/DiscordManager.h"

namespace game {

// Every call returns the same vector, so callers can iterate over it without copying it. The
// elements are function pointers and not function objects: a factory can't capture anything and
// has to get what it needs from the Root that it is given. The vector is const, so a manager is
// added by including its header above and adding an entry below. Names without a namespace are
// found in `platform` through the using directive or in `game` itself. If both had a class of the
// same name, the one in `game` would hide the other.
const std::vector<std::shared_ptr<platform::Manager> (*)(platform::Root&)>& ManagerTypes() {
    using namespace platform;
    // Built on the first call and only once, even if several threads arrive together, as the
    // language guarantees for static locals. The position of an entry has an effect, so don't sort
    // or group the list: DebugCharactersManager comes after CharactersManager, but
    // DebugTutorialsManager comes long before TutorialsManager. AssetManager is first, so none of
    // the others exist when its turn comes, while TrovAppReviewManager is last and follows all of
    // them. The vector doesn't reject duplicates; a class that is listed twice would have its
    // factory in the table twice.
    static const std::vector<std::shared_ptr<Manager> (*)(Root&)> types = {
        CreateManager<AssetManager>,
        CreateManager<missions::BackgroundsManager>,
        CreateManager<economy::BrokerageManager>,
        CreateManager<economy::BrokerageChoicesManager>,
        CreateManager<economy::BrokeragePresentationManager>,
        CreateManager<engagement::BulletinManager>,
        CreateManager<BuffsManager>,
        CreateManager<missions::campaigns::CampaignManager>,
        CreateManager<heroes::CharactersManager>,
        CreateManager<ClientConfigsManager>,
        CreateManager<ClientStringsAssetManager>,
        CreateManager<ClientTelemetryManager>,
        CreateManager<heroes::DebugCharactersManager>,
        CreateManager<modes::DuoLobbyManager2>,
        CreateManager<modes::DuelsManager>,
        CreateManager<heroes::GearsManager>,
        CreateManager<ClockManager>,
        CreateManager<economy::DebugBrokerageManager>,
        CreateManager<pursuits::DebugTutorialsManager>,
        CreateManager<economy::DropboxManager>,
        CreateManager<pursuits::EntitlementsManager>,
        CreateManager<modes::FightingAssetManager>,
        CreateManager<modes::FightingManager>,
        CreateManager<modes::DebugFightingManager>,
        CreateManager<AIProfilesManager>,
        CreateManager<economy::GamestoreManager>,
        CreateManager<engagement::HomeScreenManager>,
        CreateManager<economy::InventoryManager>,
        CreateManager<economy::TrovInventoryManager>,
        CreateManager<pursuits::LevelRewardsManager>,
        CreateManager<LocalizationManager>,
        CreateManager<LoginManager>,
        CreateManager<missions::MissionManager>,
        CreateManager<engagement::MotdManager>,
        CreateManager<NotificationsManager>,
        CreateManager<economy::objectives::ObjectivesManager>,
        CreateManager<economy::objectives::DebugObjectivesManager>,
        CreateManager<PxManager>,
        CreateManager<modes::FerroxManager>,
        CreateManager<engagement::RedDotManager>,
        CreateManager<EnvironmentsManager>,
        CreateManager<TagsManager>,
        CreateManager<modes::MissionInterludeManager>,
        CreateManager<simulation::LattixManager>,
        CreateManager<simulation::VisualScriptsManager>,
        CreateManager<PlayerProfileManager>,
        CreateManager<pursuits::UsernameManager>,
        CreateManager<social::DiscordManager>,
        CreateManager<social::DiscordDebugManager>,
        CreateManager<pursuits::LeaderboardsManager>,
        CreateManager<pursuits::GameStatsManager>,
        CreateManager<economy::IAPManager>,
        CreateManager<economy::OffersManager>,
        CreateManager<PushNotificationsManager>,
        CreateManager<DevicePerformanceManager>,
        CreateManager<modes::RiftsManager>,
        CreateManager<StatTypesManager>,
        CreateManager<heroes::SummoningManager>,
        CreateManager<render::RenderingPerformanceManager>,
        CreateManager<economy::WeightedPickManager>,
        CreateManager<economy::WishlistsManager>,
        CreateManager<pursuits::TutorialsManager>,
        CreateManager<pursuits::BattlepassesManager>,
        CreateManager<economy::PromoCodesManager>,
        CreateManager<pursuits::ActivitiesManager>,
        CreateManager<WorkflowsManager>,
        CreateManager<pursuits::DebugAppReviewManager>,
        CreateManager<pursuits::AppReviewManager>,
        CreateManager<modes::MatchMakingManager>,
        CreateManager<DebugTrovDebugManager>,
        CreateManager<modes::TrialsManager>,
        CreateManager<modes::DebugTrialsManager>,
        CreateManager<DownloadInfoManager>,
        CreateManager<TrovAppReviewManager>,
    };
    // The reference stays valid after the return because the vector is static; an ordinary local
    // would be destroyed here and leave the caller with a dangling reference. Destructors of other
    // static objects that might run after the vector's own must not use it any more.
    return types;
}

}  // namespace game
