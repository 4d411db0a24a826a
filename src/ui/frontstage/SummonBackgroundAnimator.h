#pragma once

#include <optional>
#include <string>

#include "engine/core/Node.h"
#include "engine/core/Tween.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/particles/ParticleSystem.h"

namespace ui {

enum class Rarity : int32_t;

/// One of the cubes that the player drags to the chest.
struct SummonCube {
    engine::Ref<engine::MeshRenderer> Shown;
    engine::Ref<engine::ParticleSystem> Particles, Electricity;
    engine::Ref<engine::SpriteRenderer> Beams;
    engine::Vector3 SpinSpeed;  ///< in degrees per second
    FIELDS(SummonCube, Shown, Particles, Electricity, Beams, SpinSpeed)
};

/// The stage on which heroes are summoned: a stone face in a ring of runes in front of a distant
/// wall, a chest, and the cubes that are dragged to it. It contains no logic: the summon screen
/// decides what is shown, mostly by fractions from 0 to 1. Main thread.
class SummonBackgroundAnimator final : public engine::Component {
public:
    /// Null while the stage isn't loaded.
    static SummonBackgroundAnimator* Instance();

    engine::Ref<engine::Camera> TargetCamera;  ///< if null, the camera of the `BackgroundAnimator`
    /// The wall, which is kept in front of the camera. Its second layer is moved by the screen.
    engine::Ref<engine::Node> VortaneTransform, VortaneLayer2;
    engine::Ref<engine::SpriteRenderer> VortaneCoreGlow;
    engine::Ref<engine::ParticleSystem> VortaneCorePS, VortaneSpikePS, RockParticles;
    SummonCube CubeSingle, CubeMulti;
    engine::Ref<engine::Material> CubeMaterialCommon, CubeMaterialRare;
    /// The materials over which the color of a rarity spreads.
    engine::Ref<engine::Material> MaterialBg, MaterialRunes, MaterialFace;
    engine::Ref<engine::SpriteRenderer> ChestBeams, ChestGlow, ChestGlowFlash, ChestShockwave,
        EyesGlow;
    engine::Ref<engine::Node> CommonLightning, RareLightning, LegendaryLightning;
    OBJECT_FIELDS(SummonBackgroundAnimator, Component, TargetCamera, VortaneTransform,
                  VortaneLayer2, VortaneCoreGlow, VortaneCorePS, VortaneSpikePS, RockParticles,
                  CubeSingle, CubeMulti, CubeMaterialCommon, CubeMaterialRare, MaterialBg,
                  MaterialRunes, MaterialFace, ChestBeams, ChestGlow, ChestGlowFlash,
                  ChestShockwave, EyesGlow, CommonLightning, RareLightning, LegendaryLightning)

    float VortaneYOffset = 0, ShakeIntensity = 0;  ///< of the wall

    void EnableCamera(bool enabled);
    /// Hides the shockwave, the lightning and the beams.
    void StopParticles();

    // The cubes. A cube's type is the icon of what it summons.
    void SetCubeType(const std::string& single, const std::string& multi);
    void SetMultiCubeActive(bool active);
    void ResetCubes();
    void EnableCubeSpin(bool enabled) { _isSpinning = enabled; }
    void SetCubeDragSpin(bool isDragging, bool useMulti, float intensity = 0);
    /// Makes the cube whirl once more and come to rest upright; the other cube stops as well. Calls
    /// after the first have no effect until `ResetCubes`.
    void AnimateCubeStop(bool useMulti);
    // `proximity` tells how near the cube is to the chest.
    void UpdateCubeRimOcclusion(bool isSingle, float proximity);
    void UpdateCubeScale(bool isSingle, float proximity);
    void UpdateCubeBeams(bool isSingle, float proximity);
    void UpdateGachaRates(bool isSingle, float proximity);
    void UpdateChestBeamsScale(float proximity);
    void ResetAllCubeRimOcclusion();
    void ResetCubeScale();
    void ClearAllBeams();
    void ClearGachaRates();

    /// Sets how strongly the wall glows.
    void SetIntensity(float intensity);
    void SetRarityColor(Rarity rarity);
    void SetBgRarity01(float share);
    void SetRunesRarity01(float share);
    /// The eyes start to glow once most of the face does.
    void SetFaceRarity01(float share);
    float GetRunesRarity01() const;
    float GetFaceRarity01() const;

    void SetEyesGlowAlpha(float alpha);
    void SetChestGlow(bool shown);
    void SetChestFlashAlpha(float alpha);
    void ShowShockwave(bool shown);
    /// `std::nullopt` turns the lightning off.
    void ShowLightningFX(std::optional<Rarity> rarity);

    void OnCreate() override;
    void OnDestroy() override;
    void Update() override;
    void LateUpdate() override;

private:
    struct CubeState {
        bool IsRare = false;
        float DragMultiplier = 1, ScaleVelocity = 0;
        float Whirl = 1;
        engine::Quaternion StoppedAt;
        engine::TweenPtr Stop;
    };

    SummonCube& CubeOf(bool isSingle) { return isSingle ? CubeSingle : CubeMulti; }
    void BlowRocks();

    CubeState _states[2];  // the single cube, then the multi cube
    bool _isSpinning = true;
    float _shakeTime = 0;
    std::optional<float> _wallScale;  // in the last frame
    engine::TweenPtr _shockwave;
};

}  // namespace ui
