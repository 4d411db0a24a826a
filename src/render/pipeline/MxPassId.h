#pragma once

#include "base/Fields.h"
#include "engine/graphics/CommandList.h"

namespace render {

/// The parts of a frame whose time on the graphics device is measured.
enum class MxPassId {
    FrameBegin,
    AdditionalLightsShadow,
    OnscreenObjects,
    MainLightShadow,
    ScreenSpaceMask,
    ScreenSpaceUi,
    PostProcessing,
    OffscreenPlanarReflect,
    ReflectionsBlur,
    DepthPrepass,
    CopyDepth,
    CopyColor,
    FinalBlit,
    CameraEnd0,
    CameraEnd1,
    CameraEnd2,
    CameraEnd3,
    CameraEnd4,
    CameraEnd5,
    CameraEnd6,
    CameraEnd7,
    FrameEnd,
    Count,  ///< not measured
};
ENUM_NAMES(MxPassId, FrameBegin, AdditionalLightsShadow, OnscreenObjects, MainLightShadow,
           ScreenSpaceMask, ScreenSpaceUi, PostProcessing, OffscreenPlanarReflect, ReflectionsBlur,
           DepthPrepass, CopyDepth, CopyColor, FinalBlit, CameraEnd0, CameraEnd1, CameraEnd2,
           CameraEnd3, CameraEnd4, CameraEnd5, CameraEnd6, CameraEnd7, FrameEnd, Count)

/// Measures what is recorded until it ends, while the config asks for it. The device's times come
/// back, see `engine::RenderBackend::TakeGpuTimes`, as twice the pass's number for its begin and
/// one more for its end.
class MxGpuCounterScope {
public:
    MxGpuCounterScope(MxPassId pass, engine::CommandList& commands);
    ~MxGpuCounterScope();
    MxGpuCounterScope(const MxGpuCounterScope&) = delete;

private:
    engine::CommandList* _commands;  // none: not measured
    int _id;
};

}  // namespace render
