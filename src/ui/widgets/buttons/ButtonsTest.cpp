/*
 * Drives the button widgets with pointer input, sent clicks and elapsed time, and checks
 * callbacks, style classes, tooltips and captions. The tests share a fixture whose row is already
 * in the panel, and some add a further element of their own. After adding a button they run the
 * application before using its bounds or pressing it. Callbacks write to local counters or
 * strings, which are compared with the expected result after each step.
 */
#include "base/Unhandled.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/WidgetTesting.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/MapButton.h"
#include "ui/widgets/buttons/ShowLoadingButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {
namespace {

class Buttons : public WidgetTest {
protected:
    Buttons() {
        Panel.Root().Add(Row);
        // An absolutely positioned row takes no space in the root's layout, so elements that a
        // test adds beside it are placed as if the row were not there.
        Row->InlineStyle().SetPosition(toolkit::Position::Absolute);
        Test.Application.Run(1);
    }

    // Initialized before the constructor's body runs, which already adds it to the root.
    std::shared_ptr<StandardButtonRow> Row = std::make_shared<StandardButtonRow>();
};

// Plays pointer gestures against one button. Both kinds of click append to the same string, "x"
// for the action and "-" for a click while disabled, so a doubled or wrongly routed click shows up
// in the comparison.
TEST_F(Buttons, EachPressIsOneClick) {
    using P = toolkit::PointerInput;
    std::string clicks;
    StandardButton* const button =
        Row->AddButton(StandardButtonStyle::Primary, "Go", [&] { clicks += "x"; });
    const auto data = button->GetOrCreateData();
    data->OnDisabledClick = [&](auto&) { clicks += "-"; };
    Test.Application.Run(2);
    const toolkit::Rect place = button->WorldBound();
    // The first point lies 9 units inside the button's top left corner, the second 900 units below
    // its top edge and so well outside it.
    const toolkit::Vector2 on = {place.x + 9, place.y + 9}, off = {place.x + 9, place.y + 900};
    const struct {
        const char* Name;
        bool IsEnabled;
        std::vector<std::pair<P::Kind, toolkit::Vector2>> Moves;
        const char* Clicks;
    } cases[] = {{"tap", true, {{P::Down, on}, {P::Up, on}}, "x"},
                 {"slides off", true, {{P::Down, on}, {P::Move, off}, {P::Up, off}}, ""},
                 {"comes back", true, {{P::Down, on}, {P::Move, off}, {P::Move, on}}, ""},
                 {"disabled", false, {{P::Down, on}, {P::Up, on}}, "-"}};
    for (const auto& test : cases) {
        clicks.clear();
        data->SetIsEnabled(test.IsEnabled);
        for (const auto& [what, at] : test.Moves) {
            Pointer(what, at);
            if (what == P::Down) {
                // The pressed look has to appear with the pointer-down itself, and not at all on a
                // disabled button.
                EXPECT_EQ(button->HasClass("button--pointer-down"), test.IsEnabled) << test.Name;
            }
        }
        EXPECT_EQ(clicks, test.Clicks) << test.Name;
        EXPECT_FALSE(button->HasClass("button--pointer-down")) << test.Name;
        // "comes back" ends with the pointer still down. Lifting it outside the button ends that
        // gesture without a click, so the next case starts fresh.
        Pointer(P::Up, off);
    }
    data->SetIsEnabled(true);
    clicks.clear();
    // A click event without any pointer input must run the action too, once.
    button->Send(toolkit::ClickEvent());
    EXPECT_EQ(clicks, "x") << "sent by code";
}

// Holds the press for 0.3 seconds so that the tooltip is open before the pointer is lifted. The
// callback must still run, and the tooltip must still be there afterwards.
TEST_F(Buttons, AnInfoButtonCanAlsoHaveACallback) {
    auto& info = Show<InfoButton>("InfoButton");
    int clicks = 0;
    info.SetCallback([&] { ++clicks; });
    info.SetTooltipData("id", "Title", "Why it is so", UIPosition::Bottom);
    const toolkit::Vector2 at = info.WorldBound().Center();
    Pointer(toolkit::PointerInput::Down, at);
    Test.RunSeconds(0.3f);
    Pointer(toolkit::PointerInput::Up, at);
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(Panel.Root().Q<TrovBasicTooltip>());
}

TEST_F(Buttons, AButtonCanBeReused) {
    Document = std::make_shared<AnimatedButtonBase>();
    auto& button = static_cast<AnimatedButtonBase&>(*Document);
    int clicks = 0;
    button.ButtonCallback = [&] { ++clicks; };
    button.InlineStyle().SetWidth(toolkit::Length(50));
    Panel.Root().Add(Document);
    // The content gives the button its height, so replacing it changes what can be hit. The count
    // goes on across rounds: 1 after the first tap, 2 after the second. A handler lost with the
    // old content would leave it at 1, and one added twice would make it 3.
    for (int filled = 1; filled <= 2; ++filled) {
        button.Clear();
        const auto content = std::make_shared<toolkit::Element>();
        content->InlineStyle().SetHeight(toolkit::Length(50));
        button.Add(content);
        Test.Application.Run(3);
        Tap(button);
        EXPECT_EQ(clicks, filled);
    }
}

// Follows a button whose callback returns a task: a second tap is ignored while the task runs, the
// disabled look comes with a delay, and the end of the task, good or bad, makes the button usable
// again. An error is told to the player unless it is a `CancelledError`.
TEST_F(Buttons, AButtonIsDisabledWhileItsActionRuns) {
    std::string told;
    const auto messages = GameUIManager::OnUIMessage<TrovFailureMessage>().Subscribe(
        [&](const TrovFailureMessage& failure) { told += base::MessageOf(failure.Error); });
    // Takes the error by its own type, so that the exception pointer holds an `IoError` or a
    // `CancelledError` and not a sliced base class.
    const auto failed = [](auto error) { return std::make_exception_ptr(error); };
    const struct {
        const char* Name;
        std::exception_ptr Error;
        const char* Told;
    } cases[] = {{"succeeds", nullptr, ""},
                 {"fails", failed(base::IoError("no server")), "no server"},
                 {"the error was already shown", failed(base::CancelledError()), ""}};
    for (const auto& test : cases) {
        base::TaskCompletionSource<> action;
        int started = 0;
        StandardButton* const button = Row->AddButton(StandardButtonStyle::Primary, "Go", [&] {
            ++started;
            return action.Task();
        });
        Test.Application.Run(2);
        for (int i = 0; i < 2; ++i) Tap(*button);
        EXPECT_EQ(started, 1) << test.Name;
        // The look is still unchanged right after the taps but must have changed 0.45 seconds
        // later, so a task that ends quickly never shows it.
        EXPECT_FALSE(button->HasClass("button--disabled")) << "flickers if the action is short";
        Test.RunSeconds(0.45f);
        EXPECT_TRUE(button->HasClass("button--disabled")) << test.Name;
        // The disabled look comes from the running task alone. The data keeps the value its owner
        // gave it, so the end of the task can't overwrite an owner's choice.
        EXPECT_TRUE(button->GetOrCreateData()->IsEnabled()) << "the button must not enable itself";
        // A null error stands for success here, which lets one call end all three cases.
        action.TrySetError(test.Error);
        Test.Application.Run(2);
        EXPECT_FALSE(button->HasClass("button--disabled")) << test.Name;
        // Reads the message and empties the string in one step.
        EXPECT_EQ(std::exchange(told, ""), test.Told) << test.Name;
        // The source has already finished, so this second start gets a completed task. It proves
        // that the button accepts taps again.
        Tap(*button);
        EXPECT_EQ(started, 2) << test.Name;
        Test.Application.Run(2);
        // The callback refers to `action` and `started`, which end with this round, so the button
        // is removed first. The second start may have reported its error again, hence the clearing
        // of `told`.
        Row->ClearButtons();
        told.clear();
    }
}

// Checks the tooltip against the clock: shown and locked 0.2 seconds after the click, unlocked by
// 0.5, gone by 1.7.
TEST_F(Buttons, ADisabledButtonExplainsWhy) {
    StandardButton* const button = Row->AddButton(StandardButtonStyle::Primary, "Go", {});
    const auto data = button->GetOrCreateData();
    data->SetIsEnabled(false);
    data->SetPopperWhenDisabled(true);
    data->SetPopperText("You need ten coins.");
    Test.Application.Run(2);
    button->Send(toolkit::ClickEvent());
    Test.RunSeconds(0.2f);
    auto* const tooltip = Panel.Root().Q<TrovBasicTooltip>();
    ASSERT_TRUE(tooltip);
    // The description is split into several labels, so the last one holds just the final word of
    // the text.
    const auto* const word = tooltip->Q("description")->All<toolkit::Label>().back();
    EXPECT_EQ(word->Text(), "coins.");
    EXPECT_TRUE(button->HasClass("standard-button--pop-locked"));
    Test.RunSeconds(0.3f);
    EXPECT_FALSE(button->HasClass("standard-button--pop-locked"));
    Test.RunSeconds(1.2f);
    EXPECT_FALSE(Panel.Root().Q<TrovBasicTooltip>());

    button->Send(toolkit::ClickEvent());
    // Detaching the button right after the click must drop both the pending tooltip and the lock.
    // At 0.2 seconds the first click had both, so their absence now is due to the reattachment.
    Row->RemoveFromHierarchy();
    Panel.Root().Add(Row);
    Test.RunSeconds(0.2f);
    EXPECT_FALSE(Panel.Root().Q<TrovBasicTooltip>()) << "the button was reattached";
    EXPECT_FALSE(button->HasClass("standard-button--pop-locked"));
}

TEST_F(Buttons, MapButtonsStayDisabledAndCanBeReattachedDuringAnAnimation) {
    const auto column = std::make_shared<MapButtonRow>();
    Panel.Root().Add(column);
    int clicks = 0;
    MapButton& button = *column->AddButton(
        "icon-star", "Stars", [&] { ++clicks; }, false);
    column->Show();
    // Shorter than the 0.05 second fade in `MapButton::AddShowTweens`, so the column is detached
    // before the button can be opaque. The interrupted animation must not leave it transparent.
    Test.RunSeconds(0.02f);
    column->RemoveFromHierarchy();
    Panel.Root().Add(column);
    Test.Application.Run(2);
    EXPECT_EQ(button.ResolvedStyle().Opacity, 1);
    Tap(button);
    EXPECT_EQ(clicks, 0);
    // The callback was given while the button was disabled and has to work once it is enabled,
    // without being set again.
    button.SetEnabled(true);
    Tap(button);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Buttons, ALoadingButtonIsEnabledAgainAfterAFailure) {
    const auto button = std::make_shared<ShowLoadingTextButton>();
    Panel.Root().Add(button);
    int repeated = 0;
    button->OnSpamClickDetected = [&] { ++repeated; };
    // Clicks, lets the result arrive and returns the caption that the inner button then shows.
    const auto click = [&] {
        button->Send(toolkit::ClickEvent());
        Test.Application.Run(2);
        return button->Q<toolkit::Button>()->Text();
    };
    const base::TaskCompletionSource<> failing;
    button->AssignTask(failing.Task());
    EXPECT_EQ(click(), "Loading...");
    // The first task is still pending, so this click counts as a repeated one and starts nothing.
    click();
    EXPECT_EQ(repeated, 1);
    failing.SetError(std::make_exception_ptr(base::IoError("no server")));
    Test.Application.Run(2);
    button->AssignTask(base::Task<>::FromResult());
    EXPECT_EQ(click(), "Task complete!");
    // Still 1: after the failure the click was taken as a new start, not as a repeated one.
    EXPECT_EQ(repeated, 1);
    Test.RunSeconds(1.6f);
    EXPECT_EQ(button->Q<toolkit::Button>()->Text(), "ShowLoadingTextButton");
}

TEST_F(Buttons, FollowTheirData) {
    auto* const button =
        Row->AddCostButton(StandardButtonStyle::Secondary, "Buy", {}, CostData{"1,200", ""});
    Test.Application.Run(2);
    // Joins the style classes that start with "button--" without those 8 characters, in the order
    // in which the button holds them: "button--large" becomes "large ".
    const auto classes = [&] {
        std::string text;
        for (const auto& name : button->Classes()) {
            if (name.Text().starts_with("button--")) text += name.Text().substr(8) + " ";
        }
        return text;
    };
    EXPECT_EQ(classes(), "secondary medium ");
    EXPECT_EQ(button->Q<toolkit::Label>("cost__amount-label")->Text(), "1,200");
    const auto data = button->GetOrCreateData();
    data->SetStyle(StandardButtonStyle::Unknown);
    data->SetSize(StandardButtonSize::Large);
    data->SetLabelText("");
    data->SetAnchorCost("2,000");
    // No update runs between the setters and this check, so the classes must follow the data at
    // once. An unknown style adds no class of its own.
    EXPECT_EQ(classes(), "large no-label has-anchor-cost ");
    Row->ClearButtons();
    EXPECT_EQ(Row->ChildCount(), 0);
}

}  // namespace
}  // namespace ui
