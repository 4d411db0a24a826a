/*
 * Checks the two calculations of the audio controller: the count of equal attacks in a row, read
 * back from the audio components of the nodes, and the rating of combos, which needs no world at
 * all.
 */
#include "fight/audio/AudioController.h"

#include <gtest/gtest.h>

#include "engine/audio/AudioManager.h"
#include "engine/core/World.h"

namespace fight {
namespace {

using simulation::AttackType::Light, simulation::AttackType::Medium;

TEST(AudioController, CountsConsecutiveAttacksOfTheSameType) {
    engine::AudioMixer mixer;
    engine::World world;
    engine::AudioManager audio(nullptr);
    engine::Node &fighter = engine::Node::Create("fighter"), &arrow = engine::Node::Create("arrow");
    auto& controller = fighter.AddComponent<AudioController>();
    // The last light attack starts at 0 again because the medium one has ended the run.
    const std::pair<simulation::AttackType, float> blows[] = {
        {Light, 0}, {Light, 1}, {Light, 2}, {Medium, 0}, {Light, 0}};
    for (const auto& [type, combo] : blows) {
        controller.NotifyHitMarker(type, &arrow);
        // The fighter and the arrow that hit must both receive the value.
        for (const engine::Node* const node : {&fighter, &arrow}) {
            EXPECT_EQ(node->GetComponent<engine::AudioComponent>()->Params.at("Combo"), combo);
        }
    }
}

TEST(AudioController, ClassifiesCombos) {
    using enum AudioController::ComboGlobalHitType;
    // Two medium attacks alone are Weak, but with a light one before them they are Regular,
    // because the total matters too.
    const std::pair<ComboProgressionData, AudioController::ComboGlobalHitType> combos[] = {
        {{3, 2}, Great},         {{4, 1}, Good}, {{5, 0}, Regular}, {{4, 0}, Decent},
        {{3, 0, true}, Regular}, {{0, 2}, Weak}, {{1, 2}, Regular}, {{}, Regular}};
    for (const auto& [combo, type] : combos) {
        EXPECT_EQ(AudioController::TypeOf(combo), type)
            << combo.LightAttacks << " light, " << combo.MediumAttacks << " medium";
    }
}

}  // namespace
}  // namespace fight
