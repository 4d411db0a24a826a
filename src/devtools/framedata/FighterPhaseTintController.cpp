/*
 * Colors each fighter's outline by the phase that the tracker reports. The constructor adds two
 * glows to the node, one for each side, and `Update` sets their color, weight and layer from the
 * current state. The glows stay on the node throughout; weight 0 turns one off.
 */
#include "devtools/framedata/FighterPhaseTintController.h"

#include "devtools/framedata/FrameDataSettings.h"
#include "devtools/framedata/FrameDataTracker.h"
#include "engine/core/Node.h"
#include "fight/visuals/GameBehaviour.h"
#include "fight/visuals/VisualFighter.h"
#include "render/characters/MxCharacterEffects.h"

namespace devtools {

using engine::Color;

namespace {

/// Returns a transparent color for phases without an outline.
Color ColorOf(FramePhase phase) {
    switch (phase) {
        case FramePhase::Startup:
            return {1, 0.85f, 0.1f, 1};
        case FramePhase::Active:
            return {1, 0.15f, 0.1f, 1};
        case FramePhase::Recovery:
            return {0.2f, 0.5f, 1, 1};
        default:
            return Color::Clear;
    }
}

}  // namespace

FighterPhaseTintController::FighterPhaseTintController(engine::Node& node) {
    for (TintEntry& entry : _entries) {
        auto glow = std::make_unique<render::MxCharacterEffectOutlineGlow>();
        // Nothing glows until the first `Update` has chosen a color and a layer.
        glow->weight = 0;
        glow->coalesceMode = render::MxCoalesceMode::Replace;
        glow->screenSpaceRadius = glow->worldSpaceRadius = 0.008f;
        // The component owns the glow after `push_back`, so the plain pointer is taken before
        // `glow` is moved from.
        entry.Glow = glow.get();
        entry.EffectComponent = &node.AddComponent<render::MxCharacterEffectComponent>();
        entry.EffectComponent->effects.push_back(std::move(glow));
    }
}

void FighterPhaseTintController::Update() {
    const FrameDataTracker& tracker = FrameDataTracker::Instance();
    _entries[0].Update(tracker.Left());
    _entries[1].Update(tracker.Right());
}

void FighterPhaseTintController::TintEntry::Update(const SideState& side) {
    using enum render::MxRenderingLayerIndex;
    const bool isShown = FrameDataDebugSettings::CharacterTint && side.Valid;
    const Color color = isShown ? ColorOf(side.Phase) : Color::Clear;
    const auto* const fighter = fight::GameBehaviour::GetFighter(side.Entity);
    Glow->color = color;
    // The alpha doubles as the weight: 1 in the three colored phases, and 0 in neutral and in
    // stun.
    Glow->weight = fighter ? color.a : 0;
    if (!fighter) return;
    // The layer depends on the fighter's mirroring and not on the entry's index, so it is chosen
    // again on each update.
    EffectComponent->RenderingLayerIndex =
        fighter->IsMirrored() ? (fighter->IsPrimary() ? RightPrimary : RightSecondary)
                              : (fighter->IsPrimary() ? LeftPrimary : LeftSecondary);
}

}  // namespace devtools
