#pragma once

#include "engine/core/Curve.h"
#include "engine/core/Node.h"
#include "engine/graphics/LineRenderer.h"

namespace fight {

/// Draws flickering lightning arcs with the line renderer of its node and makes a light flash with
/// them. If several emitters share a light, the brightest flash wins.
class LightningEmitter2D final : public engine::Component {
public:
    /// Direction of the arcs, in the x-y plane of `EmitterOrigin`.
    engine::Vector2 LocalAimAxis{0, 1};
    engine::Ref<engine::Node> EmitterOrigin;  ///< null for the component's own node
    float MinRadius = 1, MaxRadius = 5;       ///< length of an arc
    float SpreadAngle = 90;                   ///< degrees
    engine::Ref<engine::Material> LightningMaterial;
    int Segments = 15;
    float WidthMultiplier = 0.05f;
    engine::Curve WidthCurve{{{0, 0.1f}, {0.5f, 1}, {1, 0.1f}}};
    float MicroNoiseMagnitude = 0.1f;  ///< random offset that changes with each redraw
    float MacroNoiseMagnitude = 0.6f;  ///< offset of the precomputed shapes
    float MacroNoiseFrequency = 4;
    int FrameRate = 24;        ///< redraws per second; 0 redraws in every frame
    float ArcLifetime = 0.1f;  ///< seconds
    float MinSpawnDelay = 0.1f, MaxSpawnDelay = 0.5f;
    int PrecomputedShapes = 10;
    engine::Ref<engine::Light> DirectionalLight;
    float FlashIntensity = 1.5f;
    engine::Curve FlashCurve{{{0, 1}, {0.2f, 0.8f}, {1, 0}}};
    OBJECT_FIELDS(LightningEmitter2D, Component, LocalAimAxis, EmitterOrigin, MinRadius, MaxRadius,
                  SpreadAngle, LightningMaterial, Segments, WidthMultiplier, WidthCurve,
                  MicroNoiseMagnitude, MacroNoiseMagnitude, MacroNoiseFrequency, FrameRate,
                  ArcLifetime, MinSpawnDelay, MaxSpawnDelay, PrecomputedShapes, DirectionalLight,
                  FlashIntensity, FlashCurve)

    bool IsActive() const { return _isActive; }

    void OnCreate() override;
    void Update() override;
    void LateUpdate() override;
    void OnDisable() override;

private:
    using Shape = std::vector<engine::Vector3>;

    Shape MakeShape() const;
    void StartWaiting();
    void StartArc();
    void Draw();

    engine::Ref<engine::LineRenderer> _line;
    std::vector<Shape> _shapes;
    size_t _shape = 0;
    bool _isActive = false;
    float _stateTime = 0, _drawingTime = 0, _wait = 0;
    const engine::Light* _lit = nullptr;  // the light whose intensity this emitter has changed
};

}  // namespace fight
