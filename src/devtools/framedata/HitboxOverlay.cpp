/*
 * Draws the boxes of a training fight by projecting them from the world onto the panel. In each
 * tick, CaptureBoxes reads the hurtboxes and pending hits from the predicted frame. Hits that
 * connect arrive separately, through an event handler that stores a copy of their box with the
 * ticks in which to show it. Tick drops the expired copies, merges the rest with the captured
 * boxes and outlines them all.
 */
#include "devtools/framedata/HitboxOverlay.h"

#include "devtools/framedata/FrameDataSettings.h"
#include "devtools/framedata/FrameDataTracker.h"
#include "engine/graphics/Camera.h"
#include "fight/core/Frames.h"
#include "simulation/fight/combat/HitResolution.h"
#include "simulation/fight/fighters/FightingConstants.h"
#include "simulation/model/Events.h"
#include "simulation/model/HitComponents.h"
#include "simulation/model/MovementComponents.h"
#include "simulation/session/Runners.h"
#include "simulation/session/Session.h"
#include "toolkit/core/Panel.h"

namespace devtools {

using simulation::FP, simulation::FPVector2, simulation::Frame, simulation::Transform3D;

namespace {

using WorldBox = HitboxOverlay::WorldBox;

/// Returns the hurtboxes, followed by the hitboxes.
std::vector<WorldBox> CaptureBoxes(const Frame& f) {
    // Counts the hurtboxes, too: with both fighters present, 22 hitboxes fit.
    constexpr size_t most = 24;
    std::vector<WorldBox> boxes;
    const FrameDataTracker& tracker = FrameDataTracker::Instance();
    for (const SideState* const side : {&tracker.Left(), &tracker.Right()}) {
        const auto* const transform = f.TryGet<Transform3D>(side->Entity);
        const auto* const collider = f.TryGet<simulation::ColliderComponent>(side->Entity);
        if (!side->Valid || !transform || !collider) continue;
        const auto& [x, y, z] = transform->Position;
        // The position is the middle of the box's lower edge, so the radius extends to both sides
        // and the height upwards.
        boxes.push_back(
            {{x - collider->Radius, y},
             {x + collider->Radius, y + simulation::FightingConstants::HackFighterHeight},
             z,
             true});
    }
    for (const auto [entity, hit] : f.Filter<simulation::HitEvent>()) {
        const auto* const source = f.TryGet<Transform3D>(hit.AttackSource);
        if (boxes.size() == most) break;
        // Hitboxes are flat and have no depth of their own, so they take it from the attacker.
        // Without its transform, the hit is skipped.
        if (source) boxes.push_back({hit.HitBox.Min(), hit.HitBox.Max(), source->Position.Z});
    }
    return boxes;
}

}  // namespace

// The handler appends to _connected, which is declared before _hits and therefore exists by the
// time the handler is registered.
HitboxOverlay::HitboxOverlay()
    : ScheduledOverlayElement("hitbox-overlay"),
      _hits(simulation::Runners::Instance().OnEvent<simulation::EventHitResult>(
          [this](const simulation::EventHitResult& event, const simulation::Session& fight) {
              const simulation::HitResult& hit = event.Result;
              const Frame* const f = fight.PredictedFrame();
              if (!f || !hit.Has(simulation::HitResultFlags::Hit)) return;
              const auto* const source = f->TryGet<Transform3D>(hit.AttackSource);
              // Computes the box again from the attack, as the event's result is all that the
              // handler receives about the hit.
              const auto box = simulation::HitBoxSystem::HitBoxOf(*f, hit.AttackSource,
                                                                  hit.AttackType, hit.HitData);
              if (!source || !box) return;
              // A hit in tick 100 with a freeze of 6 shows from 100 to 106, both included. Without
              // a freeze it still shows in ticks 100 and 101, so that it can be noticed.
              const int freeze = hit.HitData.FreezeTime.ToInt();
              _connected.push_back({{box->Min(), box->Max(), source->Position.Z},
                                    f->Number(),
                                    f->Number() + std::max(1, freeze)});
          },
          simulation::FIGHT_RUNNER)) {}

HitboxOverlay::Content HitboxOverlay::Tick() {
    const auto* const fight = fight::LattixUtils::GetLattixGame();
    const Frame* const f = fight ? fight->PredictedFrame() : nullptr;
    const engine::Camera* const camera = engine::Camera::Main();
    Content content;
    // The null checks must come before CaptureBoxes and the projection, which dereference the
    // frame and the camera.
    if (!FrameDataDebugSettings::Hitboxes || !FrameDataTracker::Instance().IsActive() || !f ||
        !camera) {
        return content;
    }
    std::vector<WorldBox> boxes = CaptureBoxes(*f);
    std::erase_if(_connected, [now = f->Number()](const Connected& hit) {
        return now < hit.From || now > hit.Until;  // a new fight restarts the count
    });
    // Added after the capture, so the limit on captured boxes can't crowd them out.
    for (const Connected& hit : _connected) boxes.push_back(hit.Box);
    for (const WorldBox& box : boxes) {
        // Most hitboxes have hardly any height, and would be hard to see.
        constexpr float leastHeight = 0.12f;
        const float left = box.Min.X.ToFloat(), right = box.Max.X.ToFloat();
        const float middle = (box.Min.Y + box.Max.Y).ToFloat() / 2;
        // Grows a thin box evenly around its middle: one from 1.00 to 1.02 is drawn from 0.95 to
        // 1.07. Taller boxes keep their size.
        const float half = std::max((box.Max.Y - box.Min.Y).ToFloat(), leastHeight) / 2;
        // Projects a corner from the world to the viewport, then to the panel, then to this
        // element. The box's depth matters, as it affects where a perspective camera sees the
        // corner.
        const auto seen = [&](float x, float y) {
            const engine::Vector3 at = camera->WorldToViewport({x, y, box.Z.ToFloat()});
            return PanelToLocal(GetPanel()->ViewportToPanel({at.x, at.y}));
        };
        Shape& shape = content.Shapes.emplace_back(
            box.IsHurtbox ? Shape{.Fill = {0.2f, 1, 0.3f, 0.12f}, .Stroke = {0.25f, 1, 0.35f, 0.7f}}
                          : Shape{.Fill = {1, 0.2f, 0.15f, 0.25f},
                                  .Stroke = {1, 0.25f, 0.2f, 0.9f},
                                  .StrokeWidth = 1.5f});
        // The corners go around the box, so that the outline doesn't cross itself. They are
        // projected one by one because the result needn't be an upright rectangle.
        AddOutline(shape.Path, {seen(left, middle - half), seen(right, middle - half),
                                seen(right, middle + half), seen(left, middle + half)});
    }
    return content;
}

}  // namespace devtools
