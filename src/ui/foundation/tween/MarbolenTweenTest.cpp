/*
 * Runs tweens on elements in a test interface and checks the styles, transforms and texts they
 * leave behind. The usual course is to start an animation, let the application run for some
 * seconds and then read the element. The fixture owns the interface and hands out labels of a
 * fixed size that have already been through one frame. Apart from values over time, the tests
 * cover cancelled sequences, elements removed in mid-animation, animations destroyed before their
 * element, and texts that appear in steps.
 */
#include "ui/foundation/tween/MarbolenTween.h"

#include <gtest/gtest.h>

#include "engine/audio/AudioManager.h"
#include "engine/device/Log.h"
#include "toolkit/controls/Label.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/TextFlyUp.h"

namespace ui {
namespace {

using namespace MarbolenTween;
using toolkit::Label;

class MarbolenTweenTest : public testing::Test {
protected:
    // The size of 100 by 50 is what the expected numbers below rest on. The frame run here lays
    // the label out, so tweens that start from the layout find a real size.
    std::shared_ptr<Label> Add(const std::string& text = {}) {
        auto label = std::make_shared<Label>(text);
        label->InlineStyle().SetWidth(100);
        label->InlineStyle().SetHeight(50);
        Test.Interface.PanelOf({}).Root().Add(label);
        Test.Application.Run(1);
        return label;
    }
    TestInterface Test;
};

TEST_F(MarbolenTweenTest, AnimatesEachPropertyToItsTarget) {
    const auto opacity = [](Element& e) { return e.ResolvedStyle().Opacity; };
    const auto scale = [](Element& e) { return e.TransformScale().x; };
    const auto top = [](Element& e) { return e.InlineStyle().Top().Value; };
    const auto width = [](Element& e) { return e.InlineStyle().Width().Value; };
    // Gives the translation in pixels, so 50 percent of the 100 wide label reads as 50.
    const auto x = [](Element& e) { return e.TransformPosition().x; };
    // The angle is signed: a turn from 0 to 270 goes the short way by -90, so half way it reads
    // -45.
    const auto angle = [](Element& e) { return e.TransformRotation().z; };
    const struct {
        const char* Name;
        std::function<void(Element&)> Start;
        std::function<float(Element&)> Read;
        // Read is called once, after Seconds have run. The first row runs 0 seconds and still
        // expects an opacity of 1, although its fade begins at 0.2.
        float Seconds, Expected;
    } cases[] = {
        {"a fade starts in the next frame", [](auto& e) { FadeFromTo(e, 0.2f, 1); }, opacity, 0, 1},
        {"fade", [](auto& e) { FadeFromTo(e, 1, 0, 1, Ease::Linear); }, opacity, 0.5f, 0.5f},
        {"a delayed animation waits", [](auto& e) { Fade(e, 0, 0.2f, Ease::Linear, 0.5f); },
         opacity, 0.4f, 1},
        {"flicker's first step", [](auto& e) { FlickerInOut(e, 0.1f); }, opacity, 0.12f, 1},
        {"flicker's second step", [](auto& e) { FlickerInOut(e, 0.1f); }, opacity, 0.18f, 0},
        {"an even number of flickers ends visible", [](auto& e) { Flicker(e, 4, 0.4f); }, opacity,
         1, 1},
        {"unless told otherwise", [](auto& e) { Flicker(e, 4, 0.4f, 0, {}, false); }, opacity, 1,
         0},
        {"a screen appears by growing", [](auto& e) { ScreenInBack(e); }, scale, 1, 1},
        {"a screen disappears by shrinking", [](auto& e) { ScreenOut(e); }, scale, 1, 0.45f},
        {"from above", [](auto& e) { TopFromTo(e, -100, 0, 1, Ease::Linear); }, top, 0.5f, -50},
        {"laid out size",
         [](auto& e) {
             // Starts from the laid out width of 100, so half of a linear second gives 100 + (300
             // - 100) * 0.5 = 200.
             Size(e, {300, 20}, 1, Ease::Linear);
         },
         width, 0.5f, 200},
        {"to a place", [](auto& e) { PosX(e, 40, 1, Ease::Linear); }, x, 0.5f, 20},
        {"percent of itself", [](auto& e) { TranslateX(e, Length::Percent(50), 0.1f); }, x, 0.5f,
         50},
        {"the short way round", [](auto& e) { Rotation(e, 0, 270, 1); }, angle, 0.5f, -45},
        {"a shake ends at rest", [](auto& e) { Shake(e); }, x, 1, 0},
    };
    // The margin grows with the expected value: 200 may be off by 14.04, but 0 only by 0.04.
    for (const auto& test : cases) {
        const auto element = Add();
        test.Start(*element);
        Test.RunSeconds(test.Seconds);
        // Allow for a tween's start one frame later, and for values that only change once per
        // frame.
        EXPECT_NEAR(test.Read(*element), test.Expected, std::abs(test.Expected) * 0.07f + 0.04f)
            << test.Name;
    }
}

TEST_F(MarbolenTweenTest, AnElementIsNeverVisibleBeforeItFadesIn) {
    const auto element = std::make_shared<Label>("new");
    // The fade is started from within the layout event, so the opacity must already be 0 when that
    // same frame ends. The handler refers to the local pointer instead of copying it, so it
    // doesn't keep its own element alive.
    element->On<toolkit::GeometryEvent>([&](auto&) { FadeFromTo(*element, 0, 1); }).Keep();
    Test.Interface.PanelOf({}).Root().Add(element);
    Test.Application.Run(1);
    EXPECT_EQ(element->ResolvedStyle().Opacity, 0);
    Test.RunSeconds(1);
    // Compared exactly, since a finished fade must land on its target and not just near it.
    EXPECT_EQ(element->ResolvedStyle().Opacity, 1);
}

TEST_F(MarbolenTweenTest, CallbacksRunOnceAndNotAfterAKill) {
    const auto element = Add();
    int calls = 0;
    const auto count = [&] { ++calls; };
    const Sequence sequence = MarbolenTweenSequence();
    sequence->Insert(0.2f, Func(count));
    const Sequence killed = MarbolenTweenSequence();
    // This fade would begin at 0.2 seconds and end at 0.3, so the cancel at 0.1 comes before it
    // has done anything.
    killed->Insert(0.2f, Fade(*element, 0, 0.1f, Ease::Linear, 0, count));
    Test.RunSeconds(0.1f);
    CancelAnim(killed);
    // Cancelling a null sequence must be harmless.
    CancelAnim(nullptr);
    // Runs on to 0.6 seconds, past the time at which either sequence would have counted.
    Test.RunSeconds(0.5f);
    EXPECT_EQ(calls, 1);
}

TEST_F(MarbolenTweenTest, AnimationsOfRemovedElementsEndSilently) {
    struct Chest : toolkit::Element {
        // The animation belongs to the element it animates, so both go together.
        Animation Opening{*this};
    };
    engine::AudioManager sounds(nullptr);  // logs each unknown sound
    int complaints = 0;
    const auto log = engine::Log::Listen([&](const engine::Log::Message& message) {
        complaints += message.Text.find("creak") != std::string::npos;
    });
    const auto chest = std::make_shared<Chest>();
    Test.Interface.PanelOf({}).Root().Add(chest);
    bool isOpen = false;
    // Five seconds lie far beyond the one second that is run, so only the removal can cause this
    // callback.
    chest->Opening.Begin()->InsertCallback(5, [&] {
        isOpen = true;
        PlayAudioEvent("event:/creak");
    });
    Test.RunSeconds(1);
    chest->RemoveFromHierarchy();
    EXPECT_TRUE(isOpen);
    // The callback did run, but the sound it asked for must not have reached the audio manager.
    EXPECT_EQ(complaints, 0);
    // The same call outside a removal is logged, which proves that the listener would have noticed
    // a complaint.
    PlayAudioEvent("event:/creak");
    EXPECT_EQ(complaints, 1);
}

TEST_F(MarbolenTweenTest, ElementsForgetDestroyedAnimations) {
    const auto chest = Add();
    // Destroyed at once while the label stays in the panel, so the label must drop its link to the
    // animation.
    std::make_unique<Animation>(*chest).reset();
    chest->RemoveFromHierarchy();  // would use freed memory
}

TEST_F(MarbolenTweenTest, TextsAppearCharacterByCharacter) {
    // Two of these characters take two bytes each in UTF-8, so a step that counted bytes would cut
    // them apart.
    const auto label = Add("Ærø!");
    TypeInText(*label, "", {}, 0.1f);
    // With 0.1 seconds a character, the second appears at 0.2 and the third at 0.3.
    Test.RunSeconds(0.26f);
    EXPECT_EQ(label->Text(), "Ær");
    Test.RunSeconds(0.5f);
    EXPECT_EQ(label->Text(), "Ærø!");
    WordInByCharacter(*label, "hello", 1, 2);
    EXPECT_EQ(label->Text(), "");
    // The two steps fall at 0.5 and 1 second, so only the first has been shown by now.
    Test.RunSeconds(0.6f);
    size_t hidden = 0;
    // Each hidden character has a color tag of its own, so counting the color counts the hidden
    // characters.
    for (size_t at = 0; (at = label->Text().find("#00000000", at)) != std::string::npos; ++at) {
        ++hidden;
    }
    EXPECT_EQ(hidden, 3u) << "half of five is two, rounded to the even one";
    Test.RunSeconds(0.6f);
    EXPECT_EQ(label->Text(), "hello");
}

TEST_F(MarbolenTweenTest, AFlyUpRemovesItself) {
    auto& root = Test.Interface.PanelOf({}).Root();
    const auto document =
        Test.Interface.Documents()
            .Parse(
                "<ui:Document><TextFlyUp><ui:Element name=\"container-small\" class=\"hidden\">"
                "<ui:Label name=\"valueField\"/></ui:Element></TextFlyUp></ui:Document>",
                "test")
            ->Instantiate();
    root.Add(document);
    document->Q<TextFlyUp>()->SetFlyupData({.FlyUp = "42"}, TextFlyUpAnimations::StandardDamage());
    Test.RunSeconds(0.5f);
    // The fly-up must still be there after half a second and be gone after one and a half. The
    // document is held by the test, so it can be searched after the fly-up has left it.
    ASSERT_TRUE(document->Q<TextFlyUp>());
    EXPECT_EQ(document->Q<Label>()->Text(), "42");
    Test.RunSeconds(1);
    EXPECT_FALSE(document->Q<TextFlyUp>());
}

}  // namespace
}  // namespace ui
