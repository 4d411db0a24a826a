#pragma once

#include <optional>
#include <vector>

#include "engine/core/MxGraphicsComponent.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace engine {

enum class ShadowMode { Off, On, TwoSided, ShadowsOnly };
ENUM_NAMES(ShadowMode, Off, On, TwoSided, ShadowsOnly)

/// Shows its node: a mesh with a material for each of its parts.
class Renderer : public MxGraphicsComponent<Renderer> {
public:
    /// The assets, which other renderers may show too. A part without a material isn't drawn.
    std::vector<Ref<Material>> SharedMaterials;
    std::uint32_t RenderingLayerMask = 1;
    engine::ShadowMode ShadowMode = engine::ShadowMode::On;
    /// Among transparent things the higher one lies on top, whatever the distance.
    int SortingOrder = 0;
    /// Where light was baked for it, and which part of that is its own: factors, then offsets.
    int LightmapIndex = -1;
    Vector4 LightmapScaleOffset{1, 1, 0, 0};
    /// Bounds in place of the mesh's, seen from the node's place.
    std::optional<Bounds> LocalBounds;

    OBJECT_FIELDS(Renderer, Component, SharedMaterials, RenderingLayerMask, ShadowMode,
                  SortingOrder, LightmapIndex, LightmapScaleOffset)

    /// Values that stand before the material's: for all slots, or, stronger, for one. The set is
    /// copied.
    void SetPropertyBlock(const PropertySet& properties) { _properties = properties; }
    void SetPropertyBlock(const PropertySet& properties, int slot);
    const PropertySet& PropertyBlock() const { return _properties; }
    const PropertySet* PropertyBlock(int slot) const;

    /// None while there is nothing to show.
    virtual const Mesh* ShownMesh() const = 0;
    /// Called before it is drawn.
    virtual void Prepare() {}
    /// Whether its triangles run the other way round: by the scales of its node and those above it,
    /// or, where bones carry the mesh, by theirs.
    virtual bool IsMirrored() const;
    /// The place in the world to which its bounds belong, and which its shaders get.
    virtual const Matrix4x4& Place() const;
    /// The bounds of what is drawn, in the world.
    Bounds WorldBounds() const;
    /// Whether a camera has drawn it in the last frame.
    bool IsVisible() const;

protected:
    PropertySet _properties;

private:
    friend class SceneRenderer;

    std::vector<PropertySet> _slotProperties;
    int _drawnFrame = -1;
    std::uint64_t _preparedFor = 0;  // a picture
};

class MeshRenderer final : public Renderer {
public:
    Ref<engine::Mesh> Mesh;
    OBJECT_FIELDS(MeshRenderer, Renderer, Mesh)

    const engine::Mesh* ShownMesh() const override { return Mesh.Get(); }
};

/// A part of a texture that stands upright in the world.
class Sprite final : public Object {
public:
    /// `area` is in the texture's pixels, `pivot` in shares of it.
    explicit Sprite(engine::Texture& texture, Rect area = {}, Vector2 pivot = {0.5f, 0.5f},
                    float pixelsPerUnit = 100);

    engine::Texture* Texture() const { return _texture.Get(); }
    const Mesh& Shape() const { return _shape; }
    Vector2 Size() const { return static_cast<Vector2>(_shape.Bounds.Size()); }

private:
    Ref<engine::Texture> _texture;
    Mesh _shape;
};

/// Gives its shader the sprite's texture as _BaseMap and the colour as _Color.
class SpriteRenderer final : public Renderer {
public:
    Ref<engine::Sprite> Sprite;
    engine::Color Color = engine::Color::White;
    OBJECT_FIELDS(SpriteRenderer, Renderer, Sprite, Color)

    const Mesh* ShownMesh() const override;
    void Prepare() override;
};

enum class LightKind { Directional, Ambient, Point, Spot };
ENUM_NAMES(LightKind, Directional, Ambient, Point, Spot)

/// The sun, the light from everywhere, or a lamp. Of the first two the strongest one counts, of
/// lamps those that reach what a camera sees.
class Light final : public MxGraphicsComponent<Light> {
public:
    LightKind Kind = LightKind::Directional;
    engine::Color Color = engine::Color::White;
    float Intensity = 1;
    float Range = 10;                       ///< of a lamp
    float SpotAngle = 30, InnerAngle = 20;  ///< of a spot's whole cone, and of its bright middle
    bool CastsShadows = false;
    int CullingMask = -1;  ///< a bit for each layer whose things it lights
    std::uint32_t RenderingLayers = 1;
    /// What the sun's light passes through: a picture that lies across its way, of that size in
    /// metres.
    Ref<Texture> Cookie;
    Vector2 CookieSize{1, 1}, CookieOffset;
    OBJECT_FIELDS(Light, Component, Kind, Color, Intensity, Range, SpotAngle, InnerAngle,
                  CastsShadows, CullingMask, RenderingLayers, Cookie, CookieSize, CookieOffset)

    /// The light's colour with its intensity, as an amount of light.
    engine::Color FinalColor() const;
};

}  // namespace engine
