/*
 * Times how long the open trials screen takes to show a new state, once with states that keep the
 * same current fight and once with states that move it. A ratio of the two medians is reported
 * against a goal of 0.1, so states that leave the ladder alone are expected to cost about a tenth
 * of the others.
 */
#include "screens/trials/TrialsScreen.h"

#include "base/Bench.h"
#include "platform/testing/Parse.h"
#include "screens/ScreensTesting.h"
#include "ui/core/store/GameUIManager.h"

using namespace ui;

namespace {

/// Measures the time to show a new state of the trial while the screen is open.
double SecondsForState(bool changesFights) {
    using State = modes::TrialsManager::TrialState;
    TestInterface test;
    toolkit::Panel& panel = test.Interface.PanelOf({});
    panel.SetPixels({1280, 720});
    const auto data = std::make_shared<TrialsScreenData>("trial");
    const auto screen = test.Interface.Documents().Instantiate("TrialsScreen");
    screen->AddClass("layer");
    screen->Q<ScreenBase>()->Setup("TrialsScreen", data, false);
    panel.Root().Add(screen);
    int current = 0;
    const double seconds = base::MedianSeconds(100, [&] {
        // The current fight runs 1, 2, 0, 1 and so on, or stays at 0, in which case the fights are
        // equal in each round.
        current = changesFights ? (current + 1) % 3 : 0;
        const auto state = std::make_shared<State>(platform::Parse<State>("streak: 3"));
        // The growing count makes each state differ from the last even if its fights are the same.
        state->set_runs_used(++data->Trial->SeenPoints);
        for (int fight = 0; fight < 3; ++fight) {
            state->add_fights()->set_index(fight);
            state->mutable_fights(fight)->set_current(fight == current);
        }
        data->Trial->SetState(state);
        for (int frame = 0; frame < 3; ++frame) panel.Tick(0.016f);
    });
    screen->RemoveFromHierarchy();
    GameUIManager::Destroy();
    return seconds;
}

}  // namespace

static void AStateThatLeavesTheLadderAgainstOneThatChangesIt(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) ratio = SecondsForState(false) / SecondsForState(true);
    base::Goal(state, ratio, 0.1);
}
BENCHMARK(AStateThatLeavesTheLadderAgainstOneThatChangesIt)->Iterations(1);
