/*
 * Lets nodes follow a place of a character or the game's camera. EnsureInstalled adds one entry to
 * the frame loop for each kind of source, and each entry runs ApplyAll, which updates the active
 * components of that kind. The source is looked up anew on each update, so characters and cameras
 * may come and go; while there is none, the node stays where it is.
 */
#include "render/pipeline/MxTransformRequester.h"

#include "engine/device/Log.h"
#include "render/pipeline/MxCamera.h"

namespace render {

using engine::FrameLoop, engine::Node;

void MxTransformRequester::ApplyAll(Source source) {
    const auto& all = ActiveComponents();
    for (size_t i = 0; i < all.size(); ++i) {
        MxTransformRequester& requester = *all[i];
        if (requester.config.source != source) continue;
        // Catching inside the loop lets the remaining components update when one throws.
        try {
            requester.ApplyTransform();
        } catch (...) {
            // The exchange sets the flag and returns its old value, so only the first failure of a
            // component gets logged, though it is tried again on each call.
            if (!std::exchange(requester._hasFailed, true)) {
                engine::Log::Exception(std::current_exception(), requester.Name());
            }
        }
    }
}

void MxTransformRequester::ApplyTransform() {
    if (config.requestedProperties == PropertyBits::None) return;
    const Node* const source =
        config.source == Source::Character ? GetCharacterTransform() : GetCameraTransform();
    if (!source) return;
    const Vector3 r = config.localRotation;
    if (MxBits::Any(config.requestedProperties, PropertyBits::Rotation)) {
        // With the source's rotation on the left, the configured angles turn the node about the
        // source's axes rather than the world's.
        SceneNode().SetRotation(source->Rotation() * engine::Quaternion::Euler(r.x, r.y, r.z));
    }
    if (MxBits::Any(config.requestedProperties, PropertyBits::Position)) {
        SceneNode().SetPosition(source->TransformPoint(config.localPosition));
    }
}

const Node* MxTransformRequester::GetCameraTransform() const {
    // The first active camera of the base type wins. Nodes that have no engine camera are passed
    // over.
    for (const MxCamera* const candidate : MxCamera::ActiveComponents()) {
        const auto* const camera = candidate->SceneNode().GetComponent<engine::Camera>();
        if (camera && MxCamera::GetType(*camera) == MxCameraType::GameSceneBase) {
            return &camera->SceneNode();
        }
    }
    return nullptr;
}

const Node* MxTransformRequester::GetCharacterTransform() const {
    // The target is relative to this component's own layer, so the same config works for whichever
    // fighter it is attached to.
    const MxRenderingLayerIndex layer =
        MxRenderingLayerMask::GetRelative(RenderingLayerIndex, config.characterTarget);
    for (MxCharacterPlaces* const character : MxCharacterPlaces::ActiveComponents()) {
        if (character->RenderingLayerIndex != layer) continue;
        // If this character lacks the place, the search goes on, as another component on the same
        // layer may have it.
        if (const Node* const place = character->transforms[config.characterTransform].Get()) {
            return place;
        }
    }
    return nullptr;
}

// May be called repeatedly: a marker that is already in the loop is skipped. The hooks are checked
// separately, so one whose anchor was missing is tried again on the next call.
void MxPlayerLoopHooks::EnsureInstalled(FrameLoop& loop) {
    using Source = MxTransformRequester::Source;
    const struct {
        const char *Marker, *Anchor;
        Source Follows;
        bool (FrameLoop::*Insert)(std::string_view, engine::FrameEntry);
    } hooks[] = {
        {Marker_PreParticles, FrameLoop::Particles, Source::Character, &FrameLoop::InsertBefore},
        {Marker_PostLateUpdate, FrameLoop::VirtualCameras, Source::MainCamera,
         &FrameLoop::InsertAfter}};
    for (const auto& [marker, anchor, source, insert] : hooks) {
        if (loop.Contains(marker)) continue;
        // The source is captured by value because the entry outlives this loop.
        const auto run = [source] { MxTransformRequester::ApplyAll(source); };
        if (!(loop.*insert)(anchor, {marker, run, {}})) {
            engine::Log::Error(std::string("[MxPlayerLoopHooks] PlayerLoop injection failed: could "
                                           "not find anchor=") +
                               anchor + " for marker=" + marker + ".");
        }
    }
}

}  // namespace render
