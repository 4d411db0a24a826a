/*
 * Measures the frame time of a screen at rest with its interface shown and hidden, and that of a
 * plain picture, and holds their ratios against goals. Measure starts a game, opens a screen and
 * waits until it has come to rest before it times anything. Its results are kept in statics, so
 * the benchmarks of the home screen share one measurement.
 */
#include "base/Bench.h"
#include "engine/graphics/PlainPictureTesting.h"
#include "engine/video/VideoPlayer.h"
#include "game/flow/GameStateManager.h"
#include "game/startup/GameTesting.h"
#include "game/states/GameStateHome.h"
#include "heroes/roster/ICharacter.h"
#include "render/pipeline/MxRenderingConfig.h"
#include "toolkit/core/Element.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace {

/// Frame times in seconds while there is no input.
struct Frames {
    double Screen, Bare, Plain;  ///< with the interface, without it, and of a plain picture

    static const Frames& OfHome() {
        // Initialized by the first call and only read afterwards, since a measurement starts a
        // whole game.
        static const Frames measured = Measure([] {});
        return measured;
    }
    static const Frames& OfAHero() {
        static const Frames measured = Measure([] {
            // The player must have at least one hero, because the first one is opened.
            const auto heroes = ui::GameUIManager::Instance().Store.State()->Characters.Entities();
            ui::GameUIManager::SendUIMessage(
                ui::TrovLinkMessage("game://hero_details/" + heroes.front()->ID()));
        });
        return measured;
    }

private:
    static Frames Measure(const std::function<void()>& open) {
        // The same settings as on devices that render on the CPU.
        render::MxRenderingConfig::Instance.desiredScreenWorkload = {
            .enabled = true, .msaa = 1, .shaderLod = 0.5f, .staticRenderScale = 1};
        game::TestGame game({{"FirstGameState", game::GameStateHome::StateName},
                             {"Debug", {{"SkipTutorials", true}}}},
                            game::TestGame::Outputs::Offscreen);
        game.RunWhile([] { return game::GameStateManager::Instance()->IsTransitioning(); });
        open();
        game.Application->Run(90);  // until the elements of the screen have slid in
        // The hero's model would otherwise still be loading while frames are timed.
        game.RunWhile([] {
            const auto hero = ui::GameUIManager::Instance().Store.State()->HeroModelStatus;
            return hero && hero->Status == ui::HeroModelStatus::Loading;
        });
        game.RunWhile([] {  // until the video on the home screen has ended
            const auto* const film = engine::World::Current().Find<engine::VideoPlayer>();
            return film && film->Picture();
        });
        toolkit::Element& interface = *ui::ScreenManager::Instance()->Root();
        std::vector<double> seconds[3];
        engine::PlainPicture plain;
        // Even rounds hide the interface and odd ones show it. Alternating spreads slow changes,
        // such as a warming processor, over both, where two separate blocks would put them on one
        // side.
        for (int round = 0; round < 10; ++round) {
            const bool isShown = round % 2;
            interface.InlineStyle().SetDisplay(isShown ? toolkit::Display::Flex
                                                       : toolkit::Display::None);
            // These frames aren't timed, so the cost of showing or hiding the interface stays out
            // of the result.
            game.Application->Run(2);
            // The flag serves as the index: 0 collects times without the interface and 1 those
            // with it.
            seconds[isShown].push_back(base::MedianSeconds(5, [&] {
                game.Application->Run(1);
                game.Application->ReadScreen();  // waits until the frame is rendered
            }));
            seconds[2].push_back(base::MedianSeconds(5, [&] { plain.Draw(); }));
        }
        // The settings are shared by the process, so they are put back for whatever runs next.
        render::MxRenderingConfig::Instance = {};
        // Disturbances only make frames slower, so the smallest median is closest to the real
        // cost: 6.2, 6.0 and 6.9 ms count as 6.0. The order 1, 0, 2 matches the fields Screen,
        // Bare and Plain.
        return {*std::ranges::min_element(seconds[1]), *std::ranges::min_element(seconds[0]),
                *std::ranges::min_element(seconds[2])};
    }
};

}  // namespace

/// Measures how much the interface adds to the frame time of the home scene.
static void HomeAtRestAgainstItsBareScene(benchmark::State& state) {
    for (auto _ : state) Frames::OfHome();
    // For example, 6 ms with the interface and 5 ms without it give exactly the goal of 1.2.
    base::Goal(state, Frames::OfHome().Screen / Frames::OfHome().Bare, 1.2);
}
// A second iteration would only read the stored result, so one is enough.
BENCHMARK(HomeAtRestAgainstItsBareScene)->Iterations(1);

static void AHeroAtRestAgainstItsBareScene(benchmark::State& state) {
    for (auto _ : state) Frames::OfAHero();
    base::Goal(state, Frames::OfAHero().Screen / Frames::OfAHero().Bare, 1.2);
}
BENCHMARK(AHeroAtRestAgainstItsBareScene)->Iterations(1);

static void HomeAtRestAgainstAPlainPicture(benchmark::State& state) {
    for (auto _ : state) Frames::OfHome();
    // Converts seconds to milliseconds, so 0.004 is reported as 4. The ratio alone wouldn't show
    // how long a frame takes.
    state.counters["ms"] = Frames::OfHome().Screen * 1000;
    base::Goal(state, Frames::OfHome().Screen / Frames::OfHome().Plain, 3);
}
BENCHMARK(HomeAtRestAgainstAPlainPicture)->Iterations(1);
