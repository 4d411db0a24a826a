/*
 * Renders particle effects and a hero with separate cameras into textures. A single instance stays
 * registered across scene loads; OnCreate makes the textures of fixed size and switches off the
 * effects that are shown on demand. The hero's texture is instead made at the first request and
 * dropped by CleanUpHeroRenderTexture. Cameras, nodes and effects may be unset, which the helpers
 * check.
 */
#include "ui/core/utils/UIVFXController.h"

#include "engine/core/World.h"
#include "engine/device/Device.h"

namespace ui {

using engine::Camera, engine::Node, engine::ParticleSystem, engine::Ref;

namespace {

UIVFXController* instance = nullptr;

// Without a camera there is no texture, so GetUIHeroRenderTexture may return null as well.
UIVFXController::RenderTexture Into(const Ref<Camera>& camera, int width, int height) {
    if (!camera) return nullptr;
    auto texture = std::make_shared<toolkit::TextureImage>(width, height);
    camera->Target = texture->Target();
    return texture;
}

void Switch(const Ref<Node>& node, bool on) {
    if (node) node->SetActive(on);
}

/// Disabled cameras aren't rendered.
void Switch(const Ref<Camera>& camera, bool on) {
    if (!camera) return;
    camera->SceneNode().SetActive(on);
    camera->SetEnabled(on);
}

void Play(const Ref<ParticleSystem>& effect) {
    if (effect) effect->Play();
}

void ShowVenom(const Ref<ParticleSystem>& main, const Ref<ParticleSystem>& bubbles, float value) {
    for (const Ref<ParticleSystem>& effect : {main, bubbles}) {
        if (!effect) continue;
        // The value is scaled down by ten for both: 50 gives a width and an offset of 5.
        effect->Emitter.Scale.x = effect->Emitter.Position.x = value / 10;
        if (value > 0) {
            effect->Play();
            effect->Emit(1);
        } else {
            effect->Stop();
        }
    }
    // The rate rises in proportion, with 20 for a value of 50, and jumps from just under 40 to 80
    // once the value reaches 100.
    if (bubbles) bubbles->Rate = value >= 100 ? 80 : value * 0.4f;
}

}  // namespace

UIVFXController* UIVFXController::Instance() { return instance; }

void UIVFXController::OnCreate() {
    // A second controller removes itself before it touches its cameras. The check in OnDestroy
    // then keeps it from clearing the pointer to the first.
    if (instance) return engine::Destroy(SceneNode());
    instance = this;
    engine::World::Current().KeepAcrossLoads(SceneNode());
    _arrows = Into(HeroCardArrowsCamera, 180, 180);
    _particles = Into(HeroCardParticlesCamera, 200, 250);
    _mapNode1 = Into(MapNodeFX1Camera, 200, 200);
    _mapNode2 = Into(MapNodeFX2Camera, 200, 200);
    _meterLeft = Into(EnergyMeterLeftCamera, 240, 80);
    _meterRight = Into(EnergyMeterRightCamera, 240, 80);
    StopHeroCardLevelUpBarFX();
    StopHeroCardLevelUpBgFX();
    CleanUpHeroRenderTexture();
    SetAbilityMeterEnabledLeft(false);
    SetAbilityMeterEnabledRight(false);
}

void UIVFXController::OnDestroy() {
    if (instance == this) instance = nullptr;
}

UIVFXController::RenderTexture UIVFXController::GetUIHeroRenderTexture() {
    Switch(UIHeroContainer, true);
    // The texture takes the screen size at the first request and keeps it until the next cleanup.
    if (!_hero) {
        const engine::Device& device = engine::Device::Current();
        _hero = Into(UIHeroCamera, device.ScreenWidth, device.ScreenHeight);
    }
    if (UIHeroCamera) UIHeroCamera->SetEnabled(true);
    return _hero;
}

void UIVFXController::CleanUpHeroRenderTexture() {
    if (UIHeroCamera) {
        // Disabled before the target is taken away, so that the camera isn't active without one.
        // Whoever still holds the texture keeps it alive, but this camera no longer draws into it.
        UIHeroCamera->SetEnabled(false);
        UIHeroCamera->Target = nullptr;
    }
    _hero = nullptr;
    Switch(UIHeroContainer, false);
}

void UIVFXController::PlayHeroCardLevelUpBarFX() {
    Switch(HeroCardArrowsCamera, true);
    Play(HeroCardLevelUpArrows);
}
// Only the camera and its node are switched off; the particle system gets no call to stop.
void UIVFXController::StopHeroCardLevelUpBarFX() { Switch(HeroCardArrowsCamera, false); }

void UIVFXController::PlayHeroCardLevelUpBgFX() {
    Switch(HeroCardParticlesCamera, true);
    Play(HeroCardLevelUpBgParticles);
}
void UIVFXController::StopHeroCardLevelUpBgFX() { Switch(HeroCardParticlesCamera, false); }

void UIVFXController::PlayMapNodeFX1() { Play(MapNodeFX1); }
void UIVFXController::PlayMapNodeFX2() { Play(MapNodeFX2); }

void UIVFXController::SetAbilityMeterEnabledLeft(bool enabled) { Switch(EnergyMeterLeft, enabled); }
void UIVFXController::SetAbilityMeterEnabledRight(bool enabled) {
    Switch(EnergyMeterRight, enabled);
}

void UIVFXController::SetAbilityMeterVenomLeft(float value) {
    ShowVenom(VenomParticlesMainLeft, VenomParticlesBubblesLeft, value);
}
void UIVFXController::SetAbilityMeterVenomRight(float value) {
    ShowVenom(VenomParticlesMainRight, VenomParticlesBubblesRight, value);
}

}  // namespace ui
