/*
 * Builds one element per image layer, plus a last one that repeats the first image for the locked
 * state. `SetParallaxImage` fills `_layers`, and the other methods walk that list, so its order
 * decides which inset, distance and image each layer gets. `_layers` holds plain pointers, while
 * the containers keep the elements alive.
 */
#include "ui/widgets/base/ParallaxComponent.h"

#include "ui/foundation/cache/AsyncImage.h"

namespace ui {

namespace {

// How far each layer moves, and its insets at both sides in percent. Negative insets make the image
// wider than the container.
constexpr float LayerMoves[] = {20, 15, 10, 5, -5, -10};
constexpr float LayerInsets[] = {-30, -20, -10, -5, -2};
constexpr float ParallaxMultiplier = 3;

}  // namespace

void ParallaxComponent::SetParallaxImage(const ParallaxImage& image, bool loadImages) {
    // The elements must leave the tree before the list is cleared, because the list has the only
    // pointers to them here. If a container is missing or the image is empty, the component stays
    // without layers.
    for (const Layer& layer : _layers) layer.Mover->RemoveFromHierarchy();
    _layers.clear();
    _haveImagesLoaded = false;
    Element* const root = Q("parallax-component-container");
    Element* const moving = Q("parallax-image-container");
    if (!root || !moving || image.Layers.empty()) return;
    for (const std::string& key : image.Layers) {
        const std::string index = std::to_string(_layers.size());
        AddNewLayer(*moving, "parallax-layer-" + index, "parallax-layer-texture-" + index, key);
    }
    // This must be added last, because `LoadBackgroundImages` takes the last entry for the locked
    // one. It goes into the root, not into the moving container.
    AddNewLayer(*root, "locked-layer", "locked-layer-texture", image.Layers.front());
    if (loadImages) LoadBackgroundImages();
}

void ParallaxComponent::AddNewLayer(Element& container, const std::string& name,
                                    const std::string& textureName, const std::string& key) {
    const auto layer = std::make_shared<Element>();
    layer->SetName(name);
    layer->AddClass("layer");
    const auto texture = std::make_shared<AsyncImage>();
    texture->SetName(textureName);
    texture->AddClass("layer-texture");
    // The new layer isn't in `_layers` yet, so the size is its index. From the sixth on, layers
    // get no inline insets.
    if (const size_t index = _layers.size(); index < std::size(LayerInsets)) {
        texture->InlineStyle().SetLeft(toolkit::Length::Percent(LayerInsets[index]));
        texture->InlineStyle().SetRight(toolkit::Length::Percent(LayerInsets[index]));
    }
    layer->Add(texture);
    container.Add(layer);
    _layers.push_back({layer.get(), texture.get(), key});
}

void ParallaxComponent::LoadBackgroundImages() {
    if (_layers.empty()) return;
    for (const Layer& layer : _layers) {
        const bool isForLocked = &layer == &_layers.back();
        // With three image layers there are four entries: unlocked, the first three get their keys
        // and the last gets ""; locked, it is the other way round.
        layer.Texture->SetImageKey(isForLocked == _isLocked ? layer.Key : "");
    }
    _haveImagesLoaded = true;
}

void ParallaxComponent::SetLocked(bool locked) {
    _isLocked = locked;
    if (locked || _haveImagesLoaded) LoadBackgroundImages();
    // Calls a copy, so the callback may replace `OnSetLockedCallback` while it runs.
    if (const auto callback = OnSetLockedCallback) callback(locked);
}

void ParallaxComponent::SetParallaxPosition(float position) {
    if (_isLocked) return;
    for (size_t i = 0; i < std::min(_layers.size(), std::size(LayerMoves)); ++i) {
        // At position 1, the first layer moves by 1 * 3 * 20 = 60 and the fifth by -15, against
        // the others.
        _layers[i].Mover->SetTransformPosition(
            {position * ParallaxMultiplier * LayerMoves[i], 0, 0});
    }
}

}  // namespace ui
