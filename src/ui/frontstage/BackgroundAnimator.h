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

/// Changes what lies behind the heroes of the menus: the city at home, a picture, or the sphere of
/// the summon screen, each darkened towards its edges by a scrim. `TrovBackground` says which one a
/// screen wants; the latest wish counts. Main thread.
class BackgroundAnimator final : public engine::Component {
public:
    /// Null outside of the menus.
    static BackgroundAnimator* Instance();

    engine::Ref<engine::Camera> TargetCamera;  ///< the front-end director's
    engine::Ref<engine::Node> BgHolder;        ///< above all of it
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

    // The looks. A direction below 0 lets the city turn in from the left.
    void ShowHomeScreenBackground(int direction = -1, bool skipAnim = false,
                                  float scrimAlpha = 0.9f);
    void ShowGachaSphereBackground();
    /// Shows the sprite of that address, or the last one without any, or where it can't be had.
    void Show2DAssetBackground(int direction, bool skipAnim, const std::string& address);
    /// A hero of that rarity was summoned. Two bars come in `uiDelay` seconds later.
    void ShowGachaOpenBackground(Rarity rarity, float uiSpeed, float uiDelay);

    /// While something flat covers everything.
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
    /// 0: the bars are seen, 1: they lie beyond the edges.
    void UpdateGachaHeaderFooterPositions(float hidePercent);

    bool IsCityVisible() const { return _isCityVisible; }
    bool IsSphereVisible() const { return _isSphereVisible; }

    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;

private:
    /// One at a time for each part: the next one takes its place.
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
