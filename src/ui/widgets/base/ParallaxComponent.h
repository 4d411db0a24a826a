#pragma once

#include <functional>

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

class AsyncImage;

/// A picture in layers, the deepest first. Each is the key of an image.
struct ParallaxImage {
    std::vector<std::string> Layers;
};

/// Shows such a picture, whose layers slide by different lengths when its owner scrolls. A locked
/// one shows its first layer alone, which stands still. Its parts are
/// "parallax-component-container" and in that "parallax-image-container".
class ParallaxComponent : public VisualElementWithSubscriptions {
public:
    std::function<void(bool isLocked)> OnSetLockedCallback;

    /// In the place of an earlier one.
    void SetParallaxImage(const ParallaxImage& image, bool loadImages = true);
    /// Those that are needed now, locked or not.
    void LoadBackgroundImages();
    bool HaveImagesLoaded() const { return _haveImagesLoaded; }
    /// Loads what is shown then, unless it would show nothing yet.
    void SetLocked(bool locked);
    void SetParallaxPosition(float position);

private:
    void AddNewLayer(Element& container, const std::string& name, const std::string& textureName,
                     const std::string& key);

    struct Layer {
        Element* Mover;
        AsyncImage* Texture;
        std::string Key;
    };
    std::vector<Layer> _layers;  // the last one is for the locked picture
    bool _haveImagesLoaded = false, _isLocked = false;
};

}  // namespace ui
