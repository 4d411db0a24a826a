#include "base/Bench.h"
#include "screens/hud/HudTesting.h"

using namespace ui;

namespace {

/// A fight in which all that can move does so.
double MillisecondsOfAFrame() {
    FightHud hud;
    hud.Test.RunSeconds(1);
    hud.Move();
    toolkit::Panel& panel = hud.Test.Interface.PanelOf({});
    int frame = 0;
    return 1000 * base::MedianSeconds(200, [&] {
               ++frame;
               for (TestTeam* const team : {&hud.Left, &hud.Right}) {
                   team->Main.HealthSubject.OnNext(static_cast<float>(1000 - frame));
                   team->Bench.HealthSubject.OnNext(static_cast<float>(500 + frame));
                   team->EnergySubject.OnNext(static_cast<float>(frame));
                   if (frame % 10 == 0) team->Hits.OnNext(frame / 10 + 2);
                   if (frame % 15 == 0) {
                       HudStateManager::Instance().AddFlyUp({.Amount = 50, .Id = team->ID() + 1});
                   }
               }
               HudStateManager::Instance().UpdateMatchTime(200 - frame);
               hud.Test.Application.Run(1);
               panel.Paint();
           });
}

}  // namespace

static void AFrameOfTheHudWithEverythingMoving(benchmark::State& state) {
    double milliseconds = 0;
    for (auto _ : state) milliseconds = MillisecondsOfAFrame();
    base::Goal(state, milliseconds, 6 * 1.7);
}
BENCHMARK(AFrameOfTheHudWithEverythingMoving)->Iterations(1);
