#pragma once

#include <functional>

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

class AsyncImage;

/// An image in layers, from back to front. Each layer is an image key.
struct ParallaxImage {
    std::vector<std::string> Layers;
};

/// Shows a `ParallaxImage`, whose layers move by different distances when the owner scrolls. While
/// it is locked, it only shows the first layer, which doesn't move. Its parts are
/// "parallax-component-container" and, inside it, "parallax-image-container".
class ParallaxComponent : public VisualElementWithSubscriptions {
public:
    std::function<void(bool isLocked)> OnSetLockedCallback;

    /// Replaces the previous image.
    void SetParallaxImage(const ParallaxImage& image, bool loadImages = true);
    /// Loads the layers that are visible in the current state, locked or not, and releases the
    /// others.
    void LoadBackgroundImages();
    bool HaveImagesLoaded() const { return _haveImagesLoaded; }
    /// Loads the layers that become visible, unless the image is unlocked before any layers have
    /// been loaded.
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
    std::vector<Layer> _layers;  // the last one is for the locked state
    bool _haveImagesLoaded = false, _isLocked = false;
};

}  // namespace ui
