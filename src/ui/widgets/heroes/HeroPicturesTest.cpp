#include "ui/widgets/WidgetPictures.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/heroes/HeroTesting.h"

namespace ui {
namespace {

struct Shown {
    const char* Name;
    Rarity Tier;
    const char* Class;
    int Level, Power;
};
constexpr Shown Cast[] = {
    {"aska", Rarity::T5, "agility", 30, 4820}, {"nyala", Rarity::T4, "tactics", 27, 4310},
    {"torv", Rarity::T3, "might", 22, 3640},   {"hedda", Rarity::T5, "tactics", 30, 4905},
    {"tock", Rarity::T2, "agility", 14, 1980}, {"borin", Rarity::T1, "resilience", 8, 1120}};

heroes::ICharacterPtr Hero(const Shown& hero) {
    return MakeHero(hero.Name, hero.Tier, hero.Class, hero.Level, hero.Power);
}

void FillRoster(toolkit::Element& widgets) {
    const auto layout = UserInterface::Current().Documents().Layout("HeroCard");
    const auto add = [&](const char* row) -> HeroCard& {
        const auto instance = layout->Instantiate();
        widgets.Q(row)->Add(instance);
        return *instance->Q<HeroCard>();
    };
    for (const Shown& hero : Cast) add("roster").SetData(Hero(hero));
    const std::pair<HeroCardState, float> states[] = {
        {HeroCardState::SELECTED, 1}, {HeroCardState::LOCKED, 1}, {HeroCardState::WISHLIST, 1},
        {HeroCardState::FULL, 0.6f},  {HeroCardState::FULL, 0},   {HeroCardState::EMPTY, 1}};
    const Shown* hero = Cast;
    for (const auto& [state, health] : states) {
        HeroCard& card = add("states");
        card.SetData(Hero(*hero++), base::Observable<float>(base::Return(health)));
        card.SetState(state);
        if (state == HeroCardState::WISHLIST) card.SetNotification(true, false);
    }
}

TEST(HeroPictures, AllRaritiesAndStates) {
    EXPECT_TRUE(LooksAsItShould("heroes", "Roster", FillRoster));
}

}  // namespace
}  // namespace ui
