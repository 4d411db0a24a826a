/*
 * Each test feeds scores to a bar, lets the application run so that the layout is computed, and
 * reads the widths of the fills back as a short text such as "24+6". The first test passes a new
 * data object for each score, which must be shown at once. The second changes one object and
 * expects the fills to move over time. The last one compares pictures.
 */
#include "ui/widgets/stats/TrialMilestoneBar.h"

#include "base/CompositeFormat.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/WidgetTesting.h"

namespace ui {
namespace {

struct Score {
    int64_t Banked, AtRisk, Threshold;
    bool BestRunOnly = false;
};

std::shared_ptr<TrialMilestoneBarData> MakeData(const Score& score) {
    const auto data = std::make_shared<TrialMilestoneBarData>();
    data->SetBanked(score.Banked);
    data->SetAtRisk(score.AtRisk);
    data->SetThreshold(score.Threshold);
    data->SetBestRunOnly(score.BestRunOnly);
    return data;
}

class TrialMilestones : public WidgetTest {
protected:
    /// Returns how much of the bar each fill covers, in percent.
    std::string Fills() {
        const auto fill = [&](const char* name) -> toolkit::Element& {
            return MustQ(*Document, name);
        };
        const auto& banked = fill("trial-milestone-bar__banked-fill");
        const auto& projected = fill("trial-milestone-bar__projected-fill");
        // The banked fill's parent serves as the full width, so the results are percentages that
        // don't depend on the size of the bar.
        const float whole = banked.Parent()->Layout().width;
        const bool isHidden = projected.HasClass("trial-milestone-bar__fill--hidden");
        // The second number is only the part of the projected fill that reaches beyond the banked
        // one: widths of 24 % and 30 % give "24+6". A hidden projection gives no second number,
        // which differs from a visible one that adds nothing, "+0".
        return base::CompositeFormat(
            "{0:0}{1}", banked.Layout().width / whole * 100,
            isHidden
                ? ""
                : base::CompositeFormat(
                      "+{0:0}", (projected.Layout().width - banked.Layout().width) / whole * 100));
    }
};

TEST_F(TrialMilestones, ABarShowsTheScoreAndThePointsAtRisk) {
    // In best-run mode, 300 points at risk can't beat 1,200, so no projection is expected, while
    // 2,000 points reach 40 % and add 16. Fills stop at 100 %, so 4,900 + 300 gives "98+2". The
    // INT64_MAX case requires that adding both scores doesn't overflow.
    const std::tuple<Score, const char*, const char*> cases[] = {
        {{1200, 300, 5000}, "1,200 / 5,000", "24+6"},
        {{1200, 300, 5000, true}, "1,200 / 5,000", "24"},
        {{1200, 2000, 5000, true}, "1,200 / 5,000", "24+16"},
        {{4900, 300, 5000}, "4,900 / 5,000", "98+2"},
        {{7000, 0, 5000}, "7,000 / 5,000", "100"},
        {{INT64_MAX, INT64_MAX, 5000}, "9,223,372,036,854,775,807 / 5,000", "100+0"},
        {{-100, 0, 5000}, "-100 / 5,000", "0"},
        {{7000, 0, 0}, "7,000", "100"},
        {{0, 0, 0}, "", "0"},
    };
    auto& bar = Show<TrialMilestoneBar>();
    for (const auto& [score, text, fills] : cases) {
        const auto data = MakeData(score);
        bar.SetDataSource(data);
        Test.Application.Run(2);
        EXPECT_EQ(data->ProgressText(), text);
        EXPECT_EQ(Fills(), fills) << text;
    }
}

TEST_F(TrialMilestones, CashedOutPointsMoveIntoTheScore) {
    const auto data = MakeData({1000, 500, 5000});
    Show<TrialMilestoneBar>().SetDataSource(data);
    Test.Application.Run(2);
    EXPECT_EQ(Fills(), "20+10");
    data->SetBanked(1500);
    data->SetAtRisk(0);
    // After a single frame the fills must still be on their way, which shows that a change of the
    // same data isn't applied at once.
    Test.Application.Run(1);
    EXPECT_NE(Fills(), "30");
    Test.RunSeconds(0.5f);
    EXPECT_EQ(Fills(), "30");
}

TEST(TrialMilestonePictures, BarsAtSeveralScores) {
    EXPECT_TRUE(LooksAsItShould("ui/widgets/stats", "TrialMilestones", [](toolkit::Element& all) {
        for (const char* const panel : {"narrow", "long"}) {
            for (const Score& score : {Score{0, 0, 1000},
                                       {40, 0, 5000},
                                       {1200, 300, 5000},
                                       {1200, 2600, 5000, true},
                                       {4900, 300, 5000},
                                       {1'234'567, 400'000, 2'000'000},
                                       {7000, 0, 0}}) {
                AddInstance<TrialMilestoneBar>(*all.Q(panel)).SetDataSource(MakeData(score));
            }
        }
    }));
}

}  // namespace
}  // namespace ui
