/*
 * Tests the base elements of the interface: binding to data, concealing, readiness, localized
 * text, the safe area, lookups by name and synchronous loading. Most tests build a small panel of
 * their own and call `Tick` to let bindings, layout and timers proceed, so the place of each
 * `Tick` is part of what is tested. Some tests change state shared by the whole process, such as
 * the current device or the source of localized texts, and restore it at their end.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "engine/assets/ReadAsset.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/Readiness.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

// Data with one plain property, the price, and a label that is derived from it.
class PriceData : public VisualElementDataWithComputedProperties {
    UI_PROP(int, Price, 5)
    UI_PROP(std::string, Label)

public:
    void UpdateComputedProperties() override { SetLabel(std::to_string(Price()) + " coins"); }
};

// Records the price at each call of its callback, so the trace shows both which changes arrive and
// how often.
struct PriceElement : VisualElementWithSubscriptionsOf<PriceData> {
    std::string Trace;
    void Bind() override {
        RegisterPropertyChangeCallback(
            "Price", [this](PriceData& data) { Trace += std::to_string(data.Price()) + " "; });
    }
};

namespace {

// Has a fixed size and scale, so that the expected positions and paddings don't depend on the
// device's scale.
struct Panel : toolkit::Panel {
    Panel() : toolkit::Panel({1000, 500}, {.FixedScale = 1}) {}
    template <class T>
    std::shared_ptr<T> Add() {
        auto element = std::make_shared<T>();
        Root().Add(element);
        return element;
    }
};

// The trace follows one element through attaching, replacing its data, detaching and attaching
// again.
TEST(VisualElement, FollowsItsDataWhileAttached) {
    Panel panel;
    const auto element = std::make_shared<PriceElement>();
    const auto first = std::make_shared<PriceData>(), second = std::make_shared<PriceData>();
    element->SetDataSource(first);
    // Set before the element is attached, so it isn't traced as a change of its own: 6 is read
    // when the binding starts.
    first->SetPrice(6);
    panel.Root().Add(element);
    panel.Tick(0);
    first->SetPrice(7);
    // Setting the same value again must not call back, so 7 appears only once in the trace.
    first->SetPrice(7);
    EXPECT_EQ(element->Trace, "6 7 ");
    second->SetPrice(20);
    element->SetDataSource(second);
    panel.Tick(0);
    // The element has moved on to `second`, so this 9 must not appear in the trace.
    first->SetPrice(9);
    second->SetPrice(21);
    EXPECT_EQ(element->Trace, "6 7 20 21 ");
    EXPECT_EQ(std::get<std::string>(second->GetProperty("Label")), "21 coins");
    element->RemoveFromHierarchy();
    // Changed while detached. The value is traced once, after the element has been attached again.
    second->SetPrice(22);
    panel.Root().Add(element);
    panel.Tick(0);
    EXPECT_EQ(element->Trace, "6 7 20 21 22 ");
}

// The callback hides the element itself when the price is 0. After reattaching, the element must
// still take up the new price of 7, whether the data object stayed the same or was replaced while
// it was away.
TEST(VisualElement, ReattachingAppliesDataThatChangedMeanwhile) {
    struct Poor : PriceElement {
        void Bind() override {
            RegisterPropertyChangeCallback("Price", [this](PriceData& data) {
                InlineStyle().SetDisplay(data.Price() > 0 ? toolkit::Display::Flex
                                                          : toolkit::Display::None);
            });
        }
    };
    for (const bool isReplaced : {false, true}) {
        Panel panel;
        const auto element = panel.Add<Poor>();
        auto data = std::make_shared<PriceData>();
        element->SetDataSource(data);
        data->SetPrice(0);
        panel.Tick(0);
        element->RemoveFromHierarchy();
        // Assigns the new object to `data` as well, so that the next line changes the price of
        // whichever object the element now has.
        if (isReplaced) element->SetDataSource(data = std::make_shared<PriceData>());
        data->SetPrice(7);
        panel.Root().Add(element);
        for (int frame = 0; frame < 2; ++frame) panel.Tick(0);
        EXPECT_TRUE(element->IsInitialized()) << isReplaced;
    }
}

TEST(VisualElement, ReplacesTheClassThatItsItemHasAdded) {
    Panel panel;
    const auto element = panel.Add<VisualElementWithSubscriptionsOf<ItemVisualElementData>>();
    const auto item = std::make_shared<ItemVisualElementData>();
    item->SetItemClassName("first");
    element->SetDataSource(item);
    panel.Tick(0);
    EXPECT_TRUE(element->HasClass("first"));
    // No `Tick` follows: the element has to swap the classes as soon as the property changes.
    item->SetItemClassName("second");
    EXPECT_TRUE(element->HasClass("second"));
    EXPECT_FALSE(element->HasClass("first"));
}

// In the orchestrated mode a tick alone must not reveal the element; only the call of `Reveal`
// does. Removing it from the panel conceals it again, ready for the next time it is attached.
TEST(VisualElement, StaysHiddenUntilItsOwnerRevealsIt) {
    Panel panel;
    const auto element = std::make_shared<PriceElement>();
    element->SetConcealUntilRevealed(true);
    element->SetRevealMode(ElementRevealMode::Orchestrated);
    panel.Root().Add(element);
    panel.Tick(0);
    EXPECT_TRUE(element->HasClass("uicore-concealed"));
    element->Reveal();
    EXPECT_FALSE(element->HasClass("uicore-concealed"));
    element->RemoveFromHierarchy();
    EXPECT_TRUE(element->HasClass("uicore-concealed"));
}

// The container is visible at first, hides while a descendant isn't ready, and returns once no
// such descendant is left.
TEST(Readiness, ShowsTheContainerOnceAllDescendantsAreReady) {
    Panel panel;
    const auto container = panel.Add<BasicReadinessStatusHandler>();
    const auto first = std::make_shared<toolkit::Element>(),
               second = std::make_shared<toolkit::Element>();
    container->Add(first);
    container->Add(second);
    std::string log;
    const auto listening =
        engine::Log::Listen([&](const engine::Log::Message& message) { log += message.Text; });
    ReadinessStatusEventEmitter one(*first), two(*second);
    const auto isShown = [&] {
        return container->InlineStyle().Visibility() == toolkit::Visibility::Visible;
    };
    EXPECT_TRUE(isShown());
    one.SetStatus(ReadinessState::NotReady);
    two.SetStatus(ReadinessState::NotReady);
    // One of two is ready, which isn't enough to show the container.
    one.SetStatus(ReadinessState::Ready);
    EXPECT_FALSE(isShown());
    // The warning must be absent after 0.9 seconds and present after 0.9 + 0.2 = 1.1 seconds.
    panel.Tick(0.9);
    EXPECT_EQ(log, "");
    panel.Tick(0.2);
    panel.Tick(0);
    // Only the second element is listed, since the first is ready by now. Neither the container
    // nor the element has a name, hence the '' and the "(null)".
    EXPECT_EQ(log, "ReadinessStatusHandler for '' has slow dependencies:\n(null) is NotReady\n");
    // The second element never becomes ready. Removing it has to be enough to stop the container
    // from waiting for it.
    second->RemoveFromHierarchy();
    panel.Tick(0);
    EXPECT_TRUE(isShown());
}

TEST(Readiness, SubscribersMayThrowOrRemoveTheContainer) {
    Panel panel;
    const auto outer = panel.Add<toolkit::Element>(), inner = std::make_shared<toolkit::Element>();
    outer->Add(inner);
    int passed = 0;
    // Counts the events that get past the handler on `outer` up to the root. None may arrive, even
    // if the subscriber throws or destroys the handler.
    panel.Root().On<ReadinessChangedEvent>([&](auto&) { ++passed; }).Keep();
    auto handler =
        std::make_unique<ReadinessStatusHandler>(*outer, VisualElementEnvironment::Runtime);
    ReadinessStatusEventEmitter status(*inner);
    handler->OnReadinessStateChanged = [](auto) { throw base::IoError("no view"); };
    // The error has to reach the caller that set the status.
    EXPECT_THROW(status.SetStatus(ReadinessState::NotReady), base::IoError);
    // Destroys the handler during its own call, so the handler must not touch its members after
    // the callback returns.
    handler->OnReadinessStateChanged = [&](auto) { handler.reset(); };
    status.SetStatus(ReadinessState::Ready);
    EXPECT_EQ(passed, 0);
}

TEST(LocalizedLabel, ShowsTheTextOfItsKeyOnceItIsAttached) {
    Panel panel;
    const auto label = std::make_shared<LocalizedLabel>();
    label->SetLocalizationKey("ID_PLAY");
    // The key alone gives no text yet; the label looks it up when it is attached.
    EXPECT_EQ(label->Text(), "");
    panel.Root().Add(label);
    // With no source of texts set, the key itself is shown.
    EXPECT_EQ(label->Text(), "ID_PLAY");
    LocalizedLabel::SetGetLocalizedTextForKey(
        [](const std::string& key, auto found) { found("text of " + key); });
    label->SetLocalizationKey("ID_STOP");
    EXPECT_EQ(label->Text(), "text of ID_STOP");
    // The source is static and shared by all labels, so it is removed again for the tests that
    // follow.
    LocalizedLabel::SetGetLocalizedTextForKey({});
}

TEST(SafeArea, KeepsContentOutOfTheNotch) {
    engine::Device& device = engine::Device::Current();
    // A copy of the current device, which the last line of the test puts back.
    const engine::Device before = device;
    device.ScreenWidth = 1080;
    device.ScreenHeight = 2400;
    // The safe area starts at the bottom and is 2300 high on a screen of 2400, which leaves 2400 -
    // 2300 = 100 at the top for the notch.
    device.SafeArea = {0, 0, 1080, 2300};
    Panel panel;
    const auto handler = panel.Add<SafeAreaHandler>();
    const auto fitter = std::make_shared<SafeAreaContentFitter>();
    fitter->PaddingX = fitter->PaddingY = 16;
    const auto pinned = std::make_shared<toolkit::Element>();
    pinned->InlineStyle().SetPosition(toolkit::Position::Absolute);
    pinned->InlineStyle().SetTop(20);
    pinned->InlineStyle().SetLeft(20);
    fitter->Add(pinned);
    panel.Root().Add(fitter);
    panel.Tick(0);
    panel.Tick(0);
    // The offset of 20 already counts the usual padding of 16, so 4 remain below the notch: 100 +
    // 4 = 104. At the left the padding stays 16, and 16 + 4 gives the 20 that was set.
    EXPECT_EQ(pinned->Layout().y, 100 + 20 - 16);
    EXPECT_EQ(pinned->Layout().x, 20);
    const toolkit::Style& style = fitter->InlineStyle();
    // Each side takes the larger of inset and padding: 100 rather than 16 at the top, but 16
    // rather than 0 at the bottom.
    EXPECT_EQ(style.PaddingTop().Value, 100);
    EXPECT_EQ(style.PaddingBottom().Value, 16);
    EXPECT_EQ(style.PaddingLeft().Value, 16);
    device = before;
}

TEST(VisualElementExtensions, FindsElementsAlongAPathOfNames) {
    const auto make = [](toolkit::Element& parent, const char* name) {
        auto element = std::make_shared<toolkit::Element>();
        element->SetName(name);
        parent.Add(element);
        return element;
    };
    const auto root = std::make_shared<toolkit::Element>();
    // Builds two panels, each with a "bar" inside a "row" and another directly below the panel.
    // With the one below the root there are five in all.
    for (int i = 0; i < 2; ++i) {
        const auto panel = make(*root, "panel");
        make(*make(*panel, "row"), "bar");
        make(*panel, "bar");
    }
    make(*root, "bar");
    // A name in the path matches descendants at any depth. "panel bar" therefore finds both bars
    // of each panel, 2 * 2 = 4, but not the one below the root.
    EXPECT_EQ(GetElementsByName(*root, "panel row bar").size(), 2u);
    EXPECT_EQ(GetElementsByName(*root, "panel bar").size(), 4u);
    try {
        // A required element that is missing raises an error that names its type, name and class.
        MustQ<LocalizedLabel>(*root, "title");
        FAIL();
    } catch (const base::Exception& error) {
        EXPECT_STREQ(
            error.what(),
            "Could not find element of type LocalizedLabel with name 'title' and class ''");
    }
}

TEST(Utils, LoadsAssetsSynchronously) {
    TestInterface test;
    auto* const picture = Utils::LoadAddresableResourceSync<engine::ImageAsset>("game-logo");
    ASSERT_TRUE(picture);
    // A second load gives the same object, not another copy.
    EXPECT_EQ(Utils::LoadAddresableResourceSync<engine::ImageAsset>("game-logo"), picture);
    EXPECT_TRUE(Utils::LoadAddressableVisualAssetTreeSync("Main"));
    // The key exists but belongs to an image, so asking for a visual tree gives null, as an
    // unknown key does.
    EXPECT_FALSE(Utils::LoadAddressableVisualAssetTreeSync("game-logo"));
    EXPECT_FALSE(Utils::LoadAddresableResourceSync<engine::Object>("nothing"));
}

TEST(EmojiGlyphFix, RemovesUnsupportedEmojiModifiers) {
    // The skin tone after the thumb and the variation selector after the heart are dropped. The
    // base emoji and the Japanese text stay as they are.
    EXPECT_EQ(EmojiGlyphFix::PrepareForDisplay("ok 👍🏽 ❤️ ありがとう"),
              "ok 👍 ❤ ありがとう");
}

}  // namespace
}  // namespace ui
