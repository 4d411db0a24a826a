/*
 * Drives a ToastPresentationManager through requests and touches, and reads the result from the
 * titles in its container. Two kinds of time are involved: advancing Clock releases the batch of
 * requests, while Test.RunSeconds plays the animations and timers. Request does both, so toasts
 * that it returns with have finished opening.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Exception.h"
#include "base/Unhandled.h"
#include "toolkit/controls/Label.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "ui/widgets/toasts/ToastPresentationManager.h"
#include "ui/widgets/toasts/TrovToast.h"

namespace ui {
namespace {

class ToastPresentation : public testing::Test {
protected:
    ToastPresentation() { Panel.Root().Add(Container); }

    // Sends the titles as one batch. The clock advances by the manager's batch time, and 1.3
    // seconds cover the opening, whose last part ends at 1.1.
    void Request(std::initializer_list<const char*> titles,
                 const std::function<void(TrovToast&)>& setup = {}) {
        for (const char* const title : titles) {
            Toasts.RequestToast({.Title = title, .SetupAction = setup});
        }
        Clock.Advance(std::chrono::milliseconds(200));
        Test.RunSeconds(1.3f);
    }
    /// Returns the titles from back to front.
    std::string Shown() {
        std::string titles;
        for (auto* const toast : Container->All<TrovToast>()) {
            titles += toast->Q<toolkit::Label>("title")->Text();
        }
        return titles;
    }
    // The manager adds the newest toast last, so the last child is the front one. There must be at
    // least one toast.
    TrovToast& Front() { return *Container->All<TrovToast>().back(); }
    // Touches the middle of the front toast and lifts the finger `way` further along. With 0 there
    // is no move, which makes it a tap.
    void Swipe(float way) {
        using P = toolkit::PointerInput;
        const toolkit::Vector2 from = Front().WorldBound().Center();
        const auto push = [&](P::Kind what, float x) {
            Test.Touch(Panel, what, {from.x + x, from.y});
        };
        push(P::Down, 0);
        if (way != 0) push(P::Move, way);
        push(P::Up, way);
    }

    base::TestClock Clock;
    TestInterface Test;
    toolkit::Panel& Panel = Test.Interface.PanelOf({.FixedScale = 1});
    const std::shared_ptr<toolkit::Element> Container = [] {
        const auto layer = std::make_shared<toolkit::Element>();
        layer->AddClass("layer");
        return layer;
    }();
    // Declared last because it needs Container, and so it is also destroyed before the container
    // and the interface.
    ToastPresentationManager Toasts{*Container};
};

TEST_F(ToastPresentation, ToastsAreStackedAndExpireOneAfterTheOther) {
    Request({"1", "2", "3", "4", "5"});
    EXPECT_EQ(Shown(), "123");
    // The 1.3 seconds from Request count too, so about 6.6 seconds have passed since the stack
    // appeared.
    Test.RunSeconds(5.3f);
    EXPECT_EQ(Shown(), "12") << "the front toast expires after five seconds and its animation";
    Test.RunSeconds(5);
    EXPECT_EQ(Shown(), "12") << "the next toast's time starts only when it is in front";
    Test.RunSeconds(1.5f);
    EXPECT_EQ(Shown(), "1");
    Swipe(200);
    EXPECT_EQ(Shown(), "45") << "later toasts form a separate stack";
}

TEST_F(ToastPresentation, OutdatedToastsAreNotShown) {
    // Falls into the same batch as the next request, as the clock has not advanced yet.
    Toasts.RequestToast({.Title = "1", .IsOutdated = [] { return true; }});
    Request({"2"});
    EXPECT_EQ(Shown(), "2");
}

TEST_F(ToastPresentation, AToastCanEndBehindOthers) {
    Request({"1", "2", "3"});
    Container->All<TrovToast>()[1]->Hide();
    // The opening is over, so Hide waits one second and then plays for 0.3.
    Test.RunSeconds(1.5f);
    EXPECT_EQ(Shown(), "13");
}

TEST_F(ToastPresentation, AToastThatEndsBeforeItHasOpenedStaysClosed) {
    Toasts.RequestToast({.Title = "1"});
    Clock.Advance(std::chrono::milliseconds(200));
    // Stops before 0.6 seconds, when the container would start to open.
    Test.RunSeconds(0.3f);
    ASSERT_EQ(Shown(), "1");
    const toolkit::Element& container = *Front().Q("toast__container");
    Front().Hide();
    Test.RunSeconds(0.05f);
    // Hide must start from the current state. Completing the opening first would set this scale to
    // 1.
    EXPECT_EQ(container.TransformScale().y, 0);
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Shown(), "");
}

TEST_F(ToastPresentation, ToastsCanBeSwipedAwayOrTappedOnce) {
    int taps = 0;
    Request({"1", "2", "3"}, [&](TrovToast& toast) { toast.SetPressAction([&] { ++taps; }); });
    // 60 lies between the limits for a tap and a swipe, so the toast returns to its place and no
    // action runs.
    Swipe(60);
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Shown(), "123") << "the swipe was too short";
    EXPECT_EQ(Front().TransformPosition().x, 0);
    Swipe(-700);
    EXPECT_EQ(Shown(), "12") << "the swipe may continue outside of the toast";
    EXPECT_EQ(taps, 0);
    // Lets the next toast finish its move to the front, which takes 0.18 seconds.
    Test.RunSeconds(0.3f);
    Swipe(0);
    // The first tap's toast is still there, since it takes 0.4 seconds to go, but it ignores the
    // second tap.
    Swipe(0);
    EXPECT_EQ(taps, 1);
    Test.RunSeconds(0.6f);
    EXPECT_EQ(Shown(), "1");
}

TEST_F(ToastPresentation, PressingAButtonDoesNotPressItsToast) {
    std::string answers;
    Request({"1"}, [&](TrovToast& toast) {
        toast.SetHasButtons(true);
        toast.SetPressAction([&] { answers += "toast "; });
        toast.SetAcceptAndCancelActions([&] { answers += "yes "; }, [&] { answers += "no "; });
    });
    Test.Tap(*Front().Q("accept-button"));
    Test.RunSeconds(1);
    EXPECT_EQ(answers, "yes ");
    EXPECT_EQ(Shown(), "");
}

TEST_F(ToastPresentation, LaterToastsAppearAfterAFailedOneAndAfterClearing) {
    std::string reported;
    const auto handler =
        base::SetUnhandledHandler([&](const std::exception_ptr& error, std::string_view) {
            reported = base::MessageOf(error);
        });
    // The setup action throws inside Make, so this toast never enters the stack.
    Request({"bad"}, [](TrovToast&) { throw base::IoError("no picture"); });
    base::SetUnhandledHandler(handler);
    EXPECT_EQ(reported, "no picture");
    Request({"1"});
    EXPECT_EQ(Shown(), "1");
    // Still buffered when CancelAndClear is called, because the clock has not advanced.
    Toasts.RequestToast({.Title = "lost"});
    Toasts.CancelAndClear();
    EXPECT_EQ(Shown(), "");
    Request({"2"});
    EXPECT_EQ(Shown(), "2");
}

}  // namespace
}  // namespace ui
