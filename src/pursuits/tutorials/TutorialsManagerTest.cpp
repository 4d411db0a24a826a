/*
 * Drives `TutorialsManager` and its debug counterpart against a local server, and compares the
 * resulting progress as short texts. A test puts tutorial assets, loads them, logs in and then
 * sends requests. A finished request doesn't mean that its push has arrived, so most checks poll
 * `Seen()` in `WaitFor`. Where a test reads the state directly after a call, the state must be in
 * place by the time that call ends.
 */
#include "pursuits/tutorials/TutorialsManager.h"

#include "economy/testing/EconomyTest.h"
#include "localserver/TutorialsService.h"
#include "pursuits/assets/tutorials/client/tutorials.pb.h"
#include "pursuits/services/tutorials/common/v1/errors.pb.h"
#include "pursuits/services/tutorials/common/v1/tutorials.pb.h"
#include "pursuits/services/tutorials/game/v1/tutorials.methods.h"
#include "pursuits/tutorials/DebugTutorialsManager.h"

namespace pursuits {
namespace {

using platform::Parse;

class TutorialsManagerTest : public economy::EconomyTest {
protected:
    TutorialsManagerTest()
        : EconomyTest({platform::CreateManager<TutorialsManager>,
                       platform::CreateManager<DebugTutorialsManager>}) {
        client.Server.Get<localserver::TutorialsService>();
    }

    /// Adds a tutorial with two stages. The first step costs a coin.
    void Put(const std::string& id, const std::string& more = "") {
        // Variants share the part before the slash: 'greet/a' and 'greet/b' both get the id
        // 'greet', and thus one entry in the progress map. Without a slash, `find` returns `npos`
        // and the whole text is the id.
        const size_t slash = id.find('/');
        client.Assets.Put(
            "tutorials", "tutorials/" + id,
            Parse<TutorialsManager::Tutorial>(
                "i_d: '" + id.substr(0, slash) + "' " + more +
                " stages {i_d: 'talk' steps {i_d: 'hello' prerequisites {entries {type: 'rss' "
                "i_d: 'coin' quantity: '1'}}} steps {i_d: 'bye'}} stages {i_d: 'act' steps "
                "{i_d: 'go'}}"));
    }
    // Waits for the manager's own login too, so that a test can check the progress right after
    // this call, without `WaitFor`.
    void Login() {
        EconomyTest::Login();
        tutorials.OnLogin().Get();
    }

    /// Lists the runs with their variant and number, and their current step or state.
    std::string Seen() const {
        std::string text;
        // Generic because the maps have different keys: the tutorial id for the progress, the
        // asset id with the variant for the completed runs. The key isn't used, as the progress
        // knows both.
        const auto add = [&](const auto& all) {
            for (const auto& [key, progress] : all) {
                const auto* const step = progress->CurrentStepData();
                // A run on its first step reads 'greet/a 1 hello, ', a completed one 'greet/a 2
                // done, '. A question mark stands for a run in progress whose current step has no
                // data.
                text += progress->TutorialID() + "/" + progress->AssetID().Variant + " " +
                        std::to_string(progress->Current().instance_i_d()) + " " +
                        (progress->IsInProgress() ? (step ? step->i_d() : "?") : "done") + ", ";
            }
        };
        add(tutorials.TutorialProgressMap());
        add(tutorials.CompletedTutorialsMap());
        return text;
    }
    static TutorialAssetID Id(const std::string& id) {
        return TutorialAssetID::FromAssetID("tutorials/" + id);
    }

    TutorialsManager& tutorials = client.Get<TutorialsManager>();
    DebugTutorialsManager& debug = client.Get<DebugTutorialsManager>();
};

TEST_F(TutorialsManagerTest, PushesUpdateRunsAndVariants) {
    Put("greet/a", "repeatable: true");
    Put("greet/b");
    Put("one/two/three");  // invalid id, which affects no other tutorial
    client.LoadAssets();
    EXPECT_EQ(tutorials.TutorialsAssets().size(), 2);
    Login();
    EXPECT_EQ(Seen(), "");

    tutorials.StartTutorial(Id("greet/a"), true).Get();
    WaitFor([&] { return Seen() == "greet/a 1 hello, "; });
    // The test hands out no coin, so the flag has to carry the run past the prerequisites of
    // 'hello'.
    tutorials.ProgressTutorial(Id("greet/a"), true, false).Get();
    WaitFor([&] { return Seen() == "greet/a 1 bye, "; });
    // The run falls back from 'bye' to 'hello', the first step of its stage, and keeps its number
    // 1.
    tutorials.FailTutorial(Id("greet/a"), false).Get();
    WaitFor([&] { return Seen() == "greet/a 1 hello, "; });
    // Indices start at 0, so 1, 0 is the step 'go' of the stage 'act'. The jump starts run 2
    // instead of moving run 1.
    debug.Debug_SetTutorialProgressToStep(Id("greet/a"), 1, 0).Get();
    WaitFor([&] { return Seen() == "greet/a 2 go, "; });
    // 'go' is the last step of the last stage, so progressing completes the run.
    tutorials.ProgressTutorial(Id("greet/a"), true, false).Get();
    WaitFor([&] { return Seen() == "greet/a 2 done, "; });
    // Only possible because 'greet/a' is repeatable. The completed run 2 stays listed beside the
    // new run 3.
    tutorials.StartTutorial(Id("greet/a"), true).Get();
    WaitFor([&] { return Seen() == "greet/a 3 hello, greet/a 2 done, "; });
    // Run numbers are shared by the variants, hence 4. Run 3 of 'greet/a' disappears, because the
    // progress map has one entry per tutorial id, while the completed run 2 has a key of its own.
    debug.Debug_CompleteTutorial(Id("greet/b")).Get();
    WaitFor([&] { return Seen() == "greet/a 2 done, greet/b 4 done, "; });

    tutorials.OnLogout().Get();
    EXPECT_EQ(Seen(), "");
    Login();
    // Only the latest run of 'greet' comes back with the login; the completed run 2 of the other
    // variant doesn't.
    EXPECT_EQ(Seen(), "greet/b 4 done, ");
}

TEST_F(TutorialsManagerTest, AFailedAttemptHasEndedEvenIfThePushIsLate) {
    using namespace services::tutorials::game::v1;
    Put("greet/a");
    client.LoadAssets();
    Login();
    tutorials.StartTutorial(Id("greet/a"), true).Get();
    WaitFor([&] { return Seen() == "greet/a 1 hello, "; });
    // A reference to the manager's map, so the lookup after the request sees the new entry. The
    // key is the id without the variant.
    const auto& runs = tutorials.TutorialProgressMap();
    FailTutorialResponse reply;
    *reply.mutable_failed_tutorial() = runs.at("greet")->Current();
    // One failure wouldn't lead to 7 attempts, so this number can only come from the reply below.
    reply.mutable_failed_tutorial()->set_stage_attempt_num(7);
    // Replaces the server's method by one that just returns the reply and pushes nothing.
    client.Server.Handle(TutorialsServiceMethods::FailTutorial,
                         [reply](const auto&, localserver::Call&) { return reply; });
    tutorials.FailTutorial(Id("greet/a"), false).Get();
    // Deliberately without `WaitFor`: the manager has to apply the reply before the task of
    // `FailTutorial` ends.
    EXPECT_EQ(runs.at("greet")->Current().stage_attempt_num(), 7);
}

TEST_F(TutorialsManagerTest, ARejectedRequestNamesTheTutorialAndChangesNothing) {
    Put("greet/a");
    client.LoadAssets();
    Login();
    // The tutorial isn't repeatable, so once it is completed it can't be started again, and there
    // is no run left to progress or to fail.
    debug.Debug_CompleteTutorial(Id("greet/a")).Get();
    WaitFor([&] { return Seen() == "greet/a 1 done, "; });
    try {
        tutorials.StartTutorial(Id("greet/a"), true).Get();
        // Reached only if nothing was thrown. An exception of another type isn't caught here and
        // fails the test as well.
        ADD_FAILURE();
    } catch (const TutorialsException_StartTutorialError& error) {
        EXPECT_EQ(error.Details().tutorial_asset_i_d().full_asset_i_d(), "tutorials/greet/a");
    }
    EXPECT_THROW(tutorials.ProgressTutorial(Id("greet/a"), true, false).Get(),
                 TutorialsException_ProgressTutorialError);
    EXPECT_THROW(tutorials.FailTutorial(Id("greet/a"), true).Get(),
                 TutorialsException_FailTutorialError);
    EXPECT_THROW(debug.Debug_ResetTutorial(Id("none/a")).Get(),
                 DebugTutorialsException_DebugTutorialAPIError);
    // `WaitFor` would succeed at once, as the text is already the expected one. To notice an
    // unwanted change, the check has to come after `Settle`.
    Settle();
    EXPECT_EQ(Seen(), "greet/a 1 done, ");
}

TEST_F(TutorialsManagerTest, EachStepHasItsOwnPrerequisites) {
    Put("greet/a");
    PutResource("coin");
    client.LoadAssets();
    Login();
    const auto tutorial = tutorials.TutorialsAssets().begin()->second;
    // 'hello' needs 1 coin and the player has 0. The next step, 'bye', has no prerequisites and is
    // met regardless.
    EXPECT_FALSE(tutorials.AreTutorialPrerequisitesMet(tutorial).Get());
    EXPECT_TRUE(tutorials.AreTutorialPrerequisitesMet(tutorial, 0, 1).Get());
    // The stage 'act' has a single step, so its step index 1 doesn't exist.
    EXPECT_THROW(tutorials.AreTutorialPrerequisitesMet(tutorial, 1, 1).Get(), base::ArgumentError);
    Give("rss", "coin", 1);
    // The coin reaches the client separately from the call that gives it, so the last check has to
    // wait for it.
    WaitFor([&] { return ResourceQuantity("coin") == 1; });
    EXPECT_TRUE(tutorials.AreTutorialPrerequisitesMet(tutorial).Get());
}

}  // namespace
}  // namespace pursuits
