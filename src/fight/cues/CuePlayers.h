#pragma once

#include "fight/cues/VisualCuesPlayer.h"
#include "fight/timelines/TimelineBindings.h"
#include "fight/visuals/VisualEntityBase.h"
#include "simulation/model/NodeComponents.h"

namespace fight {

class VisualFighter;

/// A gauge beside the fighter's portrait.
class UIGaugePlayer final : public VisualCuesPlayer<simulation::ActiveShowUIGaugeComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
    void Stop(EntityRef entity, const simulation::ActiveShowUIGaugeComponent& gauge) override;
};

/// A badge among the fighter's status effects.
class UIIconPlayer final : public VisualCuesPlayer<simulation::ActiveShowUIIconComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
};

/// Another portrait of the fighter.
class CharacterPortraitPlayer final
    : public VisualCuesPlayer<simulation::ActiveSetCharacterPortraitComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
    void Stop(EntityRef entity,
              const simulation::ActiveSetCharacterPortraitComponent& portrait) override;
};

/// Lets a fighter lie over his partner.
class FighterRenderPriorityVCPlayer final
    : public VisualCuesPlayer<simulation::ActiveFighterRenderPriorityComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    using Component = simulation::ActiveFighterRenderPriorityComponent;

    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
    void Stop(EntityRef entity, const Component& component) override;

private:
    struct Pushed {
        PlayerSide Side;
        int Handle;
    };
    std::map<EntityRef, Pushed> _pushed;
};

/// Things that stick to a fighter's body, each in a place of its own.
class StickyChargeVCPlayer final
    : public VisualCuesPlayer<simulation::ActiveDisplayStickyChargeStateNodeComponent> {
public:
    static constexpr size_t MaxSlots = 8;
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    using Component = simulation::ActiveDisplayStickyChargeStateNodeComponent;

    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
    void Stop(EntityRef entity, const Component& component) override;

private:
    struct Charge {
        EntityRef Entity, Target;
        size_t Slot;
        TimelineInstanceID Run;
    };
    /// `MaxSlots` when all are taken.
    size_t GetNextSlot(EntityRef target) const;

    std::vector<Charge> _charges;
};

/// Holds a part of a body at a point in space.
class AttachBoneToPositionPlayer final
    : public VisualCuesPlayer<simulation::ActiveAttachBoneToPositionComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
};

}  // namespace fight
