#include "ui/foundation/tween/ContentParallaxer.h"

#include "engine/core/World.h"

namespace ui {

void ContentParallaxer::AddItem(ContentParallaxItem item) {
    if (!item.Item) return;
    if (!item.StartingPosition) item.StartingPosition = item.Item->TransformPosition();
    _items.push_back(std::move(item));
}

void ContentParallaxer::Continue() {
    const auto& gravity = engine::World::Current().Input.Gravity;
    if (!gravity) return;
    _gravityAtStart = *gravity;
    _canParallax = true;
}

void ContentParallaxer::Reset() {
    _items.clear();
    _canParallax = false;
}

void ContentParallaxer::Update() {
    const auto& gravity = engine::World::Current().Input.Gravity;
    if (!_canParallax || !gravity) return;
    const toolkit::Vector3 change = _gravityAtStart - *gravity;
    for (const ContentParallaxItem& item : _items) {
        if (!item.Depth) continue;
        const float factor =
            *item.Depth * static_cast<float>(DepthMultiplier) + static_cast<float>(MinDepth);
        item.Item->SetTransformPosition({item.StartingPosition->x - factor * change.x,
                                         item.StartingPosition->y + factor * change.y, 0});
    }
}

}  // namespace ui
