#include "screens/heroes/GridHeroCard.h"

#include "screens/ScreensTesting.h"
#include "ui/widgets/PicturesTesting.h"
#include "ui/widgets/specialmoves/SpecialMoveTesting.h"

namespace ui {
namespace {

TEST(HeroCardPictures, TeamsSeeTheSpecialMovesThatAreEquipped) {
    const auto equip = [](const TestHeroPtr& hero, const char* first, const char* second) {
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
            equip(hero, "undertow", "rising-tide");
            all.Q(name)->Q<GridHeroCard>()->SetDataSource(std::make_shared<HeroCardData>(hero));
            // What the hero has on now.
            if (name == std::string("one")) equip(hero, nullptr, "undertow");
            if (name == std::string("none")) equip(hero, nullptr, nullptr);
        }
    }));
}

}  // namespace
}  // namespace ui
