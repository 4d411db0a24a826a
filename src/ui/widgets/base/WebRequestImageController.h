#pragma once

#include "ui/foundation/cache/ImageDownloadManager.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Downloads an image and shows it in an element. The owner has to set the element's size.
class WebRequestImageController {
public:
    /// Called when the image has loaded or failed to load.
    using PostProcess = std::function<void(toolkit::Element& image)>;

    explicit WebRequestImageController(toolkit::Element& image);
    ~WebRequestImageController() { ReleaseCurrentTexture(); }
    WebRequestImageController(const WebRequestImageController&) = delete;

    /// Replaces the previous image or download. An empty URL removes the image.
    void SetImageUrl(const std::string& url, PostProcess postProcess = {});
    void ReleaseCurrentTexture();

private:
    const std::weak_ptr<toolkit::Element> _image;
    /// The handle of the latest request. It is allocated separately, because the callback may
    /// destroy this object or start another request.
    std::shared_ptr<ImageDownloadManager::HandlePtr> _request;
};

namespace ImageAspectRatioFitter {

enum class AspectMode { WidthControlsHeight, HeightControlsWidth };

/// Sets one side of an element that has been laid out to match the proportions of its image. `mode`
/// determines which side. Without an image, that side becomes 0.
void ResizeToFitTexture(toolkit::Element& image, AspectMode mode);

}  // namespace ImageAspectRatioFitter
}  // namespace ui
