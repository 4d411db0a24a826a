/*
 * Checks small helpers of the interface one by one, with just the surroundings that each needs: a
 * `Panel` ticked by hand for layout and input, a `TestClock` for time, a `TestInterface` for
 * animations or a `TestClient` for configs. Effects show up after the test ticks the panel, runs
 * the interface or advances the clock, so the order of these steps matters. Preferences and the
 * `GameUIManager` are reached through static calls and could leak into other tests, so the tests
 * that change them clear them at their end.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "norvu_ui/assets/screens/common/presentables/screens.pb.h"
#include "platform/data/ClientConfigsManager.h"
#include "platform/testing/TestClient.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "toolkit/core/Renderer.h"
#include "toolkit/core/StyleSheet.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/core/utils/ClickHandler.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/core/utils/LinearGradientElement.h"
#include "ui/core/utils/ListDisplayBinding.h"
#include "ui/core/utils/Pool.h"
#include "ui/core/utils/ScreenUtils.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"
#include "ui/core/utils/TrovAnim.h"
#include "ui/core/utils/VisualElementWithLayers.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

namespace {

using namespace std::chrono_literals;
using base::UtcTime;

TEST(AvailabilityWindow, PublishesWhenItsStateChanges) {
    base::TestClock clock(UtcTime::FromDate(2026, 1, 1));
    const UtcTime now = base::Clock::Now();
    // The window opens after 2.5 s and ends after 5 s. The clock stops at 2 s, 3 s and 13 s, which
    // gives the states 0, 1 and 2. A state that lasts is published once, not at each step of the
    // clock.
    const AvailabilityWindow window{now + 2500ms, now + 5s};
    std::string states;
    const auto subscription = window.Observe().Subscribe(
        [&](AvailabilityState state) { states += std::to_string(static_cast<int>(state)); });
    clock.Advance(2s);
    EXPECT_EQ(states, "0");
    clock.Advance(1s);
    EXPECT_EQ(states, "01");
    clock.Advance(10s);
    EXPECT_EQ(states, "012");

    // At 3 s both bounds have passed, so a window that ends before it starts counts as ended.
    EXPECT_EQ((AvailabilityWindow{now + 2s, now + 1s}).StateAt(now + 3s), AvailabilityState::Ended);
    EXPECT_TRUE(AvailabilityWindow().IsLive());
    // The earlier of the two ends is kept: `now` replaces the end at 5 s, but an hour from now
    // doesn't. A window without an end takes whichever end it is given.
    EXPECT_EQ(window.WithEarlierEnd(now).EndAt, now);
    EXPECT_EQ(window.WithEarlierEnd(now + 1h).EndAt, window.EndAt);
    EXPECT_EQ(AvailabilityWindow().WithEarlierEnd(now).EndAt, now);
    // A window with a start but no end has nothing to count down to, and gets no labels.
    EXPECT_FALSE(AvailabilityLabels::ForWindow(AvailabilityWindow{now, {}}));
}

// `Basic` rounds up before it picks the units: 6 days and a minute become 7 days and so "1W", and
// 59.5 minutes become "1H". `Detailed` rounds down and drops what is below its units: 171 h are a
// week and 3 hours, shown as "1W", and 59.5 minutes stay "59M". Both show at least "1M", so 20 or
// 30 seconds don't read as zero.
TEST(CountdownLabelController, FormatsTheRemainingTime) {
    using Format = CountdownLabelController::FormatSpecificity;
    // `Numeric` pads only the seconds: 3725 s are 1 h, 2 min and 5 s, which gives "1:2:05". Hours
    // of zero are left out after a day, so 86405 s, a day and 5 seconds, give "1:0:05", while
    // 90061 s have all four parts.
    const std::tuple<Format, base::Ticks, const char*> cases[] = {
        {Format::Basic, 144h + 1min, "1W"},
        {Format::Basic, 144h, "6D"},
        {Format::Basic, 8 * 24h, "1W 1D"},
        {Format::Basic, 23h + 30min, "1D"},
        {Format::Basic, 23h, "23H"},
        {Format::Basic, 59min + 30s, "1H"},
        {Format::Basic, 59min, "59M"},
        {Format::Basic, 30s, "1M"},
        {Format::Detailed, 171h, "1W"},
        {Format::Detailed, 8 * 24h, "1W 1D"},
        {Format::Detailed, 29h + 30min, "1D 5H"},
        {Format::Detailed, 2h + 30s, "2H"},
        {Format::Detailed, 59min + 30s, "59M"},
        {Format::Detailed, 20s, "1M"},
        {Format::Numeric, 59s, "0:59"},
        {Format::Numeric, 3725s, "1:2:05"},
        {Format::Numeric, 86405s, "1:0:05"},
        {Format::Numeric, 90061s, "1:1:1:01"},
    };
    for (const auto& [format, remaining, text] : cases) {
        EXPECT_EQ(CountdownLabelController::FormatTimeRemaining(remaining, format), text);
    }
}

TEST(CountdownLabelController, CountsDownAndCallsBackOnce) {
    base::TestClock clock;
    toolkit::Label label;
    int completed = 0;
    CountdownLabelController countdown(
        label, {.Prefix = "in", .CompletedText = "now", .Completed = [&] { ++completed; }});
    // The 90 s are rounded up to 2 minutes. After 60 s, 30 s remain and show as 1 minute, and
    // after 91 s the end has passed.
    countdown.Start(base::Clock::Now() + 90s);
    EXPECT_EQ(label.Text(), "in 2M");
    clock.Advance(60s);
    EXPECT_EQ(label.Text(), "in 1M");
    clock.Advance(31s);
    EXPECT_EQ(label.Text(), "now");
    // The same controller is started again with an end in the past. It doesn't call back a second
    // time, so the count stays at 1.
    countdown.Start(base::Clock::Now() - 1s);
    EXPECT_EQ(completed, 1);
    countdown.Stop();
    clock.Advance(60s);
    EXPECT_EQ(label.Text(), "");

    // The callback is limited per controller, so a new one raises the count to 2. It does so
    // within `Start`, without waiting for the clock, and needs no `CompletedText`.
    CountdownLabelController over(label, {.Completed = [&] { ++completed; }});
    over.Start(base::Clock::Now() - 1s);
    EXPECT_EQ(completed, 2) << "the label's text is empty";
}

TEST(ListDisplayBinding, ShowsAnElementDependingOnWhetherAListHasItems) {
    // A container that isn't a list of items itself; the binding has to ask for its `Count()`.
    struct Basket : toolkit::DataSource, IBindableListContainer {
        int32_t Count() const override { return 2; }
    };
    struct Data : toolkit::DataSource {
        toolkit::Value GetProperty(std::string_view name) const override {
            if (name == "Full") return toolkit::MakeItems(1);
            if (name == "Empty") return toolkit::MakeItems(0);
            if (name == "None") return toolkit::ItemsPtr();
            if (name == "Basket") return toolkit::DataPtr(std::make_shared<Basket>());
            return {};
        }
    };
    // An element is shown when the emptiness of its list equals `showWhenEmpty`. A null list
    // counts as empty, so "None" is hidden when the flag is false. "Unknown" has no value at all,
    // and its element stays visible with the same flag.
    const std::tuple<const char*, bool, bool> cases[] = {
        {"Full", false, true},    {"Full", true, false},  {"Empty", false, false},
        {"Empty", true, true},    {"None", false, false}, {"Basket", false, true},
        {"Unknown", false, true},
    };
    for (const auto& [path, showWhenEmpty, isShown] : cases) {
        toolkit::Panel panel({100, 100});
        const auto binding = std::make_shared<ListDisplayBinding>();
        binding->SourcePath = path;
        EXPECT_TRUE(binding->SetAttribute("show-when-empty", showWhenEmpty));
        panel.Root().SetDataSource(std::make_shared<Data>());
        const auto element = std::make_shared<toolkit::Element>();
        element->SetBinding("display", binding);
        panel.Root().Add(element);
        // The tick applies the binding and resolves the style, so the display can't be read before
        // it.
        panel.Tick(0);
        EXPECT_EQ(element->ResolvedStyle().Display == toolkit::Display::Flex, isShown) << path;
    }
}

TEST(ClickHandler, CountsOnlyPointersReleasedOnTheElement) {
    // With a fixed scale of 1, pointer positions equal layout units: the icon covers x from 0 to
    // 20 and the element from 0 to 50.
    toolkit::Panel panel({100, 100}, {.FixedScale = 1});
    const auto element = std::make_shared<toolkit::Element>(),
               icon = std::make_shared<toolkit::Element>();
    element->InlineStyle().SetWidth(50);
    element->InlineStyle().SetHeight(50);
    icon->InlineStyle().SetWidth(20);
    icon->InlineStyle().SetHeight(50);
    element->Add(icon);
    panel.Root().Add(element);
    panel.Tick(0);
    int clicks = 0;
    // The handler lives in an optional so that its own callback can destroy it. The reset comes
    // last in the callback, because the captures may be gone after it.
    std::optional<ClickHandler> handler(std::in_place, *element, [&] {
        ++clicks;
        handler.reset();
    });
    using Kind = toolkit::PointerInput::Kind;
    const auto point = [&](Kind kind, float x) {
        panel.Push(toolkit::PointerInput{.What = kind, .Position = {x, 10}});
        panel.Tick(0);
    };
    // The press starts on the element but is released outside, at 80. The release at 10 that
    // follows has no press of its own, so neither counts.
    point(Kind::Down, 10);
    point(Kind::Move, 80);
    point(Kind::Up, 80);
    point(Kind::Move, 10);
    point(Kind::Up, 10);
    EXPECT_EQ(clicks, 0);
    point(Kind::Down, 10);
    point(Kind::Move, 30);  // from the icon to the rest of the element
    point(Kind::Up, 30);
    EXPECT_EQ(clicks, 1);
    EXPECT_FALSE(handler) << "the handler may remove itself";
}

TEST(TrovAnim, ShowsOneElementAfterTheOther) {
    TestInterface test;
    std::vector<toolkit::ElementPtr> elements;
    for (int i = 0; i < 3; ++i) {
        elements.push_back(std::make_shared<toolkit::Element>());
        test.Interface.PanelOf({}).Root().Add(elements.back());
    }
    // Draws each element as one character: a dot when it's transparent, "X" when it's opaque, and
    // "x" while it fades.
    const auto look = [&] {
        std::string looks;
        for (const auto& element : elements) {
            const float opacity = element->InlineStyle().Opacity();
            looks += opacity == 0 ? '.' : opacity == 1 ? 'X' : 'x';
        }
        return looks;
    };
    std::string ended;
    std::optional<TrovAnim> anim(std::in_place);
    // The null stands for an element that a document lacks. The sequence has to skip it.
    const std::vector<toolkit::Element*> all = {elements[0].get(), nullptr, elements[1].get(),
                                                elements[2].get()};
    // The second sequence replaces this one before it can end, so its callback isn't called. The
    // elements are hidden as soon as a sequence is created, before time passes.
    anim->CreateShowSequence([&] { ended += "never "; }, {}, all);
    anim->CreateShowSequence([&] { ended += "shown "; }, {}, all);
    EXPECT_EQ(look(), "...");
    test.RunSeconds(0.15f);
    // The fades overlap: the second element has started before the first is done, while the third
    // still waits.
    EXPECT_EQ(look(), "xx.");
    test.RunSeconds(0.3f);
    EXPECT_EQ(look(), "XXX");
    anim->CreateHideSequence([&] { ended += "hidden"; }, ScreenDirection::Backward, all);
    test.RunSeconds(0.3f);
    EXPECT_EQ(look(), "...");
    EXPECT_EQ(elements[2]->InlineStyle().Scale().x, 0);
    // Destroying the animation drops the running sequence together with its callback, so nothing
    // is added to `ended` in the half second that follows.
    anim->CreateShowSequence([&] { ended += "too late"; }, {}, all);
    anim.reset();
    test.RunSeconds(0.5f);
    EXPECT_EQ(ended, "shown hidden");
}

TEST(LinearGradientElement, FollowsItsStyleSheet) {
    // A percentage is divided by 100 and a plain number is taken as it is. Results are limited to
    // the range from 0 to 1, leading spaces are ignored, and text that isn't a number gives 0.
    const std::pair<const char*, float> times[] = {
        {"50%", 0.5f}, {" 0.25", 0.25f}, {"150%", 1}, {"-1", 0}, {"half", 0}};
    for (const auto& [text, time] : times) {
        EXPECT_EQ(LinearGradientElement::ParseTime(text), time) << text;
    }
    toolkit::Panel panel({100, 10}, {.FixedScale = 1});
    const auto element = std::make_shared<LinearGradientElement>();
    element->InlineStyle().SetFlexGrow(1);
    panel.Root().Add(element);
    // Each call adds one more style sheet and removes none, so the newest valid value wins and the
    // alphas of the first call stay in force. The result tells whether the picture is red near its
    // left and right ends.
    const auto colorsAt = [&](const std::string& style) {
        panel.Root().AddStyleSheet(
            toolkit::StyleSheet::Parse("LinearGradientElement { " + style + " }", "test"));
        panel.Tick(0);
        const auto& picture = panel.Paint();
        // Reads row 5, the middle of the 10 pixel high panel. A pixel has four bytes, with red at
        // offset 2.
        const auto red = [&](int x) { return picture.Pixels[5 * picture.Stride + x * 4 + 2]; };
        return std::pair(red(2) > 200, red(97) > 200);
    };
    EXPECT_EQ(colorsAt("--gradient-colors: \"#ff0000 0% #0000ff 100%\"; "
                       "--gradient-alphas: \"1 0 1 1\""),
              std::pair(true, false));
    // The second color lacks its time, which makes the whole value invalid, so red stays on the
    // left. With the time added, the next check sees the colors swapped.
    EXPECT_EQ(colorsAt("--gradient-colors: \"#0000ff 0% #ff0000\""), std::pair(true, false))
        << "an invalid value keeps the earlier colors";
    EXPECT_EQ(colorsAt("--gradient-colors: \"#0000ff 0% #ff0000 1\""), std::pair(false, true));
}

TEST(ScreenUtils, AppliesTheRulesOfTheClientConfigs) {
    using namespace norvu_ui::assets::screens::common::presentables;
    platform::TestClient client({platform::CreateManager<platform::ClientConfigsManager>});
    // Stores the rules as the sources of one config. The fold packs them from left to right, so
    // they keep the order of the arguments.
    const auto put = [&](const char* config, const auto&... rules) {
        platform::ClientConfig::Asset asset;
        asset.set_i_d(config);
        ((*asset.mutable_presentables()->add_sources()->mutable_data() =
              zek::assets::proto2any::common::Pack(rules)),
         ...);
        client.Assets.Put("client_configs", config, asset);
    };
    const auto swap = [](const char* from, const char* to) {
        SwapScreenPresentable rule;
        rule.set_from(from);
        rule.set_to(to);
        return rule;
    };
    const auto add = [](const char* name, const char* screen) {
        AddClassPresentable rule;
        rule.set_name(name);
        rule.set_class_name("on-" + std::string(screen));
        // Without a screen the field stays unset, and the rule applies to every screen.
        if (*screen) rule.set_screen(screen);
        return rule;
    };
    // Two rules start from "A", and the first of them wins, so "A" leads to "B". "B" has no rule
    // of its own and isn't remapped.
    put("screen_remapping", swap("A", "B"), swap("A", "C"));
    put("forwardhud", add("here", ""), add("here", "Fight"), add("here", "Other"), add("gone", ""));

    EXPECT_EQ(ScreenUtils::TryGetScreenRemapping("A"), std::nullopt) << "no client yet";
    client.LoadAssets();
    // The rules are found through the root in the store, so before this dispatch there is no
    // remapping.
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    EXPECT_EQ(ScreenUtils::TryGetScreenRemapping("A"), "B");
    EXPECT_EQ(ScreenUtils::TryGetScreenRemapping("B"), std::nullopt);

    const auto root = std::make_shared<toolkit::Element>();
    root->SetName("here");
    // This returns all four rules, whatever their screen or element. The config is stored as
    // "forwardhud", so the case of the name doesn't matter.
    EXPECT_EQ(ScreenUtils::GetClassesToAdd("ForwardHud").size(), 4u);
    // Two of the four rules fit: the one without a screen and the one for "Fight". The third is
    // for another screen, and the fourth names an element that isn't there.
    EXPECT_EQ(ScreenUtils::ApplyConfigClassesToVisualElement("ForwardHud", "Fight", *root).size(),
              2u);
    EXPECT_TRUE(root->HasClass("on-") && root->HasClass("on-Fight") && !root->HasClass("on-Other"));
    // The store was given the client's root, so the manager is destroyed while `client` still
    // exists.
    GameUIManager::Destroy();
}

TEST(VisualElementWithLayers, FollowsItsPlaceholder) {
    toolkit::Panel panel({200, 100}, {.FixedScale = 1});
    const auto row = std::make_shared<toolkit::Element>(),
               layer = std::make_shared<toolkit::Element>();
    const auto element = std::make_shared<VisualElementWithLayers>();
    element->SetName("card");
    element->InlineStyle().SetWidth(40);
    element->InlineStyle().SetHeight(20);
    row->InlineStyle().SetMarginLeft(30);
    layer->InlineStyle().SetPosition(toolkit::Position::Absolute);
    row->Add(element);
    panel.Root().Add(row);
    panel.Root().Add(layer);
    panel.Tick(0);
    // The row's margin puts the element at x = 30. After the move, the next tick lays out the
    // placeholder there, and its geometry event hands the position on to the element.
    element->MoveToNewLayer(*layer);
    panel.Tick(0);
    EXPECT_EQ(element->Parent(), layer.get());
    EXPECT_EQ(row->Children()[0]->Name(), "card-placeholder");
    EXPECT_EQ(element->WorldBound(), (toolkit::Rect{30, 0, 40, 20}));
}

TEST(Pool, ReusesFreeItems) {
    toolkit::Documents documents([](const std::string&) { return std::nullopt; });
    const auto document = documents.Parse("<ui:Document><ui:Element/></ui:Document>", "test");
    // The pool starts with one item and may grow, so the second request creates another one.
    Pool pool(1, true, document);
    const auto first = pool.GetItem();
    const auto second = pool.GetItem();
    EXPECT_NE(first, second);
    first->SetName("special");
    pool.RecallAllUsedItems();
    // A free item with the requested name is preferred. Once "special" is in use, the next request
    // takes the other free item despite its different name, and the pool stays at two.
    EXPECT_EQ(pool.GetItem("special"), first);
    EXPECT_EQ(pool.GetItem("special"), second);
    EXPECT_EQ(pool.Size(), 2);
    // A pool that is empty and may not grow returns null, so callers have to check.
    EXPECT_EQ(Pool(0, false, document).GetItem(), nullptr);
}

TEST(SettingsPrefStoreKeys, ClampsStoredVolumes) {
    using namespace SettingsPrefStoreKeys;
    // Relies on there being no stored volume, in which case the default is 100. The values below
    // are limited when they are read: 150 gives 100 and -5 gives 0.
    EXPECT_EQ(GetVolume(VOLUME_MUSIC_FLOAT), 100);
    for (const auto& [stored, read] : {std::pair(150, 100), {-5, 0}, {30, 30}}) {
        engine::Preferences::SetFloat(VOLUME_MUSIC_FLOAT, static_cast<float>(stored));
        EXPECT_EQ(GetVolume(VOLUME_MUSIC_FLOAT), read);
    }
    engine::Preferences::DeleteAll();
}

}  // namespace
}  // namespace ui
