/*
 * Measures how the time to open the roster drawer grows with the number of heroes. Each run
 * instantiates the drawer's document, sets it up with a fixed roster, ticks three frames and
 * paints. The result is the ratio of two medians, so the speed of the machine largely cancels out.
 */
#include "base/Bench.h"
#include "base/Operators.h"
#include "screens/ScreensTesting.h"
#include "screens/fightsetup/SideDrawerHeroRosterSelectionOverlay.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/heroes/HeroTesting.h"

using namespace ui;

namespace {

double SecondsToOpen(int heroes) {
    FighterListData::Characters roster;
    for (int i = 0; i < heroes; ++i) {
        // Names repeat after 6 heroes and rarities after 5, so hero 7 is "borin" with rarity 3.
        const char* const names[] = {"aska", "borin", "hedda", "nyala", "tock", "torv"};
        roster.push_back(MakeHero(names[i % 6], static_cast<Rarity>(i % 5 + 1), "might", i));
    }
    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    panel.SetPixels({1280, 720});
    const double seconds = base::MedianSeconds(20, [&] {
        const auto drawer =
            test.Interface.Documents().Instantiate("SideDrawerHeroRosterSelectionOverlay");
        drawer->AddClass("layer");
        drawer->Q<ScreenBase>()->Setup(
            "SideDrawerHeroRosterSelectionOverlay",
            std::make_shared<SideDrawerHeroRosterSelectionData>(
                std::make_shared<FighterListData>(2), base::Constant(roster), nullptr),
            false);
        panel.Root().Add(drawer);
        for (int frame = 0; frame < 3; ++frame) panel.Tick(0.016f);
        panel.Paint();
        // Without this, the next run would also tick and paint the drawers of the runs before it.
        drawer->RemoveFromHierarchy();
    });
    GameUIManager::Destroy();
    return seconds;
}

}  // namespace

static void ADrawerWithAHundredHeroesOpensAgainstTen(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) ratio = SecondsToOpen(100) / SecondsToOpen(10);
    base::Goal(state, ratio, 12);
}
BENCHMARK(ADrawerWithAHundredHeroesOpensAgainstTen)->Iterations(1);
