/*
 * Runs real HUD layouts in a test application, feeds them through the subjects of two test teams,
 * the HudStateManager and the store, and reads styles, positions and texts back from the elements.
 * A test typically sends a value, lets simulated time pass and checks the result. The waiting
 * times are therefore part of the checks: some are long enough for an animation to end, others
 * stop in the middle of it. Tests of the fight use FightHud with its two documents, while menus
 * and single elements run in a plain TestInterface.
 */
#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/audio/AudioManager.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/PictureTesting.h"
#include "screens/hud/Callouts.h"
#include "screens/hud/DamageNumber.h"
#include "screens/hud/EntityInWorld.h"
#include "screens/hud/FightCountdown2.h"
#include "screens/hud/GaugeElement.h"
#include "screens/hud/HudTesting.h"
#include "screens/hud/Meters.h"
#include "screens/hud/PauseMenu.h"
#include "screens/hud/StatusBadges.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/services/UIManager.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {
namespace {

using fight::CombinationSpecialState;

// Triggers the short-lived announcements together, so that one picture shows how they fit beside
// each other: a hit count with a combo, an affirmation, two callouts and one number of each type.
void Shout(FightHud& hud) {
    hud.Left.Hits.OnNext(11);
    hud.Left.Hits.OnNext(12);
    hud.Left.Combo.OnNext({.LightAttacks = 4, .DidHeavy = true});
    hud.Left.Affirmation.OnNext({"ID_FIGHT_AFFIRMATIONS_BASE_PARRY", ""});
    hud.Right.Callout.OnNext(
        {"ID_FIGHT_CALLOUTS_BASE_BURNING", "burning", fight::CalloutType::Debuff});
    hud.Right.Callout.OnNext(
        {"ID_FIGHT_CALLOUTS_BASE_SOAKED", "soaked", fight::CalloutType::Debuff});
    const auto fly = [](float amount, NumberType type, float x, bool isLeft) {
        // The ID and the side describe the same fighter, so both are derived from `isLeft`. The
        // height is the same for all; only x differs.
        HudStateManager::Instance().AddFlyUp({.Amount = amount,
                                              .Id = isLeft ? 11u : 21u,
                                              .Type = type,
                                              .Side = isLeft ? NumberSide::Left : NumberSide::Right,
                                              .Position = {x, 300}});
    };
    fly(46, NumberType::Basic, 720, false);
    fly(128, NumberType::Critical, 760, false);
    fly(9, NumberType::Mitigated, 500, true);
    fly(40, NumberType::Healing, 420, true);
}

TEST(HudPictures, MatchTheHudInDifferentStates) {
    // Builds a fresh HUD for each picture, so that no state or animation carries over from one
    // screen shape to the next.
    const auto picture = [](float width, float height, bool together = false) {
        FightHud hud(TestInterface::Outputs::Offscreen, {width, height});
        hud.Test.RunSeconds(0.8f);
        hud.Move();
        if (together) {
            // Sent before the following wait, so that the change has 0.9 s to be animated before
            // the announcements begin.
            hud.Left.Combination.OnNext(
                {CombinationSpecialState::Available, CombinationSpecialState::Queued});
        }
        hud.Test.RunSeconds(0.9f);
        Shout(hud);
        const auto isLoading = [](AsyncImage* image) { return image->IsLoading(); };
        // Images load asynchronously. Frames are run until none in the first document is pending,
        // or the picture would have gaps.
        while (std::ranges::any_of(hud.Document(0).All<AsyncImage>(), isLoading)) {
            hud.Test.Application.Run(1);
        }
        // Long enough for the announcements to appear, and short enough that they haven't gone
        // yet.
        hud.Test.RunSeconds(0.35f);
        return hud.Test.Application.ReadScreen();
    };
    // The height is 720 each time, so the widths give the ratios: 960 / 720 is 4:3, 1280 / 720 is
    // 16:9 and 1600 / 720 is 20:9.
    for (const auto& [shape, width] :
         {std::pair("4x3", 960.f), std::pair("16x9", 1280.f), std::pair("20x9", 1600.f)}) {
        base::WriteFile("build/pictures/FightHud-" + std::string(shape) + ".png",
                        engine::EncodePng(picture(width, 720)));
    }
    base::WriteFile("build/pictures/FightHud-together.png",
                    engine::EncodePng(picture(1280, 720, true)));
}

// After a swap, the panel shows the hero who is active by then, even if that changed several times.
TEST(HeroPanels, ShowTheActiveHero) {
    FightHud hud;
    // Full health is 1000 here: 500 is expected as 50% further down, and 645 is rounded up to 65%.
    hud.Left.Main.HealthSubject.OnNext(645);
    hud.Left.Bench.HealthSubject.OnNext(500);
    hud.Test.RunSeconds(1);
    EXPECT_EQ(hud.Heroes(), "aska 65%, borin");
    EXPECT_EQ(hud.Heroes(false), "torv 100%, tock");

    const auto tagIn = [&](TestFighter& fighter) { hud.Left.Active.OnNext(&fighter); };
    tagIn(hud.Left.Bench);
    // Still the old order right after the tag-in: the panel changes its heroes during the swap
    // animation, not when the event arrives.
    EXPECT_EQ(hud.Heroes(), "aska 65%, borin");
    hud.Test.RunSeconds(0.5f);
    EXPECT_EQ(hud.Heroes(), "borin 50%, aska");
    // The next change comes after 0.1 s, while the swap back is still under way. The panel must
    // end with the last hero, not with the one the interrupted swap was heading for.
    tagIn(hud.Left.Main);
    hud.Test.RunSeconds(0.1f);
    tagIn(hud.Left.Bench);
    hud.Test.RunSeconds(0.5f);
    EXPECT_EQ(hud.Heroes(), "borin 50%, aska");

    using enum CombinationSpecialState;
    hud.Left.Combination.OnNext({Active, Unavailable});
    tagIn(hud.Left.Main);
    hud.Test.RunSeconds(0.5f);
    // The tag-in before this is held back while the two heroes fight together.
    EXPECT_EQ(hud.Heroes(), "borin 50%, aska") << "both heroes are active";
    hud.Left.Combination.OnNext({});
    hud.Test.RunSeconds(0.5f);
    // The swap is made up for once the combination ends, without another tag-in.
    EXPECT_EQ(hud.Heroes(), "aska 65%, borin");
}

TEST(HeroPanels, ShowHealthStatusEffectsAndGauges) {
    FightHud hud;
    hud.Test.RunSeconds(0.1f);
    hud.Move();
    hud.Test.RunSeconds(1);
    toolkit::Element &left = hud.Panel(true), &right = hud.Panel(false);
    // In percent of the bar: the health, and the health with the part that can be recovered.
    const auto lengthOf = [&](const char* fill) {
        // The bar is 265 units wide at full health, so a width of 169.6 units is 64 percent.
        return std::lround(left.Q(fill)->Layout().width / 2.65f);
    };
    // Health alone fills 64 percent, and the recoverable part adds 12 behind it.
    EXPECT_EQ(lengthOf("health-meter__fill-health"), 64);
    EXPECT_EQ(lengthOf("health-meter__fill-provisional-white"), 76);
    hud.Left.Main.HealthSubject.OnNext(500);
    hud.Test.RunSeconds(1);
    // The recoverable part sits on top of the health, so its end moves down with it.
    EXPECT_EQ(lengthOf("health-meter__fill-provisional-white"), 63);
    hud.Left.Main.HealthSubject.OnNext(0);
    hud.Test.RunSeconds(1);
    // Nothing can be recovered after a knock-out, so the part behind the health must vanish as
    // well.
    EXPECT_EQ(lengthOf("health-meter__fill-provisional-white"), 0);

    // White health changes in every frame. That must not restart the animation of the bench's bar.
    const auto& bar =
        *left.Q("hero-panel__inactive-holder")->Q("health-meter-mini__fill-health-inactive");
    const float before = bar.Layout().width;
    hud.Left.Bench.HealthSubject.OnNext(300);
    // Runs 30 frames, with white health falling from 100 to 71. An animation restarted in each of
    // them would hardly get anywhere, and the bar would still be wider than half.
    for (int white = 100; white > 70; --white) {
        hud.Left.Bench.WhiteHealthSubject.OnNext(static_cast<float>(white));
        hud.Test.Application.Run(1);
    }
    EXPECT_LT(bar.Layout().width, 0.5f * before);

    EXPECT_EQ(left.Q("hero-panel__active-gauge")->All({}, "gauge-pip--active").size(), 3u);
    EXPECT_EQ(left.Q("hero-panel-portrait__cooldown-label")->ResolvedStyle().Opacity, 1);
    EXPECT_EQ(right.All({}, "status-badge--stacked").size(), 1u);
    auto& bench = *right.Q("hero-panel__inactive-holder");
    EXPECT_EQ(bench.All({}, "hero-panel-portrait--is-dead").size(), 1u);
    const auto isCalled = [&](const char* counter) {
        // Both counters are in the second document and both contain a callout element, so its
        // display style tells them apart, not its existence.
        return hud.Document(1).Q(counter)->Q<ComboCalloutElement>()->ResolvedStyle().Display ==
               toolkit::Display::Flex;
    };
    EXPECT_TRUE(isCalled("forward-hud__player-hit-counter"));
    EXPECT_FALSE(isCalled("forward-hud__enemy-hit-counter"))
        << "only the player's combos have a callout";
}

TEST(HeroPanels, PulseWhenTheActiveHerosPowerIsReady) {
    FightHud hud;
    hud.Test.RunSeconds(0.5f);
    for (const auto style : {fight::GaugeStyle::Fuel, fight::GaugeStyle::Ammo}) {
        for (const bool isLeft : {true, false}) {
            auto& panel = hud.Panel(isLeft);
            // Each style has its own holder in the panel. The gauge is the holder's first child,
            // and that is the element whose scale changes.
            const auto& gauge =
                *panel
                     .Q(style == fight::GaugeStyle::Fuel ? "hero-panel__ability-meter"
                                                         : "hero-panel__active-gauge")
                     ->Children()
                     .front();
            // Sends a full gauge in the given state and returns the horizontal scale. The right
            // panel is mirrored and has a negative scale, so the sign is turned there and both
            // sides can be compared with the same numbers.
            const auto show = [&](fight::GaugeState state) {
                (isLeft ? hud.Left : hud.Right)
                    .Main.Gauge.OnNext({.Enabled = true,
                                        .Progress = 1,
                                        .NumPips = 5,
                                        .CurrentStyle = style,
                                        .CurrentState = state});
                hud.Test.RunSeconds(0.4f);
                return gauge.ResolvedStyle().Scale.x * (isLeft ? 1 : -1);
            };
            // A beat as in HudLook::SetPulsing is at about 1.054 after 0.4 s of its half-second
            // rise, well clear of 1.01.
            EXPECT_GT(show(fight::GaugeState::Ready), 1.01f);
            // Exactly 1, since stopping must reset the scale and not leave it where the beat was.
            EXPECT_EQ(show(fight::GaugeState::Active), 1);
        }
    }
}

TEST(HeroPanels, FitOnTheScreenWithLongPlayerNames) {
    // The narrowest of the shapes used for the pictures, where a long name takes the most room
    // from the portraits.
    FightHud hud(TestInterface::Outputs::None, {960, 720});
    // A copy is changed and dispatched as a new object. The data in the store is shared and must
    // not be edited in place.
    auto fight = *GameUIManager::Instance().Store.State()->FightPresentableData;
    fight.LeftPlayerName = fight.RightPlayerName = "The Most Honourable Captain Barnacle of Brine";
    hud.Dispatch(SetPresentableFightData(std::make_shared<PresentableFightData>(fight)));
    hud.Move();
    hud.Test.RunSeconds(0.5f);
    const toolkit::Rect screen = hud.Document(0).WorldBound();
    for (const bool isLeft : {true, false}) {
        for (const char* const portrait :
             {"hero-panel__active-hero-portrait", "hero-panel__inactive-hero-portrait"}) {
            const toolkit::Rect place = hud.Panel(isLeft).Q(portrait)->WorldBound();
            // The intersection equals the portrait's own rectangle only if no part of it is off
            // the screen.
            EXPECT_EQ(place.Intersect(screen), place) << isLeft;
            // Also catches a portrait that was pushed across the middle and is still on the
            // screen.
            EXPECT_EQ(place.Center().x < screen.Center().x, isLeft);
        }
    }
}

// Even if the hero is healed or replaced during the animation, and while the fight is paused.
TEST(HeroPanels, DamageAnimationsEnd) {
    FightHud hud;
    hud.Test.RunSeconds(1);
    // Stops the game's clock as a pause does. The animations must still finish, which relies on
    // the tween setting made in Hud::OnStart.
    hud.Test.Application.World().Clock.timeScale = 0;
    auto& meter = *hud.Panel(true).Q<HealthMeter>();
    auto& flash = *meter.Q("health-meter__damage-indicator");
    // At rest means no shift left from the shaking and an invisible flash.
    const auto isCalm = [&] {
        const toolkit::Translation place = meter.InlineStyle().Translate();
        return place.x.Value == 0 && place.y.Value == 0 && flash.ResolvedStyle().Opacity == 0;
    };
    float health = 900;
    // After each hit of 100 comes a heal, a second hit or a knock-out. Health runs 800, 850, then
    // 750, 700, then 600, -400, so a value below 0 is covered too.
    for (const float next : {50.f, -50.f, -1000.f}) {
        hud.Left.Main.HealthSubject.OnNext(health -= 100);
        // Only 0.03 s, so that the next value arrives in the middle of the animation.
        hud.Test.RunSeconds(0.03f);
        EXPECT_FALSE(isCalm());
        hud.Left.Main.HealthSubject.OnNext(health += next);
        hud.Test.RunSeconds(1);
        EXPECT_TRUE(isCalm()) << next;
    }
}

TEST(DamageNumbers, StayWithinTheScreen) {
    FightHud hud;
    for (const bool isLeft : {true, false}) {
        // The fighters stand close to the left and the right edge, where a number placed right at
        // them would be partly outside.
        HudStateManager::Instance().AddFlyUp({.Amount = 128,
                                              .Id = isLeft ? 11u : 21u,
                                              .Type = NumberType::Basic,
                                              .Side = isLeft ? NumberSide::Left : NumberSide::Right,
                                              .Position = {isLeft ? 60.f : 1220.f, 300}});
    }
    hud.Test.RunSeconds(0.5f);
    const auto numbers = hud.Document(1).All<DamageNumber>();
    // Checked first, because the loop below would pass without a single number.
    EXPECT_EQ(numbers.size(), 2u);
    for (auto* const number : numbers) {
        const toolkit::Vector2 middle = number->Q("valueField")->WorldBound().Center();
        EXPECT_TRUE(hud.Document(1).WorldBound().Contains(middle)) << middle.x;
    }
}

TEST(DamageNumbers, DoNotShowHealingWithoutEffect) {
    FightHud hud;
    // Two heals are sent, and the 0 must not produce an element at all, not even a hidden one.
    for (const float amount : {0.f, 40.f}) {
        HudStateManager::Instance().AddFlyUp(
            {.Amount = amount, .Id = 11, .Kind = FlyUpKind::Heal, .Type = NumberType::Healing});
    }
    const auto numbers = hud.Document(1).All<DamageNumber>();
    // An assertion, since front() needs an element.
    ASSERT_EQ(numbers.size(), 1u);
    EXPECT_EQ(numbers.front()->Q<toolkit::Label>("valueField")->Text(), "+40");
}

// Even if another series of hits begins right after the last one.
TEST(HitCounters, StayForAWhileAfterEachHit) {
    FightHud hud;
    // Lets the given time pass before it looks, so successive calls add up.
    const auto isShown = [&](float seconds) {
        hud.Test.RunSeconds(seconds);
        return hud.Document(1)
                   .Q("forward-hud__player-hit-counter")
                   ->Q("hit-counter__frame-background")
                   ->ResolvedStyle()
                   .Opacity > 0;
    };
    hud.Left.Hits.OnNext(1);
    // A single hit isn't counted as a combo.
    EXPECT_FALSE(isShown(0.5f));
    hud.Left.Hits.OnNext(2);
    EXPECT_TRUE(isShown(1));
    hud.Left.Hits.OnNext({});
    // An empty count ends the series, and the counter is gone within 0.6 s.
    EXPECT_FALSE(isShown(0.6f));
    hud.Left.Hits.OnNext(2);
    EXPECT_TRUE(isShown(0.1f));
    // This is 1.3 s after the new series began. A timer or fade left from the earlier count would
    // have hidden the counter by now.
    EXPECT_TRUE(isShown(1.2f)) << "the earlier count must not hide the new one";
    // After 2.3 s without another hit it disappears by itself, although the series wasn't ended.
    EXPECT_FALSE(isShown(1));
}

TEST(HitCounters, ReachTheirFinalSizeEvenIfHitsFollowQuickly) {
    FightHud hud;
    auto& counter = *hud.Document(1).Q("forward-hud__player-hit-counter")->Q<HitCounterElement>();
    hud.Left.Hits.OnNext(2);
    hud.Test.RunSeconds(0.1f);
    // Interrupts the animation of the first count after 0.1 s.
    hud.Left.Hits.OnNext(3);
    hud.Test.RunSeconds(0.6f);
    const toolkit::Rect frame = counter.Q("hit-counter__frame-background")->WorldBound();
    // The frame must fill the counter again. A scale kept from the interrupted animation would
    // make it wider or narrower.
    EXPECT_NEAR(frame.width, counter.WorldBound().width, 0.1f);
}

TEST(HitCounters, DisappearTogetherWithTheNameOfTheCombo) {
    FightHud hud;
    auto& counter = *hud.Document(1).Q("forward-hud__player-hit-counter");
    const auto opacities = [&] {
        hud.Test.RunSeconds(0.6f);
        return std::pair(counter.Q("hit-counter__frame-background")->ResolvedStyle().Opacity,
                         counter.Q<ComboCalloutElement>()->ResolvedStyle().Opacity);
    };
    hud.Left.Hits.OnNext(4);
    hud.Left.Combo.OnNext({.LightAttacks = 4});
    EXPECT_EQ(opacities(), std::pair(1.f, 1.f));
    // Only the count is reset. The name of the combo has to follow it without an event of its own.
    hud.Left.Hits.OnNext({});
    EXPECT_EQ(opacities(), std::pair(0.f, 0.f));
}

TEST(EnergyMeters, GrowFromTheOuterEdge) {
    FightHud hud;
    hud.Left.EnergySubject.OnNext(150);
    hud.Right.EnergySubject.OnNext(150);
    hud.Test.RunSeconds(1);
    for (const bool isLeft : {true, false}) {
        // The left team's meter is in the second document and the right team's in the first.
        auto& meter = *hud.Document(isLeft ? 1 : 0).Q<EnergyMeter>();
        const toolkit::Rect whole = meter.WorldBound();
        const toolkit::Rect fill = meter.Q("energy-meter__fill")->WorldBound();
        // Rules out a full bar, whose center would coincide with that of the meter and say nothing
        // about the direction.
        EXPECT_LT(fill.width, 0.6f * whole.width);
        // A partly filled bar has its center on the side where it starts: left for the left team,
        // right for the right one.
        EXPECT_EQ(fill.Center().x < whole.Center().x, isLeft);
    }
}

TEST(SpecialMoves, FollowTheEnergyAndTheHeroesStates) {
    using enum CombinationSpecialState;
    FightHud hud;
    hud.Test.RunSeconds(0.5f);
    std::string specials;
    // Returns the enabled moves right after the change, without letting time pass, so enabling
    // must not wait for an animation.
    const auto energy = [&](float value) {
        hud.Left.EnergySubject.OnNext(value);
        return hud.Specials();
    };
    // One below the cost and exactly the cost: the limit itself is enough.
    EXPECT_EQ(energy(99), "");
    EXPECT_EQ(energy(100), "rising-tide ");
    EXPECT_EQ(energy(999), "rising-tide undertow ");
    hud.Test.RunSeconds(0.5f);
    // While both heroes can fight together, only the partner's moves are enabled.
    const auto& contents = *hud.Document(1).Q("special-ability-button__contents");
    // A ready move shakes, which shows as a rotation of its contents. This makes sure that there
    // is a shake to stop below.
    EXPECT_NE(contents.TransformRotation(), toolkit::Vector3());
    hud.Left.Combination.OnNext({Available, Unavailable});
    EXPECT_EQ(hud.Specials(), "landslide ");
    EXPECT_EQ(contents.TransformRotation(), toolkit::Vector3())
        << "a disabled move must not keep shaking";
    EXPECT_EQ(energy(50), "");
    // The partner's move still depends on the energy, and becomes available again as it returns.
    EXPECT_EQ(energy(250), "landslide ");
    hud.Left.Combination.OnNext({Queued, Unavailable});
    // Once the joint attack is queued, no move is offered, however much energy there is.
    EXPECT_EQ(energy(260), "");
    hud.Left.Active.OnNext(&hud.Left.Bench);
    hud.Left.Combination.OnNext({});
    hud.Test.RunSeconds(0.5f);
    // The bench's hero is active now, so both of that hero's moves are offered with the 260 energy
    // left from above.
    EXPECT_EQ(hud.Specials(), "landslide avalanche ");

    // A hero with a single move still has only that one after the fight is described again.
    hud.Left.Main.Stats.EnergyCostForSpecials = {100};
    hud.Left.Active.OnNext(&hud.Left.Main);
    // The team is withdrawn and sent again, so that its changed costs are taken in.
    HudStateManager::Instance().LeftTeam.OnNext(nullptr);
    HudStateManager::Instance().LeftTeam.OnNext(&hud.Left);
    // A new object with the same content, so that the store has a changed value to report.
    const auto again = std::make_shared<PresentableFightData>(
        *GameUIManager::Instance().Store.State()->FightPresentableData);
    hud.Dispatch(SetPresentableFightData(again));
    // 300 would pay for a second move if one were still there.
    EXPECT_EQ(energy(300), "rising-tide ");

    std::string used;
    const auto messages = GameUIManager::OnUIMessage<TrovIndexMessage>().Subscribe(
        [&](const auto& message) { used += std::to_string(message.Index); });
    for (auto* const button : hud.Document(1).All<SpecialAbilityButton>()) {
        // Presses the buttons one after the other. Moves are triggered by the press, not by the
        // release.
        button->Q("special-ability-button__button")->Send(toolkit::PointerDownEvent());
    }
    // Just the first index was sent: the button without a move must stay silent.
    EXPECT_EQ(used, "0");
}

// Only expensive moves have them. A partner's move in the same place may be cheaper.
TEST(SpecialMoves, HaveHalftonesWhileTheyAreReadyAndExpensive) {
    FightHud hud;
    // Puts the expensive move first. The partner's expensive one is in the other place, so each
    // button has to decide anew after a swap.
    hud.Left.Main.Stats.EnergyCostForSpecials = {200, 100};
    // Sent again because the costs were changed after the HUD had received the team.
    HudStateManager::Instance().LeftTeam.OnNext(&hud.Left);
    // Lists the icons of the buttons that show halftones, which identifies the move and not just
    // the button.
    const auto halftones = [&] {
        hud.Test.RunSeconds(0.5f);
        std::string shown;
        for (auto* const button : hud.Document(1).All<SpecialAbilityButton>()) {
            const auto display = button->Q("halftones")->ResolvedStyle().Display;
            if (display == toolkit::Display::Flex) shown += button->SlotData().Icon + " ";
        }
        return shown;
    };
    hud.Left.EnergySubject.OnNext(300);
    // The energy suffices for both moves, but the one that costs 100 gets no halftones.
    EXPECT_EQ(halftones(), "icon-special-rising-tide ");
    hud.Left.Active.OnNext(&hud.Left.Bench);
    EXPECT_EQ(halftones(), "icon-special-avalanche ");
    hud.Left.Active.OnNext(&hud.Left.Main);
    hud.Left.EnergySubject.OnNext(0);
    // Being expensive isn't enough: without energy the halftones go.
    EXPECT_EQ(halftones(), "");
}

// Their icons may arrive long after the teams.
TEST(SpecialMoves, AreShownEvenIfTheFightDataArrivesLate) {
    FightHud hud;
    // Counts the visible buttons in both documents, and so for both teams.
    const auto shown = [&] {
        int count = 0;
        hud.Test.RunSeconds(0.5f);
        for (int document = 0; document < 2; ++document) {
            for (const auto* const button : hud.Document(document).All<SpecialAbilityButton>()) {
                if (button->ResolvedStyle().Display == toolkit::Display::Flex) ++count;
            }
        }
        return count;
    };
    // Keeps the complete description, so that it can be delivered late after an empty one has
    // replaced it.
    const auto described = GameUIManager::Instance().Store.State()->FightPresentableData;
    hud.Dispatch(SetPresentableFightData(std::make_shared<PresentableFightData>()));
    EXPECT_EQ(shown(), 0);
    hud.Dispatch(SetPresentableFightData(described));
    // Two moves for each team, although the teams weren't sent again.
    EXPECT_EQ(shown(), 4);
}

TEST(EntitiesInWorld, CanHaveDebugLabels) {
    TestInterface test;
    engine::Node& camera = engine::Node::Create("Camera");
    camera.Tag = "MainCamera";
    camera.SetPosition({0, 0, -5});
    camera.AddComponent<engine::Camera>();
    engine::Node& fighter = engine::Node::Create("Fighter");
    // The node stays inactive until its components are complete, so the document already knows its
    // layout when it starts.
    fighter.SetActive(false);
    fighter.SetPosition({1, 0, 0});
    auto& document = fighter.AddComponent<UIDocument>();
    document.Layout = "EntityInWorld";
    fighter.AddComponent<EntityInWorld>();
    fighter.SetActive(true);
    auto& store = GameUIManager::Instance().Store;
    const auto isShown = [&] {
        // A few frames, so that changes in the store and in the position reach the element before
        // its style or place is read.
        test.Application.Run(3);
        return document.Root()->ResolvedStyle().Display == toolkit::Display::Flex;
    };
    EXPECT_FALSE(isShown());
    store.Dispatch(SetInWorldDebugView(true));
    // The debug view alone is enough to show the label.
    EXPECT_TRUE(isShown());
    store.Dispatch(SetInWorldDebugView(false));
    EXPECT_FALSE(isShown());
    store.Dispatch(SetInWorldUIVisibility(true));
    store.Dispatch(SetInWorldTestText("Here"));
    // The other way to show it: the debug view is off, but the UI in the world is visible and has
    // a text.
    EXPECT_TRUE(isShown());
    EXPECT_EQ(document.Root()->Q<toolkit::Label>()->Text(), "Here");
    const auto at = [&] { return document.Root()->WorldBound().Center().x; };
    const float right = at();
    fighter.SetPosition({-1, 0, 0});
    test.Application.Run(3);
    // The fighter stood to the right of the camera's axis and then to the left, so the label must
    // change halves.
    EXPECT_GT(right, document.Panel().Root().Layout().width / 2);
    EXPECT_LT(at(), document.Panel().Root().Layout().width / 2);
    // The fighter moved from 1 to -1, which is two units, so half the distance on screen is the
    // size of one unit at that depth.
    EXPECT_NEAR(document.Root()->WorldBound().width, (right - at()) / 2, 1) << "one unit wide";
}

TEST(FightButtons, AreShownOnlyIfTheyHaveAnEffect) {
    FightHud hud;
    // Sets the three conditions and returns the names of the visible buttons. If both were
    // visible, the result would be "skippause" and match nothing below.
    const auto offered = [&](const char* state, bool isOnline, bool isPausingDisabled) {
        hud.Dispatch(SetIsNetworkGame(isOnline));
        hud.Dispatch(SetPausingDisabled(isPausingDisabled));
        hud.Dispatch(SetGameState(std::string("VisualWorldState") + state));
        hud.Test.Application.Run(2);
        return std::string(hud.IsShown("button-skip") ? "skip" : "") +
               (hud.IsShown("button-pause") ? "pause" : "");
    };
    EXPECT_EQ(offered("Intro", false, false), "skip");
    EXPECT_EQ(offered("Countdown", false, false), "pause");
    EXPECT_EQ(hud.Document(0).Q<toolkit::Label>("timer-label")->Text(), "01:30");
    EXPECT_EQ(offered("Fight", false, false), "pause");
    EXPECT_EQ(offered("Fight", false, true), "");
    // An online fight can neither be skipped nor paused, whatever its state.
    EXPECT_EQ(offered("Intro", true, false), "");
    EXPECT_EQ(offered("Fight", true, false), "");

    // A tap anywhere also skips the intro.
    int skips = 0;
    const auto messages =
        GameUIManager::OnUIMessage<TrovBasicMessage>().Subscribe([&](const auto& message) {
            // Adds 1 for a matching message and 0 for others.
            skips += message.Type == TrovBasicMessage::BasicType::SkipIntro;
        });
    EXPECT_EQ(offered("Intro", false, false), "skip");
    engine::AudioManager audio{nullptr};
    audio.LoadAudioBank("sounds/Interface");
    // The bank loads in the background, and the click can't play before it is there.
    hud.Test.RunUntil([&] { return !audio.IsLoadingBanks(); });
    hud.Document(0).Q("forward-hud__skip-tap-catcher")->Send(toolkit::PointerDownEvent());
    // Checked before another frame runs, while the click is still playing. The list must hold
    // nothing else.
    EXPECT_EQ(audio.PlayingEvents(), std::vector<std::string>{AudioEvents::Click});
    hud.Test.Application.Run(1);
    EXPECT_EQ(skips, 1);
    // The tap catcher goes after the first tap, although the state is still the intro, so the
    // intro can't be skipped twice.
    EXPECT_FALSE(hud.IsShown("forward-hud__skip-tap-catcher"));
}

TEST(FightButtons, CanDisableTheAIOfATrainingOpponent) {
    FightHud hud;
    EXPECT_FALSE(hud.IsShown("ai-toggle__switch"));
    hud.Dispatch(SetAIToggleVisibility(true));
    // The switch depends on the store and is hidden by default.
    EXPECT_TRUE(hud.IsShown("ai-toggle__switch"));
    int toggles = 0;
    const auto messages =
        GameUIManager::OnUIMessage<TrovBasicMessage>().Subscribe([&](const auto& message) {
            toggles += message.Type == TrovBasicMessage::BasicType::ToggleRightTeamAI;
        });
    hud.Test.Tap(*hud.Document(0).Q("ai-toggle")->Q("toggle-button"));
    hud.Test.Application.Run(2);
    // One tap must send exactly one message, or the AI would be switched back again.
    EXPECT_EQ(toggles, 1);
}

TEST(KnockOut, IsOfferedToDevelopersInOfflineFights) {
    FightHud hud;
    const auto& fight = engine::Node::Create("Fight").AddComponent<UIManager>();
    // Looks the button up again after each dispatch, because it is added and removed rather than
    // hidden. Returns null without it.
    const auto button = [&hud](bool isOnline) {
        hud.Dispatch(SetIsNetworkGame(isOnline));
        return hud.Document(1).Q("KnockOutButton");
    };
    EXPECT_FALSE(button(false));
    engine::Preferences::SetInt("debug_enable_instant_win_btn", 1);
    // The preference alone isn't enough: online the button must be missing.
    EXPECT_FALSE(button(true));
    // An assertion, since the button is used through its pointer from here on.
    ASSERT_TRUE(button(false));
    // Removed early, so that a failure further down can't leave it set for other tests. The button
    // stays, as it is already there.
    engine::Preferences::DeleteKey("debug_enable_instant_win_btn");
    int kills = 0;
    const auto messages =
        GameUIManager::OnUIMessage<TrovBasicMessage>().Subscribe([&](const auto& message) {
            kills += message.Type == TrovBasicMessage::BasicType::KillMainFighter;
        });
    button(false)->Send(toolkit::ClickEvent());
    hud.Test.Application.Run(1);
    EXPECT_EQ(kills, 1);
    // A touch on the button isn't an attack.
    const toolkit::Vector2 pixel =
        hud.Document(1).GetPanel()->PanelToScreen(button(false)->WorldBound().Center());
    // Screen positions from the panel count down from the top, while this check expects y from the
    // bottom, so y is flipped.
    EXPECT_TRUE(fight.IsOverUI({pixel.x, engine::Device::Current().ScreenHeight - pixel.y}));
}

TEST(FightCountdown2, PulsesWithEachNewText) {
    TestInterface test;
    const auto shown = test.Interface.Documents().Layout("FightCountdownTester")->Instantiate();
    test.Interface.PanelOf({}).Root().Add(shown);
    test.RunSeconds(0.5f);
    auto& countdown = *shown->Q<FightCountdown2>();
    // The text of the layout itself, before the trigger has been clicked.
    EXPECT_EQ(countdown.Q<toolkit::Label>()->Text(), "Wait for Click");
    shown->Q("trigger")->Send(toolkit::ClickEvent());
    std::string texts;
    for (int i = 0; i < 5; ++i) {
        // Looks 0.1 s after each change, while the pulse is large, then waits for the rest of the
        // second.
        test.RunSeconds(0.1f);
        const bool isLarge = countdown.ResolvedStyle().Scale.x > 1.2f;
        texts += countdown.Q<toolkit::Label>()->Text() + (isLarge ? "! " : " ");
        test.RunSeconds(0.9f);
    }
    // A large text is marked with an extra "!". "Fight!" is therefore followed by one the first
    // time, and stands alone a second later, when no new text has come and nothing pulses.
    EXPECT_EQ(texts, "3! 2! 1! Fight!! Fight! ");
}

TEST(HudElements, CanBeHiddenByTutorials) {
    FightHud hud;
    // Collects names in the order of the documents and their elements, which is why the expected
    // strings have a fixed order.
    const auto hidden = [&] {
        std::string names;
        for (int document = 0; document < 2; ++document) {
            for (auto* const element : hud.Document(document).All({}, "tutorial-disable")) {
                const bool isHidden = element->ResolvedStyle().Display == toolkit::Display::None;
                if (isHidden) names += element->Name() + " ";
            }
        }
        return names;
    };
    hud.Dispatch(SetHudElementVisibility(false, {"match-timer", "button-pause"}));
    EXPECT_EQ(hidden(), "match-timer button-pause ");
    hud.Dispatch(SetHudElementVisibility(true, {"match-timer"}));
    // Showing one element must leave the other one hidden.
    EXPECT_EQ(hidden(), "button-pause ");
    // Hides the others in both documents, including the timer that had just been shown again.
    hud.Dispatch(SetHudInvisibleExcept({"special-ability-panel"}));
    EXPECT_EQ(
        hidden(),
        "forward-hud__hero-panel-left match-timer button-pause forward-hud__hero-panel-right ");
    hud.Dispatch(SetHudVisibility(true));
    // Making the HUD visible also clears the hiding of single elements.
    EXPECT_EQ(hidden(), "");
}

// However a menu is closed, the fight must not stay paused behind it.
TEST(PauseMenus, ResumeTheFightUnlessThePlayerLeaves) {
    TestInterface test;
    ScreenManager& screens = test.AddScreens();
    std::string sent;
    const auto messages =
        GameUIManager::OnUIMessage<TrovBasicMessage>().Subscribe([&](const auto& message) {
            using enum TrovBasicMessage::BasicType;
            // The dialog that follows takes over the scrim of the menu.
            EXPECT_TRUE(message.Type != QuitGame || screens.OverlayScreens().empty());
            // A message of another type becomes "? " and so fails the comparison instead of
            // passing unnoticed.
            sent += message.Type == ResumeGame         ? "resume "
                    : message.Type == QuitGame         ? "quit "
                    : message.Type == ForfeitConfirmed ? "forfeit "
                                                       : "? ";
        });
    // Opens a screen and closes it by one of its last two buttons, or from outside if `button` is
    // negative, and returns the messages that this sent.
    const auto close = [&](const ScreenDataPtr& data, const char* id, int button) {
        screens.ShowOverlay(id, data);
        test.RunSeconds(0.8f);
        // Drops what was sent while the screen opened, so that only the closing counts.
        sent.clear();
        auto& overlay = *screens.OverlayScreens().back();
        if (button < 0) {
            screens.CloseOverlay(id);
        } else {
            const auto buttons = overlay.All<StandardButton>();
            // Counts from the end, so that buttons further up in the screen don't matter: with 5
            // buttons, 0 presses index 3 and 1 presses index 4.
            buttons[buttons.size() - 2 + button]->Send(toolkit::ClickEvent());
        }
        test.RunSeconds(0.8f);
        return sent;
    };
    EXPECT_EQ(close(std::make_shared<ScreenData>(), "PauseMenu", 0), "quit ");
    EXPECT_EQ(close(std::make_shared<ScreenData>(), "PauseMenu", 1), "resume ");
    // Closed without any button, as by other code. The fight has to go on here as well.
    EXPECT_EQ(close(std::make_shared<ScreenData>(), "PauseMenu", -1), "resume ");
    EXPECT_EQ(close(std::make_shared<ForfeitScreenData>(), "ForfeitScreen", 0), "resume ");
    EXPECT_EQ(close(std::make_shared<ForfeitScreenData>(true), "ForfeitScreen", 1), "forfeit ");
    // Leaving the question unanswered counts as staying in the fight.
    EXPECT_EQ(close(std::make_shared<ForfeitScreenData>(), "ForfeitScreen", -1), "resume ");
}

TEST(ForfeitScreens, KeepTheFightDarkUntilTheLoadingScreenCoversIt) {
    for (const bool leaves : {false, true}) {
        TestInterface test;
        ScreenManager& screens = test.AddScreens();
        screens.ShowOverlay<ForfeitScreen>(std::make_shared<ForfeitScreenData>());
        test.RunSeconds(0.8f);
        // The flag serves as the index: the first button stays in the fight, the second leaves it.
        screens.OverlayScreens()[0]->All<StandardButton>()[leaves]->Send(toolkit::ClickEvent());
        test.RunSeconds(0.5f);
        const auto* const scrim = screens.Root()->Q("ForfeitScreen_scrim");
        // After 0.5 s the scrim must still be fully opaque if the player leaves. Otherwise it must
        // be fading or gone, and the null check covers the latter.
        EXPECT_EQ(scrim && scrim->ResolvedStyle().Opacity == 1, leaves);
        test.RunSeconds(0.5f);
        // It is removed in both cases, so it can't darken the screen that follows.
        EXPECT_FALSE(screens.Root()->Q("ForfeitScreen_scrim"));
    }
}

}  // namespace
}  // namespace ui
