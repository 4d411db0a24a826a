/*
 * Compares pages that show banners filled with sample data with their expected pictures. Most
 * tests go through Looks, which fills the two banners of a page, "first" and "second", so that a
 * picture covers two kinds at once. Those banners are shown with their animations skipped, as the
 * last argument of each call says. The screens at the end are set up on a `ScreenBanner` instead
 * and need a path of their own.
 */
#include "economy/brokerage/SimpleBrokerage.h"
#include "engine/math/Math.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/banners/Banner.h"
#include "ui/widgets/banners/BannerContents.h"
#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {
namespace {

// The callback is empty but present: the pictures need a button's look, and nothing here presses
// it.
BannerData WithButton(const char* label) {
    BannerData data;
    data.Buttons = {{StandardButtonStyle::Primary, label, [] {}}};
    return data;
}

// Makes three entries without a source, since the pictures need just an icon and a quantity.
economy::PresentationEntries Rewards() {
    economy::PresentationEntries rewards;
    for (const auto& [icon, quantity] :
         {std::pair("icon-currencies-hard", 450), std::pair("icon-gear-might-t5", 1),
          std::pair("icon-rewards-bottle-3", 12)}) {
        rewards.push_back(
            std::make_shared<economy::StandardPresentationEntry>(nullptr, icon, quantity));
        // The size is read after the entry was added, so the indexes are 1, 2 and 3 rather than
        // the positions 0, 1 and 2.
        rewards.back()->IndexInBrokerageList = static_cast<int>(rewards.size());
    }
    return rewards;
}

// Finds the banners by the names of the elements around them, so a page used here must have a
// `Banner` in both "first" and "second". The functions are captured by reference, which is fine as
// long as the page is filled before this call returns.
testing::AssertionResult Looks(const char* page, const std::function<void(Banner&)>& showFirst,
                               const std::function<void(Banner&)>& showSecond) {
    return LooksAsItShould(
        "ui/widgets/banners", page,
        [&](toolkit::Element& widgets) {
            // A fixed seed makes random parts come out the same in each run. It has to be set
            // before the banners are shown, and the first banner draws before the second, so
            // swapping them could change the picture.
            engine::Random::InitState(3);
            showFirst(*widgets.Q("first")->Q<Banner>());
            showSecond(*widgets.Q("second")->Q<Banner>());
        },
        1);
}

// Both banners get nothing but a title, so the page shows how the two outcomes differ by
// themselves.
TEST(BannerPictures, Results) {
    EXPECT_TRUE(Looks(
        "Results",
        [](Banner& banner) {
            BannerData data;
            data.Title = "SIEG!";
            banner.ShowVictory(data, true);
        },
        [](Banner& banner) {
            BannerData data;
            data.Title = "DEFEAT!";
            banner.ShowDefeat(data, true);
        }));
}

// Compares a generic banner, which has an icon, with a title banner whose texts are passed as
// arguments beside the data.
TEST(BannerPictures, Titles) {
    EXPECT_TRUE(Looks(
        "Titles",
        [](Banner& banner) {
            BannerData data = WithButton("CONTINUE");
            data.SubTitle = "Next fight";
            data.Title = "Harbour gate";
            data.BannerIcon = "icon_hs_objectives";
            banner.Show(std::move(data), true);
        },
        [](Banner& banner) {
            banner.ShowTitle(WithButton("WEITER"), "Hafenmeisterschaft", "Saison 3", true);
        }));
}

TEST(BannerPictures, Gains) {
    EXPECT_TRUE(Looks(
        "Gains",
        [](Banner& banner) {
            BannerData data = WithButton("CLAIM");
            data.Title = "Rewards";
            data.SubTitle = "For your first victory";
            // These are brokerage entries rather than the presentation entries of Rewards(),
            // because `BannerData::Rewards` takes a brokerage list.
            std::vector<economy::BrokerageEntryPtr> rewards;
            for (const auto& [id, quantity] :
                 {std::pair("icon-currencies-soft", 1200), std::pair("icon-ticket", 3),
                  std::pair("icon-chest", 1)}) {
                rewards.push_back(
                    std::make_shared<economy::SimpleBrokerageEntry>("itm", id, quantity));
            }
            data.Rewards = std::make_shared<economy::BrokerageList>(std::move(rewards));
            banner.ShowRewards(std::move(data), true);
        },
        [](Banner& banner) {
            BannerData data = WithButton("CONTINUE");
            for (const auto& [title, icon, value, delta] :
                 {std::tuple("Health", "icon-stat-health", 1240, 86),
                  std::tuple("Attack", "icon-stat-power", 310, 12)}) {
                // The reference is used within this pass only: the next emplace_back may move the
                // elements to new memory and leave it dangling.
                StatDeltaData& stat = data.UpgradeStatsList.emplace_back();
                stat.StatTitle = title;
                stat.StatIconAddress = icon;
                stat.StatValue = value;
                stat.StatDelta = static_cast<float>(delta);
            }
            banner.ShowStatsUpgrade(std::move(data), true);
        }));
}

// The same three entries appear once as the contents of a chest and once as a choice. With two
// selections allowed and none made, the second picture shows a choice that is still open.
TEST(BannerPictures, Rewards) {
    EXPECT_TRUE(Looks(
        "Rewards",
        [](Banner& banner) {
            BannerData data = WithButton("CONTINUE");
            data.Title = "Rewards";
            data.Chest = {"icon-chest", Rewards()};
            banner.ShowChestRewards(data, true);
        },
        [](Banner& banner) {
            BannerData data = WithButton("CLAIM");
            data.Title = "Select rewards";
            data.SubTitle = "Choose your rewards";
            data.Choices = Rewards();
            data.MaxSelections = 2;
            banner.ShowChooseRewards(data, true);
        }));
}

// The title in Japanese script beside German texts makes the picture cover glyphs that the other
// pages don't use.
TEST(BannerPictures, News) {
    EXPECT_TRUE(Looks(
        "News", [](Banner& banner) { banner.ShowLevelUp(WithButton("CONTINUE"), 12, true); },
        [](Banner& banner) {
            BannerData data = WithButton("WEITER");
            data.SubTitle = "Neu freigeschaltet";
            data.Title = "ランク戦";
            data.Info = "Miss dich mit anderen und steige auf.";
            data.BannerIcon = "icon_gamemode_ranked";
            banner.ShowUnlock(data, true);
        }));
}

// Three heroes with the same rarity and level differ by name alone, so differences between their
// cards come from the hero.
TEST(BannerPictures, Numbers) {
    EXPECT_TRUE(Looks(
        "Numbers",
        [](Banner& banner) {
            BannerData data = WithButton("CLAIM");
            data.Title = "Select rewards";
            data.MaxSelections = 1;
            for (const char* const name : {"aska", "torv", "nyala"}) {
                data.Heroes.push_back(MakeHero(name, Rarity::T4, "agility", 12));
            }
            banner.ShowChooseHero(data, true);
        },
        [](Banner& banner) {
            BannerData data = WithButton("CONTINUE");
            data.BattleStatsList = {std::make_shared<StatsLineData>("Damage Given", "18 240"),
                                    std::make_shared<StatsLineData>("Max Streak", "41")};
            banner.ShowStatsBattle(data, true);
        }));
}

TEST(BannerPictures, Screens) {
    // Looks can't be used here because it searches for a `Banner`. The place serves both to find
    // the `ScreenBanner` and as the first argument of Setup. ShowSequence has to come after Setup,
    // which supplies the data that the content reads.
    const auto show = [](toolkit::Element& widgets, const char* place, const ScreenDataPtr& data) {
        auto& banner = *widgets.Q(place)->Q<ScreenBanner>();
        banner.Setup(place, data, true);
        banner.ShowSequence({}, {});
    };
    EXPECT_TRUE(LooksAsItShould(
        "ui/widgets/banners", "Screens",
        [&](toolkit::Element& widgets) {
            const auto rank = std::make_shared<RankUpBannerData>();
            rank->PreviousRank = 2;
            rank->NewRank = 3;
            rank->LevelCap = 50;
            show(widgets, "first", rank);
            StatDeltaData stat;
            stat.StatTitle = "Gesundheit";
            stat.StatValue = 1240;
            stat.StatIconAddress = "icon-stat-health";
            stat.StatDelta = 86.f;
            // Two copies of one stat are enough to show how the rows are stacked.
            const std::vector<StatDeltaData> stats(2, stat);
            show(widgets, "second", std::make_shared<UpgradeStatsBannerScreenData>(stats));
        },
        1));
}

}  // namespace
}  // namespace ui
