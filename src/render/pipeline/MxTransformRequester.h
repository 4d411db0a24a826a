#pragma once

#include "engine/core/FrameLoop.h"
#include "engine/core/MxGraphicsComponent.h"
#include "render/pipeline/MxRenderingLayerMask.h"

namespace render {

/// A character with attachment places that other nodes can follow. Base class of
/// `MxCharacterEffectLayers`.
class MxCharacterPlaces : public engine::MxGraphicsComponent<MxCharacterPlaces>,
                          public IMxRenderingLayerComponent {
public:
    MxCharacterTransforms transforms;
    OBJECT_FIELDS(MxCharacterPlaces, Component, transforms)
};

/// Keeps its node at a place of a character, or in front of the camera.
class MxTransformRequester final : public engine::MxGraphicsComponent<MxTransformRequester>,
                                   public IMxRenderingLayerComponent {
public:
    enum class Source { MainCamera, Character };
    enum class PropertyBits : std::int32_t { None = 0, Position = 1, Rotation = 2 };
    struct Config {
        MxTransformRequester::Source source = MxTransformRequester::Source::MainCamera;
        PropertyBits requestedProperties = PropertyBits::None;
        Vector3 localPosition, localRotation;  ///< relative to the source; rotation in degrees
        MxRenderingLayerRelative characterTarget = MxRenderingLayerRelative::Self;
        MxCharacterTransformId characterTransform = MxCharacterTransformId::Hips;
        FIELDS(Config, source, requestedProperties, localPosition, localRotation, characterTarget,
               characterTransform)
    };
    Config config;
    OBJECT_FIELDS(MxTransformRequester, Component, config)

    /// Updates all components that follow this kind of source. If one throws, its node stays where
    /// it is, and the first failure is logged.
    static void ApplyAll(Source source);

    void ApplyTransform();

private:
    const engine::Node* GetCameraTransform() const;
    const engine::Node* GetCharacterTransform() const;

    bool _hasFailed = false;
};
constexpr bool IsFlags(MxTransformRequester::PropertyBits) { return true; }

/// Updates the components in the frame loop: those that follow characters before particles are
/// simulated, those that follow the camera once it has moved.
namespace MxPlayerLoopHooks {
inline constexpr const char *Marker_PreParticles = "Marker_PreParticles",
                            *Marker_PostLateUpdate = "Marker_PostLateUpdate";
void EnsureInstalled(engine::FrameLoop& loop);
}  // namespace MxPlayerLoopHooks

}  // namespace render
