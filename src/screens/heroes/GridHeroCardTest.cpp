/*
 * Tests hero cards in a running interface: the special moves on team cards, the picture during a
 * change of hero, and the mark of a selected card. Two of the tests change the data after the card
 * has received it, so they cover the subscriptions and callbacks as well as the first display.
 */
#include "screens/heroes/GridHeroCard.h"

#include "screens/ScreensTesting.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/heroes/HeroTesting.h"
#include "ui/widgets/specialmoves/SpecialMoveTesting.h"

namespace ui {
namespace {

TEST(HeroCardPictures, CardsOfATeamShowEquippedSpecialMoves) {
    const auto equip = [](const TestHeroPtr& hero, const char* first, const char* second) {
        // Both slots are emptied first, so a null name leaves its slot empty whatever was equipped
        // before.
        hero->Change([&](heroes::CharacterValues& now) {
            now.SpecialMove1.reset();
            now.SpecialMove2.reset();
            if (first) now.SpecialMove1 = {first, 1};
            if (second) now.SpecialMove2 = {second, 1};
        });
    };
    EXPECT_TRUE(LooksAsItShould("screens/heroes", "TeamCards", [&](toolkit::Element& all) {
        const heroes::SpecialMoveLevels levels = {{"rising-tide", 3}, {"undertow", 1}};
        for (const char* const name : {"both", "one", "none"}) {
            const auto hero = MakeHeroWithMoves(levels);
            // All three heroes start with both moves. "one" and "none" lose theirs only after the
            // card has its data, so the picture is right only if the card follows the hero.
            equip(hero, "undertow", "rising-tide");
            all.Q(name)->Q<GridHeroCard>()->SetDataSource(std::make_shared<HeroCardData>(hero));
            // Change the equipped moves while the card is on show.
            if (name == std::string("one")) equip(hero, nullptr, "undertow");
            if (name == std::string("none")) equip(hero, nullptr, nullptr);
        }
    }));
}

// Uses one card for two heroes, as a grid does. The second round matters most, because only then
// is there an old picture that could remain visible.
TEST(GridHeroCard, HidesTheOldPictureWhileTheNextOneLoads) {
    TestInterface test;
    auto& card = AddInstance<GridHeroCard>(test.Interface.PanelOf({}).Root());
    auto& picture = MustQ<AsyncImage>(card, "hero-card-image");
    for (const char* const name : {"aska", "borin"}) {
        card.SetDataSource(std::make_shared<HeroCardData>(MakeHero(name)));
        while (picture.ImageKey() != name + std::string("_base_pose")) test.Application.Run(1);
        // The picture may already be loaded at this point, and then there is no loading state to
        // check.
        if (picture.IsLoading()) {
            EXPECT_FALSE(picture.ResolvedStyle().BackgroundImage) << name;
        }
        while (picture.IsLoading()) test.Application.Run(1);
        EXPECT_TRUE(picture.ResolvedStyle().BackgroundImage) << name;
    }
}

TEST(GridHeroCard, ASelectedHeroHasAPlaceInTheOrderOrACheckMark) {
    TestInterface test;
    auto& card = AddInstance<GridHeroCard>(test.Interface.PanelOf({}).Root());
    const auto data = std::make_shared<HeroCardData>(MakeHero("aska"));
    data->SetIsItemSelected(true);
    card.SetDataSource(data);
    // Returning to -1 at the end checks that the card also gives up its place and shows the check
    // mark again. At each step exactly one of the two marks must be visible.
    for (const int place : {-1, 2, -1}) {
        data->SetItemSelectedIndex(place);
        // Lets the interface apply the new class before the resolved styles are read.
        test.Application.Run(1);
        const auto shows = [&](const char* part) {
            return card.Q<toolkit::Element>({}, part)->ResolvedStyle().Display ==
                   toolkit::Display::Flex;
        };
        EXPECT_EQ(shows("grid-card__place"), place >= 0);
        EXPECT_EQ(shows("grid-card__tick"), place < 0);
    }
}

}  // namespace
}  // namespace ui
