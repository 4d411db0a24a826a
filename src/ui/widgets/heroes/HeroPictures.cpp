/*
 * Passes a hero's image, desaturation and brightness on to the `TrovImage` inside; without one,
 * calls do nothing and are not remembered.
 */
#include "ui/widgets/heroes/HeroPictures.h"

#include "ui/widgets/base/TrovImage.h"

namespace ui {

void HeroPicture::SetAsset(const std::string& key) {
    if (auto* const image = Q<TrovImage>()) image->SetImageOrNone(key);
}

void HeroPicture::SetIsUnavailable(bool unavailable) {
    if (auto* const image = Q<TrovImage>()) image->EnableClass("desaturate", unavailable);
}

void HeroPicture::SetLight(float light) {
    if (auto* const image = Q<TrovImage>()) {
        // Equal parts of red, green and blue darken the image without shifting its hue.
        image->InlineStyle().SetBackgroundTint(toolkit::Color{light, light, light, 1});
    }
}

}  // namespace ui
