/*
 * Sets up a controller with some of its cameras and effects and drives it through its public
 * calls. `drawing` lists the cameras in `Camera::All()`, so the checks see a camera appear when
 * its effect starts and go when it stops. The last part checks how the value of an ability meter
 * turns into the rate and size of its bubbles.
 */
#include "ui/core/utils/UIVFXController.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "ui/foundation/InterfaceTesting.h"

namespace ui {
namespace {

using engine::Camera, engine::Node, engine::ParticleSystem;

TEST(UIVFXController, RendersOnlyPlayingEffects) {
    TestInterface test;
    Node& node = Node::Create("Effects");
    // The fields are filled in while the node is inactive, so that they are set by the time the
    // controller becomes active.
    node.SetActive(false);
    const auto camera = [&](const char* name) {
        return &Node::Create(name, &node).AddComponent<Camera>();
    };
    const auto effect = [&](const char* name) {
        return &Node::Create(name, &node).AddComponent<ParticleSystem>();
    };
    auto& made = node.AddComponent<UIVFXController>();
    made.UIHeroContainer = Node::Create("Hero", &node);
    made.UIHeroCamera = camera("Hero camera");
    made.HeroCardArrowsCamera = camera("Arrows camera");
    made.HeroCardLevelUpArrows = effect("Arrows");
    made.EnergyMeterLeft = Node::Create("Left", &node);
    made.EnergyMeterLeftCamera =
        Node::Create("Left camera", made.EnergyMeterLeft.Get()).AddComponent<Camera>();
    made.VenomParticlesMainLeft = effect("Venom");
    made.VenomParticlesBubblesLeft = effect("Bubbles");
    node.SetActive(true);
    UIVFXController& effects = *UIVFXController::Instance();
    // A second controller must not take the place of the first as the instance.
    Node::Create("Another").AddComponent<UIVFXController>();
    EXPECT_EQ(UIVFXController::Instance(), &effects);

    const auto drawing = [] {
        std::string names;
        for (const Camera* const each : Camera::All()) names += each->Name() + ". ";
        return names;
    };
    EXPECT_EQ(drawing(), "");
    effects.PlayHeroCardLevelUpBarFX();
    effects.SetAbilityMeterEnabledLeft(true);
    EXPECT_EQ(drawing(), "Arrows camera. Left camera. ");
    EXPECT_TRUE(effects.HeroCardLevelUpArrows->IsPlaying());
    effects.StopHeroCardLevelUpBarFX();
    effects.SetAbilityMeterEnabledLeft(false);
    // `hero` keeps the first texture alive to the end, so the texture made after the clean-up
    // can't reuse its address and comparing the two pointers is meaningful.
    const auto hero = effects.GetUIHeroRenderTexture();
    EXPECT_EQ(hero->Size(), (toolkit::Vector2{1280, 720}));
    EXPECT_EQ(effects.GetUIHeroRenderTexture(), hero);
    EXPECT_EQ(drawing(), "Hero camera. ");
    effects.CleanUpHeroRenderTexture();
    EXPECT_EQ(drawing(), "");
    EXPECT_NE(effects.GetUIHeroRenderTexture(), hero);

    const ParticleSystem& bubbles = *effects.VenomParticlesBubblesLeft;
    // The rate is 0.4 times the value, so 50 gives 20 and 99 gives 39.6, but a full meter emits 80
    // instead of 40. The emitter's width is a tenth of the value.
    for (const auto& [value, rate] :
         {std::pair(50.f, 20.f), std::pair(99.f, 39.6f), std::pair(100.f, 80.f)}) {
        effects.SetAbilityMeterVenomLeft(value);
        EXPECT_FLOAT_EQ(bubbles.Rate, rate);
        EXPECT_FLOAT_EQ(bubbles.Emitter.Scale.x, value / 10);
        EXPECT_TRUE(bubbles.IsPlaying());
    }
    effects.SetAbilityMeterVenomLeft(0);
    EXPECT_FALSE(bubbles.IsPlaying());
}

}  // namespace
}  // namespace ui
