/*
 * Tests several interface helpers in a simulated interface: the shared badge pulse, the loading
 * indicator with a template and with a sprite, the attributes of `CostInfo`, and translation
 * animations. Each test creates its own `TestInterface` and advances time through it, so timers
 * and loads proceed only as far as the test runs them.
 */
#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/graphics/Renderer.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/controls/Label.h"
#include "ui/core/utils/AddressableLoadIndicator.h"
#include "ui/core/utils/CostInfo.h"
#include "ui/core/utils/Loaders.h"
#include "ui/core/utils/NotificationPulseManager.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/UIDocument.h"

namespace ui {
namespace {

TEST(NotificationPulseManager, PulsesAllBadgesTogether) {
    TestInterface test;
    const auto make = [] {
        engine::Node::Create("Pulse").AddComponent<NotificationPulseManager>().pulseInterval = 5;
        return NotificationPulseManager::Instance();
    };
    const auto* const first = make();
    int pulses = 0;
    const auto subscription = first->OnPulse().Subscribe([&] { ++pulses; });
    // Creating a second manager must not replace the first, or the subscription above would be
    // attached to the wrong one.
    EXPECT_EQ(make(), first);
    // With an interval of 5 seconds, pulses are due at 5 and 10; the extra half second keeps the
    // check clear of the second one.
    test.RunSeconds(10.5f);
    EXPECT_EQ(pulses, 2);
}

TEST(AddressableLoadIndicator, ReplacesItsPlaceholderWithTheLoadedAsset) {
    TestInterface test;
    engine::Node& holder = engine::Node::Create("Holder");
    engine::Node& place = engine::Node::Create("Place", &holder);
    place.SetLocalPosition({1, 2, 3});
    engine::Node& node = engine::Node::Create("Indicator", &place);
    // The node stays inactive while it is set up, because `OnStart` reads the key and would reject
    // an empty one.
    node.SetActive(false);
    node.AddComponent<UIDocument>().Layout = "HeroLoader";
    auto& indicator = node.AddComponent<AddressableLoadIndicator>();
    indicator.AddressableKey = "Assets/Scenes/empty.norvu";
    node.SetActive(true);
    const auto isThere = [&] {
        // A single child with another name means both that the asset was added and that the
        // placeholder is gone.
        return holder.Children().size() == 1 && holder.Children()[0]->Name() != "Place";
    };
    // Gives up after 1000 steps of half a second, so a failed load ends in the assertion below
    // instead of an endless loop.
    for (int i = 0; i < 1000 && !isThere(); ++i) test.RunSeconds(0.5f);
    ASSERT_TRUE(isThere());
    const engine::Node& loaded = *holder.Children()[0];
    EXPECT_EQ(loaded.LocalPosition(), (engine::Vector3{1, 2, 3}));
}

TEST(AddressableLoadIndicator, ShowsASpriteInItsPlaceholder) {
    TestInterface test;
    engine::Node& place = engine::Node::Create("Place");
    engine::Node& node = engine::Node::Create("Indicator", &place);
    node.SetActive(false);
    auto& indicator = node.AddComponent<AddressableLoadIndicator>();
    indicator.AddressableKey = "home/backgrounds/gacha_rare_reveal_bg";
    indicator.assetIsSprite = true;
    node.SetActive(true);
    // The indicator removes itself after a failed load too, so its absence only shows that loading
    // is over. The sprite is checked separately below.
    test.RunUntil([&] { return place.Children().empty(); });
    const auto* const renderer = place.GetComponent<engine::SpriteRenderer>();
    ASSERT_TRUE(renderer);
    EXPECT_TRUE(renderer->Sprite);
}

TEST(CoreElements, ReadTheAttributesOfTheirDocuments) {
    TestInterface test;
    const auto document = test.Interface.Documents()
                              .Parse(
                                  R"(<ui:Document>
             <CostInfo title="" amount="1234567">
               <ui:Label name="title"/><ui:Label name="amount"/>
             </CostInfo>
           </ui:Document>)",
                                  "test")
                              ->Instantiate();
    test.Interface.PanelOf({}).Root().Add(document);
    test.RunSeconds(0.1f);
    // The title label is absent from the dump because the empty attribute replaces the default
    // title and hides the label. The amount appears with its digits grouped.
    EXPECT_EQ(toolkit::DumpContent(*document), R"(ui:TemplateInstance
  CostInfo
    ui:Label #amount "1,234,567"
)");
}

TEST(TrovUtils, MovesOnlyOneAxis) {
    TestInterface test;
    const auto element = std::make_shared<toolkit::Element>();
    test.Interface.PanelOf({}).Root().Add(element);
    TrovUtils::TranslateX(*element, 50, 0.5f, engine::Ease::Linear, 0, {}, true);
    TrovUtils::TranslateYFromTo(*element, 10, 20, 0.5f);
    test.RunSeconds(0.6f);
    // Both animations write the same translation, so each has to preserve the other's axis: x ends
    // at 50 percent and y at 20.
    EXPECT_EQ(element->InlineStyle().Translate(),
              (toolkit::Translation{toolkit::Length::Percent(50), 20, 0}));
    TrovUtils::Shake(*element);
    test.RunSeconds(0.1f);
    EXPECT_NE(element->InlineStyle().Translate().x.Value, 50);
    test.RunSeconds(0.4f);
    // The shake moves x for a while and must then return it to where it started, here within half
    // a second.
    EXPECT_NEAR(element->InlineStyle().Translate().x.Value, 50, 0.01);
}

}  // namespace
}  // namespace ui
