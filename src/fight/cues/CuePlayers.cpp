/*
 * Turns components of the simulation into visible cues on the entities that they target. `Show`
 * applies a component's state in the displayed frames, and `Stop`, where a player has one, takes
 * the change back. Gauge, badge, portrait and bone are simply set again on each call. The render
 * priority and the sticky charges begin something that must end later, so they remember by entity
 * what they have begun, ignore further calls for that entity and look the entry up in `Stop`.
 */
#include "fight/cues/CuePlayers.h"

#include "engine/device/Log.h"
#include "fight/figures/Figure.h"
#include "fight/figures/StickyAttachmentSettings.h"
#include "fight/timelines/TimelineController.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualEntityManager.h"
#include "fight/visuals/VisualFighter.h"
#include "fight/visuals/VisualMap.h"
#include "simulation/fight/effects/PresentedEffects.h"
#include "simulation/model/Strings.h"

namespace fight {

void UIGaugePlayer::Show(EntityRef, const Frames& frames, const Now& now) {
    VisualFighter* const fighter = FindTarget(now.Prev.Target, "UIGaugePlayer");
    if (!fighter) return;
    // Assets are looked up through `Curr`, since `Prev` can be null before the second tick.
    // Missing data leaves the fuel style.
    const auto* const data = frames.Curr->FindAsset(now.Prev.Data);
    const bool isAmmo = data && data->Style == simulation::UIGaugeStyle::Ammo;
    fighter->SetUIGaugeData({.Enabled = true,
                             .Progress = now.Prev.Progress.ToFloat(),
                             .NumPips = now.Prev.NumPips,
                             .CurrentStyle = isAmmo ? GaugeStyle::Ammo : GaugeStyle::Fuel,
                             .CurrentState = static_cast<GaugeState>(now.Prev.CurrentState)});
}

void UIGaugePlayer::Stop(EntityRef, const simulation::ActiveShowUIGaugeComponent& gauge) {
    if (auto* const fighter = FindTarget(gauge.Target, "UIGaugePlayer")) {
        fighter->SetUIGaugeData({});
    }
}

void UIIconPlayer::Show(EntityRef, const Frames& frames, const Now& now) {
    VisualFighter* const fighter = FindTarget(now.Prev.Target, "UIIconPlayer");
    if (!fighter) return;
    const auto* const data = frames.Curr->FindAsset(now.Prev.Data);
    // There is no `Stop` to remove a badge, so it is added anew on each call. Entities that show
    // the same icon share an `ID` and are stacked: two of them add 1 each and give 2.
    fighter->UIStatusEffects().Add(
        {.ID = now.Prev.Data.Id.Value,
         .NormalizedTimeRemaining = engine::Clamp01(now.Prev.Progress.ToFloat()),
         .Icon = data ? data->Icon : "",
         .BadgeType = data ? static_cast<StatusBadgeType>(data->Type) : StatusBadgeType::NEUTRAL,
         .StackCount = 1});
}

void CharacterPortraitPlayer::Show(EntityRef, const Frames&, const Now& now) {
    if (auto* const fighter = FindTarget(now.Prev.Target, "CharacterPortraitPlayer")) {
        fighter->SetPortraitState(static_cast<CharacterPortraitState>(now.Prev.PortraitState));
    }
}

void CharacterPortraitPlayer::Stop(
    EntityRef, const simulation::ActiveSetCharacterPortraitComponent& portrait) {
    if (auto* const fighter = FindTarget(portrait.Target, "CharacterPortraitPlayer")) {
        fighter->SetPortraitState(CharacterPortraitState::Default);
    }
}

void FighterRenderPriorityVCPlayer::Show(EntityRef entity, const Frames&, const Now& now) {
    const auto* const fighter =
        EntityManager().GetVisualEntity<VisualFighter>(now.Prev.PriorityTarget);
    GameBehaviour* const fight = GameBehaviour::Instance();
    // An entity with an entry keeps its handle. Pushing again would overwrite it, and the first
    // push could no longer be popped.
    if (!fighter || !fight || _pushed.contains(entity)) return;
    const auto priority =
        fighter->IsPrimary() ? FighterPriority::Primary : FighterPriority::Secondary;
    _pushed[entity] = {fighter->Side(),
                       fight->RenderingPriority().StackFighterPriority(fighter->Side(), priority)};
}

void FighterRenderPriorityVCPlayer::Stop(EntityRef entity, const Component&) {
    const auto pushed = _pushed.find(entity);
    if (pushed == _pushed.end()) return;
    if (GameBehaviour* const fight = GameBehaviour::Instance()) {
        // Uses the side stored with the handle, so the entry can be popped even when the fighter
        // no longer exists.
        fight->RenderingPriority().PopFighterPriority(pushed->second.Side, pushed->second.Handle);
    }
    _pushed.erase(pushed);
}

// Returns the lowest slot that is free on this target; charges on other fighters don't count. If
// slots 0, 1 and 2 are taken and the charge in 1 ends, the next one goes to 1.
size_t StickyChargeVCPlayer::GetNextSlot(EntityRef target) const {
    for (size_t slot = 0; slot < MaxSlots; ++slot) {
        const bool isTaken = std::ranges::any_of(_charges, [&](const Charge& charge) {
            return charge.Target == target && charge.Slot == slot;
        });
        if (!isTaken) return slot;
    }
    return MaxSlots;
}

void StickyChargeVCPlayer::Show(EntityRef entity, const Frames& frames, const Now& now) {
    if (std::ranges::find(_charges, entity, &Charge::Entity) != _charges.end()) return;
    auto* const target = EntityManager().GetVisualEntity<VisualFighter>(now.Prev.Target);
    auto* const source = EntityManager().GetVisualEntity<VisualFighter>(now.Prev.Source);
    const auto* const name = frames.Curr->FindAsset(now.Prev.Timeline);
    const GameBehaviour* const fight = GameBehaviour::Instance();
    const StickyAttachmentSettings* const settings =
        fight ? fight->StickyAttachments.Get() : nullptr;
    // Nothing is recorded when something is missing, so a later call for the same entity tries
    // again.
    if (!target || !source || !name || !settings || !source->TimelineController() ||
        !target->TimelineController() || !target->AttachmentTransforms()) {
        return;
    }
    const size_t slot = GetNextSlot(now.Prev.Target);
    // A full target yields `MaxSlots`, which fails this check. It also keeps the index below
    // within the configured slots: with 5 of them, slot 5 is refused.
    if (slot >= std::min(settings->Slots.size(), MaxSlots)) {
        engine::Log::Error("Too many sticky charges applied. Max is " + std::to_string(MaxSlots));
        return;
    }
    const StickyAttachmentSettings::AttachmentPoint& point = settings->Slots[slot];
    engine::Node* const bone = target->AttachmentTransforms()->GetTransform(point.Bone);
    TimelineController::PlayOptions options;
    // The source provides the timeline and decides the mirroring, but the run takes place on the
    // target's controller, at the target's bone and with the target as main actor.
    options.IsMirrored = source->IsMirrored();
    options.Transform = {.Parent = bone,
                         .PositionOffset = point.PositionOffset,
                         .RotationOffset = point.RotationOffset,
                         .OffsetRelativeTransform = bone,
                         .Attach = true};
    if (VisualMap* const map = GameBehaviour::GetCurrentMap()) {
        options.Bindings.Set("Environment_Root", &map->SceneNode());
    }
    options.Bindings.Set("MainActor", &target->SceneNode());
    options.UpdateImmediately = true;
    _charges.push_back(
        {entity, now.Prev.Target, slot,
         source->TimelineController()->Play(*target->TimelineController(), name->Value, options)});
}

void StickyChargeVCPlayer::Stop(EntityRef entity, const Component& component) {
    const auto charge = std::ranges::find(_charges, entity, &Charge::Entity);
    if (charge == _charges.end()) return;
    auto* const target = EntityManager().GetVisualEntity(component.Target);
    // Stopped on the target's controller, where the run was started, so the source isn't needed
    // any more.
    if (target && target->TimelineController()) target->TimelineController()->Stop(charge->Run);
    _charges.erase(charge);
}

void AttachBoneToPositionPlayer::Show(EntityRef, const Frames& frames, const Now& now) {
    VisualEntityBase* const entity = EntityManager().GetVisualEntity(now.Prev.Target);
    const auto* const name = frames.Curr->FindAsset(now.Prev.Bone);
    if (!entity || !entity->AttachmentTransforms() || !name) return;
    engine::Node* const bone = entity->AttachmentTransforms()->GetTransform(name->Value);
    if (!bone) return;
    // Interpolates in simulation space and converts afterwards. With `T` at 0.25, an x from 1 to 3
    // gives 1.5.
    engine::Vector3 position = engine::Lerp(ToEngine(now.Prev.AttachPosition),
                                            ToEngine(now.Curr.AttachPosition), frames.T);
    // The conversion takes a rotation as well, but the result for it is discarded.
    engine::Quaternion rotation;
    entity->ConvertSimToVisualTransform(position, rotation);
    auto* const fighter = dynamic_cast<VisualFighter*>(entity);
    // The figure gets the first chance to move the bone. The node is set directly if there is no
    // figure or if `MoveBone` returns false.
    if (!fighter || !fighter->Figure() || !fighter->Figure()->MoveBone(*bone, position)) {
        bone->SetPosition(position);
    }
}

}  // namespace fight
