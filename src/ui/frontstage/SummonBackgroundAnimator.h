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

/// One of the cubes that the player draws to the chest.
struct SummonCube {
    engine::Ref<engine::MeshRenderer> Shown;
    engine::Ref<engine::ParticleSystem> Particles, Electricity;
    engine::Ref<engine::SpriteRenderer> Beams;
    engine::Vector3 SpinSpeed;  ///< degrees a second
    FIELDS(SummonCube, Shown, Particles, Electricity, Beams, SpinSpeed)
};

/// The stage on which heroes are summoned: a stone face in a ring of runes before a far wall, a
/// chest, and the cubes that are drawn to it. It decides nothing: the summon screen says what is
/// shown, in shares from 0 to 1. Main thread.
class SummonBackgroundAnimator final : public engine::Component {
public:
    /// Null while its stage isn't there.
    static SummonBackgroundAnimator* Instance();

    engine::Ref<engine::Camera> TargetCamera;  ///< none: that of the `BackgroundAnimator`
    /// The wall stands ahead of the camera; its second layer is the screen's to move.
    engine::Ref<engine::Node> VortaneTransform, VortaneLayer2;
    engine::Ref<engine::SpriteRenderer> VortaneCoreGlow;
    engine::Ref<engine::ParticleSystem> VortaneCorePS, VortaneSpikePS, RockParticles;
    SummonCube CubeSingle, CubeMulti;
    engine::Ref<engine::Material> CubeMaterialCommon, CubeMaterialRare;
    /// Those over which the colour of a rarity spreads.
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
    /// Neither shockwave, lightning nor beams.
    void StopParticles();

    // The cubes. Their types are the icons of what they summon.
    void SetCubeType(const std::string& single, const std::string& multi);
    void SetMultiCubeActive(bool active);
    void ResetCubes();
    void EnableCubeSpin(bool enabled) { _isSpinning = enabled; }
    void SetCubeDragSpin(bool isDragging, bool useMulti, float intensity = 0);
    /// It whirls once more, and comes to rest upright; the other one stands still too. Once until
    /// `ResetCubes`.
    void AnimateCubeStop(bool useMulti);
    // How near the cube is to the chest.
    void UpdateCubeRimOcclusion(bool isSingle, float proximity);
    void UpdateCubeScale(bool isSingle, float proximity);
    void UpdateCubeBeams(bool isSingle, float proximity);
    void UpdateGachaRates(bool isSingle, float proximity);
    void UpdateChestBeamsScale(float proximity);
    void ResetAllCubeRimOcclusion();
    void ResetCubeScale();
    void ClearAllBeams();
    void ClearGachaRates();

    /// How strongly the wall glows.
    void SetIntensity(float intensity);
    void SetRarityColor(Rarity rarity);
    void SetBgRarity01(float share);
    void SetRunesRarity01(float share);
    /// The eyes begin to glow when most of the face does.
    void SetFaceRarity01(float share);
    float GetRunesRarity01() const;
    float GetFaceRarity01() const;

    void SetEyesGlowAlpha(float alpha);
    void SetChestGlow(bool shown);
    void SetChestFlashAlpha(float alpha);
    void ShowShockwave(bool shown);
    /// None: no lightning.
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

    CubeState _states[2];  // of the single cube, then the other
    bool _isSpinning = true;
    float _shakeTime = 0;
    std::optional<float> _wallScale;  // in the last frame
    engine::TweenPtr _shockwave;
};

}  // namespace ui
