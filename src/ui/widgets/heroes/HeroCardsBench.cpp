/*
 * Measures how the cost of hero cards grows with their number, by dividing the time for 100 cards
 * by the time for 10, which largely cancels out the speed of the machine. `Roster` creates its
 * heroes up front, so the timed part covers the cards themselves, including layout and painting.
 */
#include "base/Bench.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/heroes/HeroTesting.h"

using namespace ui;

namespace {

/// A list of hero cards, each with a hero of its own, as screens show it.
class Roster {
public:
    explicit Roster(int count) {
        _panel.SetPixels({1280, 720});
        for (int i = 0; i < count; ++i) {
            const char* const names[] = {"aska", "borin", "hedda", "nyala", "tock", "torv"};
            // Names repeat after 6 heroes and rarities after 5, and the level is the index: hero 7
            // is a borin of rarity 3 at level 7.
            _heroes.push_back(MakeHero(names[i % 6], static_cast<Rarity>(i % 5 + 1), "might", i));
        }
    }

    void Open() {
        const auto layout = _test.Interface.Documents().Layout("HeroCard");
        const auto list = std::make_shared<toolkit::ScrollView>();
        list->AddClass("layer");
        list->ContentContainer().InlineStyle().SetFlexDirection(toolkit::FlexDirection::Row);
        list->ContentContainer().InlineStyle().SetFlexWrap(toolkit::FlexWrap::Wrap);
        _list = list;
        for (const TestHeroPtr& hero : _heroes) {
            const auto card = layout->Instantiate();
            _list->Add(card);
            card->Q<HeroCard>()->SetData(hero);
        }
        _panel.Root().Add(_list);
        Show();
    }
    // Must follow each timed `Open`, or the old lists would stay in the panel and slow down later
    // rounds.
    void Close() {
        _list->RemoveFromHierarchy();
        _list = nullptr;
    }
    void LevelUp() {
        // Needs a roster of at least four heroes.
        _heroes[3]->Change([](heroes::CharacterValues& now) { ++now.LevelXP.Level; });
        Show();
    }

private:
    void Show() {
        // Running and painting a frame makes work that was put off until then count as well.
        _panel.Tick(0.016);
        _panel.Paint();
    }

    // Declared before `_panel`, which is initialized from it.
    TestInterface _test;
    toolkit::Panel& _panel = _test.Interface.PanelOf({});
    std::vector<TestHeroPtr> _heroes;
    toolkit::ElementPtr _list;
};

double SecondsToOpen(int cards) {
    Roster roster(cards);
    return base::MedianSeconds(20, [&] {
        roster.Open();
        roster.Close();
    });
}

double SecondsToLevelUp(int cards) {
    Roster roster(cards);
    roster.Open();
    return base::MedianSeconds(200, [&] { roster.LevelUp(); });
}

}  // namespace

static void AHundredHeroCardsOpenAgainstTen(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) ratio = SecondsToOpen(100) / SecondsToOpen(10);
    // Ten times the cards should take about ten times as long; 12 leaves room for some overhead.
    base::Goal(state, ratio, 12);
}
BENCHMARK(AHundredHeroCardsOpenAgainstTen)->Iterations(1);

static void ALevelAmongAHundredHeroCardsAgainstTen(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) ratio = SecondsToLevelUp(100) / SecondsToLevelUp(10);
    // Only one hero changes, so the 90 additional cards should add little.
    base::Goal(state, ratio, 1.5);
}
BENCHMARK(ALevelAmongAHundredHeroCardsAgainstTen)->Iterations(1);
