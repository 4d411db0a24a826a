/*
 * Keeps a draggable UI element and its cube on the 3D stage in step, and turns the element's
 * distance to the chest into light, rumble and sound. The UI element leads: moves animate its
 * transform, and each update calls Follow, which projects its centre into the stage and derives
 * the effects from Proximity. Proximity is relative to the distance stored by RecordRest, so that
 * has to be called while the element is at rest. The stage may be absent; the UI element then
 * still moves, but the stage effects are skipped.
 */
#include "screens/summon/GachaCube.h"

#include <algorithm>

#include "engine/audio/AudioEngine.h"
#include "engine/services/HapticsUtil.h"
#include "toolkit/core/Panel.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/tween/Animate.h"
#include "ui/frontstage/SummonBackgroundAnimator.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

namespace {

using engine::Ease;
using engine::HapticsUtil::Bump, engine::HapticsUtil::UpdateRumble;

/// Distance of the stage's cubes from the camera.
constexpr float StageDepth = 5;
/// At this distance from the chest the haptic bump for reaching it is played.
constexpr float NearEnough = 3;

constexpr const char* WallCharge = "event:/Sfx/_Gacha/Gacha_Wall_Charge_Loop";

std::string Sound(const std::string& what) { return "event:/Sfx/_Gacha/Gacha_Cube_" + what; }

// Eases a value from 0 to 1 at both ends: 0.25 becomes about 0.16, while 0.5 stays 0.5.
float SmoothStep(float t) { return t * t * (3 - 2 * t); }

}  // namespace

GachaCube::GachaCube(bool isSingle, toolkit::Element& draggable, toolkit::Element& panel,
                     toolkit::Element& chest, SummoningPricingData pricing)
    : IsSingle(isSingle),
      Pricing(std::move(pricing)),
      _draggable(draggable),
      _panel(panel),
      _chest(chest),
      _moving(draggable) {
    Dragger.SetTarget(&draggable);
}

void GachaCube::ShowPrice() {
    const std::string title = StringUtils::Format(
        "{0} X{1}", GachaLocalization::ID_SCREENS_SUMMONS_BASE_BUTTON, Pricing.NumPicks);
    // The outline is a separate element, so both need the same text or they would no longer match.
    WriteText(_panel, "summon-type-title", title);
    WriteText(_panel, "summon-type-title-outline", title);
    WriteText(_panel, "summon-currency-text", StringUtils::FormatNumber(Pricing.Pricing->Quantity));
    MustQ<TrovImage>(_panel, "summon-currency-icon").SetImageOrNone(Pricing.Pricing->Icon);
}

void GachaCube::ShowWhetherPaid(bool canPay) {
    toolkit::Element& price = MustQ(_panel, "summon-currency-text");
    // The two classes are set in opposition, so repeated calls never leave both on the text.
    price.EnableClass("white-price-color", canPay);
    price.EnableClass("red-price-color", !canPay);
}

// Measures from the element's centre to the nearest point of the chest's rectangle, and is 0
// inside it. For a chest spanning x 100 to 300 and y 100 to 200, a centre at (340, 230) is nearest
// to (300, 200), a distance of 50.
float GachaCube::DistanceToChest() const {
    const toolkit::Rect chest = _chest.WorldBound();
    const Vector2 center = Center();
    const Vector2 nearest{std::clamp(center.x, chest.x, chest.x + chest.width),
                          std::clamp(center.y, chest.y, chest.y + chest.height)};
    return (nearest - center).Length();
}

void GachaCube::RecordRest() { _farthest = DistanceToChest(); }

float GachaCube::Proximity() const {
    // With a rest distance of 400, a distance of 100 gives 0.75. Dragging farther away than the
    // rest position stays at 0, and a rest distance of 0 gives 0 instead of dividing by it.
    return _farthest > 0 ? std::clamp(1 - DistanceToChest() / _farthest, 0.f, 1.f) : 0;
}

engine::Node* GachaCube::StageCube() const {
    auto* const stage = SummonBackgroundAnimator::Instance();
    if (!stage) return nullptr;
    const auto& cube = IsSingle ? stage->CubeSingle : stage->CubeMulti;
    return cube.Particles ? &cube.Particles->SceneNode() : nullptr;
}

void GachaCube::Follow() { FollowTo(Center()); }

void GachaCube::FollowTo(Vector2 point) {
    auto* const stage = SummonBackgroundAnimator::Instance();
    engine::Node* const cube = StageCube();
    // StageCube returns null if there is no stage, so testing the cube first also guards the use
    // of `stage`.
    if (!cube || !stage->TargetCamera || !_draggable.GetPanel()) return;
    const toolkit::Rect panel = _draggable.GetPanel()->Root().WorldBound();
    // Panel coordinates grow downwards and viewport coordinates upwards, hence the flipped y. In a
    // panel of 1000 by 800, the point (250, 200) becomes (0.25, 0.75).
    cube->SetPosition(stage->TargetCamera->ViewportToWorld(
        {point.x / panel.width, 1 - point.y / panel.height, StageDepth}));

    // Taken from the element's own centre, not from `point`, so the effects follow where the
    // element really is.
    const float proximity = Proximity();
    stage->SetIntensity(proximity);
    stage->UpdateGachaRates(IsSingle, proximity);
    stage->UpdateCubeRimOcclusion(IsSingle, proximity);
    stage->UpdateCubeScale(IsSingle, proximity);
    stage->UpdateCubeBeams(IsSingle, proximity);
    stage->UpdateChestBeamsScale(proximity);
    UpdateRumble(proximity, 0.08f, 1, SmoothStep);
    const bool isOverChest = DistanceToChest() <= NearEnough;
    // Plays only on arrival, not on each update over the chest; leaving the chest arms it again.
    if (isOverChest && !_wasOverChest) Bump(0.95f, 0.04f, 0.28f, 0.12f);
    _wasOverChest = isOverChest;
}

void GachaCube::StopGlowing() {
    auto* const stage = SummonBackgroundAnimator::Instance();
    if (!stage) return;
    stage->ClearGachaRates();
    stage->ClearAllBeams();
    stage->SetCubeDragSpin(false, !IsSingle);
}

// The offset is relative to the element's place in the layout, so an empty offset means its
// resting place. `done` runs on completion.
void GachaCube::MoveTo(Vector2 offset, float seconds, Ease ease, std::function<void()> done) {
    const auto sequence = _moving.Begin();
    sequence->Insert(0, MarbolenTween::PosXY(_draggable, offset, seconds, ease));
    sequence->OnUpdate = [this] { Follow(); };
    sequence->OnComplete = std::move(done);
}

void GachaCube::SlideIn() {
    // SinkIntoChest shrinks the stage's cube to nothing, so its size has to be restored before it
    // is shown again.
    if (engine::Node* const cube = StageCube()) cube->SetLocalScale(engine::Vector3::One);
    const auto sequence = _moving.Begin();
    sequence->OnUpdate = [this] { Follow(); };
    const auto from = [&](float toolkit::Vector3::*axis, float distance) {
        sequence->Insert(0.65f,
                         MarbolenTween::Animate<float>(
                             _draggable, MarbolenTween::From(distance),
                             [axis](toolkit::Element& element, float value) {
                                 // The x and y tweens run side by side with different random
                                 // durations. Each reads the whole position and changes only its
                                 // own axis, as it would otherwise overwrite the other's progress.
                                 toolkit::Vector3 position = element.TransformPosition();
                                 position.*axis = value;
                                 element.SetTransformPosition(position);
                             },
                             0, {engine::Random::Range(1.45f, 2.15f), Ease::OutBack, 0, {}}));
    };
    const toolkit::Vector3 start{IsSingle ? -300.f : 300.f, 300, 0};
    from(&toolkit::Vector3::x, start.x);
    from(&toolkit::Vector3::y, start.y);
    _draggable.SetTransformPosition(start);
    Follow();  // places the stage's cube out of sight until the animation begins
}

void GachaCube::Park() {
    const float width = _draggable.WorldBound().width;
    // The centre without the current offset, which is where the element would be in the layout.
    // Subtracting it from the edge turns a panel position into an offset.
    const float rest = Center().x - _draggable.TransformPosition().x;
    const float edge = IsSingle ? 0 : _draggable.GetPanel()->Root().WorldBound().width;
    // The centre ends a full width beyond the edge: for a width of 100 in a panel 1000 wide, at
    // -100 for a single cube and at 1100 otherwise.
    MoveTo({edge - rest + (IsSingle ? -width : width), 50}, 0.25f, Ease::InQuad);
}

void GachaCube::Return(std::function<void()> done) {
    if (engine::Node* const cube = StageCube()) cube->SetLocalScale(engine::Vector3::One);
    MoveTo({}, 0.3f, Ease::OutBack, std::move(done));
}

void GachaCube::SinkIntoChest(std::function<void()> done) {
    const toolkit::Vector3 now = _draggable.TransformPosition();
    // A difference between two positions, so it is added to the present offset. With an offset of
    // 50, a centre at 300 and a chest centre at 500, the new offset is 250.
    const Vector2 by = _chest.WorldBound().Center() - Center();
    MoveTo({now.x + by.x, now.y + by.y}, 0.15f, Ease::InCirc, std::move(done));
    if (!StageCube()) return;
    auto shrink = engine::TweenTo<float>([] { return 1.f; },
                                         [this](float scale) {
                                             // Looked up again at each step rather than captured,
                                             // since the stage may go away while the tween runs.
                                             if (engine::Node* const cube = StageCube()) {
                                                 cube->SetLocalScale(engine::Vector3::One * scale);
                                             }
                                         },
                                         0, 0.15f);
    shrink->Ease = Ease::InQuad;
    // Joins the sequence that MoveTo has just begun, so MoveTo has to come first. Both last 0.15
    // seconds, so the cube vanishes as it arrives.
    _moving.Current()->Insert(0, std::move(shrink));
}

// PlayIdle and StopIdle both build the name from Pricing and IsSingle. Changing Pricing to another
// kind while the loop plays would make StopIdle name a different event, so stop the loop first.
std::string GachaCube::IdleLoop() const {
    const bool isGolden = Pricing.BrokerageEntry->ID() == "summon/premium/base";
    return Sound(isGolden ? "Golden" : "Purple") + (IsSingle ? "_X1_Loop" : "_X10_Loop");
}

void GachaCube::PlayIdle() const { engine::AudioEngine::PlayAudioEvent(IdleLoop()); }

void GachaCube::StopIdle() const { engine::AudioEngine::StopAudioEvent(IdleLoop()); }

void GachaCube::Play(const char* what) const { engine::AudioEngine::PlayAudioEvent(Sound(what)); }

void GachaCube::PlayDrag() const {
    Play("Grab");
    Play("Active_Loop");
    engine::AudioEngine::PlayAudioEvent(WallCharge);
    Play(IsSingle ? "Charge_x1_Loop" : "Charge_x10_Loop");
}

// Has to name the same loops that PlayDrag starts, or one would play on after the drag. The grab
// sound is left to finish.
void GachaCube::StopDrag() const {
    engine::AudioEngine::StopAudioEvent(Sound("Active_Loop"));
    engine::AudioEngine::StopAudioEvent(WallCharge);
    engine::AudioEngine::StopAudioEvent(Sound(IsSingle ? "Charge_x1_Loop" : "Charge_x10_Loop"));
}

}  // namespace ui
