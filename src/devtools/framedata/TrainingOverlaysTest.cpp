/*
 * Checks the training overlays by what their panel would draw, in fights that run without output.
 * A test creates a TrainingFight, steps it frame by frame and looks for drawn entries whose
 * element lies inside the overlay in question. AI fighters decide when hits and moves happen, so
 * the tests wait for conditions instead of fixed frames. Preferences outlive a fight, so tests
 * that change them delete the keys again when they end.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/ScopeGuard.h"
#include "base/testing/Waiting.h"
#include "devtools/debuglayer/TrainingModeLayer.h"
#include "devtools/framedata/FrameDataSettings.h"
#include "devtools/framedata/FrameDataTracker.h"
#include "engine/core/World.h"
#include "engine/graphics/Renderer.h"
#include "fight/session/FightTesting.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "render/characters/MxCharacterEffects.h"
#include "simulation/fight/commands/FightCommands.h"
#include "simulation/model/Events.h"
#include "simulation/session/Runners.h"
#include "toolkit/core/Renderer.h"
#include "ui/Elements.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/UserInterface.h"

namespace devtools {
namespace {

/// A training fight between AI fighters, with a finger on the screen.
struct TrainingFight : fight::FightScreen {
    // The members below are initialized before this body runs, so the layer already exists when
    // the fight begins.
    TrainingFight() : FightScreen({.Output = Outputs::None}) {
        AddCamera().Tag = "MainCamera";
        IsTraining = true;
        Begin();
        Application.World().Input.Push(
            engine::Finger{.Position = {900, 300}, .Phase = engine::TouchPhase::Began});
    }

    // The order of these three members matters: the layer is created after the interface has
    // registered its elements, and the panel is looked up in the layer.
    const ui::UserInterface Interface{Application, {ui::RegisterElements}};
    TrainingModeLayer& Layer = TrainingModeLayer::Create();
    toolkit::Panel& Panel = Layer.SceneNode().GetComponent<ui::UIDocument>()->Panel();
};

TEST(TrainingOverlays, RepaintOnlyOnceAfterTheyAreSwitchedOff) {
    TrainingFight fight;
    // An overlay draws through its children, so an entry counts if its element is anywhere inside
    // the overlay.
    const auto isSeen = [&](const char* overlay) {
        const toolkit::Element& element = *fight.Panel.Root().Q(overlay);
        return std::ranges::any_of(fight.Panel.Drawn().Entries, [&](const auto& entry) {
            return element.Contains(*entry.Element);
        });
    };
    constexpr const char* overlays[] = {"input-debug-overlay", "hitbox-overlay",
                                        "frame-meter-overlay"};
    // Without this wait, the check for an empty picture could pass although nothing had ever been
    // shown.
    base::RunFramesUntil([&] { return std::ranges::all_of(overlays, isSeen); },
                         [&] { fight.Step(); });

    const engine::BoolPref* const switches[] = {
        &FrameDataDebugSettings::Hitboxes, &FrameDataDebugSettings::FrameMeter,
        &InputDebugSettings::Regions, &InputDebugSettings::TouchMarkers};
    // Created before the values change, so that they are reset even if the test ends early.
    const base::ScopeGuard restore([&] {
        for (const auto* const each : switches) engine::Preferences::DeleteKey(each->Id());
    });
    for (const auto* const each : switches) each->SetValue(false);
    fight.Step();
    EXPECT_TRUE(fight.Panel.PictureChanged());
    EXPECT_TRUE(fight.Panel.Drawn().Entries.empty());
    // Takes up the one change that is allowed, the removal of the overlays. A change reported in
    // the 60 ticks after it would be a needless repaint.
    fight.Panel.Paint();
    for (int tick = 0; tick < 60; ++tick) {
        fight.Step();
        EXPECT_FALSE(fight.Panel.PictureChanged());
    }
}

TEST(HitboxOverlay, ShowsAHitUntilItsHitFreezeEnds) {
    TrainingFight fight;
    int freeze = 0;  // ticks
    const auto hits = simulation::Runners::Instance().OnEvent<simulation::EventHitResult>(
        [&](const simulation::EventHitResult& event, const auto&) {
            const simulation::HitResult& hit = event.Result;
            // Results without the Hit flag leave the value alone, and a hit with a freeze of 0
            // keeps the wait below running.
            if (hit.Has(simulation::HitResultFlags::Hit)) freeze = hit.HitData.FreezeTime.ToInt();
        });
    base::RunFramesUntil([&] { return freeze > 0; }, [&] { fight.Step(); });
    const toolkit::Element& overlay = *fight.Panel.Root().Q("hitbox-overlay");
    const auto boxes = [&] {
        return std::ranges::count_if(fight.Panel.Drawn().Entries, [&](const auto& entry) {
            return overlay.Contains(*entry.Element);
        });
    };
    // The number of entries expected while no hit is shown; a hit must add to it.
    constexpr int fighters = 2;
    fight.Step();
    EXPECT_GT(boxes(), fighters);
    // A freeze of 8 ticks gives 9 steps here, in addition to the one before the first check.
    for (int tick = 0; tick <= freeze; ++tick) fight.Step();
    EXPECT_EQ(boxes(), fighters);
}

TEST(DrawJointsGizmo, DrawsTheFightersThatItsMethodSelects) {
    TrainingFight fight;
    const toolkit::Element& gizmo = *fight.Panel.Root().Q("joints-gizmo");
    const base::ScopeGuard restore(
        [] { engine::Preferences::DeleteKey(JointsGizmoSettings::Method.Id()); });
    // The selected style adds three axes.
    const std::pair<const char*, int> cases[] = {
        {"DrawAlways", 6}, {"DrawNotSelected", 2}, {"DrawOnSelected", 4}, {"DrawNever", 0}};
    for (const auto& [method, shapes] : cases) {
        JointsGizmoSettings::Method.SetValue(method);
        const auto isDrawn = [&] {
            return shapes == std::ranges::count_if(
                                 fight.Panel.Drawn().Entries,
                                 [&](const auto& entry) { return gizmo.Contains(*entry.Element); });
        };
        // This wait is the test's only check: the method passes once the expected count appears.
        base::RunFramesUntil(isDrawn, [&] { fight.Step(); });
    }
}

TEST(FighterPhaseTintController, TintsOnlyTheActiveFighter) {
    TrainingFight fight;
    const SideState& side = FrameDataTracker::Instance().Left();
    // A set, so that a fighter who glows repeatedly counts once and a size of 2 means two
    // different fighters.
    std::set<simulation::EntityRef> glowing;
    int tick = 0;
    const auto step = [&] {
        // Tags in at steps 0, 60, 120 and so on, to bring a second fighter into play. The counter
        // lives outside the lambda and runs on through both waits.
        if (tick++ % 60 == 0) fight.Game->SendCommand(std::make_shared<simulation::CommandTagIn>());
        fight.Step();
        const auto* const fighter = fight::GameBehaviour::GetFighter(side.Entity);
        if (!fighter) return;
        const auto layer = render::MxRenderingLayerMask::GetType(
            *fighter->SceneNode().GetComponentInChildren<engine::Renderer>(true));
        bool glows = false;
        for (const auto* const each :
             fight.Layer.SceneNode().GetComponents<render::MxCharacterEffectComponent>()) {
            // An effect counts only if it is visible and aimed at this fighter's rendering layer,
            // so a tint on someone else doesn't pass for this one.
            glows |= each->effects.front()->weight > 0 &&
                     render::MxRenderingLayerMask::ToMask(each->RenderingLayerIndex) == layer;
        }
        // Checked in every step with a fighter, so a tint that starts early or stays too long
        // fails as well.
        EXPECT_EQ(glows, side.MoveActive);
        if (glows) glowing.insert(side.Entity);
    };
    // One wait for each fighter, because a single one takes too long on a busy machine.
    for (const size_t count : {1, 2}) {
        base::RunFramesUntil([&] { return glowing.size() == count; }, step);
    }
}

}  // namespace
}  // namespace devtools
