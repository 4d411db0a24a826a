/*
 * Plays review prompts from the trigger to the reported answer, against the local server and a
 * fake store. The fixture collects the callbacks that the manager emits, and the test answers them
 * in reverse order to show that each carries its own handle and trigger source. Afterwards the
 * store fails, which must neither report an answer nor emit another prompt.
 */
#include "pursuits/appreview/AppReviewManager.h"

#include "economy/testing/EconomyTest.h"
#include "engine/services/StoreReview.h"
#include "localserver/AppReviewService.h"
#include "publishing/services/appreview/game/v1/appreview.methods.h"

namespace pursuits {
namespace {

using namespace publishing::services::appreview::game::v1;

/// An app store controlled by the test.
struct Store : engine::StoreReview {
    base::Task<std::shared_ptr<void>> RequestReviewFlow() override {
        if (IsShut) throw base::InvalidOperationError("shut");
        // Handles are numbered from 1, so a Launched of 0 means that no review was launched, and
        // any other value tells which request it belongs to.
        co_return std::make_shared<int>(++Requests);
    }
    base::Task<> LaunchReviewFlow(std::shared_ptr<void> reviewInfo) override {
        if (IsShut) throw base::InvalidOperationError("shut");
        Launched = *std::static_pointer_cast<int>(reviewInfo);
        co_return;
    }
    bool IsShut = false;
    int Requests = 0;
    int Launched = 0;
};

class AppReviewManagerTest : public economy::EconomyTest {
protected:
    AppReviewManagerTest()
        : EconomyTest({platform::CreateManager<DebugAppReviewManager>,
                       platform::CreateManager<AppReviewManager>}) {
        client.Server.Get<localserver::AppReviewService>();
        engine::StoreReview::SetCurrent(store);
        sub = reviews.AppReviewPromptTriggeredObservable().Subscribe(
            [this](const auto& prompt) { prompts.push_back(prompt); });
    }
    // The current store is global, so it is reset here to keep this fake out of later tests.
    ~AppReviewManagerTest() override { engine::StoreReview::SetCurrent(nullptr); }

    const std::shared_ptr<Store> store = std::make_shared<Store>();
    AppReviewManager& reviews = client.Get<AppReviewManager>();
    std::vector<AppReviewManager::PromptAndAcknowledgeCallback> prompts;
    // Declared after prompts and so destroyed before it, as the handler appends to that vector.
    base::Subscription sub;
};

TEST_F(AppReviewManagerTest, AsksThePlayerAndReportsTheAnswer) {
    std::vector<std::string> heard;
    // Records the source followed by the number of the answer, so "level2" is a declined prompt
    // and "win1" an accepted one.
    client.Server.Handle(AppReviewServiceMethods::AcknowledgePromptTriggered,
                         [&](const AcknowledgePromptTriggeredRequest& request, localserver::Call&) {
                             heard.push_back(request.trigger_source() +
                                             std::to_string(request.acknowledgement_type()));
                             return AcknowledgePromptTriggeredResponse();
                         });
    EconomyTest::Login();
    EXPECT_TRUE(reviews.TriggerPrompt("win", false).Get());
    EXPECT_TRUE(reviews.TriggerPrompt("level", false).Get());
    // The prompts arrive through pushes, after the calls have returned. Index 0 is "win" and index
    // 1 is "level".
    WaitFor([&] { return prompts.size() == 2; });

    EXPECT_FALSE(prompts[1](PROMPT_ACKNOWLEDGEMENT_TYPE_DECLINE_PROMPT, "").Get());
    EXPECT_EQ(store->Launched, 0);
    EXPECT_TRUE(prompts[0](PROMPT_ACKNOWLEDGEMENT_TYPE_ACCEPT_PROMPT, "").Get());
    // The handle of the first request, although the store had handed out a second one by then.
    EXPECT_EQ(store->Launched, 1);
    EXPECT_EQ(heard, (std::vector<std::string>{"level2", "win1"}));

    // If the store fails to show the review, nothing is reported to the server.
    store->IsShut = true;
    EXPECT_FALSE(prompts[0](PROMPT_ACKNOWLEDGEMENT_TYPE_ACCEPT_PROMPT, "").Get());
    // Completes without throwing, because the manager logs the store's error; only the unchanged
    // number of prompts shows the failure.
    client.Get<DebugAppReviewManager>().DebugInitiateClientPromptFlow("debug").Get();
    EXPECT_EQ(prompts.size(), 2U);
    EXPECT_EQ(heard.size(), 2U);
}

}  // namespace
}  // namespace pursuits
