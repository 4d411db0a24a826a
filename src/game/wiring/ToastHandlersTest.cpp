/*
 * Runs whole games against the local server and follows toasts from their cause to the screen that
 * a tap opens. The tests wait with RunWhile, which steps the game as long as its condition holds
 * and whose result tells whether the wait succeeded. Because toasts appear and vanish while the
 * game runs, several tests record what they have seen during the wait instead of looking once at
 * the end. One test covers the modal for changing the name, including the purchase of a voucher.
 */
#include "game/wiring/ToastHandlers.h"

#include <gtest/gtest.h>

#include <set>

#include "base/Clock.h"
#include "economy/inventory/InventoryManager.h"
#include "economy/objectives/DebugObjectivesManager.h"
#include "economy/objectives/ObjectivesManager.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/services/DesktopNotificationCenter.h"
#include "game/client/ZEK.h"
#include "game/startup/GameTesting.h"
#include "localserver/DiscordNetwork.h"
#include "screens/objectives/ReworkedObjectivesItem.h"
#include "screens/social/ChatThread.h"
#include "social/discord/DiscordManager.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/drawers/SideDrawerProfile.h"
#include "ui/foundation/screens/ScreenBase.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/toasts/ToastService.h"
#include "ui/modals/ChangeNameModal.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/toasts/ToastPresentationManager.h"
#include "ui/widgets/toasts/TrovToast.h"

namespace game {
namespace {

/// A device that receives notifications while the app is in the foreground. Its permission dialog
/// is never answered.
class BusyDevice : public engine::NotificationCenter {
public:
    void Initialize(const Channel&) override {}
    int Schedule(Notification, const std::string&, base::Ticks) override { return 1; }
    void CancelScheduled() override {}
    void CancelDelivered() override {}
    void ClearBadge() override {}
    base::Observable<Notification> ReceivedInForeground() const override { return Received; }
    // Reports that no notification opened the app, so the game starts without one to follow.
    base::Task<std::optional<Notification>> GetLastOpened() override { co_return std::nullopt; }
    // Nothing completes this task, so whatever awaits it stays suspended. Toasts have to appear
    // all the same.
    base::Task<bool> RequestPermission() override { return _permission.Task(); }
    void OpenSettings() override {}

    // Public so that a test can deliver a notification as if the system had sent it.
    base::Subject<Notification> Received;

private:
    const base::TaskCompletionSource<bool> _permission;
};

/// Waits until the toast is fully open and taps it.
void Tap(TestGame& game, ui::TrovToast& toast) {
    game.Application->Run(60);
    for (const auto phase : {engine::TouchPhase::Began, engine::TouchPhase::Ended}) {
        // Read again for each phase, in case the toast has moved since the finger went down.
        const auto at = toast.WorldBound();
        const auto pixels =
            toast.GetPanel()->PanelToScreen({at.x + at.width / 2, at.y + at.height / 2});
        // The input counts y from the opposite edge of the screen: with a height of 1000, a toast
        // at 100 is touched at 900.
        game.Application->World().Input.Push(engine::Finger{
            .Index = 0,
            .Position = {pixels.x, engine::Device::Current().ScreenHeight - pixels.y},
            .Phase = phase});
        // A step after each phase makes the press and the release arrive separately, as with a
        // real finger.
        game.Application->Run(1);
    }
}

// StartToasts creates the manager, so this is true only once toasts can be displayed.
bool IsHome() { return ui::ToastPresentationManager::Instance() != nullptr; }

TEST(Home, ShowsMessagesAndNotificationsAsToasts) {
    const auto device = std::make_shared<BusyDevice>();
    // Must be set before the game starts, so that the game uses this device from the beginning.
    engine::NotificationCenter::SetCurrent(device);
    TestGame game({{"FirstGameState", "GameStateHome"}});
    ASSERT_TRUE(game.RunWhile([] { return !IsHome(); }));
    // Joins the texts of all visible toasts, for example "Saved|Team 1|". The result is empty if
    // there are none.
    const auto shown = [] {
        std::string texts;
        for (auto* const toast :
             ui::ScreenManager::Instance()->ToastContainer()->All<ui::TrovToast>()) {
            for (const char* const part : {"title", "description"}) {
                texts += toast->Q<toolkit::Label>(part)->Text() + "|";
            }
        }
        return texts;
    };

    // Toasts are queued while the service is silent.
    ui::GameUIManager::SendUIMessage(ui::TrovToastSilenceMessage(true));
    ui::GameUIManager::SendUIMessage(
        ui::TrovToastMessage({.Title = "Saved", .Description = "Team 1"}));
    const auto isSilent = [] { return ui::ToastService::Instance().Silent(); };
    ASSERT_TRUE(game.RunWhile([&] { return !isSilent(); }));
    // Gives a toast that ignores the silence a few steps to show up, so that the empty result
    // means something.
    game.Application->Run(5);
    EXPECT_EQ(shown(), "");
    ui::GameUIManager::SendUIMessage(ui::TrovToastSilenceMessage(false));
    ASSERT_TRUE(game.RunWhile(isSilent));
    engine::NotificationCenter::Notification notification;
    notification.Title = "Energy is full";
    notification.Text = "Back to the harbour!";
    device->Received.OnNext(notification);
    // The toasts may appear together or one after the other.
    bool isSavedSeen = false, isEnergySeen = false;
    // The flags are only ever set, so each toast has to be seen once and they needn't be visible
    // at the same moment.
    EXPECT_TRUE(game.RunWhile([&] {
        isSavedSeen |= shown().find("Saved|Team 1|") != std::string::npos;
        isEnergySeen |= shown().find("Energy is full|Back to the harbour!|") != std::string::npos;
        return !isSavedSeen || !isEnergySeen;
    }));
    EXPECT_TRUE(game.RunWhile([&] { return !shown().empty(); })) << "they run out";
}

TEST(Home, TheToastOfADueNotificationOpensItsScreen) {
    const auto device = std::make_shared<engine::DesktopNotificationCenter>();
    engine::NotificationCenter::SetCurrent(device);
    TestGame game(TestGame::AtHome());
    // Searches on each call, because the game changes the schedule while it runs. The iterator is
    // used at once and not kept.
    const auto energy = [&] {
        return std::ranges::find_if(device->Schedule(), [](const auto& scheduled) {
            return scheduled.second.Notification.Title == "Energy restored";
        });
    };
    ASSERT_TRUE(game.RunWhile([&] { return !IsHome() || energy() == device->Schedule().end(); }));
    // The game has planned this notification for later. Scheduling its content again without a
    // delay avoids the wait.
    device->Schedule(energy()->second.Notification, "", {});  // due immediately
    auto& screens = *ui::ScreenManager::Instance();
    const auto toast = [&] { return screens.ToastContainer()->Q<ui::TrovToast>(); };
    ASSERT_TRUE(game.RunWhile([&] { return !toast(); }));
    // Makes sure that the final check can only succeed because the tap has changed the screen.
    ASSERT_EQ(screens.ActiveScreen(), "HomeMenuScreen");
    Tap(game, *toast());
    EXPECT_TRUE(game.RunWhile([&] { return screens.ActiveScreen() == "HomeMenuScreen"; }));
}

TEST(Home, RenamesThePlayerForAVoucherAndSellsAnother) {
    TestGame game({{"FirstGameState", "GameStateHome"}});
    ASSERT_TRUE(game.RunWhile([] { return !IsHome(); }));
    auto& screens = *ui::ScreenManager::Instance();
    bool isChanged = false;
    const auto data = std::make_shared<ui::ModalTextInputScreenData>(15);
    data->Description = "Choose well";
    data->ConfirmButtonText = "CHANGE";
    data->OnConfirmClicked = [&] { isChanged = true; };
    screens.ShowOverlay<ui::ChangeNameModal>(data);
    ui::ScreenBase& modal = *screens.OverlayScreens().back();
    // Keeps the modal alive after it has closed, because the pointers to its button and label and
    // the lambdas below still refer to it.
    const auto hold = modal.shared_from_this();
    auto* const confirm = modal.All<ui::StandardButton>().back();
    auto* const description = modal.Q<toolkit::Label>("description");
    const auto isReady = [&] { return confirm->GetOrCreateData()->IsEnabled(); };
    const auto type = [&](const std::string& name) {
        modal.Q<toolkit::TextField>()->SetValue(name);
        game.Application->Run(3);
    };

    // One name has 2 letters and the other 18, and both must be rejected before anything is sent.
    for (const char* const name : {"Al", "AllTooLongForAName"}) {
        type(name);
        EXPECT_FALSE(isReady()) << name;
    }
    // This name passes the modal's own check, so the button is enabled, but it is refused after it
    // was sent.
    type("No_way!");
    ASSERT_TRUE(game.RunWhile([&] { return !isReady(); })) << "the player has a voucher";
    confirm->Send(toolkit::ClickEvent());
    // The second click imitates a double press. Neither it nor the refusal may use up the voucher,
    // which the change to "Mira" still needs.
    confirm->Send(toolkit::ClickEvent());
    ASSERT_TRUE(game.RunWhile([&] { return !description->HasClass("error"); }));
    // After a refusal the button stays disabled until the text changes. Typing also brings back
    // the original description.
    EXPECT_FALSE(isReady());
    type("Mira");
    EXPECT_EQ(description->Text(), "Choose well");
    EXPECT_TRUE(isReady());
    confirm->Send(toolkit::ClickEvent());
    bool isRefused = false;
    // The modal closes on success. An error that appears before that is recorded, since it
    // couldn't be found afterwards.
    EXPECT_TRUE(game.RunWhile([&] {
        if (!screens.OverlayScreens().empty()) isRefused |= description->HasClass("error");
        return !screens.OverlayScreens().empty();
    }));
    EXPECT_TRUE(isChanged);
    EXPECT_FALSE(isRefused) << "the missing voucher was used for this change";
    const auto name = [] {
        return ui::GameUIManager::Instance().Store.State()->LocalPlayerData.Name;
    };
    EXPECT_TRUE(game.RunWhile([&] { return name() != "Mira"; }));

    const auto vouchers = [] {
        return ManagerOf<economy::InventoryManager>()
            .GetItem(ui::ChangeNameModal::TokenId)
            ->Quantity();
    };
    // Waits until the overlay with this id is on top and its last button can be pressed, then
    // presses it once and ends the wait by returning false. The processing modal is ignored,
    // because it may cover the others for a while.
    const auto pressLastButtonOf = [&](const std::string& id) {
        return game.RunWhile([&] {
            if (screens.TopOfOverlayStackIDIgnoring({"ProcessingModal"}) != id) return true;
            const auto buttons = screens.OverlayScreens().back()->All<ui::StandardButton>();
            if (buttons.empty() || !buttons.back()->GetOrCreateData()->CanBePressed()) return true;
            buttons.back()->Send(toolkit::ClickEvent());
            return false;
        });
    };
    EXPECT_EQ(vouchers(), 0);
    // The voucher is gone, so confirming now leads to the modal for missing resources, whose last
    // button buys a new one.
    screens.ShowOverlay<ui::ChangeNameModal>(ui::ChangeNameModal().MakeData());
    ASSERT_TRUE(pressLastButtonOf("ChangeNameModal"));
    ASSERT_TRUE(pressLastButtonOf("ModalNotEnoughResources"));
    EXPECT_TRUE(game.RunWhile([&] { return vouchers() != 1; })) << "vouchers must be for sale";
}

TEST(Home, AMessageToastOpensTheChatWhichShowsNoToasts) {
    TestGame game(TestGame::AtHome());
    // Waits for the friendship with Maya as well, not only for the home screen, since the messages
    // below come from her account.
    ASSERT_TRUE(game.RunWhile([] {
        return !IsHome() || !ManagerOf<social::DiscordManager>().GetActions("maya").CanRemoveFriend;
    }));
    constexpr uint64_t maya = 812345678901248001;
    const uint64_t me = ManagerOf<social::DiscordManager>().LocalUserDiscordId();
    auto& discord = game.Server.Get<localserver::DiscordNetwork>();
    auto& screens = *ui::ScreenManager::Instance();
    const auto toast = [&] { return screens.ToastContainer()->Q<ui::TrovToast>(); };
    const auto isToldOf = [&](const char* text) {
        return toast() && toast()->Q<toolkit::Label>("description")->Text() == text;
    };
    // While a toast is visible, only the latest message waits for the next one.
    for (int i = 0; i < 20; ++i) discord.Send(maya, me, std::to_string(i));
    // Contains markup that is never closed, which must appear exactly as typed.
    discord.Send(maya, me, "Up for a <b>duel?");
    std::set<std::string> told;
    ASSERT_TRUE(game.RunWhile([&] {
        if (toast()) told.insert(toast()->Q<toolkit::Label>("description")->Text());
        return !isToldOf("Up for a <b>duel?");
    }));
    // Of 21 messages, fewer than 10 may have had a toast. The exact number depends on timing, so
    // only a limit is checked.
    EXPECT_LT(told.size(), 10u);
    EXPECT_FALSE(toast()->Q<toolkit::Label>("description")->IsRichText());
    Tap(game, *toast());
    // Returns the content of the last message on the current screen, or nothing while no chat is
    // open.
    const auto lastRow = [&] {
        const auto screen = screens.CurrentScreen();
        const auto rows = screen ? screen->All<ui::MessageRow>() : std::vector<ui::MessageRow*>();
        return rows.empty() ? "" : rows.back()->Data.Content;
    };
    ASSERT_TRUE(game.RunWhile([&] { return lastRow() != "Up for a <b>duel?"; }));
    // The chat is open now. Waiting until the message appears in it gives a wrong toast time to
    // show up, which `isTold` would record.
    discord.Send(maya, me, "There you are!");
    bool isTold = false;
    ASSERT_TRUE(game.RunWhile([&] {
        isTold |= isToldOf("There you are!");
        return lastRow() != "There you are!";
    }));
    EXPECT_FALSE(isTold);
}

TEST(Home, TheToastOfACompletedObjectiveOpensItsScreen) {
    TestGame game(TestGame::AtHome());
    ASSERT_TRUE(game.RunWhile([] { return !IsHome(); }));
    auto& screens = *ui::ScreenManager::Instance();
    const auto toast = [&] { return screens.ToastContainer()->Q<ui::TrovToast>(); };
    const auto& objectives = ManagerOf<economy::objectives::ObjectivesManager>();
    const auto objective = objectives.TryGetObjective("season/harbor/duels-5");
    ASSERT_TRUE(objective);
    auto& store = ui::GameUIManager::Instance().Store;
    // Toasts of objectives are dropped during the first 10 seconds after a login. Moving the login
    // back by an hour ends that period without waiting.
    store.Dispatch(ui::SetLoginTime(base::Clock::Now() - std::chrono::hours(1)));
    base::FireAndForget(
        ManagerOf<economy::objectives::DebugObjectivesManager>().Debug_SetObjectiveToClaimable(
            objective->ID()));
    // Leaves an overlay open before the tap, so the last check proves that following the link also
    // closes it.
    screens.ShowOverlay<ui::SideDrawerProfile>(ui::SideDrawerProfile().MakeData());
    ASSERT_TRUE(game.RunWhile([&] { return !toast(); }));
    Tap(game, *toast());
    const auto isThere = [&] {
        const auto screen = screens.CurrentScreen();
        const auto items = screen ? screen->All<ui::ReworkedObjectivesItem>()
                                  : std::vector<ui::ReworkedObjectivesItem*>();
        // Compares the objective itself, not its title. Items without a data source are skipped,
        // as they may not be filled yet.
        return std::ranges::any_of(items, [&](const auto* item) {
            return item->DataSourceOfType() && item->DataSourceOfType()->Source == objective;
        });
    };
    EXPECT_TRUE(game.RunWhile([&] { return !isThere(); }));
    EXPECT_TRUE(game.RunWhile([&] { return !screens.TopOfOverlayStackID().empty(); }))
        << "the drawer covers the objectives";
}

}  // namespace
}  // namespace game
