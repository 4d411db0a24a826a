#pragma once

#include "engine/core/Node.h"
#include "engine/graphics/Camera.h"
#include "engine/particles/ParticleSystem.h"
#include "toolkit/screen/TextureImage.h"

namespace ui {

/// Real effects within the interface: cameras draw them into textures, which elements show as their
/// background. There is one, which outlives all scenes; others take themselves away. A camera or
/// effect that its scene doesn't have is left out.
class UIVFXController final : public engine::Component {
public:
    /// None before a scene has brought one.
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

    /// Shows the hero of `UIHeroContainer`, as large as the screen, until it is cleaned up.
    RenderTexture GetUIHeroRenderTexture();
    void CleanUpHeroRenderTexture();

    // The effects of a hero's card that is healed.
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

    // What bubbles in an ability meter, by its value from 0 to 100.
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
