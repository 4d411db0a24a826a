#pragma once

#include "render/pipeline/MxRenderingConfig.h"

namespace render {

/// The parts of the game between which the renderer distinguishes.
enum class MxRendererWorldSubStateId : std::int32_t {
    Fight = 0,
    FightIntroLeft = 1,
    FightIntroRight = 2,
    FightOutroLeft = 3,
    FightOutroRight = 4,
    FightPostFightLeft = 5,
    FightPostFightRight = 6,
    FightResultsScreen = 7,
    FightPreStart = 8,
    FrontEnd = 256,
};
enum class MxRendererWorldStateId : std::int32_t { Fight = 0, FrontEnd = 256 };

/// State by which the game controls the renderer, which reads it once a frame. There is a single
/// instance. Main thread only.
struct MxRendererWorldContext {
    static inline bool CamerasEnabled = true;
    static inline MxRendererWorldSubStateId SubStateId = MxRendererWorldSubStateId::Fight;
    /// What may be drawn at all. Code that changes this must restore the previous value.
    static inline MxPipelineFlags pipelineFlags = MxPipelineFlags::All;
    static inline std::optional<MxShadowCullingOverride> shadowCullingOverride;

    /// Number of frames that have shown a scene, of shadow cascades that were set up, and of
    /// cascades to which the culling override was applied.
    static inline int SceneCameraRenderCount = 0;
    static inline int ShadowCascadeAskedCount = 0;
    static inline int ShadowCullingOverrideAppliedCount = 0;

    static MxRendererWorldStateId StateId() {
        return static_cast<MxRendererWorldStateId>(static_cast<int>(SubStateId) & 0xFF00);
    }
    static MxRootBoneConfig GetActiveRootBoneConfig();
};

}  // namespace render
