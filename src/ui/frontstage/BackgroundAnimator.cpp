/*
 * Switches the menu background between city, sphere and picture by starting tweens that overlap.
 * Most requests go through `Begin`, which drops a pending picture and hides the bars, and then
 * fade the parts in or out. Each part has one tween slot, and `Play` kills the slot's old tween
 * before the new one takes over. The visibility flags change at the moment of the request, not at
 * the end of an animation, so delayed steps can check whether they are still wanted.
 */
#include "ui/frontstage/BackgroundAnimator.h"

#include "engine/assets/AddressableManager.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/frontstage/TrovBackgroundType.h"

namespace ui {

using engine::Ease, engine::Node, engine::TweenPtr, engine::Vector3;

namespace {

BackgroundAnimator* instance = nullptr;

// Other values match none of these: a rarity of 2 gets the common reveal background but no effect
// in `ShowGachaVFX`.
constexpr Rarity Common{1}, Rare{3}, Legendary{5};

void SetActive(const engine::Ref<Node>& node, bool active) {
    if (node) node->SetActive(active);
}

// Starts from the current alpha, so a fade that replaces a running one continues without a jump.
// The renderer is switched off at zero and on again above it.
TweenPtr TweenColorAlpha(const engine::Ref<engine::SpriteRenderer>& shown, float alpha,
                         float seconds) {
    return engine::TweenTo<float>([shown] { return shown ? shown->Color.a : 0; },
                                  [shown](float now) {
                                      if (!shown) return;
                                      shown->Color.a = now;
                                      shown->SetEnabled(now > 0);
                                  },
                                  alpha, seconds);
}

// Fades the node and its descendants by dithering: what is behind them shows through a growing
// pattern of dots.
void SetAlpha(Node& node, float alpha) {
    static const engine::PropertyId visible = engine::ToPropertyId("_Visible"),
                                    fades = engine::ToPropertyId("FADES");
    node.SetActive(alpha > 0);
    for (const auto* const renderer : node.GetComponentsInChildren<engine::Renderer>(true)) {
        for (const auto& material : renderer->SharedMaterials) {
            if (!material || !material->HasProperty(visible)) continue;
            material->Properties.SetFloat(visible, alpha);
            // The keyword is on only below full opacity, so a fully visible node is drawn without
            // the dithering.
            material->SetKeyword(fades, alpha < 1);
        }
    }
}

}  // namespace

BackgroundAnimator* BackgroundAnimator::Instance() { return instance; }

void BackgroundAnimator::OnCreate() {
    // The first instance stays in charge; a later one destroys its own node and sets nothing up.
    if (instance) return engine::Destroy(SceneNode());
    instance = this;
    ShowBars(false);
    // This is the scale at rest, from which `SetGachaPressed` computes its targets, so it must be
    // read before the first press changes it.
    if (GachaMeshPivot) _origPivotScale = GachaMeshPivot->LocalScale();
    if (AssetBg2D) AssetBg2D->Color.a = 0;
    if (SphereBackground) SphereBackground->Hide();
    ShowGachaCube(false);
    HideGachaVFX();
}

void BackgroundAnimator::OnDestroy() {
    // A rejected duplicate ends up here too and must not clear the pointer to the real instance.
    if (instance != this) return;
    instance = nullptr;
    // The callbacks of these tweens capture `this`, so none may run on after the component is
    // gone.
    for (const TweenPtr& tween : {_cityTween, _scrimTween, _assetTween, _barsTween, _pressTween}) {
        if (tween) tween->Kill();
    }
}

void BackgroundAnimator::Play(TweenPtr& running, TweenPtr next, bool skip) {
    if (running) running->Kill();
    running = std::move(next);
    if (skip) running->Complete();
}

void BackgroundAnimator::FadeScrim(float alpha, float seconds, Ease ease, bool skip) {
    auto tween = TweenColorAlpha(Scrim, alpha, seconds);
    tween->Ease = ease;
    Play(_scrimTween, std::move(tween), skip);
}

void BackgroundAnimator::Fade2DAsset(float alpha, float delay, bool skip) {
    auto tween = TweenColorAlpha(AssetBg2D, alpha, 0.5f);
    tween->Delay = delay;
    Play(_assetTween, std::move(tween), skip);
}

// The angle and opacity are stored even without a node. `HideCityBackground` starts from them, so
// it can take over in the middle of a turn.
void BackgroundAnimator::TurnCity(float degrees, float alpha) {
    _cityTurn = degrees;
    _cityAlpha = alpha;
    if (!HomeObjectTemplate) return;
    HomeObjectTemplate->SetLocalRotation(engine::Quaternion::Euler(0, 0, degrees));
    SetAlpha(*HomeObjectTemplate, alpha);
}

void BackgroundAnimator::ShowCityBackground(int direction, bool skip) {
    // A repeated request returns here and doesn't restart the turn.
    if (std::exchange(_isCityVisible, true)) return;
    const float from = direction < 0 ? -180.f : 180.f;
    TurnCity(from, 0);
    // One value drives both angle and opacity: from -180, t = 0.5 gives -90 degrees at half
    // opacity, and t = 1 gives the upright, opaque city.
    auto turn = engine::TweenTo<float>(
        [] { return 0.f; }, [=, this](float t) { TurnCity(from * (1 - t), t); }, 1, 0.5f);
    Play(_cityTween, std::move(turn), skip);
}

void BackgroundAnimator::HideCityBackground(int direction) {
    if (!std::exchange(_isCityVisible, false)) return;
    const float from = _cityTurn, to = direction < 0 ? -180.f : 180.f, alpha = _cityAlpha;
    // Turn and fade overlap and both write through `TurnCity`. Each passes on the current value of
    // the other's half, so neither undoes the other. The fade scales the opacity at the start: a
    // city caught at 0.6 is at 0.3 when `left` is 0.5.
    auto turn = engine::TweenTo<float>(
        [] { return 0.f; }, [=, this](float t) { TurnCity(from + (to - from) * t, _cityAlpha); }, 1,
        0.5f);
    turn->Ease = Ease::InQuad;
    auto fade = engine::TweenTo<float>(
        [] { return 1.f; }, [=, this](float left) { TurnCity(_cityTurn, alpha * left); }, 0, 0.5f);
    const auto both = engine::TweenSequence();
    both->Insert(0, std::move(turn));
    // The fade ends at 0.6 s, 0.1 s after the turn. Its final zero also deactivates the node.
    both->Insert(0.1f, std::move(fade));
    Play(_cityTween, both);
}

void BackgroundAnimator::Begin() {
    EnableCamera(true);
    _loadingSprite = {};  // another background has been requested
    // The kill must come before hiding: the sequence holds a delayed callback that would show the
    // bars again.
    if (_barsTween) _barsTween->Kill();
    ShowBars(false);
}

void BackgroundAnimator::LeaveSphere() {
    // The flag is cleared even if there is no sphere, which also cancels a delayed show from
    // `ShowGachaSphereBackground`.
    if (!std::exchange(_isSphereVisible, false) || !SphereBackground) return;
    SphereBackground->RampRotation(160, 0.35f);
    SphereBackground->Hide();
}

void BackgroundAnimator::ShowHomeScreenBackground(int direction, bool skipAnim, float scrimAlpha) {
    Begin();
    ShowCityBackground(direction, skipAnim);
    LeaveSphere();
    FadeScrim(scrimAlpha, 0.5f, Ease::OutQuad, skipAnim);
    Fade2DAsset(0, 0.3f, skipAnim);
}

void BackgroundAnimator::ShowGachaSphereBackground() {
    Begin();
    Fade2DAsset(0, 0.3f);
    FadeScrim(0.9f, 0.5f, Ease::OutQuad);
    // Must be read before the next call clears the flag. The sphere waits for the city's turn of
    // 0.5 s, or not at all if the city is already hidden.
    const float start = _isCityVisible ? 0.5f : 0;
    HideCityBackground();
    _isSphereVisible = true;
    Invoke(
        [this] {
            // Another background may have been requested during the delay; its `LeaveSphere` has
            // then cleared the flag.
            if (!_isSphereVisible || !SphereBackground) return;
            SphereBackground->Show();
            SphereBackground->SetStyle(SphereStyle::Default);
            SphereBackground->BoostRotation(50, 1.5f);
        },
        start);
}

// Hides the sphere without the spin that `LeaveSphere` adds, and also cancels a delayed show.
void BackgroundAnimator::HideGachaSphereBackground() {
    if (SphereBackground) SphereBackground->Hide();
    _isSphereVisible = false;
}

// With an address, the fades start only in the load callback, so the background shown before stays
// until then. An empty address starts them at once with the sprite already set.
void BackgroundAnimator::Show2DAssetBackground(int direction, bool skipAnim,
                                               const std::string& address) {
    Begin();
    if (address.empty()) return Play2DAssetBgAnimation(direction, skipAnim);
    _loadingSprite = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::Sprite>(
        address, [=, this](engine::Sprite* sprite) {
            if (sprite && AssetBg2D) {
                AssetBg2D->Sprite = sprite;
                // The handle moves only after the renderer has the new sprite. From here on, a
                // reset of `_loadingSprite` by a later request doesn't touch the handle of the
                // picture on screen.
                _shownSprite = std::move(_loadingSprite);
            } else {
                engine::Log::Warning(
                    ":: HeroBackgroundAnimator - LoadAndSetDetailBg() Failed to load sprite:" +
                    address);
            }
            Play2DAssetBgAnimation(direction, skipAnim);
        });
}

void BackgroundAnimator::Play2DAssetBgAnimation(int direction, bool skip) {
    Fade2DAsset(1, 0, skip);
    FadeScrim(0, 0.65f, Ease::InQuad, skip);
    HideCityBackground(direction);
    // `HideCityBackground` can't skip by itself, so its tween is completed afterwards.
    if (skip && _cityTween) _cityTween->Complete();
    LeaveSphere();
}

// Only the scrim and the bars are animated here; the background itself is chosen by the type given
// to the screen manager. `uiSpeed` is the duration of the slide in seconds.
void BackgroundAnimator::ShowGachaOpenBackground(Rarity rarity, float uiSpeed, float uiDelay) {
    EnableCamera(true);
    if (auto* const screens = ScreenManager::Instance()) {
        screens->SetBackgroundType(rarity == Legendary ? TrovBackgroundType::GACHA_REVEAL_LEGENDARY
                                   : rarity == Rare    ? TrovBackgroundType::GACHA_REVEAL_RARE
                                                       : TrovBackgroundType::GACHA_REVEAL_COMMON,
                                   ScreenDirection::Forward);
    }
    FadeScrim(0, 0.25f, Ease::OutQuad);
    ShowBars(false);
    const auto bars = engine::TweenSequence();
    bars->InsertCallback(uiDelay, [this] { ShowBars(true); });
    // The slide ends at 0.1, not 0, so a tenth of each bar's height stays beyond the edge.
    auto comeIn = engine::TweenTo<float>(
        [] { return 1.f; }, [this](float hidden) { UpdateGachaHeaderFooterPositions(hidden); },
        0.1f, uiSpeed);
    comeIn->Ease = Ease::OutCirc;
    bars->Insert(uiDelay, std::move(comeIn));
    Play(_barsTween, bars);
}

void BackgroundAnimator::ShowBars(bool shown) {
    // Hidden or shown, the bars go back beyond the edges, so that the next slide starts from
    // there.
    UpdateGachaHeaderFooterPositions(1);
    for (const auto& bar : {GachaHeader, GachaFooter}) {
        if (bar) bar->SetVisible(shown);
    }
}

void BackgroundAnimator::UpdateGachaHeaderFooterPositions(float hidePercent) {
    for (const auto& bar : {GachaHeader, GachaFooter}) {
        if (bar) bar->HidePercent = hidePercent;
    }
}

void BackgroundAnimator::SetVisible(bool visible) { SetActive(BgHolder, visible); }

void BackgroundAnimator::EnableCamera(bool enabled) {
    if (TargetCamera) TargetCamera->SetEnabled(enabled);
}

void BackgroundAnimator::ShowGachaVFX(Rarity rarity) {
    SetActive(GachaVFXCommon, rarity == Common);
    SetActive(GachaVFXRare, rarity == Rare);
    SetActive(GachaVFXLegendary, rarity == Legendary);
}

// Zero equals none of the three rarities, so all effects are switched off.
void BackgroundAnimator::HideGachaVFX() { ShowGachaVFX(Rarity{0}); }

void BackgroundAnimator::ShowGachaCube(bool shown) { SetActive(GachaCubeHolder, shown); }

void BackgroundAnimator::SetGachaPressed(bool pressed) {
    if (!GachaMeshPivot) return;
    _dragSpinMul = pressed ? 8 : 1;
    Play(_pressTween,
         engine::TweenTo<Vector3>(
             [this] { return GachaMeshPivot ? GachaMeshPivot->LocalScale() : _origPivotScale; },
             [this](Vector3 scale) {
                 if (GachaMeshPivot) GachaMeshPivot->SetLocalScale(scale);
             },
             _origPivotScale * (pressed ? 0.9f : 1), 0.2f));
}

void BackgroundAnimator::SetGachaCubeType(const std::string& cubeType) {
    if (!GachaCubeMeshRenderer || !GachaCubeMaterialCommon || !GachaCubeMaterialRare) return;
    GachaCubeMeshRenderer->SharedMaterials = {
        cubeType == "icon_summon_standard" ? GachaCubeMaterialCommon : GachaCubeMaterialRare};
}

void BackgroundAnimator::Update() {
    if (!GachaCubeHolder) return;
    // The cube turns 2, 4 and 6 degrees per second about its axes, or 16, 32 and 48 while pressed.
    // The time step keeps this independent of the frame rate.
    const Vector3 turned = Vector3{2, 4, 6} * (_dragSpinMul * engine::Time().delta);
    GachaCubeHolder->SetLocalRotation(GachaCubeHolder->LocalRotation() *
                                      engine::Quaternion::Euler(turned));
}

}  // namespace ui
