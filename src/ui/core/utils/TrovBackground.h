#pragma once

#include "engine/assets/AssetHandle.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/frontstage/TrovBackgroundType.h"

namespace engine {
class ImageAsset;
}

namespace ui {

/// The game's background, with an image for each type of screen. On the way forward, the new image
/// wipes over the previous one. On the way back, the previous image is wiped off the new one. Its
/// parts are "image-holder-back" and, above it in "mask", "image-holder-front". The style sheet
/// clips the front image according to the mask's class, from "bg_mask_0", where it is invisible, to
/// "bg_mask_14".
class TrovBackground : public Background {
public:
    TrovBackground() { _curType = TrovBackgroundType::NONE; }

    /// Does nothing if the background already has that type.
    void SetType(const std::string& type,
                 ScreenDirection direction = ScreenDirection::Forward) override;

    bool CoversScene() const override;

    /// Returns the asset key of the image for a type.
    static std::string GetBackgroundAddress(std::string_view type);

protected:
    void Dispose() override;

private:
    void FadeOut();
    bool IsFadingOut() const { return _fade && _fade->IsPlaying(); }
    void Clear();
    void Load(toolkit::Element& holder, const std::string& address);
    void AnimateTransition(ScreenDirection direction, toolkit::Element& mask,
                           toolkit::Element& covered);
    void CancelTransition();

    bool _isInFront = false;  // where the image of the current type is
    engine::DisposableOperationHandleWrapper<engine::ImageAsset> _picture;
    MarbolenTween::Tween _animTransition, _fade;
};

}  // namespace ui
