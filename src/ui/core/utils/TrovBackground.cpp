/*
 * Shows one image per screen type and changes it with a wipe between two stacked holders, or
 * leaves the scene visible for types without an image. SetType picks the direction and the holder,
 * moves the old image aside if needed, starts the load and then the wipe. Wipe and fade work on
 * the same holders, so each new one first kills both through CancelTransition. `_isInFront` tells
 * the next change which holder the current type uses.
 */
#include "ui/core/utils/TrovBackground.h"

#include <algorithm>

#include "engine/assets/AddressableManager.h"
#include "engine/assets/AssetSystem.h"
#include "engine/assets/BundleSweep.h"
#include "engine/assets/ReadAsset.h"
#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/tween/Animate.h"
#include "ui/frontstage/BackgroundAnimator.h"

namespace ui {
namespace {

using Type = TrovBackgroundType;

constexpr std::pair<std::string_view, const char*> addresses[] = {
    {Type::HOME, "screen_bg_04"},
    {Type::OBJECTIVES, "screen_bg_03"},
    {Type::RIFTS, "screen_bg_05"},
    {Type::MISSIONS, "mission_bg"},
    {Type::PROFILE, "screen_bg_06"},
    {Type::VORTANE, "screen_bg_07"},
    {Type::ABSTRACT, "screen_bg_08"},
    {Type::DARK, "screen_bg_dark"},
    {Type::HARBOUR, "place_harbour"},
    {Type::ROOFTOP, "place_rooftop"},
    {Type::COURTYARD, "place_courtyard"},
    {Type::FOUNDRY, "place_foundry"},
    {Type::GACHA_FEATURED, "screen_bg_gacha_regular"},
    {Type::GACHA_RETURN, "screen_bg_gacha_regular"},
    {Type::GACHA_REGULAR, "screen_bg_gacha_regular"},
    {Type::GACHA_VORTANE, "screen_bg_gacha_vortane"},
    {Type::GACHA_WISHLIST, "screen_bg_wishlist"},
    {Type::TRIALS_SELECT, "screen_bg_trials_select"},
    {Type::TRIALS_DIFFICULTY_1, "screen_bg_trials_difficulty1"},
};

constexpr int LastFrame = 14;
constexpr float FadeSeconds = 0.35f;

void SetMask(toolkit::Element& mask, int frame) {
    const std::string name = "bg_mask_" + std::to_string(frame);
    // The tween can deliver the same frame repeatedly: 0.6 s at 60 updates per second are about 36
    // updates for 15 frames. Leaving early spares the element needless class changes.
    if (mask.HasClass(name)) return;
    // This drops every class of the element, so "mask" has to be added again, and a class set
    // elsewhere would be lost.
    mask.ClearClasses();
    mask.AddClass(name);
    mask.AddClass("mask");
}

// NONE counts as empty too, and the prefixes take in any type added later whose name starts with
// them.
bool IsEmpty(std::string_view type) {
    return type == Type::NONE || type.starts_with("EMPTY") || type.starts_with("GACHA_REVEAL_");
}

/// Types with an image behind the heroes and, after a summon, the hero's rarity.
constexpr struct {
    std::string_view Type;
    const char* Address;
    int Rarity = 0;
} scenePictures[] = {
    {Type::EMPTY_DETAIL, "screen_bg_abstract"},
    {Type::EMPTY_INSPECT, "screen_bg_inspect"},
    {Type::GACHA_REVEAL_COMMON, "gacha_common_reveal_bg", 1},
    {Type::GACHA_REVEAL_RARE, "gacha_rare_reveal_bg", 3},
    {Type::GACHA_REVEAL_LEGENDARY, "gacha_legendary_reveal_bg", 5},
};

/// Returns whether the asset can be loaded without a download.
bool IsOnDevice(const std::string& address) {
    using namespace engine::BundleSweep;
    const auto locations = engine::AssetSystem::Current().Catalog().Locate(address);
    return RemainingBytes(CollectBundlesFrom(locations)) == 0;
}

/// `wasCovered` is true if the player couldn't see the scene, so that there is no need for an
/// animation.
void ShowInScene(std::string_view type, bool wasCovered) {
    auto* const scene = BackgroundAnimator::Instance();
    if (!scene) return;
    scene->SetVisible(type != Type::NONE);
    if (type == Type::EMPTY || type == Type::EMPTY_HOME) {
        scene->ShowHomeScreenBackground();
    } else if (type == Type::EMPTY_GACHA) {
        scene->ShowGachaSphereBackground();
    }
    int rarity = 0;
    for (const auto& picture : scenePictures) {
        if (picture.Type != type) continue;
        rarity = picture.Rarity;
        scene->Show2DAssetBackground(1, wasCovered || rarity > 0, picture.Address);
    }
    scene->ShowGachaVFX(Rarity{rarity});
}

}  // namespace

bool TrovBackground::CoversScene() const { return !IsEmpty(CurType()); }

std::string TrovBackground::GetBackgroundAddress(std::string_view type) {
    const auto* const found =
        std::ranges::find(addresses, type, &std::pair<std::string_view, const char*>::first);
    return found == std::end(addresses) ? "screen_bg_01" : found->second;
}

void TrovBackground::SetType(const std::string& type, ScreenDirection direction) {
    if (type == CurType()) {
        // If another loading screen replaces the first one, the image has to stay until it appears.
        if (type == Type::NONE && IsFadingOut()) FadeOut();
        return;
    }
    toolkit::Element* const front = Q("image-holder-front");
    toolkit::Element* const back = Q("image-holder-back");
    toolkit::Element* const mask = Q("mask");
    // Checked before the base class receives the type, so that a failed call doesn't change the
    // current type.
    if (!front || !back || !mask) {
        return engine::Log::Error(":: TrovBackground - a part is missing in its document");
    }
    // Both describe the old type, so they have to be read before the base call.
    const bool wasEmpty = IsEmpty(CurType()), wasNone = CurType() == Type::NONE;
    Background::SetType(type, direction);
    ShowInScene(type, !wasEmpty);
    if (type == Type::NONE) return FadeOut();
    if (IsEmpty(type)) {
        if (wasEmpty) return;                   // don't interrupt an image that is fading out
        direction = ScreenDirection::Backward;  // removes the image
    } else if (wasEmpty) {
        direction = ScreenDirection::Forward;
    }
    // A fade leaves the old image partly transparent, so it is ended first. Clear also sets the
    // opacity back to 1.
    if (wasNone || IsFadingOut()) Clear();
    const bool toFront = direction == ScreenDirection::Forward;
    if (toFront && _isInFront && _animTransition && _animTransition->IsPlaying()) {
        // Let the new image continue the running transition. Otherwise the unfinished image would
        // have to cover the whole screen at once.
        return Load(*front, GetBackgroundAddress(type));
    }
    toolkit::Element& next = toFront ? *front : *back;
    toolkit::Element& previous = toFront ? *back : *front;
    // Here the new image needs the holder that the old one occupies. With HOME in front and DARK
    // arriving forward, HOME is copied to the back and DARK wipes over it. Going backward from
    // there, DARK is already in front, so nothing is copied and the new image loads behind it.
    if (toFront == _isInFront) {
        previous.InlineStyle().SetBackgroundImage(next.InlineStyle().BackgroundImage());
    }
    _isInFront = toFront;
    Show(front);
    Show(back);
    // The direction is Backward here, so `next` is the back holder. The old image in front is
    // wiped off an empty one, which uncovers the scene.
    if (IsEmpty(type)) {
        _picture.Release();
        ClearBackgroundImage(next);
    } else {
        Load(next, GetBackgroundAddress(type));
    }
    AnimateTransition(direction, *mask, previous);
    if (!wasNone) return;
    // Replace a loading screen at once, so that nothing appears between it and the image.
    if (IsOnDevice(GetBackgroundAddress(type))) _picture.Handle().Wait();
    _animTransition->Complete();
}

/// Keeps the image until the loading screen has faded in. It should cover the image rather than the
/// scene.
void TrovBackground::FadeOut() {
    CancelTransition();
    // InExpo keeps the image nearly opaque at first: halfway through the 0.35 s, only about 3 % of
    // the fade is done. The callback captures `this`, which is why Dispose has to kill the fade.
    _fade =
        MarbolenTween::Fade(*this, 0, FadeSeconds, engine::Ease::InExpo, 0, [this] { Clear(); });
}

/// Removes the image that is fading out, or has done so.
void TrovBackground::Clear() {
    CancelTransition();
    _picture.Release();
    for (const char* const name : {"image-holder-front", "image-holder-back"}) {
        toolkit::Element& holder = MustQ(*this, name);
        ClearBackgroundImage(holder);
        Hide(&holder);
    }
    InlineStyle().SetOpacity(1);
}

void TrovBackground::Load(toolkit::Element& holder, const std::string& address) {
    // The new handle replaces that of the previous image. The callback refers to the holder
    // weakly, since the load may outlast it, and a null image leaves the holder as it was.
    _picture = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::ImageAsset>(
        address, [weak = holder.weak_from_this()](engine::ImageAsset* image) {
            const auto shown = weak.lock();
            if (shown && image) SetBackgroundImage(*shown, PictureOf(*image));
        });
}

void TrovBackground::AnimateTransition(ScreenDirection direction, toolkit::Element& mask,
                                       toolkit::Element& covered) {
    CancelTransition();
    auto* const scene = BackgroundAnimator::Instance();
    const bool coversScene = scene && CoversScene();
    if (coversScene) scene->HideCityBackground();
    const bool isForward = direction == ScreenDirection::Forward;
    // Forward runs the mask from 0 to 14 and backward from 14 to 0, since `LastFrame - from` gives
    // the opposite end.
    const int from = isForward ? 0 : LastFrame;
    SetMask(mask, from);
    _animTransition =
        MarbolenTween::Animate<int>(mask, MarbolenTween::From(from), SetMask, LastFrame - from,
                                    {isForward ? 0.6f : 0.3f, engine::Ease::Linear, 0,
                                     [weak = covered.weak_from_this(), coversScene] {
                                         // Only at the end is this holder fully covered or wiped
                                         // away. The scene is looked up again below, since it may
                                         // have gone during the wipe.
                                         Hide(weak.lock().get());
                                         auto* const hidden = BackgroundAnimator::Instance();
                                         if (hidden && coversScene) hidden->EnableCamera(false);
                                     }});
}

void TrovBackground::CancelTransition() {
    for (const MarbolenTween::Tween& running : {_animTransition, _fade}) {
        if (running) running->Kill();
    }
}

void TrovBackground::Dispose() {
    CancelTransition();
    Background::Dispose();
}

}  // namespace ui
