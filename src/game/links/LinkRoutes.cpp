/*
 * Maps the routes of the app's links to the screens they open. AddLinkRoutes registers one handler
 * for each entry of the table, and the handler calls the entry's function, which prepares the
 * screen's data and calls Show.
 */
#include "game/links/LinkRoutes.h"

#include "engagement/links/LinkRoutingManager.h"
#include "engine/device/Log.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "ui/boot/DownloadStatusScreen.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/home/inbox/InboxScreen.h"
#include "ui/pvp/PvPHubScreen.h"

namespace game {
namespace {

using engagement::LinkRoutingManager;

/// What a route opens. False if the link lacks something.
using Open = bool (*)(const base::Url& url);

// Does nothing while there is no screen manager. The openers return true even then.
void Show(const std::string& screen, const ui::ScreenDataPtr& data) {
    if (auto* const screens = ui::ScreenManager::Instance()) screens->ShowScreen(screen, data);
}

bool OpenDownloads(const base::Url&) {
    Show("DownloadStatusScreen", std::make_shared<ui::DownloadStatusScreenData>());
    return true;
}

bool OpenInbox(const base::Url& url) {
    const auto data = std::make_shared<ui::InboxScreenData>();
    data->OpenToBulletinID = url.Parameters()["bulletinID"];
    Show("InboxScreen", data);
    return true;
}

bool OpenHub(const base::Url& url) {
    const auto* const entitlements =
        ui::GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    // A missing manager counts as not entitled. The check comes before any screen data is created,
    // and false tells the router that the link wasn't opened.
    if (!entitlements || !entitlements->IsEntitlementActive("feature_pvp")) {
        engine::Log::Error("LinkHandler - Player is not entitled to PvP");
        return false;
    }
    const auto data = std::make_shared<ui::PvPHubScreenData>();
    data->SetSelectedGameModeId(url.Parameters()["gameMode"]);
    Show("PvPHubScreen", data);
    return true;
}

// A new route needs just an entry here and its function.
constexpr std::pair<const char*, Open> routes[] = {
    {"downloads", OpenDownloads},
    {"inbox", OpenInbox},
    {"pvp", OpenHub},
};

}  // namespace

void AddLinkRoutes(base::DisposableCollection& subs) {
    for (const auto& [route, open] : routes) {
        // The function pointer is captured by value, as the handler outlives the loop. The
        // subscription ends together with the collection.
        subs.Add(LinkRoutingManager::Instance().AddLinkHandler(
            route, [open](const std::string&, const base::Url& url) { return open(url); }));
    }
}

}  // namespace game
