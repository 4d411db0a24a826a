#pragma once

#include <optional>
#include <vector>

#include "engine/core/MxGraphicsComponent.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace engine {

enum class ShadowMode { Off, On, TwoSided, ShadowsOnly };
ENUM_NAMES(ShadowMode, Off, On, TwoSided, ShadowsOnly)

/// Base class of components that draw a mesh at their node, with one material for each of its
/// parts.
class Renderer : public MxGraphicsComponent<Renderer> {
public:
    /// The materials, which other renderers may use as well. Parts without a material aren't drawn.
    std::vector<Ref<Material>> SharedMaterials;
    std::uint32_t RenderingLayerMask = 1;
    engine::ShadowMode ShadowMode = engine::ShadowMode::On;
    /// Among transparent objects, those with a higher order are drawn on top, regardless of
    /// distance.
    int SortingOrder = 0;
    /// The index of the lightmap that contains the object's baked light, and the area that it uses
    /// there: scale factors, then offsets.
    int LightmapIndex = -1;
    Vector4 LightmapScaleOffset{1, 1, 0, 0};
    /// Bounds in local space that replace those of the mesh.
    std::optional<Bounds> LocalBounds;

    OBJECT_FIELDS(Renderer, Component, SharedMaterials, RenderingLayerMask, ShadowMode,
                  SortingOrder, LightmapIndex, LightmapScaleOffset)

    /// Sets values that take precedence over those of the material, either for all slots or for
    /// one. Those for one slot have the highest precedence. The set is copied.
    void SetPropertyBlock(const PropertySet& properties) { _properties = properties; }
    void SetPropertyBlock(const PropertySet& properties, int slot);
    const PropertySet& PropertyBlock() const { return _properties; }
    const PropertySet* PropertyBlock(int slot) const;

    /// Returns null while there is nothing to show.
    virtual const Mesh* ShownMesh() const = 0;
    /// Called before the renderer is drawn.
    virtual void Prepare() {}
    /// Returns whether the winding of the triangles is reversed, because of negative scales of the
    /// node and its ancestors or, for a skinned mesh, of its bones.
    virtual bool IsMirrored() const;
    /// Returns the transform that applies to the bounds and is passed to shaders.
    virtual const Matrix4x4& Place() const;
    /// Returns the bounds in world space.
    Bounds WorldBounds() const;
    /// Returns whether a camera has drawn this renderer in the last frame.
    bool IsVisible() const;

protected:
    PropertySet _properties;

private:
    friend class SceneRenderer;

    std::vector<PropertySet> _slotProperties;
    int _drawnFrame = -1;
    std::uint64_t _preparedFor = 0;  // number of the last picture for which `Prepare` was called
};

class MeshRenderer final : public Renderer {
public:
    Ref<engine::Mesh> Mesh;
    OBJECT_FIELDS(MeshRenderer, Renderer, Mesh)

    const engine::Mesh* ShownMesh() const override { return Mesh.Get(); }
};

/// A part of a texture that is shown upright in the world.
class Sprite final : public Object {
public:
    /// `area` is in pixels of the texture; `pivot` is relative to the area, from 0 to 1.
    explicit Sprite(engine::Texture& texture, Rect area = {}, Vector2 pivot = {0.5f, 0.5f},
                    float pixelsPerUnit = 100);

    engine::Texture* Texture() const { return _texture.Get(); }
    const Mesh& Shape() const { return _shape; }
    Vector2 Size() const { return static_cast<Vector2>(_shape.Bounds.Size()); }

private:
    Ref<engine::Texture> _texture;
    Mesh _shape;
};

/// Passes the sprite's texture to the shader as _BaseMap, and the color as _Color.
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

/// The sun, ambient light, or a lamp (a point or spot light). Only the strongest sun and the
/// strongest ambient light count, and only the lamps that reach what a camera sees.
class Light final : public MxGraphicsComponent<Light> {
public:
    LightKind Kind = LightKind::Directional;
    engine::Color Color = engine::Color::White;
    float Intensity = 1;
    float Range = 10;  ///< of lamps
    /// The angles of a spot's whole cone and of its bright center.
    float SpotAngle = 30, InnerAngle = 20;
    bool CastsShadows = false;
    int CullingMask = -1;  ///< one bit for each layer that the light affects
    std::uint32_t RenderingLayers = 1;
    /// A texture that the sun's light passes through, perpendicular to its direction. Its size is
    /// in meters.
    Ref<Texture> Cookie;
    Vector2 CookieSize{1, 1}, CookieOffset;
    OBJECT_FIELDS(Light, Component, Kind, Color, Intensity, Range, SpotAngle, InnerAngle,
                  CastsShadows, CullingMask, RenderingLayers, Cookie, CookieSize, CookieOffset)

    /// Returns the linear color multiplied by the intensity.
    engine::Color FinalColor() const;
};

}  // namespace engine
