/*
 * Places nodes at attachment points, advances the effects below a node, drives a spline constraint
 * and plays an animation, each for as long as a clip lasts. A clip takes hold of its target in
 * `OnBehaviourPlay`, updates it in `ProcessFrame` and lets go of it in `OnBehaviourPause`, so the
 * later calls rely on what the first one stored. `ShowTrack` already finds its node and samplers
 * in `OnCreate`. If a target isn't found, the stored reference stays null and the later calls do
 * nothing.
 */
#include "fight/timelines/EffectClips.h"

#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "fight/figures/AttachmentTransforms.h"

namespace fight {

using engine::Vector3;

void TimelineAttachment::Attach(engine::Node& object, const engine::Node& owner,
                                AttachmentTransforms* points,
                                const TimelineAttachmentSettings& settings) {
    // Cleared before the lookup, so that after a failed one `Follow` and `Detach` don't act on the
    // node of an earlier call.
    _object = nullptr;
    engine::Node* const point = points ? points->GetTransform(settings.AttachmentID) : nullptr;
    if (!point) return;
    engine::Node* parent = points->GetTransform(settings.RotationAttachmentID);
    if (settings.RotationAttachmentID.empty() || !parent) parent = point;
    // The offset is in the space of `point`, but the node may become a child of another one, so
    // the place is passed on in world space.
    const Vector3 place = point->TransformPoint(settings.PositionOffset);
    const Vector3 size = owner.LocalScale();
    object.SetParent(parent);
    object.SetLocalPosition(parent->InverseTransformPoint(place));
    object.SetLocalRotation(engine::Quaternion::Euler(settings.RotationOffset));
    // The signs of the owner's scale are dropped, so a mirrored owner doesn't mirror the node: -1
    // with a setting of 2 gives 2. A negative setting still mirrors it.
    object.SetLocalScale({std::abs(size.x) * settings.Scale.x, std::abs(size.y) * settings.Scale.y,
                          std::abs(size.z) * settings.Scale.z});
    _object = object;
    _point = point;
    _offset = settings.PositionOffset;
    _smoothTime = settings.SmoothTime;
    _place = object.Position();
    _velocity = {};
}

void TimelineAttachment::Follow() {
    if (_smoothTime <= 0 || !_object || !_point) return;
    // Continues from the stored world position and not from the node's current one, which has
    // already moved along with its parent.
    _place = SmoothDamp(_place, _point->TransformPoint(_offset), _velocity, _smoothTime,
                        std::numeric_limits<float>::infinity(), engine::Time().delta);
    _object->SetPosition(_place);
}

void TimelineAttachment::Detach(engine::Node& owner) {
    if (_object) _object->SetParent(&owner);
    _object = nullptr;
}

void AttachToCharacterClip::OnBehaviourPlay() {
    if (Object)
        _attachment.Attach(*Object, *Run().Owner, FindBound<AttachmentTransforms>(), Settings);
}

void SplineConstraintClip::OnBehaviourPlay() {
    if (Constraint) Constraint->AllowSimulate = true;
}

void SplineConstraintClip::ProcessFrame() {
    if (Constraint) Constraint->Evaluate(Share(), Weight() * Influence);
}

void SplineConstraintClip::OnBehaviourPause() {
    if (Constraint) Constraint->AllowSimulate = false;
}

void ShowTrack::OnCreate() {
    _node = Run().Owner->Find(Node);
    if (!_node) {
        return engine::Log::Warning("The timeline " + Run().Owner->Name() + " has no node " + Node);
    }
    _samplers = _node->GetComponentsInChildren<IVFXSampler>(true);
    // Seeding also draws the films of effects, which would take too long when they are shown.
    Sow();
    _node->SetActive(false);
}

void ShowTrack::Sow() {
    constexpr int Many = 1 << 30;
    std::uint32_t seed = Seed ? Seed : static_cast<std::uint32_t>(engine::Random::Range(1, Many));
    // Each sampler gets its own number: a seed of 5 gives 5, 6 and 7 to three of them.
    for (IVFXSampler* const sampler : _samplers) sampler->SetRandomSeed(seed++);
}

void ShowTrack::OnBehaviourPlay() {
    if (!_node) return;
    if (AttachmentSettings) {
        _attachment.Attach(*_node, *Run().Owner, FindBound<AttachmentTransforms>(),
                           *AttachmentSettings);
    }
    _node->SetActive(true);
    // A fixed seed makes each showing look the same, while 0 draws new numbers here.
    Sow();
    for (IVFXSampler* const sampler : _samplers) sampler->Play();
    // Makes the next `ProcessFrame` simulate from the beginning.
    _simulated = -1;
}

void ShowTrack::ProcessFrame() {
    if (!_node) return;
    _attachment.Follow();
    const float step = Time() - _simulated;
    const bool isBack = _simulated < 0 || step < 0;
    // Looping effects continue when the timeline starts over.
    const bool wraps = _simulated >= 0 && -step > Length() / 2;
    for (IVFXSampler* const sampler : _samplers) {
        if (wraps && sampler->IsLooping()) {
            sampler->Simulate(Length() + step, false, Share());
        } else {
            sampler->Simulate(isBack ? Time() : step, isBack, Share());
        }
    }
    _simulated = Time();
}

void ShowTrack::OnBehaviourPause() {
    Hide(false);
    if (_node) _attachment.Detach(*Run().Owner);
}

void ShowTrack::Hide(bool atOnce) {
    if (!_node) return;
    bool flies = false;
    // `|=` calls `Stop` on each sampler, while `||` would skip the rest after the first that
    // returns true.
    for (IVFXSampler* const sampler : _samplers) flies |= sampler->Stop(atOnce);
    _node->SetActive(flies);
}

void ClipTrack::OnBehaviourPlay() {
    _animator = FindBound<engine::Animator>();
    if (_animator) _id = _animator->AddClip(Clip);
}

void ClipTrack::ProcessFrame() {
    if (_animator) _animator->SetClipTime(_id, ClipTime + Time());
}

void ClipTrack::OnBehaviourPause() {
    if (_animator) _animator->RemoveClip(_id);
    // The ID is valid only while the animator is set, so both end here.
    _animator = nullptr;
}

}  // namespace fight
