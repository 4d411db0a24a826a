#pragma once

#include "render/pipeline/MxRenderingConfig.h"

namespace render {

/// The moment of the game, as far as the picture depends on it.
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

/// What the game tells the renderer, which reads it once a frame. One record; main thread.
struct MxRendererWorldContext {
    static inline bool CamerasEnabled = true;
    static inline MxRendererWorldSubStateId SubStateId = MxRendererWorldSubStateId::Fight;
    /// What may be drawn at all. Whoever changes it puts back what he has found.
    static inline MxPipelineFlags pipelineFlags = MxPipelineFlags::All;
    static inline std::optional<MxShadowCullingOverride> shadowCullingOverride;

    /// So many frames have shown a scene, and so many parts of shadow maps were aimed.
    static inline int SceneCameraRenderCount = 0;
    static inline int ShadowCascadeAskedCount = 0;
    static inline int ShadowCullingOverrideAppliedCount = 0;

    static MxRendererWorldStateId StateId() {
        return static_cast<MxRendererWorldStateId>(static_cast<int>(SubStateId) & 0xFF00);
    }
    static MxRootBoneConfig GetActiveRootBoneConfig();
};

}  // namespace render
