#pragma once

#include "engine/assets/ReadAsset.h"
#include "engine/graphics/CommandList.h"
#include "render/characters/MxCharacterEffects.h"

namespace render {

enum class MxCharacterPoseType { VfxDash, VfxTagIn };
ENUM_NAMES(MxCharacterPoseType, VfxDash, VfxTagIn)

struct MxCharacterPose {
    MxCharacterPoseType poseType = MxCharacterPoseType::VfxDash;
    Ref<engine::NodeAsset> objectTemplate;  ///< the character in this pose
    FIELDS(MxCharacterPose, poseType, objectTemplate)
};

/// Poses of a character that effects show as textures.
class MxCharacterPosesComponent final : public engine::Component {
public:
    std::vector<MxCharacterPose> poses;
    OBJECT_FIELDS(MxCharacterPosesComponent, Component, poses)
};

/// Shows a picture of a pose on the renderer of the same node, as `_MainTex`.
class MxPoseTextureRequest : public engine::Component {
public:
    OBJECT_FIELDS(MxPoseTextureRequest, Component)
    virtual MxCharacterPoseType GetPoseType() const = 0;
};
class MxPoseTextureRequestDashVfx final : public MxPoseTextureRequest {
public:
    OBJECT_FIELDS(MxPoseTextureRequestDashVfx, MxPoseTextureRequest)
    MxCharacterPoseType GetPoseType() const override { return MxCharacterPoseType::VfxDash; }
};
class MxPoseTextureRequestTagInVfx final : public MxPoseTextureRequest {
public:
    OBJECT_FIELDS(MxPoseTextureRequestTagInVfx, MxPoseTextureRequest)
    MxCharacterPoseType GetPoseType() const override { return MxCharacterPoseType::VfxTagIn; }
};

/// Renders each requested pose once for each layer, with four copies trailing behind it, and keeps
/// the texture as long as a request uses it. Main thread only.
class MxTextureRequestManager {
public:
    /// The request is processed in the next frame. Ignored if `poses` lacks its pose.
    static void SubmitRequest(MxPoseTextureRequest& request, const MxCharacterPosesComponent& poses,
                              MxRenderingLayerIndex layer);

    /// Sets the shader values with which objects on a layer are lit.
    using SetLighting = std::function<void(MxRenderingLayerIndex)>;
    /// Records the drawing of new textures, and assigns textures to all pending requests. Returns
    /// false if nothing was recorded.
    bool ProcessPending(engine::CommandList& commands, const SetLighting& setLighting);
    /// Examines one texture, and frees it if no request uses it any more.
    void EndFrame();

    static constexpr int Size = 512;

private:
    struct Entry {
        Ref<engine::NodeAsset> Template;
        MxRenderingLayerIndex Layer;
        std::unique_ptr<engine::Texture> Texture;
        std::vector<Ref<MxPoseTextureRequest>> Requests;
    };
    Entry& EntryFor(engine::NodeAsset& pose, MxRenderingLayerIndex layer);
    void Draw(engine::CommandList& commands, Entry& entry);

    std::vector<Entry> _entries;
    size_t _examined = 0;  // number of `EndFrame` calls, which examine the entries in turn
};

}  // namespace render
