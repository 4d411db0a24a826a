/*
 * Implements what renderers share, namely property blocks, bounds and visibility, and builds the
 * meshes of sprites. A sprite's shape is made once in its constructor, while `Prepare` passes
 * texture and color on before drawing.
 */
#include "engine/graphics/Renderer.h"

#include "engine/core/World.h"
#include "engine/math/ColorSpace.h"

namespace engine {

void Renderer::SetPropertyBlock(const PropertySet& properties, int slot) {
    const auto index = static_cast<size_t>(slot);
    // Skipped slots get empty sets: if slot 2 is set first, slots 0 and 1 exist too. Growing may
    // move the sets, which invalidates pointers from `PropertyBlock`.
    if (index >= _slotProperties.size()) _slotProperties.resize(index + 1);
    _slotProperties[index] = properties;
}

const PropertySet* Renderer::PropertyBlock(int slot) const {
    const auto index = static_cast<size_t>(slot);
    return index < _slotProperties.size() ? &_slotProperties[index] : nullptr;
}

bool Renderer::IsMirrored() const { return SceneNode().LocalToWorld().IsMirroring(); }

const Matrix4x4& Renderer::Place() const { return SceneNode().LocalToWorld(); }

Bounds Renderer::WorldBounds() const {
    if (LocalBounds) return LocalBounds->Transformed(Place());
    const Mesh* mesh = ShownMesh();
    return mesh ? mesh->Bounds.Transformed(Place()) : Bounds{SceneNode().Position(), {}};
}

// The previous frame counts because the current one may not be drawn yet. The second condition
// keeps -1, for never drawn, from passing in frame 0.
bool Renderer::IsVisible() const { return _drawnFrame >= Time().frame - 1 && _drawnFrame >= 0; }

Sprite::Sprite(engine::Texture& texture, Rect area, Vector2 pivot, float pixelsPerUnit)
    : _texture(texture) {
    const auto width = static_cast<float>(texture.Width());
    const auto height = static_cast<float>(texture.Height());
    if (area == Rect{}) area = {0, 0, width, height};
    const Vector2 size = Vector2{area.width, area.height} / pixelsPerUnit;
    // Puts the pivot at the origin. An area of 200 x 100 pixels at 100 per unit measures 2 x 1, so
    // a centered pivot gives (-1, -0.5).
    const Vector2 low{-pivot.x * size.x, -pivot.y * size.y};
    for (const Vector2 corner : {Vector2{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
        _shape.Positions.emplace_back(low.x + corner.x * size.x, low.y + corner.y * size.y, 0);
        _shape.Uv.push_back(
            {(area.x + corner.x * area.width) / width, (area.y + corner.y * area.height) / height});
    }
    // Both triangles run clockwise when seen from -z.
    _shape.Indices = {0, 2, 1, 1, 2, 3};
    // Also computes the bounds, on which `Size` relies.
    _shape.Apply();
}

const Mesh* SpriteRenderer::ShownMesh() const { return Sprite ? &Sprite->Shape() : nullptr; }

void SpriteRenderer::Prepare() {
    static const PropertyId baseMap = ToPropertyId("_BaseMap"), color = ToPropertyId("_Color");
    // Requires a sprite, so `ShownMesh` must not be null. Setting both values each time restores
    // them after `SetPropertyBlock` has replaced the set.
    _properties.SetTexture(baseMap, Sprite->Texture());
    _properties.SetColor(color, Color);
}

Color Light::FinalColor() const {
    const engine::Color light = ToLinear(Color);
    return {light.r * Intensity, light.g * Intensity, light.b * Intensity, light.a};
}

}  // namespace engine
