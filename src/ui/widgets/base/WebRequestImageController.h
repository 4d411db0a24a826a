#pragma once

#include "ui/foundation/cache/ImageDownloadManager.h"

namespace toolkit {
class Element;
}

namespace ui {

/// Shows a picture of the web in an element, which gets the picture alone: whoever owns this says
/// how large it is.
class WebRequestImageController {
public:
    /// Called once the picture is there, or can't be had.
    using PostProcess = std::function<void(toolkit::Element& image)>;

    explicit WebRequestImageController(toolkit::Element& image);
    ~WebRequestImageController() { ReleaseCurrentTexture(); }
    WebRequestImageController(const WebRequestImageController&) = delete;

    /// In the place of the earlier one, or of its download. An empty address shows none.
    void SetImageUrl(const std::string& url, PostProcess postProcess = {});
    void ReleaseCurrentTexture();

private:
    const std::weak_ptr<toolkit::Element> _image;
    /// The last request's own place, since its callback may end this or begin another.
    std::shared_ptr<ImageDownloadManager::HandlePtr> _request;
};

namespace ImageAspectRatioFitter {

enum class AspectMode { WidthControlsHeight, HeightControlsWidth };

/// Gives an element that is laid out the proportions of its picture; without one the side that
/// follows is 0.
void ResizeToFitTexture(toolkit::Element& image, AspectMode mode);

}  // namespace ImageAspectRatioFitter
}  // namespace ui
