/*
 * Drives the settings, profile and sign-in screens of a running test game and checks what the taps
 * change on the device, on the server and on other screens. The fixture starts a game at home,
 * Show opens a screen, Tap plays taps until a condition holds, and Saved reads the player's record
 * from the local server. Since effects can come some frames later, the tests wait on conditions.
 * Device services are global, so the tests that replace one clear or restore it at the end.
 */
#include <gtest/gtest.h>

#include "engine/audio/AudioGlobal.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/services/Haptics.h"
#include "engine/services/HapticsUtil.h"
#include "engine/services/NativeWebView.h"
#include "engine/services/PlayGames.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/frontstage/FrontEndCharacterController.h"
#include "game/frontstage/FrontEndDirector.h"
#include "game/login/WebView.h"
#include "game/startup/GameTesting.h"
#include "localserver/Interceptor.h"
#include "localserver/NotificationsService.h"
#include "localserver/players.pb.h"
#include "localserver/profiles.pb.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "screens/system/PlayerProfile.h"
#include "screens/system/SettingsScreen.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/PlayerProfileData.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"
#include "ui/foundation/InputScript.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/heroes/HeroPictures.h"
#include "zek/assets/login/common/login_errors.pb.h"
#include "zek/assets/profile/common/playerprofile.pb.h"
#include "zek/services/login/game/v1/login.pb.h"
#include "zek/services/push_notifs/game/v1/push_notifs.pb.h"

namespace game {
namespace {

using ui::SettingsScreen;

/// A player on the home screen who uses the settings by tapping.
class SystemScreens : public testing::Test {
protected:
    // Startup must have logged no exception; Failures has been collecting them since before Game
    // was built.
    SystemScreens() {
        EXPECT_TRUE(Game.RunWhile([] { return GameStateManager::Instance()->IsTransitioning(); }));
        EXPECT_EQ(Failures, "");
    }

    // Waits until the screen is both active and fully shown, then returns a reference to it that
    // doesn't keep it alive. A different current screen makes the cast throw std::bad_cast.
    template <class T>
    T& Show(const ui::ScreenDataPtr& data) {
        auto& screens = *ui::ScreenManager::Instance();
        screens.ShowScreen<T>(data);
        EXPECT_TRUE(Game.RunWhile([&] {
            return screens.ActiveScreen() != ui::ScreenManager::IdOf<T>() ||
                   screens.CurrentState() != ui::ScreenStates::ShowingScreen;
        }));
        return dynamic_cast<T&>(*screens.CurrentScreen());
    }
    /// Plays the taps. Returns true if `isSo` becomes true.
    bool Tap(const std::string& taps, const std::function<bool()>& isSo) {
        ui::InputScript player(taps);
        // Goes on while the condition is false or the finger is down, so a tap that takes effect
        // on touch is still released before the next script starts. A condition that holds early
        // leaves the remaining steps unplayed.
        return Game.RunWhile([&] {
            player.Play(Game.Application->World().Input);
            return !isSo() || player.IsFingerDown();
        });
    }
    static std::string TextOf(const char* label) {
        auto* const found = ui::ScreenManager::Instance()->Root()->Q<toolkit::Label>(label);
        return found ? found->Text() : "";
    }

    /// Returns the player's state as stored on the server.
    template <class Message>
    Message Saved() {
        auto& login = ZEK::CurrentRoot()->MustGetManagerOfType<platform::LoginManager>();
        // The lambda returns by value, so the caller gets a copy and can't alter the server's
        // state through it.
        return Game.Server.Players.Run(login.LocalPlayerID(), [](localserver::Player& player) {
            return player.State<Message>();
        });
    }

    // The order of these three members matters. Members are built from top to bottom, so the
    // listener already hears the game's startup, and destroyed in reverse, so it can still write
    // to Failures while the game shuts down.
    std::string Failures;
    base::Subscription Listening = engine::Log::Listen([this](const engine::Log::Message& message) {
        if (message.Type == engine::LogType::Exception) Failures += message.Text + "\n";
    });
    TestGame Game{TestGame::AtHome()};
};

TEST_F(SystemScreens, DeviceSettingsAreAppliedAndSaved) {
    using namespace ui::SettingsPrefStoreKeys;
    Show<SettingsScreen>(std::make_shared<ui::ScreenData>());
    const auto& audio = *engine::AudioGlobal::Instance();
    // A tap at a quarter of the track's width sets the volume to 0.25, which the preferences hold
    // as 25.
    EXPECT_TRUE(Tap("SettingsScreen settings__music-slider .ui-slider__track > 0.25 0.5",
                    [&] { return audio.MusicVolume() < 1; }));
    EXPECT_NEAR(audio.MusicVolume(), 0.25f, 0.01f);
    // Muting silences both outputs but leaves the saved music volume at 25, as the checks after
    // the reload show.
    EXPECT_TRUE(Tap("SettingsScreen settings__mute-checkbox",
                    [&] { return audio.MusicVolume() == 0 && audio.SFXVolume() == 0; }));
    // Battery saver is tapped last, so once its preference is set the haptics tap has been played
    // too.
    EXPECT_TRUE(
        Tap("SettingsScreen settings__haptics-checkbox\n"
            "SettingsScreen settings__battery-saver-checkbox",
            [] { return GetIsIntTrue(BATTERY_SAVER_ON_INT); }));

    // Reload the preferences, as at the next start.
    engine::Preferences::Open(engine::Device::Current().DataPath / "preferences.json");
    EXPECT_NEAR(GetVolume(VOLUME_MUSIC_FLOAT), 25, 1);
    EXPECT_TRUE(IsMuted());
    EXPECT_TRUE(GetIsIntTrue(HAPTICS_ON_INT));
    EXPECT_TRUE(GetIsIntTrue(BATTERY_SAVER_ON_INT));
}

TEST_F(SystemScreens, DeviceVibratesOnlyIfHapticsAreOn) {
    struct Counter final : engine::Haptics {
        void PlayConstant(float, float, float) override { ++Pulses; }
        void Stop() override {}
        int Pulses = 0;
    };
    const auto device = std::make_shared<Counter>();
    engine::Haptics::SetCurrent(device);
    Show<SettingsScreen>(std::make_shared<ui::ScreenData>());
    // Plays a preset and tells whether it reached the device. The count goes back to 0 each time,
    // so earlier pulses can't pass for new ones.
    const auto feel = [&] {
        engine::HapticsUtil::PlayPreset(engine::HapticType::Medium);
        return std::exchange(device->Pulses, 0) > 0;
    };
    EXPECT_FALSE(feel());
    // Tap calls feel again and again until the first pulse comes through, and below until none
    // does.
    EXPECT_TRUE(Tap("SettingsScreen settings__haptics-checkbox", feel));
    EXPECT_TRUE(Tap("SettingsScreen settings__haptics-checkbox", [&] { return !feel(); }));
    engine::Haptics::SetCurrent(nullptr);
}

TEST_F(SystemScreens, LegalDocumentsOpenInTheGameIfTheDeviceCanShowThem) {
    struct Page final : engine::NativeWebView {
        explicit Page(std::string& shown) : Shown(shown) {}
        // Closing is seen through the destructor, so the string must outlive the page.
        ~Page() override { Shown = "closed"; }
        void SetHookPattern(const std::string&) override {}
        void SetTextZoom(int) override {}
        void SetVisible(bool) override {}
        void LoadUrl(const std::string& url) override { Shown = url; }
        void SetMargins(int, int, int, int) override {}
        void Reload() override {}
        void GoBack() override {}
        void GoForward() override {}
        std::string& Shown;
    };
    if (WebView::IsInitialized()) WebView::Instance().Dispose();
    std::string inBrowser, inGame;
    auto& openUrl = engine::Device::Current().OpenUrl;
    // Swaps in a function that only notes the address and keeps the old one. It refers to a local
    // string, so the old one must be back before the test ends.
    const auto before = std::exchange(openUrl, [&](const std::string& url) { inBrowser = url; });
    Show<SettingsScreen>(std::make_shared<ui::ScreenData>());
    EXPECT_TRUE(Tap("SettingsScreen settings__terms-of-service",
                    [&] { return inBrowser == "https://example.com/terms"; }));

    // With a factory set, the next document must open in the game, and the browser's address must
    // stay that of the terms.
    engine::NativeWebView::SetFactory([&](const auto&) { return std::make_unique<Page>(inGame); });
    EXPECT_TRUE(Tap("SettingsScreen settings__privacy-policy",
                    [&] { return inGame == "https://example.com/privacy"; }));
    EXPECT_TRUE(Tap("WebViewModal close-button", [&] { return inGame == "closed"; }));
    EXPECT_EQ(inBrowser, "https://example.com/terms");
    engine::NativeWebView::SetFactory(nullptr);
    openUrl = before;
}

TEST_F(SystemScreens, AccountSettingsAreSentToTheServer) {
    using namespace zek::services;
    auto& screen = Show<SettingsScreen>(std::make_shared<ui::ScreenData>());
    EXPECT_TRUE(
        Tap("SettingsScreen settings__notification-categories-button\n"
            "NotificationSettingsModal notification-category-row__toggle\n"
            "NotificationSettingsModal .button--primary",
            [&] {
                using Muted = push_notifs::game::v1::GetMutedCategoriesResponse;
                return Saved<Muted>().muted_category_ids_size() == 1;
            }));

    screen.SetSelectTab(SettingsScreen::Tab::ACCOUNT);
    EXPECT_TRUE(Tap("SettingsScreen settings__marketing-consent-checkbox",
                    [&] { return Saved<localserver::Account>().marketing_opt_in(); }));
    const auto isPending = [&] {
        return Saved<login::game::v1::GetAccountDeletionStatusResponse>().deletion_pending();
    };
    // Waits for both the server and the label. 1W 6D is 7 + 6 = 13 days.
    EXPECT_TRUE(Tap(
        "SettingsScreen settings__delete-account-button\n"
        "ModalConfirmation confirmation-modal__confirm-button",
        [&] {
            return isPending() &&
                   TextOf("settings__deletion-pending-label") == "Scheduled for deletion in 1W 6D";
        }));
    // The same button now withdraws the deletion, and no confirmation is tapped this time.
    EXPECT_TRUE(
        Tap("SettingsScreen settings__delete-account-button", [&] { return !isPending(); }));

    screen.SetSelectTab(SettingsScreen::Tab::SOCIALS);
    auto& lists = ZEK::CurrentRoot()->MustGetManagerOfType<social::ISocialListsManager>();
    EXPECT_TRUE(Tap("SettingsScreen settings__lock-invites-checkbox", [&] {
        return lists.GetList(social::assets::lists::common::LIST_TYPE_INVITES)->Locked();
    }));
}

TEST_F(SystemScreens, LanguagesAreNotOfferedWithoutAConnection) {
    // Only the languages request fails; for other paths the interceptor returns no answer of its
    // own.
    const localserver::Interceptor offline(
        [](const std::string& path, auto&) -> std::optional<std::string> {
            if (path.ends_with("/GetLanguages")) throw localserver::BadRequest("away");
            return std::nullopt;
        });
    ui::GameUIManager::SendUIMessage(
        ui::TrovSettingMessage(ui::TrovSettingMessage::SettingsType::SelectLanguage));
    EXPECT_TRUE(Game.ReadNotice().starts_with("UH OH!"));
}

TEST_F(SystemScreens, AnUnfinishedSignInBlocksNothing) {
    struct Games : engine::PlayGames {
        std::string ApplicationId() const override { return "app"; }
        std::string WebClientId() const override { return "web"; }
        bool IsAuthenticated() const override { return false; }
        // The task comes from a source that is never completed, so the sign-in stays open for the
        // whole test.
        base::Task<bool> Authenticate() override {
            ++Asked;
            return _answer.Task();
        }
        base::Task<std::string> RequestServerSideAccess() override { co_return ""; }
        int Asked = 0;

    private:
        const base::TaskCompletionSource<bool> _answer;
    };
    const auto games = std::make_shared<Games>();
    engine::PlayGames::SetCurrent(games);
    using enum ui::TrovSettingMessage::SettingsType;
    // The second link request arrives while the first is unanswered and must not ask again; the
    // consent after it must still reach the server.
    for (const auto type : {FirstPartyLink, FirstPartyLink, ToggleMarketingConsent}) {
        ui::GameUIManager::SendUIMessage(ui::TrovSettingMessage(type));
    }
    EXPECT_TRUE(Game.RunWhile(
        [&] { return games->Asked == 0 || !Saved<localserver::Account>().marketing_opt_in(); }));
    // Gives a second request time to show up; without this the count could be read too early.
    Game.Application->Run(5);
    EXPECT_EQ(games->Asked, 1);
    engine::PlayGames::SetCurrent(nullptr);
}

TEST_F(SystemScreens, APlayerCanSignOutAndLogInAgain) {
    auto& states = *GameStateManager::Instance();
    bool signedOut = false;
    ui::TrovSettingMessage message(ui::TrovSettingMessage::SettingsType::SignOut);
    message.Callback = [&](bool succeeded) { signedOut = succeeded; };
    ui::GameUIManager::SendUIMessage(message);
    EXPECT_TRUE(Game.RunWhile([&] { return !signedOut; }));
    // The state alone isn't enough: it must be home with no transition still running.
    EXPECT_TRUE(Tap("StartScreen play-button", [&] {
        return !states.IsTransitioning() && states.CurrentStateName() == "GameStateHome";
    }));
    EXPECT_TRUE(ZEKUtils::IsLoggedIn());
}

TEST_F(SystemScreens, AServerLogoutLeavesOnlyTheLoginAvailable) {
    auto& screens = *ui::ScreenManager::Instance();
    Game.Server.Get<localserver::NotificationsService>().Push(
        zek::assets::login::common::LoggedOutNotification());
    // An assertion, not an expectation, because back() below is undefined if no overlay is there.
    ASSERT_TRUE(Game.RunWhile([&] { return !screens.IsShowing("ModalConfirmation"); }));
    Game.Application->Run(30);
    // Neither a key press nor a click on the scrim may dismiss the notice, so it must still be
    // readable after the game has run on.
    Game.Application->World().Input.Push(engine::Key{.Code = 27, .Down = true});
    screens.OverlayScreens().back()->BlockingScrim->Send(toolkit::ClickEvent());
    Game.Application->Run(60);
    EXPECT_EQ(Game.ReadNotice(), "LOGGED OUT!: You have been logged out of the game.");
    // The way back in starts at the language choice here, unlike after a sign-out by the player,
    // where the test goes straight to StartScreen.
    EXPECT_TRUE(Tap("LanguageSelectScreen confirm-button\nStartScreen play-button",
                    [] { return ZEKUtils::IsLoggedIn(); }));
}

TEST_F(SystemScreens, ANewProfilePictureIsShownEverywhere) {
    Show<ui::PlayerProfile>(std::make_shared<ui::PlayerProfileData>());
    // Looked up anew each time, and null while another screen is current, such as EditProfile.
    const auto profile = [] {
        return std::dynamic_pointer_cast<ui::PlayerProfile>(
            ui::ScreenManager::Instance()->CurrentScreen());
    };
    // Unlike hero, this doesn't check for null, so it may be called only while the profile is the
    // current screen.
    const auto stat = [&](const char* name) {
        return profile()->Q(name)->Q<toolkit::Label>("stat-value")->Text();
    };
    const auto hero = [&] {
        return profile() ? profile()->Q<ui::HeroLogo>()->Q<ui::AsyncImage>()->ImageKey() : "";
    };
    EXPECT_TRUE(Game.RunWhile([&] { return stat("stat-wins").empty(); }));
    EXPECT_EQ(TextOf("name") + " " + stat("stat-legends") + " " + stat("stat-wins"), "Rookie 4 0");
    EXPECT_GT(std::stoi(stat("stat-power")), 0);
    EXPECT_EQ(hero(), "");

    // The menu must hold its two buttons before the last is clicked; back() on an empty list would
    // be undefined.
    EXPECT_TRUE(Tap("PlayerProfile edit-button", [&] {
        return profile()->Q("context-menu")->All<ui::StandardButton>().size() == 2;
    }));
    profile()->Q("context-menu")->All<ui::StandardButton>().back()->Send(toolkit::ClickEvent());
    // The picture of a hero whom the player doesn't have can't be selected.
    EXPECT_TRUE(
        Tap("EditProfile avatar/torv\n"
            "EditProfile avatar/tock\n"
            "EditProfile .button--primary",
            [&] { return hero() == "torv_hero_logo"; }));
    // The saved image is a portrait key, while the profile shows the logo key of the same hero.
    const auto saved = Saved<zek::assets::profile::common::PlayerProfile>().details().fields();
    EXPECT_EQ(saved.at("image").string_value(), "torv_base_portrait");
    // The same hero appears on the home screen.
    EXPECT_TRUE(Game.RunWhile([] {
        // There may be no character for a while, or still the former one, so both cases wait.
        const auto* const staged = FrontEndDirector::TryGetFirstCharacter();
        return !staged || staged->Name() != "Torv_FE";
    }));
}

}  // namespace
}  // namespace game
