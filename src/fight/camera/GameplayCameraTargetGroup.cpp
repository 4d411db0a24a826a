/*
 * Picks one fighter per team for the camera to follow and computes the box that frames them.
 * `Update` first ages the launch state, then refreshes both targets, and last builds the box from
 * those that exist. A hit event from the fight's runner sets the launch state, and while it lasts,
 * the box follows a defender's height instead of the caller's method. Targets and box persist
 * between updates.
 */
#include "fight/camera/GameplayCameraTargetGroup.h"

#include "fight/camera/HitResultExtensions.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualTeam.h"
#include "simulation/session/Runners.h"

namespace fight {

using engine::Bounds, engine::Vector3;

namespace {

const VisualFighter* FocusOf(const VisualTeam* team) {
    if (!team) return nullptr;
    const VisualFighter *const main = team->GetMainEntity(), *const bench =
                                                                 team->GetBenchedEntity();
    if (!main || !bench) return main;
    if (!team->IsSynergySurgeActive() && !main->IsTaggingInOffensively() &&
        !bench->IsTaggingInOffensively()) {
        return main;
    }
    // For the right team, being in front means having the smaller x. With main at 2 and the
    // partner at 3.5, `ahead` is -1.5 and main is chosen. At equal x the partner wins, as both
    // tests are strict.
    const float ahead = main->SceneNode().Position().x - bench->SceneNode().Position().x;
    return (main->Side() == PlayerSide::Right ? ahead < 0 : ahead > 0) ? main : bench;
}

void Follow(const VisualFighter* fighter, std::optional<GameplayCameraTarget>& target) {
    if (!fighter) return target.reset();
    // Keep the last position of a fighter who can't be shown now.
    if (target && !fighter->IsValidCameraTarget()) return;
    const engine::Vector2 size = fighter->Size();
    target = {.Position = fighter->GetPositionForCamera() + Vector3{0, size.y / 2, 0},
              .Size = size,
              .IsAttacking = fighter->IsAttacking(),
              .IsDefending = fighter->IsDefending()};
}

}  // namespace

Bounds FrameTargets(std::span<const GameplayCameraTarget> targets, VerticalTargetMethod method) {
    if (targets.empty()) return {};
    Bounds box;
    float height = 0;
    for (const GameplayCameraTarget& target : targets) {
        const Bounds body{target.Position, {target.Size.x / 2, target.Size.y / 2, 0}};
        &target == &targets.front() ? void(box = body) : box.Encapsulate(body);
        height = std::max(height, target.Size.y);
    }
    // Sideways the box stays the union of the bodies, but vertically it gets the mean of their
    // centers and the height of the tallest body.
    box.center.y = 0;
    for (const auto& target : targets) box.center.y += target.Position.y / targets.size();
    box.extents.y = height / 2;
    if (method == VerticalTargetMethod::AverageY) return box;

    const float middle = box.center.y;
    bool isFound = false;
    for (const GameplayCameraTarget& target : targets) {
        if ((method == VerticalTargetMethod::AttackerY && !target.IsAttacking) ||
            (method == VerticalTargetMethod::DefenderY && !target.IsDefending)) {
            continue;
        }
        isFound = true;
        // `low` and `high` are the centers at which the box's edge meets this fighter's feet or
        // head. For centers 1 and 3.8 with heights 2 and 1.6, `height` is 2 and the average 2.4.
        // `MinY` then gives 1 and `MaxY` 3.6.
        const float low = target.Position.y - target.Size.y / 2 + height / 2;
        const float high = target.Position.y + target.Size.y / 2 - height / 2;
        if (method == VerticalTargetMethod::MinY) {
            box.center.y = std::min(box.center.y, low);
        } else if (method == VerticalTargetMethod::MaxY) {
            box.center.y = std::max(box.center.y, high);
        } else if (low < middle) {
            // For `AttackerY` and `DefenderY`, the box shifts only if this fighter reaches past
            // its lower or upper edge.
            box.center.y = low;
        } else if (high > middle) {
            box.center.y = high;
        }
    }
    // `MinY` skips no target and the list isn't empty here, so the recursion ends after one step.
    return isFound ? box : FrameTargets(targets, VerticalTargetMethod::MinY);
}

GameplayCameraTargetGroup::GameplayCameraTargetGroup()
    : _hits(simulation::Runners::Instance().OnEvent<simulation::EventHitResult>(
          [this](const simulation::EventHitResult& event, const auto&) {
              const simulation::HitResult& hit = event.Result;
              // The first launch holds until `UpdateAerial` clears it. Further launchers neither
              // change the team nor restart the time.
              if (_launchedTeam || !HitResultExtensions::IsAerialLauncher(hit) ||
                  !HitResultExtensions::IsSuccessfulHit(hit)) {
                  return;
              }
              _launchedTeam = hit.DefenderTeam;
              _launchedFor = 0;
          },
          simulation::FIGHT_RUNNER)) {}

void GameplayCameraTargetGroup::UpdateAerial(float delta) {
    constexpr float untilTheHitShows = 0.1f;
    if (!_launchedTeam) return;
    _launchedFor += delta;
    const VisualFighter* const launched = GameBehaviour::GetMainFighterForTeam(_launchedTeam);
    const bool isReacting = launched && launched->IsHitReacting();
    // The reaction may start later than the hit event, so its absence counts only after the grace
    // period. A missing fighter counts as not reacting.
    if (!isReacting && _launchedFor > untilTheHitShows) _launchedTeam = {};
}

void GameplayCameraTargetGroup::Update(VerticalTargetMethod defaultMethod, float delta) {
    UpdateAerial(delta);
    Follow(FocusOf(GameBehaviour::GetLeftTeam()), _left);
    Follow(FocusOf(GameBehaviour::GetRightTeam()), _right);
    std::array<GameplayCameraTarget, 2> targets;
    size_t count = 0;
    for (const auto* target : {Left(), Right()}) {
        if (target) targets[count++] = *target;
    }
    // Without targets the last box stays, which callers can tell by `IsEmpty`.
    if (count == 0) return;
    _boundingBox = FrameTargets({targets.data(), count},
                                _launchedTeam ? VerticalTargetMethod::DefenderY : defaultMethod);
}

}  // namespace fight
