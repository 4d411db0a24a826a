#pragma once

#include <cstdint>
#include <string>

#include "engine/assets/AssetHandle.h"
#include "engine/core/Node.h"
#include "engine/core/Tween.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "ui/frontstage/CameraSprites.h"
#include "ui/frontstage/LayeredSphereBackground.h"

namespace ui {

enum class Rarity : int32_t;

/// Animates the background behind the heroes in the menus: the city of the home screen, a picture,
/// or the sphere of the summon screen. A scrim darkens each of them toward the edges.
/// `TrovBackground` requests the background that a screen needs; the latest request wins. Main
/// thread.
class BackgroundAnimator final : public engine::Component {
public:
    /// Null outside of the menus.
    static BackgroundAnimator* Instance();

    engine::Ref<engine::Camera> TargetCamera;  ///< the camera of the front-end director
    engine::Ref<engine::Node> BgHolder;        ///< the root node of all backgrounds
    engine::Ref<engine::Node> HomeObjectTemplate;
    engine::Ref<engine::SpriteRenderer> Scrim, AssetBg2D;
    engine::Ref<LayeredSphereBackground> SphereBackground;
    engine::Ref<WorldEdgeAnchor> GachaHeader, GachaFooter;
    engine::Ref<engine::Node> GachaCubeHolder, GachaMeshPivot;
    engine::Ref<engine::Renderer> GachaCubeMeshRenderer;
    engine::Ref<engine::Material> GachaCubeMaterialCommon, GachaCubeMaterialRare;
    engine::Ref<engine::Node> GachaVFXCommon, GachaVFXRare, GachaVFXLegendary;
    OBJECT_FIELDS(BackgroundAnimator, Component, TargetCamera, BgHolder, HomeObjectTemplate, Scrim,
                  AssetBg2D, SphereBackground, GachaHeader, GachaFooter, GachaCubeHolder,
                  GachaMeshPivot, GachaCubeMeshRenderer, GachaCubeMaterialCommon,
                  GachaCubeMaterialRare, GachaVFXCommon, GachaVFXRare, GachaVFXLegendary)

    // The backgrounds. If `direction` is negative, the city turns in from the left.
    void ShowHomeScreenBackground(int direction = -1, bool skipAnim = false,
                                  float scrimAlpha = 0.9f);
    void ShowGachaSphereBackground();
    /// Shows the sprite with the given address. If the address is empty or the sprite can't be
    /// loaded, shows the previous sprite.
    void Show2DAssetBackground(int direction, bool skipAnim, const std::string& address);
    /// Shows the background for a summoned hero of that rarity. Two bars slide in after `uiDelay`
    /// seconds.
    void ShowGachaOpenBackground(Rarity rarity, float uiSpeed, float uiDelay);

    /// These save work while a 2D picture covers everything.
    void HideCityBackground(int direction = 1);
    void HideGachaSphereBackground();
    void SetVisible(bool visible);
    void EnableCamera(bool enabled);

    // The summon screens.
    void ShowGachaVFX(Rarity rarity);
    void HideGachaVFX();
    void ShowGachaCube(bool shown);
    void SetGachaPressed(bool pressed);
    void SetGachaCubeType(const std::string& cubeType);
    /// 0: the bars are visible; 1: they are beyond the edges of the screen.
    void UpdateGachaHeaderFooterPositions(float hidePercent);

    bool IsCityVisible() const { return _isCityVisible; }
    bool IsSphereVisible() const { return _isSphereVisible; }

    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;

private:
    /// Replaces the running animation of a part by the next one.
    static void Play(engine::TweenPtr& running, engine::TweenPtr next, bool skip = false);
    void FadeScrim(float alpha, float seconds, engine::Ease ease, bool skip = false);
    void Fade2DAsset(float alpha, float delay, bool skip = false);
    void ShowCityBackground(int direction, bool skip);
    void TurnCity(float degrees, float alpha);
    void LeaveSphere();
    void Play2DAssetBgAnimation(int direction, bool skip);
    void ShowBars(bool shown);
    void Begin();

    bool _isCityVisible = true, _isSphereVisible = false;
    float _cityTurn = 0, _cityAlpha = 1;
    engine::Vector3 _origPivotScale;
    float _dragSpinMul = 1;
    engine::TweenPtr _cityTween, _scrimTween, _assetTween, _barsTween, _pressTween;
    engine::DisposableOperationHandleWrapper<engine::Sprite> _shownSprite, _loadingSprite;
};

}  // namespace ui
