/*
 * Builds a fight HUD and hands base::TimesOf two procedures to compare. The first changes health,
 * energy, hits, flying numbers and the clock, and the second marks the elements for repainting;
 * both then run and paint one frame through the same function. The result is reported against a
 * goal of 1.
 */
#include "base/Bench.h"
#include "screens/hud/HudTesting.h"

using namespace ui;

/// Measures a frame in which everything in the HUD moves, relative to a frame that repaints all
/// elements.
static void AFrameOfTheHudWithEverythingMoving(benchmark::State& state) {
    FightHud hud;
    hud.Test.RunSeconds(1);
    hud.Move();
    toolkit::Panel& panel = hud.Test.Interface.PanelOf({});
    const auto draw = [&] {
        hud.Test.Application.Run(1);
        panel.Paint();
    };
    int frame = 0;
    double times = 0;
    for (auto _ : state) {
        times = base::TimesOf(
            201,
            [&] {
                ++frame;
                for (TestTeam* const team : {&hud.Left, &hud.Right}) {
                    team->Main.HealthSubject.OnNext(static_cast<float>(1000 - frame));
                    team->Bench.HealthSubject.OnNext(static_cast<float>(500 + frame));
                    team->EnergySubject.OnNext(static_cast<float>(frame));
                    // The count starts at 3 in frame 10 and is 4 in frame 20, so each report is a
                    // longer combo.
                    if (frame % 10 == 0) team->Hits.OnNext(frame / 10 + 2);
                    if (frame % 15 == 0) {
                        HudStateManager::Instance().AddFlyUp({.Amount = 50, .Id = team->ID() + 1});
                    }
                }
                // A new second in each frame forces new timer texts. MatchTimer clamps values
                // below 0.
                HudStateManager::Instance().UpdateMatchTime(200 - frame);
                draw();
            },
            [&] {
                panel.Root().Walk([](toolkit::Element& element) {
                    element.Repaint();
                    return true;
                });
                draw();
            });
    }
    base::Goal(state, times, 1);
}
BENCHMARK(AFrameOfTheHudWithEverythingMoving)->Iterations(1);
