/*
 * Connects the home scene to the header, to messages and to the platform's client. OnStart sets up
 * the header first, so its buttons work even if there is no client, and then adds the
 * subscriptions to Subs. FollowNotifications is a separate step, as a link must not be followed
 * before the menu is open. Callbacks look up managers when they run instead of keeping pointers to
 * them.
 */
#include "game/scenes/Home.h"

#include "economy/purchases/IAPManager.h"
#include "engagement/home/HomeScreenManager.h"
#include "engagement/links/LinkRoutingManager.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "game/client/ZEK.h"
#include "game/flow/SetupConfig.h"
#include "game/scenes/LinkRoutes.h"
#include "game/scenes/Lobbies.h"
#include "missions/state/MissionManager.h"
#include "platform/core/Root.h"
#include "platform/push/PushNotificationsManager.h"
#include "screens/brokerage/BrokerageScreen.h"
#include "screens/home/HomeMenuScreen.h"
#include "screens/home/TrovHeader.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/drawers/SideDrawerProfile.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

void ReturnHome() {
    auto& screens = *ui::ScreenManager::Instance();
    screens.ClearSnapshots();
    screens.EnsureScreen<ui::HomeMenuScreen>(std::make_shared<ui::HomeMenuScreenData>());
}

/// Sets the default actions of the header, which outlives this scene.
void SetupHeader() {
    auto* const screens = ui::ScreenManager::Instance();
    auto* const header = screens ? dynamic_cast<ui::TrovHeader*>(screens->Header()) : nullptr;
    // The scene can also run without a screen manager or with another kind of header, and then
    // nothing is set.
    if (!header) return;
    header->Init();
    // The callbacks capture nothing, because the header keeps them after this scene has gone.
    header->SetDefaultHomeCallback(ReturnHome);
    header->SetDefaultBackCallback([] { ui::BackButtonManager::Get().TryGoBack(); });
    header->SetDefaultHamburgerCallback([] {
        ui::ScreenManager::Instance()->ShowOverlay<ui::SideDrawerProfile>(
            std::make_shared<ui::SideDrawerProfileData>());
    });
}

/// Offers to continue the mission that the player left last, until it is over.
base::Subscription OfferToContinue() {
    // An empty panel name withdraws the offer. The manager is looked up at each call and may be
    // missing, in which case the call has no effect.
    const auto offer = [](const std::string& panel) {
        if (auto* const home = FindManager<engagement::HomeScreenManager>()) {
            home->SetDynamicPanel(SetupConfig::ContinueMission, panel);
        }
    };
    const std::string mission = engine::Preferences::GetString(SetupConfig::ContinueMission);
    // Withdraws an earlier offer at once, so it doesn't stay when no mission is stored or until
    // the first report about this one arrives.
    offer("");
    if (mission.empty()) return {};
    return ManagerOf<missions::MissionManager>()
        .GetMission(mission)
        ->IsStartedAsObservable()
        .ObserveOnMainThread()
        .Subscribe([=](bool isStarted) { offer(isStarted ? "missions/" + mission : ""); });
}

}  // namespace

Home* Home::Instance() { return engine::World::Current().Find<Home>(); }

void Home::OnStart() {
    SetupHeader();
    const auto root = ZEK::CurrentRoot();
    // Without the client there are no links, lobbies, offers or orders, but the header is already
    // set up.
    if (!root) return engine::Log::Error("Home: the platform client doesn't exist");
    AddLinkRoutes(Subs);
    Subs.Add(ui::GameUIManager::OnUIMessage<ui::TrovBasicMessage>().Subscribe(
        [](const ui::TrovBasicMessage& message) {
            if (message.Type == ui::TrovBasicMessage::BasicType::GoToMissionSelect) {
                GoToMissionSelect();
            }
        }));
    Subs.Add(FollowLobbies());
    Subs.Add(OfferToContinue());
    // Subscribed here for the whole scene, so the result of an order is shown whichever home
    // screen is open when it completes.
    Subs.Add(root->MustGetManagerOfType<economy::IAPManager>().CompletedOrders().Subscribe(
        [](const economy::CompletedOrderPtr& order) {
            ui::BrokerageScreen::ShowIfPresentable(
                std::make_shared<ui::BrokerageData>(order->ExchangeResult));
        }));
}

void Home::FollowNotifications() {
    const auto root = ZEK::CurrentRoot();
    if (!root) return;
    using platform::PushNotificationsManager;
    const auto& pushes = root->MustGetManagerOfType<PushNotificationsManager>();
    // The handler shows screens by following links, so it has to run on the main thread.
    Subs.Add(pushes.OpenNotificationObservable().ObserveOnMainThread().Subscribe(
        [](const std::optional<platform::INotifiction>& opened) {
            // The client may have ended between the report and its turn on the main thread, so it
            // is looked up again instead of captured. An empty value means that no notification is
            // open.
            const auto current = ZEK::CurrentRoot();
            if (!opened || !current) return;
            engine::Log::Information("Home: Received open notification with id " + opened->Id +
                                     " and link " + opened->Link);
            // Cleared before the link is followed, so the notification is already used up when the
            // link opens something else.
            current->MustGetManagerOfType<PushNotificationsManager>().ClearOpenNotification();
            engagement::LinkRoutingManager::Instance().ProcessURL(opened->Link);
        }));
}

}  // namespace game
