#include "ui/widgets/base/WebRequestImageController.h"

#include "engine/device/Log.h"
#include "toolkit/look/Image.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

WebRequestImageController::WebRequestImageController(toolkit::Element& image)
    : _image(image.weak_from_this()) {}

void WebRequestImageController::SetImageUrl(const std::string& url, PostProcess postProcess) {
    ReleaseCurrentTexture();
    if (url.empty()) return;
    const auto loaded = [weak = _image, url,
                         postProcess = std::move(postProcess)](const toolkit::ImagePtr& picture) {
        const auto image = weak.lock();
        if (!image) return;
        if (picture) {
            SetBackgroundImage(*image, picture);
        } else {
            engine::Log::Error("There is no picture at " + url);
        }
        if (postProcess) postProcess(*image);
    };
    _request = ImageDownloadManager::Instance().Request(url, loaded);
}

void WebRequestImageController::ReleaseCurrentTexture() {
    _request = nullptr;
    if (const auto image = _image.lock()) ClearBackgroundImage(*image);
}

void ImageAspectRatioFitter::ResizeToFitTexture(toolkit::Element& image, AspectMode mode) {
    const auto& picture = image.ResolvedStyle().BackgroundImage;
    const toolkit::Vector2 size = picture ? picture->Size() : toolkit::Vector2();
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
