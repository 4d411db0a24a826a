/*
 * Runs scenario steps against a post-match overlay and advances the test application by hand until
 * each step ends. The fixture's `Await` turns the outcome of a step into a string, so that
 * success, failure and still waiting can be compared in the same way. The tests cover pressing a
 * button by name, label and style, the text of a timeout error, and cancellation.
 */
#include "devtools/scenario/ScenarioOps.h"

#include "screens/ScreensTesting.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/widgets/ScreenTesting.h"

namespace devtools {
namespace {

class ScenarioOpsTest : public ui::ScreenTest {
protected:
    // `StepLimit` is a global variable, so a limit shortened by one test would otherwise carry
    // over to the next, even if an assertion ended the test early.
    ~ScenarioOpsTest() override { ScenarioOps::StepLimit = std::chrono::minutes(2); }

    /// Returns the error message, "waits" if the step doesn't complete, or an empty string on
    /// success.
    std::string Await(const base::Task<>& step) {
        for (int i = 0; i < 200 && !step.IsDone(); ++i) Test.Application.Run(1);
        return !step.IsDone() ? "waits" : step.Error() ? base::MessageOf(step.Error()) : "";
    }
};

TEST_F(ScenarioOpsTest, PressesOnlyButtonsThatAPlayerCouldPress) {
    const std::pair<const char*, std::function<base::Task<>()>> clicks[] = {
        {"name",
         [] { return ScenarioOps::ClickActionButton("post-match-screen__continue-button"); }},
        {"label", [] { return ScenarioOps::ClickActionButtonByLabel("continue"); }},
        {"style",
         [] { return ScenarioOps::ClickActionButtonByStyle(ui::StandardButtonStyle::Primary); }}};
    for (const auto& [by, click] : clicks) {
        SCOPED_TRACE(by);
        ScenarioOps::ShowPostMatchOverlay(false);
        EXPECT_EQ(Await(ScenarioOps::WaitForShowing(ScenarioOps::PostMatchScreenId)), "");
        auto& result = dynamic_cast<ui::PostMatchScreenData&>(*Screens->TopOfOverlayStack()->Data);
        result.SetIsFinalizing(true);  // hides the button
        Test.Application.Run(2);
        // The step is started once, while the button is hidden. The second `Await` therefore shows
        // that the same pending step goes on to press the button when it appears.
        const auto pressed = click();
        EXPECT_EQ(Await(pressed), "waits");
        result.SetIsFinalizing(false);
        EXPECT_EQ(Await(pressed), "");
        // Without this wait, the next round could find the old overlay still showing.
        EXPECT_EQ(Await(ScenarioOps::WaitForHidden(ScenarioOps::PostMatchScreenId)), "");
    }
}

TEST_F(ScenarioOpsTest, NamesTheVisibleButtonsInItsErrors) {
    // With no time allowed, the click fails instead of waiting for a button that never comes. The
    // overlay gets a fixed second to appear, because a waiting step could time out too.
    ScenarioOps::StepLimit = {};
    ScenarioOps::ShowPostMatchOverlay(false);
    Test.RunSeconds(1);
    const std::string error = Await(ScenarioOps::ClickActionButtonByLabel("Go"));
    EXPECT_NE(error.find("timed out waiting for click label='Go'"), std::string::npos) << error;
    EXPECT_NE(error.find("'CONTINUE'"), std::string::npos) << error;

    // Restores the limit, so that the wait below ends by cancellation and not by a timeout.
    ScenarioOps::StepLimit = std::chrono::minutes(2);
    base::CancellationSource source;
    const auto waiting = ScenarioOps::WaitForShowing("Nowhere", source.Token());
    source.Cancel();
    for (int i = 0; i < 3; ++i) Test.Application.Run(1);
    ASSERT_TRUE(waiting.IsDone());
    // The type of the exception matters here, and `Await` would reduce it to a message.
    EXPECT_THROW(waiting.Get(), base::CancelledError);
}

}  // namespace
}  // namespace devtools
