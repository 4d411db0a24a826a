/*
 * Turns the values that callers set into colors, rates, scales and tweens of the stage, and moves
 * what has to move by itself. Most setters go through small helpers that skip null references, so
 * a stage may lack parts. The cubes' state is shared: setters and the stop sequence write it, and
 * the frame update reads it to spin them. The late update then places the wall before the camera
 * and derives the rocks' force from the wall's growth.
 */
#include "ui/frontstage/SummonBackgroundAnimator.h"

#include <limits>

#include "engine/core/World.h"
#include "ui/frontstage/BackgroundAnimator.h"

namespace ui {

using engine::Clamp01, engine::Color, engine::Lerp, engine::Material, engine::ParticleSystem,
    engine::Ref, engine::SpriteRenderer, engine::Vector2, engine::Vector3;

namespace {

SummonBackgroundAnimator* instance = nullptr;

constexpr Rarity Common{1}, Rare{3}, Legendary{5};
constexpr float WallDistance = 90;

// The coverage by a rarity's color for the fractions 0 and 1.
constexpr Vector2 BgRange{-1.5f, 0.63f}, RunesRange{-2.4f, 2.41f}, FaceRange{-1, 0.75f};

const engine::PropertyId Coverage = engine::ToPropertyId("_Gacha_Summon_Rarity_Coverage"),
                         CoverageColor = engine::ToPropertyId("_Gacha_Summon_Rarity_Color"),
                         RimOcclusion = engine::ToPropertyId("_RimOcclusionScale");

// A rarity other than `Rare` and `Legendary` gets the color of `Common`.
Color ColorOf(Rarity rarity) {
    return rarity == Rare        ? Color{0.2118f, 0.3765f, 2.2471f, 1}
           : rarity == Legendary ? Color{1.8725f, 0.65f, 0.05f, 1}
                                 : Color{1.2549f, 0.4549f, 1.4980f, 1};
}

// Maps the share to the material's own range: 0.5 of the background gives -0.435, halfway between
// -1.5 and 0.63.
void SetShare(const Ref<Material>& material, Vector2 range, float share) {
    if (material) material->Properties.SetFloat(Coverage, Lerp(range.x, range.y, Clamp01(share)));
}

// The inverse of `SetShare`. The material is the only place where the share is stored, so without
// one the result is 0.
float ShareOf(const Ref<Material>& material, Vector2 range) {
    if (!material) return 0;
    return Clamp01((material->Properties.GetFloat(Coverage) - range.x) / (range.y - range.x));
}

// An almost invisible sprite is disabled, so it isn't drawn at all. The alpha isn't clamped here;
// callers do that where they need it.
void SetAlpha(const Ref<SpriteRenderer>& shown, float alpha) {
    if (!shown) return;
    shown->Color.a = alpha;
    shown->SetEnabled(alpha > 0.001f);
}

// Keeps the alpha, so that a new color doesn't reveal a hidden sprite.
void Tint(const Ref<SpriteRenderer>& shown, Color color) {
    if (shown) shown->Color = {color.r, color.g, color.b, shown->Color.a};
}

void SetScale(const Ref<SpriteRenderer>& shown, float scale) {
    if (shown) shown->SceneNode().SetLocalScale(Vector3::One * scale);
}

void SetRate(const Ref<ParticleSystem>& particles, float rate) {
    if (!particles) return;
    particles->Rate = rate;
    // Plays only if stopped, so that frequent changes of the rate don't restart a running effect.
    if (rate <= 0) {
        particles->Stop();
    } else if (!particles->IsPlaying()) {
        particles->Play();
    }
}

}  // namespace

SummonBackgroundAnimator* SummonBackgroundAnimator::Instance() { return instance; }

void SummonBackgroundAnimator::OnCreate() {
    if (instance) return engine::Destroy(SceneNode());
    instance = this;
    const auto* const background = BackgroundAnimator::Instance();
    // If there is no `BackgroundAnimator` yet, the camera stays null and `LateUpdate` uses the
    // main camera.
    if (!TargetCamera && background) TargetCamera = background->TargetCamera;
    SetIntensity(0);
    SetChestGlow(false);
    SetChestFlashAlpha(0);
    StopParticles();
    ClearGachaRates();
    ResetAllCubeRimOcclusion();
}

void SummonBackgroundAnimator::OnDestroy() {
    // A duplicate was never registered and has started no tweens.
    if (instance != this) return;
    instance = nullptr;
    // The stop sequences hold references to `_states` and must not run after this object is gone.
    if (_shockwave) _shockwave->Kill();
    for (const CubeState& cube : _states) {
        if (cube.Stop) cube.Stop->Kill();
    }
}

void SummonBackgroundAnimator::EnableCamera(bool enabled) {
    if (TargetCamera) TargetCamera->SetEnabled(enabled);
}

void SummonBackgroundAnimator::StopParticles() {
    ShowShockwave(false);
    ShowLightningFX(std::nullopt);
    ClearAllBeams();
    SetAlpha(ChestBeams, 0);
}

// The cubes.

void SummonBackgroundAnimator::SetCubeType(const std::string& single, const std::string& multi) {
    for (const bool isSingle : {true, false}) {
        const bool isRare = (isSingle ? single : multi) != "icon_summon_standard";
        // `!isSingle` is 0 for the single cube and 1 for the multi cube, which is the order of
        // `_states`. Methods with a `useMulti` parameter use that as the index directly.
        _states[!isSingle].IsRare = isRare;
        const SummonCube& cube = CubeOf(isSingle);
        if (cube.Shown) {
            cube.Shown->SharedMaterials = {isRare ? CubeMaterialRare : CubeMaterialCommon};
        }
        const Color color = ColorOf(isRare ? Rare : Common);
        Tint(cube.Beams, color);
        if (cube.Electricity) cube.Electricity->ColorOverLife.Colors = {{color, 0}};
        // The chest's beams follow the single cube alone. They become visible here, and start at
        // half size below.
        if (!isSingle) continue;
        Tint(ChestBeams, color);
        SetAlpha(ChestBeams, 1);
    }
    UpdateChestBeamsScale(0);
}

void SummonBackgroundAnimator::SetMultiCubeActive(bool active) {
    if (CubeMulti.Shown) CubeMulti.Shown->SceneNode().SetActive(active);
    if (CubeMulti.Particles) CubeMulti.Particles->SceneNode().SetActive(active);
}

// Leaves the cubes' rotation and drag multiplier as they are, so a drag has to be ended through
// `SetCubeDragSpin`.
void SummonBackgroundAnimator::ResetCubes() {
    _isSpinning = true;
    for (CubeState& cube : _states) {
        // A sequence still running would go on writing the whirl and the rotation. Emptying `Stop`
        // also lets `AnimateCubeStop` work again.
        if (const auto stop = std::exchange(cube.Stop, nullptr)) stop->Kill();
        cube.Whirl = 1;
    }
    ResetCubeScale();
    ClearAllBeams();
    ResetAllCubeRimOcclusion();
}

void SummonBackgroundAnimator::SetCubeDragSpin(bool isDragging, bool useMulti, float intensity) {
    // A dragged cube spins 8 times as fast at intensity 0, 22 times at 0.5 and 36 times at 1. The
    // intensity isn't clamped.
    _states[useMulti].DragMultiplier = isDragging ? 8 + 28 * intensity : 1;
}

// Works in two phases: the whirl factor rises to 3 while `Update` still spins the cube, then a
// second tween turns the cube from where it stopped to its upright rotation.
void SummonBackgroundAnimator::AnimateCubeStop(bool useMulti) {
    CubeState& state = _states[useMulti];
    const auto& shown = CubeOf(!useMulti).Shown;
    // `Stop` stays set after the sequence has ended, which is why later calls do nothing until
    // `ResetCubes`.
    if (state.Stop || !shown) return;
    const auto stop = engine::TweenSequence();
    stop->Append(engine::TweenTo<float>([&state] { return state.Whirl; },
                                        [&state](float whirl) { state.Whirl = whirl; }, 3, 0.4f));
    stop->AppendCallback([this, &state, shown] {
        // `Update` must stop before the next tween starts, or both would write the rotation. The
        // start rotation is taken only now because the cube has kept turning until this moment.
        _isSpinning = false;
        if (shown) state.StoppedAt = shown->SceneNode().LocalRotation();
    });
    auto turn = engine::TweenTo<float>(
        [] { return 0.f; },
        [&state, shown](float share) {
            if (!shown) return;
            shown->SceneNode().SetLocalRotation(Slerp(state.StoppedAt, {}, share));
        },
        1, 0.85f);
    // Starts slowly and ends fast: after half the time, only about 13% of the turn is done.
    turn->Ease = engine::Ease::InCirc;
    stop->Append(std::move(turn));
    state.Stop = stop;
}

void SummonBackgroundAnimator::UpdateCubeRimOcclusion(bool isSingle, float proximity) {
    const SummonCube& cube = CubeOf(isSingle);
    if (!cube.Shown) return;
    // Starts from the present block, so that its other properties survive.
    engine::PropertySet properties = cube.Shown->PropertyBlock();
    // Falls from 5 far away to -10 at the chest; halfway it is -2.5.
    properties.SetFloat(RimOcclusion, Lerp(5.f, -10.f, Clamp01(proximity)));
    cube.Shown->SetPropertyBlock(properties);
}

void SummonBackgroundAnimator::ResetAllCubeRimOcclusion() {
    for (const bool isSingle : {true, false}) UpdateCubeRimOcclusion(isSingle, 0);
}

// Each call moves the scale only one step towards its target, so it has to be called every frame.
// The target shrinks from 1 to 0.7 as the cube nears the chest.
void SummonBackgroundAnimator::UpdateCubeScale(bool isSingle, float proximity) {
    const SummonCube& cube = CubeOf(isSingle);
    if (!cube.Shown) return;
    engine::Node& node = cube.Shown->SceneNode();
    const float scale = engine::SmoothDamp(
        node.LocalScale().x, Lerp(1.f, 0.7f, Clamp01(proximity)), _states[!isSingle].ScaleVelocity,
        0.08f, std::numeric_limits<float>::infinity(), engine::Time().delta);
    node.SetLocalScale(Vector3::One * scale);
}

void SummonBackgroundAnimator::ResetCubeScale() {
    for (const bool isSingle : {true, false}) {
        // Otherwise the speed left from the last drag would carry over into the next one.
        _states[!isSingle].ScaleVelocity = 0;
        const SummonCube& cube = CubeOf(isSingle);
        if (cube.Shown) cube.Shown->SceneNode().SetLocalScale(Vector3::One);
    }
}

void SummonBackgroundAnimator::UpdateCubeBeams(bool isSingle, float proximity) {
    const float share = Clamp01(proximity);
    const SummonCube& cube = CubeOf(isSingle);
    // The beams appear abruptly at a proximity of 0.4, with alpha 0.4 and scale 1.1, and grow to
    // alpha 1 and scale 2.
    SetAlpha(cube.Beams, share >= 0.4f ? share : 0);
    SetScale(cube.Beams, Lerp(0.5f, 2.f, share));
}

void SummonBackgroundAnimator::ClearAllBeams() {
    for (const bool isSingle : {true, false}) UpdateCubeBeams(isSingle, 0);
}

// Sets both cubes each time, so that the electricity of the other one stops when the player
// changes cubes.
void SummonBackgroundAnimator::UpdateGachaRates(bool isSingle, float proximity) {
    for (const bool other : {true, false}) {
        SetRate(CubeOf(other).Electricity, other == isSingle ? 100 * Clamp01(proximity) : 0);
    }
}

void SummonBackgroundAnimator::ClearGachaRates() { UpdateGachaRates(true, 0); }

void SummonBackgroundAnimator::UpdateChestBeamsScale(float proximity) {
    SetScale(ChestBeams, Lerp(0.5f, 5.f, Clamp01(proximity)));
}

// The glow.

void SummonBackgroundAnimator::SetIntensity(float intensity) {
    // NaN is treated as 0 here and for the glow below, so that it can't reach the rates and
    // forces.
    const float share = std::isnan(intensity) ? 0 : Clamp01(intensity);
    // The core keeps emitting 5 particles per second even at intensity 0, while the spikes stop
    // entirely.
    SetRate(VortaneCorePS, 5 + 1995 * share);
    SetRate(VortaneSpikePS, 1000 * share);
    // Unlike the rates, the glow takes the intensity unclamped, so it can exceed 1.
    SetAlpha(VortaneCoreGlow, std::isnan(intensity) ? 0 : intensity);
    // Picks one of the four diagonals at random. The direction is drawn anew with each call, while
    // the strength follows the intensity.
    const auto anyhow = [](float speed) {
        const auto signed_ = [=] { return engine::Random::Range(0, 2) ? speed : -speed; };
        return Vector3{signed_(), signed_(), 0};
    };
    if (VortaneCorePS) VortaneCorePS->Force = anyhow(8 * share);
    if (VortaneSpikePS) VortaneSpikePS->Force = anyhow(12 * share);
}

void SummonBackgroundAnimator::SetRarityColor(Rarity rarity) {
    const Color color = ColorOf(rarity);
    for (const auto& material : {MaterialBg, MaterialRunes, MaterialFace}) {
        if (material) material->Properties.SetColor(CoverageColor, color);
    }
    // `SetCubeType` tints the chest's beams too, so the later of the two calls decides their
    // color.
    for (const auto& glow : {EyesGlow, ChestGlow, ChestGlowFlash, ChestBeams}) Tint(glow, color);
}

void SummonBackgroundAnimator::SetBgRarity01(float share) { SetShare(MaterialBg, BgRange, share); }

void SummonBackgroundAnimator::SetRunesRarity01(float share) {
    SetShare(MaterialRunes, RunesRange, share);
}

void SummonBackgroundAnimator::SetFaceRarity01(float share) {
    SetShare(MaterialFace, FaceRange, share);
    // The glow is 0 up to a share of 0.72, as negative values are clamped, then 0.5 at 0.86 and 1
    // at 1.
    SetEyesGlowAlpha((share - 0.72f) / (1 - 0.72f));
}

float SummonBackgroundAnimator::GetRunesRarity01() const {
    return ShareOf(MaterialRunes, RunesRange);
}

float SummonBackgroundAnimator::GetFaceRarity01() const { return ShareOf(MaterialFace, FaceRange); }

void SummonBackgroundAnimator::SetEyesGlowAlpha(float alpha) { SetAlpha(EyesGlow, Clamp01(alpha)); }

void SummonBackgroundAnimator::SetChestGlow(bool shown) { SetAlpha(ChestGlow, shown ? 1 : 0); }

void SummonBackgroundAnimator::SetChestFlashAlpha(float alpha) {
    SetAlpha(ChestGlowFlash, Clamp01(alpha));
}

void SummonBackgroundAnimator::ShowShockwave(bool shown) {
    // Ends the previous wave first, so that a new call starts over and two tweens never drive the
    // same sprite.
    if (_shockwave) _shockwave->Kill();
    SetAlpha(ChestShockwave, 0);
    if (!shown) return;
    _shockwave = engine::TweenTo<float>([] { return 0.f; },
                                        [wave = ChestShockwave](float share) {
                                            // The wave grows from 0.3 to 5.3 while it fades out;
                                            // at the end `SetAlpha` disables it.
                                            SetScale(wave, 0.3f + 5 * share);
                                            SetAlpha(wave, 1 - share);
                                        },
                                        1, 0.7f);
}

void SummonBackgroundAnimator::ShowLightningFX(std::optional<Rarity> rarity) {
    for (const auto& [lightning, its] : {std::pair(CommonLightning, Common),
                                         {RareLightning, Rare},
                                         {LegendaryLightning, Legendary}}) {
        // An empty optional equals no rarity, so all three go off. The same happens for a rarity
        // other than these three.
        if (lightning) lightning->SetActive(rarity == its);
    }
}

// Each frame.

void SummonBackgroundAnimator::Update() {
    // One flag serves both cubes, so stopping one stops the other.
    if (!_isSpinning) return;
    for (const bool isSingle : {true, false}) {
        const SummonCube& cube = CubeOf(isSingle);
        if (!cube.Shown) continue;
        const CubeState& state = _states[!isSingle];
        // Drag and whirl multiply: at 100 degrees per second, a drag factor of 8 and a whirl of 3
        // turn the cube by 48 degrees in 0.02 s.
        const float seconds = engine::Time().delta * state.DragMultiplier * state.Whirl;
        engine::Node& node = cube.Shown->SceneNode();
        // The new turn is on the right, so it is about the cube's own axes.
        node.SetLocalRotation(node.LocalRotation() *
                              engine::Quaternion::Euler(cube.SpinSpeed * seconds));
    }
}

void SummonBackgroundAnimator::LateUpdate() {
    const engine::Camera* const camera = TargetCamera ? TargetCamera.Get() : engine::Camera::Main();
    if (!camera || !VortaneTransform) return;
    _shakeTime += engine::Time().delta * 25;
    // At intensity 1 the wall shifts by about 0.2 units at most. A negative intensity counts as
    // none.
    const float shake = ShakeIntensity > 0 ? ShakeIntensity * 0.2f : 0;
    const engine::Node& view = camera->SceneNode();
    // The noise is about 0 to 1, which is mapped to -1 to 1. The two axes read it along different
    // lines, so they don't move in step.
    VortaneTransform->SetPosition(
        view.Position() + view.Forward() * WallDistance +
        Vector3{shake * (2 * engine::PerlinNoise(_shakeTime, 0) - 1),
                VortaneYOffset + shake * (2 * engine::PerlinNoise(0, _shakeTime) - 1), 0});
    BlowRocks();
}

// The rocks fly while the wall grows.
void SummonBackgroundAnimator::BlowRocks() {
    // The wall isn't checked for null here, so this may only be called after the check in
    // `LateUpdate`.
    const float scale = VortaneTransform->LocalScale().x;
    // In the first frame there is no earlier scale, so the growth is 0 and the rocks stay calm.
    const float last = _wallScale.value_or(scale);
    _wallScale = scale;
    if (!RockParticles) return;
    // The lower bound avoids a division by zero when no time has passed.
    const float rate = (scale - last) / std::max(engine::Time().delta, 0.0001f);
    // Growing from 1 to 1.05 in 0.02 s is a rate of 2.5 and gives a force of 50. A shrinking wall
    // reverses the force, and tiny changes count as none.
    RockParticles->Force.z = std::abs(rate) < 0.0005f ? 0 : std::clamp(rate * 20, -120.f, 120.f);
}

}  // namespace ui
