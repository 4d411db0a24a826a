#pragma once

#include "fight/cues/VisualCuesPlayer.h"
#include "fight/timelines/TimelineBindings.h"
#include "fight/visuals/VisualEntityBase.h"
#include "simulation/model/NodeComponents.h"

namespace fight {

class VisualFighter;

/// Shows a gauge beside the fighter's portrait.
class UIGaugePlayer final : public VisualCuesPlayer<simulation::ActiveShowUIGaugeComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
    void Stop(EntityRef entity, const simulation::ActiveShowUIGaugeComponent& gauge) override;
};

/// Shows a badge among the fighter's status effects.
class UIIconPlayer final : public VisualCuesPlayer<simulation::ActiveShowUIIconComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
};

/// Shows an alternative portrait of the fighter.
class CharacterPortraitPlayer final
    : public VisualCuesPlayer<simulation::ActiveSetCharacterPortraitComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
    void Stop(EntityRef entity,
              const simulation::ActiveSetCharacterPortraitComponent& portrait) override;
};

/// Draws a fighter in front of his partner.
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

/// Shows objects that stick to a fighter's body, each in a slot of its own.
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
    /// Returns `MaxSlots` if all slots are taken.
    size_t GetNextSlot(EntityRef target) const;

    std::vector<Charge> _charges;
};

/// Holds a bone at a point in space.
class AttachBoneToPositionPlayer final
    : public VisualCuesPlayer<simulation::ActiveAttachBoneToPositionComponent> {
public:
    using VisualCuesPlayer::VisualCuesPlayer;

protected:
    void Show(EntityRef entity, const Frames& frames, const Now& now) override;
};

}  // namespace fight
