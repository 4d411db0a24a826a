/*
 * Downloads a picture into an element's background and can size the element to the picture's
 * proportions. SetImageUrl clears the old picture first; the download's callback then sets the new
 * one and runs the caller's step, which may call ResizeToFitTexture.
 */
#include "ui/widgets/base/WebRequestImageController.h"

#include "toolkit/look/Image.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

WebRequestImageController::WebRequestImageController(toolkit::Element& image)
    : _image(image.weak_from_this()) {}

void WebRequestImageController::SetImageUrl(const std::string& url, PostProcess postProcess) {
    ReleaseCurrentTexture();
    if (url.empty()) return;
    // The local pointer keeps the slot alive until the handle is stored in it, even if the
    // callback runs within Request and replaces or destroys _request.
    const auto request = _request = std::make_shared<ImageDownloadManager::HandlePtr>();
    *request = ImageDownloadManager::Instance().Request(
        url, [weak = _image, postProcess = std::move(postProcess)](const auto& picture) {
            const auto image = weak.lock();
            if (!image) return;
            if (picture) SetBackgroundImage(*image, picture);
            if (postProcess) postProcess(*image);
        });
}

void WebRequestImageController::ReleaseCurrentTexture() {
    _request = nullptr;
    if (const auto image = _image.lock()) ClearBackgroundImage(*image);
}

void ImageAspectRatioFitter::ResizeToFitTexture(toolkit::Element& image, AspectMode mode) {
    const auto& picture = image.ResolvedStyle().BackgroundImage;
    const toolkit::Vector2 size = picture ? picture->Size() : toolkit::Vector2();
    // Avoids a division by zero. A picture of 20 by 10 at a height of 50 gives a width of 20 / 10
    // * 50 = 100.
    const bool hasSize = size.x > 0 && size.y > 0;
    if (mode == AspectMode::HeightControlsWidth) {
        image.InlineStyle().SetWidth(
            toolkit::Length(hasSize ? size.x / size.y * image.Layout().height : 0));
    } else {
        image.InlineStyle().SetHeight(
            toolkit::Length(hasSize ? size.y / size.x * image.Layout().width : 0));
    }
}

}  // namespace ui
