/*
 * Assembles the server by adding the services that need arguments and then getting the remaining
 * ones. The results of those Get calls are dropped, since what counts is that the services exist:
 * constructors such as those of DuelsService and FerroxService register the request handlers.
 * Services also get each other in their constructors, so one may exist before its own line is
 * reached. The ones with arguments therefore have to come first.
 */
#include "localserver/Features.h"

#include "localserver/AccountService.h"
#include "localserver/ActivitiesService.h"
#include "localserver/AlliancesService.h"
#include "localserver/AppReviewService.h"
#include "localserver/AssetsService.h"
#include "localserver/BattlepassesService.h"
#include "localserver/BrokerageService.h"
#include "localserver/BuffsService.h"
#include "localserver/BulletinService.h"
#include "localserver/CampaignsService.h"
#include "localserver/CharactersService.h"
#include "localserver/ClockService.h"
#include "localserver/DevicePerformanceService.h"
#include "localserver/DiagnosticsService.h"
#include "localserver/DiscordService.h"
#include "localserver/DiscoveryService.h"
#include "localserver/DropboxService.h"
#include "localserver/DuelsService.h"
#include "localserver/EntitlementsService.h"
#include "localserver/FerroxService.h"
#include "localserver/FightingPvPService.h"
#include "localserver/FightingService.h"
#include "localserver/GamestoreService.h"
#include "localserver/GearsService.h"
#include "localserver/InAppPurchaseService.h"
#include "localserver/InventoryService.h"
#include "localserver/InvitesService.h"
#include "localserver/LeaderboardsService.h"
#include "localserver/LevelRewardsService.h"
#include "localserver/ListsService.h"
#include "localserver/LocalizationService.h"
#include "localserver/LoginCalendarService.h"
#include "localserver/LoginService.h"
#include "localserver/MatchMakingService.h"
#include "localserver/MissionsService.h"
#include "localserver/NotificationsService.h"
#include "localserver/ObjectivesService.h"
#include "localserver/OffersService.h"
#include "localserver/PresenceService.h"
#include "localserver/ProfileService.h"
#include "localserver/PromoCodeService.h"
#include "localserver/PushNotificationsService.h"
#include "localserver/RiftsService.h"
#include "localserver/Server.h"
#include "localserver/SummoningService.h"
#include "localserver/SupportService.h"
#include "localserver/TrialsService.h"
#include "localserver/TutorialsService.h"
#include "localserver/UsernameService.h"
#include "localserver/WishlistsService.h"

namespace localserver {

void AddFeatures(Server& server, ContentServer& content, const std::filesystem::path& folder) {
    server.Add<ClockService>();
    // Constructors below, such as that of EntitlementsService, get the AssetsService, so the one
    // that knows `content` must be in place before them.
    auto& assets = server.Add<AssetsService>(&content);
    // With an empty folder, no config is loaded here and no LocalizationService is added.
    if (!folder.empty()) {
        // For the folder "out", the assets come from "out/config", while LocalizationService
        // receives "out" itself.
        assets.Load(folder / "config");
        server.Add<LocalizationService>(folder);
    }
    // The index is looked up when the function is called, not now. The function holds a reference,
    // so the assets must outlive it.
    server.Add<LoginService>(
        [&assets](const std::string& language) { return assets.Index(language); });
    // A service with handlers needs a line here, or its requests stay unhandled until other code
    // happens to get it. FightSetups has no line, because its constructor registers nothing and
    // can wait for its first user.
    server.Get<DiscoveryService>();
    server.Get<AccountService>();
    server.Get<SupportService>();
    server.Get<NotificationsService>();
    server.Get<PushNotificationsService>();
    server.Get<BrokerageService>();
    server.Get<ProfileService>();
    server.Get<UsernameService>();
    server.Get<DevicePerformanceService>();
    server.Get<DiscordService>();
    server.Get<ListsService>();
    server.Get<PresenceService>();
    server.Get<AlliancesService>();
    // Its constructor registers the type "ent" with the BrokerageService, so entries of that type
    // depend on this line.
    server.Get<EntitlementsService>();
    server.Get<ActivitiesService>();
    server.Get<LevelRewardsService>();
    server.Get<LeaderboardsService>();
    server.Get<BuffsService>();
    server.Get<InventoryService>();
    server.Get<GamestoreService>();
    server.Get<PromoCodeService>();
    server.Get<OffersService>();
    server.Get<InAppPurchaseService>();
    server.Get<WishlistsService>();
    server.Get<DropboxService>();
    server.Get<GearsService>();
    server.Get<CharactersService>();
    server.Get<DiagnosticsService>();
    server.Get<SummoningService>();
    server.Get<ObjectivesService>();
    server.Get<BattlepassesService>();
    server.Get<LoginCalendarService>();
    server.Get<AppReviewService>();
    server.Get<BulletinService>();
    server.Get<TutorialsService>();
    server.Get<MissionsService>();
    server.Get<CampaignsService>();
    server.Get<FightingService>();
    server.Get<FightingPvPService>();
    server.Get<FerroxService>();
    server.Get<MatchMakingService>();
    server.Get<InvitesService>();
    // The five services that its handler uses, from assets to objectives, have been set up by the
    // lines above.
    server.Get<DuelsService>();
    server.Get<TrialsService>();
    server.Get<RiftsService>();
}

}  // namespace localserver
