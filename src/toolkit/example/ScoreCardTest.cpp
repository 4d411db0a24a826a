/*
 * Loads the card from the content folder into a panel and compares its tree, then checks the
 * leader's class and the cheer button. The data source supplies the name "Ann" that the tree
 * shows.
 */
#include "toolkit/example/ScoreCard.h"

#include <gtest/gtest.h>

#include "toolkit/controls/Documents.h"
#include "toolkit/controls/Dump.h"
#include "toolkit/core/Panel.h"
#include "toolkit/look/Fonts.h"

using namespace toolkit;
using example::ScoreCard;

TEST(ScoreCard, ShowsTheScoreAndTheLeader) {
    struct Player : DataSource {
        Value GetProperty(std::string_view name) const override {
            return name == "Name" ? Value("Ann") : Value();
        }
    };
    Fonts::UseFixedMetrics();
    Documents documents(Documents::ReadFolder("content"));
    documents.Registry().Add<ScoreCard>();
    Panel panel({400, 100}, {.FixedScale = 1});
    const auto document = documents.Layout("ScoreCard")->Instantiate();
    document->SetDataSource(std::make_shared<Player>());
    panel.Root().Add(document);
    panel.Tick(0);

    auto& card = *document->Q<ScoreCard>();
    EXPECT_EQ(DumpContent(card), R"(ScoreCard .score-card
  ui:Label #player "Ann"
  ui:Label #score "0"
  ui:Button #cheer .ui-button "Cheer"
)");
    // Equalling the best score isn't enough to lead, it has to be exceeded.
    card.SetScore(101);
    EXPECT_TRUE(card.HasClass("score-card--leads"));

    int cheers = 0;
    card.Cheered = [&] { ++cheers; };
    auto& button = *card.Q<Button>("cheer");
    button.Send(ClickEvent());
    document->RemoveFromHierarchy();
    // Detaching has cleared the card's subscriptions, so this second click must not count.
    // `document` still owns the tree, which keeps `button` valid.
    button.Send(ClickEvent());
    EXPECT_EQ(cheers, 1) << "a detached element must not receive events";
}
