#pragma once

#include "engine/assets/AssetHandle.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/tween/MarbolenTween.h"
#include "ui/frontstage/TrovBackgroundType.h"

namespace engine {
class ImageAsset;
}

namespace ui {

/// The game's background: a picture for each type of screen, which wipes over the one before on the
/// way forward and off the one below on the way back. Its parts are "image-holder-back" and, above
/// it in "mask", "image-holder-front". The style sheet cuts the front off at the place that the
/// mask's class names, from "bg_mask_0", where nothing is left, to "bg_mask_14".
class TrovBackground : public Background {
public:
    TrovBackground() { _curType = TrovBackgroundType::NONE; }

    /// The type that is there already is ignored.
    void SetType(const std::string& type,
                 ScreenDirection direction = ScreenDirection::Forward) override;

    bool CoversScene() const override;

    /// The picture's asset key.
    static std::string GetBackgroundAddress(std::string_view type);

protected:
    void Dispose() override;

private:
    void Load(toolkit::Element& holder, const std::string& address);
    void AnimateTransition(ScreenDirection direction, toolkit::Element& mask,
                           toolkit::Element& covered);
    void CancelTransition();

    bool _isInFront = false;  // the picture of the present type
    engine::DisposableOperationHandleWrapper<engine::ImageAsset> _picture;
    MarbolenTween::Tween _animTransition;
};

}  // namespace ui
