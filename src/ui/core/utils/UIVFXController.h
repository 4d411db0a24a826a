#pragma once

#include "engine/core/Node.h"
#include "engine/graphics/Camera.h"
#include "engine/particles/ParticleSystem.h"
#include "toolkit/screen/TextureImage.h"

namespace ui {

/// Particle effects and 3D models for the interface. Cameras render them into textures, which
/// elements show as their background. There is one instance, which outlives all scenes; others
/// destroy themselves. Cameras and effects that aren't set by the scene are skipped.
class UIVFXController final : public engine::Component {
public:
    /// Null until a scene has created the instance.
    static UIVFXController* Instance();

    using RenderTexture = std::shared_ptr<toolkit::TextureImage>;

    engine::Ref<engine::Node> UIHeroContainer;
    engine::Ref<engine::Camera> UIHeroCamera;
    engine::Ref<engine::Camera> HeroCardArrowsCamera, HeroCardParticlesCamera;
    engine::Ref<engine::ParticleSystem> HeroCardLevelUpArrows, HeroCardLevelUpBgParticles;
    engine::Ref<engine::Camera> MapNodeFX1Camera, MapNodeFX2Camera;
    engine::Ref<engine::ParticleSystem> MapNodeFX1, MapNodeFX2;
    engine::Ref<engine::Node> EnergyMeterLeft, EnergyMeterRight;
    engine::Ref<engine::Camera> EnergyMeterLeftCamera, EnergyMeterRightCamera;
    engine::Ref<engine::ParticleSystem> VenomParticlesMainLeft, VenomParticlesBubblesLeft;
    engine::Ref<engine::ParticleSystem> VenomParticlesMainRight, VenomParticlesBubblesRight;
    OBJECT_FIELDS(UIVFXController, Component, UIHeroContainer, UIHeroCamera, HeroCardArrowsCamera,
                  HeroCardParticlesCamera, HeroCardLevelUpArrows, HeroCardLevelUpBgParticles,
                  MapNodeFX1Camera, MapNodeFX2Camera, MapNodeFX1, MapNodeFX2, EnergyMeterLeft,
                  EnergyMeterRight, EnergyMeterLeftCamera, EnergyMeterRightCamera,
                  VenomParticlesMainLeft, VenomParticlesBubblesLeft, VenomParticlesMainRight,
                  VenomParticlesBubblesRight)

    /// Shows the hero of `UIHeroContainer` in a texture of the screen's size, until
    /// `CleanUpHeroRenderTexture`.
    RenderTexture GetUIHeroRenderTexture();
    void CleanUpHeroRenderTexture();

    // The effects on the card of a hero who is being healed.
    void PlayHeroCardLevelUpBarFX();
    void StopHeroCardLevelUpBarFX();
    void PlayHeroCardLevelUpBgFX();
    void StopHeroCardLevelUpBgFX();
    const RenderTexture& GetHeroCardArrowsRenderTexture() const { return _arrows; }
    const RenderTexture& GetHeroCardParticlesRenderTexture() const { return _particles; }

    void PlayMapNodeFX1();
    void PlayMapNodeFX2();
    const RenderTexture& GetMapNodeFX1RenderTexture() const { return _mapNode1; }
    const RenderTexture& GetMapNodeFX2RenderTexture() const { return _mapNode2; }

    // The bubbles in the ability meters. Values range from 0 to 100.
    void SetAbilityMeterEnabledLeft(bool enabled);
    void SetAbilityMeterEnabledRight(bool enabled);
    void SetAbilityMeterVenomLeft(float value);
    void SetAbilityMeterVenomRight(float value);
    const RenderTexture& GetAbilityMeterVenomLeftTexture() const { return _meterLeft; }
    const RenderTexture& GetAbilityMeterVenomRightTexture() const { return _meterRight; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    RenderTexture _hero, _arrows, _particles, _mapNode1, _mapNode2, _meterLeft, _meterRight;
};

}  // namespace ui
