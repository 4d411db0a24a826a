/*
 * Checks the preview of a hero by its looks and a special move's drawer by its texts. Look builds
 * the info screen anew for each width it is given and returns a picture of it, while the last test
 * opens the drawer directly and joins the labels it finds. Both need the fixture's root in the
 * store before they show anything, because the pages get their managers from GameUIManager.
 */
#include "heroes/roster/CharactersManager.h"
#include "screens/ScreensTesting.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "screens/herodetails/SpecialMovePreview.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/Text.h"
#include "ui/foundation/ShapesTesting.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/ScreenTesting.h"
#include "ui/widgets/heroes/HeroCatalogTesting.h"
#include "ui/widgets/specialmoves/SpecialMoveButton.h"

namespace ui {
namespace {

/// Previews Borin, whom the player doesn't own. The move Keystone can be won, and only by one
/// summon.
class HeroPreviews : public HeroCatalogTest {
protected:
    // The source of texts is static and shared by all labels, so the destructor resets it to keep
    // it from reaching into other tests.
    HeroPreviews() {
        LocalizedLabel::SetGetLocalizedTextForKey(
            [](const std::string& id, const auto& show) { show(EnglishText(id)); });
    }
    ~HeroPreviews() override { LocalizedLabel::SetGetLocalizedTextForKey({}); }

    // `touch` acts once the screen is open and before the final run, so the picture includes what
    // it caused.
    testing::AssertionResult Look(const std::string& page, const std::string& name,
                                  const std::function<void(TestScreens&)>& touch = {}) {
        return LooksInEachShape("screens/herodetails/testing/" + name, [&](float width) {
            TestScreens player({}, TestScreens::Outputs::Offscreen, width);
            GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
            const auto hero = client.Get<heroes::CharactersManager>().CreateCharacterProxy(
                "borin", "", {1, 1, 0});
            const auto data =
                HeroInfoDataBuilder::BuildPreview(hero, {"move/keystone"}, {"move/keystone"});
            data->ChoosePage(page);
            player.Show<HeroInfoScreen>(data);
            if (touch) touch(player);
            player.Run(2);
            return player.Test.Application.ReadScreen();
        });
    }
};

TEST_F(HeroPreviews, ShowSkins) { EXPECT_TRUE(Look("costumes", "PreviewCostumes")); }

TEST_F(HeroPreviews, ShowLearnableSpecialMoves) {
    EXPECT_TRUE(Look("specials", "PreviewSpecials"));
    // Keystone can be won and therefore sorts ahead of the moves that can't.
    EXPECT_TRUE(Look("specials", "PreviewOfAMove", [](TestScreens& player) {
        player.Tap(MustQ<SpecialMovePreviewButton>(*player.Screens->Root()));
    }));
}

TEST_F(HeroPreviews, ShowAnOwnedSpecialMove) {
    TestScreens player;
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(client.Root));
    // This proxy has the move at level 5, unlike the one in Look, which is created without moves.
    const auto hero = client.Get<heroes::CharactersManager>().CreateCharacterProxy(
        "borin", "", {1, 1, 0, {{"keystone", 5}}});
    auto& drawer = player.ShowOverlay<SideDrawerCustom>(
        SideDrawerSpecialMovePreviewBuilder::Build(hero->GetSpecialMove("keystone"), false));
    std::string texts;
    for (auto* const label : drawer.All<toolkit::Label>()) {
        // A label without width is not displayed. Skipping those leaves out the sections that
        // SetData hides, including the second copy of the move's name.
        if (label->WorldBound().width > 0) texts += label->Text() + "|";
    }
    // Rich text is split into a label per word, which explains the bars within the sentence.
    EXPECT_TRUE(
        texts.starts_with("Keystone|Level 5|Energy Cost: 2|Potential Super Move reward|"
                          "Raises |an |arch |"))
        << texts;
    // Searches for this piece alone, so the test doesn't depend on the rest of the description.
    EXPECT_NE(texts.find("|(now |5|)|LVL 2|"), std::string::npos) << texts;
}

}  // namespace
}  // namespace ui
