#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Renderer.h"

namespace ui {

enum class SphereStyle { Default, Common, Rare, Legendary };
ENUM_NAMES(SphereStyle, Default, Common, Rare, Legendary)
enum class SphereDistribution { Random, EvenlySpaced };
ENUM_NAMES(SphereDistribution, Random, EvenlySpaced)

/// A layer of small sprites that are spread over the inside of a sphere and face its center.
struct SpriteLayerSettings {
    float Radius = 10;
    int SpriteCount = 100;
    engine::Vector2 ScaleRange{1, 1.5f};
    std::vector<engine::Ref<engine::Sprite>> AvailableSprites;  ///< must all belong to one texture
    SphereDistribution Distribution = SphereDistribution::Random;
    float JitterAmount = 0.2f;           ///< random displacement of evenly spaced sprites
    engine::Vector3 ExtraRotationSpeed;  ///< added to the rotation of the sphere
    engine::Ref<engine::Material> Material;
    FIELDS(SpriteLayerSettings, Radius, SpriteCount, ScaleRange, AvailableSprites, Distribution,
           JitterAmount, ExtraRotationSpeed, Material)
};

/// The colors of a style: that of the sphere, and one for each layer.
struct StylePalette {
    SphereStyle Style = SphereStyle::Default;
    engine::Color Solid;
    std::vector<engine::Color> Layers;
    FIELDS(StylePalette, Style, Solid, Layers)
};

/// The slowly rotating sphere behind the summon screen, seen from inside. It has a single color,
/// with layers of sprites in front of it. Each layer is one mesh. A change of style also creates
/// the sprites anew, at other places.
class LayeredSphereBackground final : public engine::Component {
public:
    engine::Ref<engine::Renderer> SolidSphere;
    std::vector<SpriteLayerSettings> Layers;
    std::vector<StylePalette> Palettes;
    /// In degrees per second, about the axes of the world.
    engine::Vector3 RotationSpeed{0.5f, 0.5f, 0.2f};
    OBJECT_FIELDS(LayeredSphereBackground, Component, SolidSphere, Layers, Palettes, RotationSpeed)

    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    /// Everything is transparent if there is no palette for the style.
    void SetStyle(SphereStyle style);
    /// Rotates the sphere to a random orientation, and speeds the rotation up by `multiplier`. The
    /// speed eases back to normal.
    void BoostRotation(float multiplier, float easeDuration);
    /// Accelerates the rotation up to `multiplier` times the normal speed, to which it then
    /// returns.
    void RampRotation(float multiplier, float duration);

    /// Returns points on the unit sphere, along a spiral from the upper to the lower pole.
    static std::vector<engine::Vector3> GenerateFibonacciSpherePoints(int count, float jitter);

    void OnCreate() override;
    void Update() override;
    void OnDisable() override;

private:
    struct Layer {
        engine::Ref<engine::MeshRenderer> Shown;
        std::unique_ptr<engine::Mesh> Shape;
        engine::Vector3 RotationSpeed;
    };

    void SetVisible(bool visible);
    void GenerateSphere(const StylePalette& palette);
    Layer GenerateSpriteLayer(const SpriteLayerSettings& settings, engine::Color color);
    engine::Routine ChangeSpeed(float duration, std::function<float(float share)> speed);

    std::vector<Layer> _layers;
    bool _isVisible = true;
    float _speed = 1;
    engine::RoutineId _speeding = 0;
};

}  // namespace ui
