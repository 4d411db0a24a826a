/*
 * Checks the look of the post-match screen after a victory with three rewards and after a defeat
 * with none. `Looks` fills the data by hand, sets the screen up with it and starts its show
 * sequence, so the picture includes what the sequence does.
 */
#include "economy/brokerage/SimpleBrokerage.h"
#include "screens/fightsetup/PostMatchScreen.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/brokerage/BrokerageCardDataManager.h"

namespace ui {
namespace {

testing::AssertionResult Looks(const char* name, bool didWin,
                               const std::vector<std::pair<const char*, double>>& rewards) {
    return LooksAsItShould(
        "screens/fightsetup", name,
        [&](toolkit::Element& widgets) {
            const auto data = std::make_shared<PostMatchScreenData>();
            data->SetDidWin(didWin);
            data->SetLeftCharacterPose("aska_pose");
            data->SetRightCharacterPose("torv_pose");
            std::vector<economy::BrokerageEntryPtr> entries;
            for (const auto& [icon, quantity] : rewards) {
                entries.push_back(
                    std::make_shared<economy::SimpleBrokerageEntry>("itm", icon, quantity));
            }
            // Fills the reward list directly, so no transaction has to be made up and converted.
            data->Rewards->SetBrokerageList(
                std::make_shared<economy::BrokerageList>(std::move(entries)));
            auto& screen = *widgets.Q<PostMatchScreen>();
            // Keeps the screen alive while it is out of the hierarchy. The parent is also fetched
            // before the removal, because the screen has to be added back to it once it is set up.
            const auto hold = screen.shared_from_this();
            toolkit::Element& parent = *screen.Parent();
            screen.RemoveFromHierarchy();
            screen.Setup("PostMatchScreen", data, true);
            parent.Add(hold);
            screen.ShowSequence({}, {});
        },
        1.5f);
}

TEST(PostMatchPictures, AVictoryWithRewards) {
    EXPECT_TRUE(
        Looks("Victory", true,
              {{"icon-currencies-soft", 450}, {"icon-rewards-bottle-3", 12}, {"icon-chest", 1}}));
}

TEST(PostMatchPictures, ADefeat) { EXPECT_TRUE(Looks("Defeat", false, {})); }

}  // namespace
}  // namespace ui
