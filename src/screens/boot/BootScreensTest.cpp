/*
 * Tests the screens of the boot flow, from the choice of a language to the list of downloads. Most
 * tests show a screen with prepared data, send it events, and then check its labels, its callbacks
 * or the result it delivers. The fixture's helpers act on whichever screen is current, so one must
 * be open when they are called. Some tests change state shared by the whole process, such as
 * preferences and the web view factory, and reset it at their end.
 */
#include <gtest/gtest.h>

#include "downloads/DownloadManager.h"
#include "engine/assets/AddressableManager.h"
#include "engine/device/Preferences.h"
#include "engine/services/NativeWebView.h"
#include "localserver/EntitlementsService.h"
#include "platform/notifications/NotificationsManager.h"
#include "platform/testing/Parse.h"
#include "platform/testing/TestClient.h"
#include "player/services/entitlements/common/v1/entitlements.pb.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/ScreensTesting.h"
#include "screens/boot/AgeVerificationScreen.h"
#include "screens/boot/DownloadProgressBar.h"
#include "screens/boot/DownloadStatusScreen.h"
#include "screens/boot/GameLoadingScreen.h"
#include "screens/boot/LanguageSelectScreen.h"
#include "screens/boot/LogInQueueScreen.h"
#include "screens/boot/ServerNotice.h"
#include "screens/boot/StartScreen.h"
#include "screens/boot/SystemLanguageConverter.h"
#include "toolkit/controls/Slider.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/BackButtonManager.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/TrovToggle.h"

namespace ui {
namespace {

using AgeGateOption = AgeVerificationScreenData::AgeGateOption;

// Both helpers look up the current screen anew at each call and dereference it, so they can't be
// used once the screen has closed.
class BootScreens : public ScreenTest {
protected:
    std::string Text(const char* label) {
        return MustQ<toolkit::Label>(*Screens->CurrentScreen(), label).Text();
    }
    template <class T = toolkit::Element>
    void Click(const char* name) {
        MustQFromInstance<T>(*Screens->CurrentScreen(), name).Send(toolkit::ClickEvent());
        // Gives the effects of the click a second to play out before the test goes on.
        Test.RunSeconds(1);
    }
};

TEST(SystemLanguageConverter, FindsThePlayersLanguage) {
    const std::vector<std::string> codes = {"en-GB", "en-US", "pt-BR", "pt-PT", "zh-Hans"};
    // The cases pin down the less obvious rules. "en-US" gives "en-GB", the first English code in
    // the list, although an exact match follows. Case is ignored, "zh-CN" doesn't settle for
    // "zh-Hans", and a single letter matches nothing.
    const std::pair<const char*, const char*> cases[] = {
        {"en", "en-GB"}, {"en-US", "en-GB"}, {"PT", "pt-BR"},        {"fr-FR", "none"},
        {"", "none"},    {"zh-CN", "none"},  {"zh-hans", "zh-Hans"}, {"e", "none"}};
    for (const auto& [system, expected] : cases) {
        EXPECT_EQ(SystemLanguageConverter::MatchSystemLanguageToIsoCode(system, codes, "none"),
                  expected)
            << system;
    }
}

TEST_F(BootScreens, ALanguageCanBeChosenOnlyOnce) {
    const auto data = std::make_shared<LanguageSelectScreenData>(
        std::vector<std::string>{"de-DE", "en-US", "ja-JP"});
    auto& screen = Show<LanguageSelectScreen>(data);
    const auto options = screen.All<toolkit::Button>("", "language-option");
    ASSERT_EQ(options.size(), 3u);
    // The buttons follow the order of the codes, so the third one stands for "ja-JP", the result
    // expected below.
    options[2]->Send(toolkit::ClickEvent());
    EXPECT_TRUE(options[2]->HasClass("selected") && !options[1]->HasClass("selected"));
    Click("confirm-button");
    EXPECT_EQ(data->SelectLanguageCompletion.Task().Get(), "ja-JP");
    EXPECT_EQ(Screens->CurrentScreen(), nullptr);
}

TEST_F(BootScreens, TheAccountLoginIsHiddenForChildrenAndWithoutAWebView) {
    // Only the last case meets both conditions. The first two each lack one of them, which shows
    // that neither is enough alone.
    const std::pair<bool, bool> cases[] = {{false, true}, {true, false}, {true, true}};
    for (const auto& [isOldEnough, hasWebView] : cases) {
        GameUIManager::Instance().Store.Dispatch(SetAgeGatePassed(isOldEnough));
        // The factory returns no view, because the button's visibility depends only on whether a
        // factory is set.
        engine::NativeWebView::SetFactory(
            hasWebView ? [](auto) { return std::unique_ptr<engine::NativeWebView>(); }
                       : engine::NativeWebView::Factory());
        const bool canLogIn = isOldEnough && hasWebView;
        const auto data = std::make_shared<StartScreenData>();
        std::string chosen;
        data->ButtonCallback = [&](const std::string& name) { chosen = name; };
        auto& screen = Show<StartScreen>(data);
        auto& login = MustQFromInstance<StandardButton>(screen, "xj-login-button");
        EXPECT_EQ(login.HasClass("hidden"), !canLogIn);
        Click<StandardButton>(canLogIn ? "xj-login-button" : "play-button");
        EXPECT_EQ(chosen, canLogIn ? "mx" : "guest");
    }
    // The factory outlives the test, so it is removed for the tests that follow.
    engine::NativeWebView::SetFactory(nullptr);
}

TEST_F(BootScreens, OnlyOfferedAgesCanBeChosen) {
    const struct {
        std::optional<int> Minimum, Maximum;
        std::string Range;
        int Steps;  // slider steps to reach `Chosen`
        int Chosen;
    } cases[] = {
        {{}, {}, "0 to 30", 2, 13}, {13, {}, "13 to 30", 0, 13}, {13, 18, "13 to 18", 1, 18}};
    for (const auto& test : cases) {
        const auto data = std::make_shared<AgeVerificationScreenData>();
        // The ages are out of order on purpose: the expected ranges and steps hold only if the
        // screen sorts them.
        for (const int age : {30, 18, 8, 13}) {
            AgeGateOption& option = data->AgeGateOptions.emplace_back();
            option.set_age(age);
            option.mutable_text()->set_translated(std::to_string(age));
        }
        data->NativeMinimumAge = test.Minimum;
        data->NativeMaximumAge = test.Maximum;
        auto& screen = Show<AgeVerificationScreen>(data);
        EXPECT_EQ(Text("min-age") + " to " + Text("max-age"), test.Range);

        // The extra 0.3 puts the handle between two stops, so the test also covers rounding: 2.3
        // must select stop 2.
        MustQ<toolkit::Slider>(screen).SetValue(static_cast<float>(test.Steps) + 0.3f);
        Click<StandardButton>("confirm-button");
        // The first click comes before consent and must leave the request open. The same click
        // after the toggle completes it.
        EXPECT_FALSE(data->AgeGateOptionCompletion.Task().IsDone()) << "consent is missing";
        MustQ<TrovToggle>(screen).SetValue(true);
        Click<StandardButton>("confirm-button");
        ASSERT_TRUE(data->AgeGateOptionCompletion.Task().IsDone()) << test.Range;
        EXPECT_EQ(data->AgeGateOptionCompletion.Task().Get()->age(), test.Chosen);
    }
}

TEST_F(BootScreens, TheLoginQueueCountsDownInMinutes) {
    // 150 seconds are two and a half minutes, shown as 2. Each tick takes off 60, leaving 90, 30
    // and then less than nothing, and the last two must both read "< 1 minute".
    Show<LogInQueueScreen>(std::make_shared<LogInQueueData>(std::chrono::seconds(150)));
    std::string seen = Text("details");
    for (int minute = 0; minute < 3; ++minute) {
        Screens->CurrentScreen()->GetPanel()->Tick(60);
        Test.Application.Run(1);
        seen += "; " + Text("details");
    }
    EXPECT_EQ(seen,
              "Estimated time: 2 minutes; Estimated time: 1 minute; Estimated time: < 1 minute; "
              "Estimated time: < 1 minute");
}

TEST_F(BootScreens, ANoticeClosesOnceAndOnlyItsButtonAcknowledgesIt) {
    // An acknowledgement left in the preferences by an earlier run would spoil the check of the
    // key below.
    engine::Preferences::DeleteAll();
    const std::string acknowledged = ServerNoticeData::AcknowledgedKey("n");
    const auto pointer = [&]<class T>(T event, toolkit::Vector2 at) {
        event.Position = at;
        Screens->CurrentScreen()->Q("title-label")->Send(event);
    };
    // The button has to come last. It is the only way that stores the key, and the ways before it
    // expect the key to be absent.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"time", [&] { Test.RunSeconds(2.5f); }},
        {"tap",
         [&] {
             // Moving 100 units between press and release is no tap and must leave the notice
             // open, while the single unit of the second attempt is tolerated.
             pointer(toolkit::PointerDownEvent(), {100, 100});
             pointer(toolkit::PointerUpEvent(), {100, 200});
             EXPECT_NE(Screens->CurrentScreen(), nullptr)
                 << "the pointer moved, so it wasn't a tap";
             pointer(toolkit::PointerDownEvent(), {100, 100});
             pointer(toolkit::PointerUpEvent(), {101, 100});
         }},
        {"back", [] { BackButtonManager::Get().TryGoBack(); }},
        {"button",
         [&] { Screens->CurrentScreen()->Q<StandardButton>()->Send(toolkit::ClickEvent()); }},
    };
    for (const auto& [way, close] : ways) {
        // The counter starts anew for each way, so 1 means that this notice reported its closing
        // exactly once.
        int closed = 0;
        ServerNoticeData::LegalNotice notice;
        notice.set_id("n");
        notice.set_skippable(true);
        notice.set_duration_seconds(2);
        Show<ServerNotice>(std::make_shared<ServerNoticeData>(notice, [&] { ++closed; }));
        close();
        // Three seconds exceed the notice's duration of two, so a timer still running after an
        // early close would show up as a second call.
        Test.RunSeconds(3);
        EXPECT_EQ(closed, 1) << way;
        EXPECT_EQ(Screens->CurrentScreen(), nullptr) << way;
        // The comparison with a `std::string` compares the text; two plain character pointers
        // would compare addresses.
        EXPECT_EQ(engine::Preferences::HasKey(acknowledged), way == std::string("button"));
    }
    engine::Preferences::DeleteAll();
}

TEST_F(BootScreens, TheLoadingScreenShowsStepsOrADownload) {
    const auto data = std::make_shared<GameLoadingData>();
    data->LoadStringSubject.OnNext("ID_COMMON_BOOT_BASE_LOGIN");
    auto& screen = Show<GameLoadingScreen>(data);
    // Returns all the visible text as one string: first the loading text, then each label of the
    // progress bar after a "|", but only while the download container is displayed. A leading "|"
    // therefore means that the loading text is empty.
    const auto state = [&] {
        Test.Application.Run(1);
        std::string text = Text("screen-loader__loading-text");
        if (screen.Q("download-container")->ResolvedStyle().Display == toolkit::Display::Flex) {
            for (const auto* label : screen.Q<DownloadProgressBar>()->All<toolkit::Label>()) {
                text += "|" + label->Text();
            }
        }
        return text;
    };
    EXPECT_EQ(state(), "Logging in");
    data->DownloadModeSubject.OnNext(1000);
    data->LoadStringSubject.OnNext("Downloading Home");
    // Both values arrive before the next look at the screen. The percentage follows the newer one,
    // while the details still come from the first.
    data->LoadProgressSubject.OnNext({0.25f, "(1/4)"});
    data->LoadProgressSubject.OnNext({0.5f, "(2/4)"});
    EXPECT_EQ(state(), "|Downloading Home|50%|(1/4)") << "the details change once a second";
    // An id is shown as its translated text, whereas "Downloading Home" above appears as it was
    // sent.
    data->LoadStringSubject.OnNext("ID_DOWNLOAD_BOOT_BASE_COMPLETE");
    data->LoadProgressSubject.OnNext({0.75f, ""});
    EXPECT_EQ(state(), "|Download Complete|75%|(1/4)");
    // Zero leaves the download mode, so the next state has no "|" parts and the loading text is
    // back.
    data->DownloadModeSubject.OnNext(0);
    data->LoadProgressSubject.OnNext({1.f, ""});
    EXPECT_EQ(state(), "Load Complete");
    data->LoadErrorSubject.OnNext("No room left");
    EXPECT_EQ(Text("debug-loading-label"), "No room left");
}

TEST_F(BootScreens, TipsDoNotRepeatWithinACycle) {
    const auto data = std::make_shared<LoadingTipViewData>();
    data->SetLoadingTips(LoadingTipList::Parse(
        R"({"Tips": [{"Title": "a"}, {"Title": "b"}, null, {"Title": "c", "Description": "d"}]})"));
    // The list has four entries, but the null one is dropped.
    ASSERT_EQ(data->LoadingTips().size(), 3u);
    const auto view = std::make_shared<LoadingTipView>();
    const auto tip = std::make_shared<LoadingTip>();
    view->Add(tip);
    view->SetDataSource(data);
    // Takes the view out of the hierarchy and adds it again, so that it gets to decide anew
    // whether to show a tip. The test does this once before the login and once after it.
    const auto show = [&] {
        view->RemoveFromHierarchy();
        Screens->Root()->Add(view);
        Test.Application.Run(1);
    };
    show();
    EXPECT_EQ(tip->OwnDataSource(), nullptr) << "tips are only shown after the login";

    platform::TestClient client({platform::CreateManager<platform::NotificationsManager>,
                                 platform::CreateManager<pursuits::EntitlementsManager>});
    client.Server.Get<localserver::EntitlementsService>();
    client.Assets.Put("server-players", "feature_loading_tips",
                      platform::Parse<player::services::entitlements::common::v1::EntitlementInfo>(
                          "i_d: 'feature_loading_tips'"));
    client.Get<pursuits::EntitlementsManager>().OnLogin().Get();
    // Puts the logged-in client's root in the store, which has to happen before the view is shown
    // again.
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    show();
    const auto next = [&] {
        view->SwapLoadingTip();
        // The cast to a reference throws if the data has another type, so a wrong source fails the
        // test instead of yielding a null pointer.
        return dynamic_cast<LoadingTipData&>(*tip->OwnDataSource()).Title();
    };
    // `last` is kept across cycles, so the first tip of a cycle is also compared with the final
    // one of the cycle before.
    std::string last;
    for (int cycle = 0; cycle < 20; ++cycle) {
        std::set<std::string> seen;
        for (int i = 0; i < 3; ++i) {
            const std::string title = next();
            EXPECT_NE(title, last);
            seen.insert(last = title);
        }
        // A tip that would repeat the last one is skipped, so a cycle may show only two of the
        // three.
        EXPECT_GE(seen.size(), 2u);
    }
    // Blank text counts as a list without tips and not as an error.
    EXPECT_TRUE(LoadingTipList::Parse(" \n").empty());
}

TEST_F(BootScreens, ListsDownloadableContentInGroups) {
    const auto manager = std::make_shared<downloads::DownloadManager>();
    manager->RegisterAsCurrent();
    (void)engine::AddressableManager::Instance().EnsureInitializationStarted();
    auto& screen = Show<DownloadStatusScreen>(std::make_shared<DownloadStatusScreenData>());
    const auto& bundles = screen.Data()->Bundles();
    // The expected total is read from the screen's own data, so the test doesn't depend on how
    // many bundles there are. The same number on both sides of the slash means that all of them
    // are cached.
    const std::string count = std::to_string(bundles->Count());
    EXPECT_EQ(screen.Data()->TotalsText(),
              count + "/" + count + " bundles cached — 0 MB to download");
    const auto rows = screen.All<DownloadBundleRow>("", "download-bundle-row--cached");
    // `front()` below needs a row, so the test stops here if there is none.
    ASSERT_FALSE(rows.empty());
    const DownloadBundleRowData& first = *rows.front()->DataSourceOfType();
    // A name starts with its group and a number within it, and the first row must have number 1.
    EXPECT_TRUE(first.Name().starts_with(first.GroupKey() + " (1) - ")) << first.Name();
    EXPECT_TRUE(first.StatusText().starts_with("✓ cached (")) << first.StatusText();
}

}  // namespace
}  // namespace ui
