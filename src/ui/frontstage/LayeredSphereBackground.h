#pragma once

#include <memory>
#include <vector>

#include "engine/graphics/Renderer.h"

namespace ui {

enum class SphereStyle { Default, Common, Rare, Legendary };
ENUM_NAMES(SphereStyle, Default, Common, Rare, Legendary)
enum class SphereDistribution { Random, EvenlySpaced };
ENUM_NAMES(SphereDistribution, Random, EvenlySpaced)

/// Small pictures all over the inside of a sphere, which look at its middle.
struct SpriteLayerSettings {
    float Radius = 10;
    int SpriteCount = 100;
    engine::Vector2 ScaleRange{1, 1.5f};
    std::vector<engine::Ref<engine::Sprite>> AvailableSprites;  ///< parts of one texture
    SphereDistribution Distribution = SphereDistribution::Random;
    float JitterAmount = 0.2f;           ///< of those that are evenly spaced
    engine::Vector3 ExtraRotationSpeed;  ///< on top of the sphere's
    engine::Ref<engine::Material> Material;
    FIELDS(SpriteLayerSettings, Radius, SpriteCount, ScaleRange, AvailableSprites, Distribution,
           JitterAmount, ExtraRotationSpeed, Material)
};

/// The colours of a style: of the sphere, and of each layer.
struct StylePalette {
    SphereStyle Style = SphereStyle::Default;
    engine::Color Solid;
    std::vector<engine::Color> Layers;
    FIELDS(StylePalette, Style, Solid, Layers)
};

/// The sphere that turns slowly behind the summon screen, seen from inside: one colour, and before
/// it layers of pictures, each of which is one mesh. Another style also scatters them anew.
class LayeredSphereBackground final : public engine::Component {
public:
    engine::Ref<engine::Renderer> SolidSphere;
    std::vector<SpriteLayerSettings> Layers;
    std::vector<StylePalette> Palettes;
    engine::Vector3 RotationSpeed{0.5f, 0.5f, 0.2f};  ///< degrees a second about the world's axes
    OBJECT_FIELDS(LayeredSphereBackground, Component, SolidSphere, Layers, Palettes, RotationSpeed)

    void Show() { SetVisible(true); }
    void Hide() { SetVisible(false); }
    /// Transparent where no palette is of that style.
    void SetStyle(SphereStyle style);
    /// Turns it anyhow, and at once so many times as fast; that wears off.
    void BoostRotation(float multiplier, float easeDuration);
    /// Lets it turn ever faster, then as usual again.
    void RampRotation(float multiplier, float duration);

    /// On the unit sphere, along a spiral from the upper to the lower pole.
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
