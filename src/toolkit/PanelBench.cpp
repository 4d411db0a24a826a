/*
 * Measures the toolkit's frames on a large screen and on long lists. Most benchmarks compare two
 * kinds of work on the same machine and hand the ratio to a goal, so the limits don't depend on
 * how fast that machine is. One counts allocations instead, through the replaced global operator
 * new. Each benchmark runs a single iteration, because it repeats the work itself.
 */
#include <atomic>
#include <cstdlib>
#include <new>

#include "base/Bench.h"
#include "toolkit/controls/ListView.h"
#include "toolkit/core/Panel.h"
#include "toolkit/core/StyleSheet.h"

using namespace toolkit;

namespace {

// Counts for the whole program, and is atomic because any thread may allocate.
std::atomic<long> allocations = 0;

/// 2,000 elements, as on a real screen: cards in rows, with texts and styles from classes.
struct Screen {
    Panel panel{{1920, 1080}};
    std::vector<std::shared_ptr<Element>> cards;
    std::vector<std::shared_ptr<Label>> labels;

    Screen() {
        // The rules that begin with .wide match only while the root has that class. Toggling it
        // therefore changes the padding of all cards and the font size of all labels.
        panel.Root().AddStyleSheet(StyleSheet::Parse(R"(
            .row { flex-direction: row; flex-grow: 1; }
            .card { flex-grow: 1; margin: 2px; padding: 2px; border-width: 1px; border-color: white; }
            .card > .title { font-size: 12px; color: white; }
            .wide .card { padding: 4px; }
            .wide .title { font-size: 13px; }
            ui|Label { text-align: middle-center; }
            #score { flex-grow: 1; }
        )",
                                                     "bench"));
        // 20 rows of 25 cards with 3 labels each make 20 + 500 + 1500 = 2020 elements.
        for (int r = 0; r < 20; ++r) {
            auto row = std::make_shared<Element>();
            row->AddClass("row");
            for (int c = 0; c < 25; ++c) {
                auto card = cards.emplace_back(std::make_shared<Element>());
                card->AddClass("card");
                for (const char* name : {"name", "score", "rank"}) {
                    auto label = labels.emplace_back(std::make_shared<Label>("Player 123"));
                    label->SetName(name);
                    label->AddClass("title");
                    card->Add(label);
                }
                row->Add(card);
            }
            panel.Root().Add(row);
        }
        // The first frame is part of making a screen, so benchmarks that use a finished one don't
        // measure it.
        panel.Tick(0.016);
    }
    /// Switches between wide and narrow, and runs a frame.
    void ShowWide() {
        panel.Root().ToggleClass("wide");
        panel.Tick(0.016);
    }
};

// Returns the median time of a change together with its frame, so a few slow runs hardly matter.
double FrameSeconds(Panel& panel, int runs, const std::function<void()>& change) {
    return base::MedianSeconds(runs, [&] {
        change();
        panel.Tick(0.016);
    });
}

}  // namespace

// The default new[] calls this too, so arrays are counted as well.
void* operator new(size_t size) {
    ++allocations;
    void* memory = std::malloc(size);
    if (!memory) throw std::bad_alloc();
    return memory;
}
// The memory comes from malloc, so both forms of delete have to return it with free.
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

static void Restyling2000ElementsAgainstMakingThem(benchmark::State& state) {
    Screen screen;
    double times = 0;
    for (auto _ : state) {
        // The second function makes a whole screen, runs its first frame and destroys it again.
        times = base::TimesOf(
            51, [&] { screen.ShowWide(); }, [] { Screen(); });
    }
    base::Goal(state, times, 0.5);
}
BENCHMARK(Restyling2000ElementsAgainstMakingThem)->Iterations(1);

static void AnUnchangedFrameAgainstRestyling(benchmark::State& state) {
    Screen screen;
    double times = 0;
    for (auto _ : state) {
        // Nothing changes between these frames, so this is the cost of finding out that there is
        // nothing to do.
        times = base::TimesOf(
            101, [&] { screen.panel.Tick(0.016); }, [&] { screen.ShowWide(); });
    }
    base::Goal(state, times, 0.002);
}
BENCHMARK(AnUnchangedFrameAgainstRestyling)->Iterations(1);

static void UnchangedFrameAllocations(benchmark::State& state) {
    Screen screen;
    long made = 0;
    for (auto _ : state) {
        // Read after the screen has been made and shown, so only the 100 unchanged frames count.
        // The goal is zero, and a single allocation in any of them misses it.
        const long before = allocations;
        for (int i = 0; i < 100; ++i) screen.panel.Tick(0.016);
        made = allocations - before;
    }
    base::Goal(state, static_cast<double>(made), 0);
}
BENCHMARK(UnchangedFrameAllocations)->Iterations(1);

static void ScrollingALongListAgainstAShortOne(benchmark::State& state) {
    const auto seconds = [](int rows) {
        Panel panel({1920, 1080});
        const auto list = std::make_shared<ListView>();
        list->InlineStyle().SetFlexGrow(1);
        list->SetItemHeight(50);
        list->MakeItem = [] { return std::make_shared<Label>("row"); };
        list->BindItem = [](Element& row, int index) {
            // The texts repeat after 100 rows, so the long list doesn't have longer ones to lay
            // out.
            static_cast<Label&>(row).SetText(std::to_string(index % 100));
        };
        list->SetItemsSource(MakeItems(rows));
        panel.Root().Add(list);
        panel.Tick(0.016);
        float at = 0;
        return FrameSeconds(panel, 300, [&] {
            // Goes 40, 80 and so on up to 3040, and then back to 0. The short list has 100 * 50 =
            // 5000 pixels of rows in a panel of 1080, so this range fits into both lists and they
            // scroll alike.
            list->Q<ScrollView>()->SetScrollOffset({0, at = at > 3000 ? 0 : at + 40});
        });
    };
    double ratio = 0;
    for (auto _ : state) ratio = seconds(100'000) / seconds(100);
    base::Goal(state, ratio, 1.3);
}
BENCHMARK(ScrollingALongListAgainstAShortOne)->Iterations(1);

static void Tweening200ElementsAgainstLayingOut(benchmark::State& state) {
    Screen screen;
    float at = 0;
    // Changes only position and opacity, which stays between 0.25 and 0.75.
    const auto move = [&] {
        ++at;
        for (int i = 0; i < 200; ++i) {
            screen.cards[i]->SetTransformPosition({at, at, 0});
            screen.cards[i]->InlineStyle().SetOpacity(0.5f + std::sin(at) / 4);
        }
    };
    double ratio = 0;
    for (auto _ : state) {
        const double tweened = FrameSeconds(screen.panel, 200, move);
        // Does the same movement and also changes 200 texts, so the difference between the two is
        // the cost of the texts and their layout.
        const double laidOut = FrameSeconds(screen.panel, 200, [&] {
            move();
            // `at` grows by one per frame, so the text alternates: 201 gives "b" and 202 gives
            // "a". The same text twice would be no change.
            for (int i = 0; i < 200; ++i)
                screen.labels[i]->SetText(at / 2 == int(at / 2) ? "a" : "b");
        });
        ratio = tweened / laidOut;
    }
    base::Goal(state, ratio, 0.6);
}
BENCHMARK(Tweening200ElementsAgainstLayingOut)->Iterations(1);
