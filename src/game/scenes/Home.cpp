#include "game/scenes/Home.h"

#include "engagement/home/HomeScreenManager.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/links/LinkRoutes.h"
#include "game/platform/ZEK.h"
#include "game/scenes/Lobbies.h"
#include "platform/core/Root.h"
#include "platform/push/PushNotificationsManager.h"

namespace game {

void Home::OnStart() {
    const auto root = ZEK::CurrentRoot();
    if (!root) return engine::Log::Error("Home: there is no client of the platform");
    AddLinkRoutes(Subs);
    Subs.Add(FollowLobbies());

    constexpr const char* continued = "missions_continue_mission";
    root->MustGetManagerOfType<engagement::HomeScreenManager>().SetDynamicPanel(
        continued, "missions/" + engine::Preferences::GetString(continued));

    using platform::PushNotificationsManager;
    const auto& pushes = root->MustGetManagerOfType<PushNotificationsManager>();
    Subs.Add(pushes.OpenNotificationObservable().ObserveOnMainThread().Subscribe(
        [](const std::optional<platform::INotifiction>& opened) {
            const auto current = ZEK::CurrentRoot();
            if (!opened || !current) return;
            engine::Log::Information("Home: Received open notification with id " + opened->Id +
                                     " and link " + opened->Link);
            current->MustGetManagerOfType<PushNotificationsManager>().ClearOpenNotification();
            engagement::LinkRoutingManager::Instance().ProcessURL(opened->Link);
        }));
}

}  // namespace game
