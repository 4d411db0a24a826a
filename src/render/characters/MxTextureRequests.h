#pragma once

#include "engine/assets/ReadAsset.h"
#include "engine/graphics/CommandList.h"
#include "render/characters/MxCharacterEffects.h"

namespace render {

enum class MxCharacterPoseType { VfxDash, VfxTagIn };
ENUM_NAMES(MxCharacterPoseType, VfxDash, VfxTagIn)

struct MxCharacterPose {
    MxCharacterPoseType poseType = MxCharacterPoseType::VfxDash;
    Ref<engine::NodeAsset> objectTemplate;  ///< the character, standing still
    FIELDS(MxCharacterPose, poseType, objectTemplate)
};

/// Poses of a character of which effects show pictures.
class MxCharacterPosesComponent final : public engine::Component {
public:
    std::vector<MxCharacterPose> poses;
    OBJECT_FIELDS(MxCharacterPosesComponent, Component, poses)
};

/// Shows such a picture on the renderer beside it, as `_MainTex`.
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

/// Draws each pose that is asked for once for each layer, with four copies that trail it, and keeps
/// the picture for as long as somebody shows it. Main thread.
class MxTextureRequestManager {
public:
    /// Those before which no template is are forgotten.
    static void SubmitRequest(MxPoseTextureRequest& request, const MxCharacterPosesComponent& poses,
                              MxRenderingLayerIndex layer);

    /// Says to shaders how things on a layer are lit.
    using SetLighting = std::function<void(MxRenderingLayerIndex)>;
    /// Records the drawing of all that is new and hands it out. False when there was nothing, and
    /// nothing has been recorded.
    bool ProcessPending(engine::CommandList& commands, const SetLighting& setLighting);
    /// Gives up a picture that nobody shows any more, at most one in each frame.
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
    size_t _examined = 0;  // so many times, one after the other
};

}  // namespace render
