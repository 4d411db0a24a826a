/*
 * Keeps the order in which fighters cover each other, and resolves authored masks and relative
 * roles to one layer. Setting the order rebuilds the shared priority masks and each side's active
 * fighter, which opponent lookups then read. Attachment places of a character are found by id
 * through a table.
 */
#include "render/pipeline/MxRenderingLayerMask.h"

#include "base/Exception.h"
#include "engine/graphics/Renderer.h"

namespace render {

using Index = MxRenderingLayerIndex;

void MxRenderingLayerMask::SetPrioritizedFighterLayers(Index a, Index b, Index c, Index d) {
    FighterLayerIndices = {a, b, c, d};
    // Slots 0 and 5 keep the layers behind and in front of all fighters; the arguments fill slots
    // 1 to 4.
    for (size_t i = 0; i < 4; ++i) Prioritized[i + 1] = ToMask(FighterLayerIndices[i]);
    // Characters without a fighter's layer are drawn along with the top fighter; with LeftPrimary
    // there, the mask is 8 | 4 = 12.
    Prioritized[4] |= Type::DefaultFighter;
    // These stand only if no argument is on that side; in the loop, the later one wins.
    ActiveFighterLeft = Index::LeftPrimary;
    ActiveFighterRight = Index::RightPrimary;
    for (const Index index : FighterLayerIndices) {
        (IsRightSide(index) ? ActiveFighterRight : ActiveFighterLeft) = index;
    }
}

Index MxRenderingLayerMask::GetTeammate(Index index) {
    switch (index) {
        case Index::LeftPrimary:
            return Index::LeftSecondary;
        case Index::LeftSecondary:
            return Index::LeftPrimary;
        case Index::RightPrimary:
            return Index::RightSecondary;
        case Index::RightSecondary:
            return Index::RightPrimary;
        default:
            throw base::ArgumentError(base::TextOf(index));
    }
}

Index MxRenderingLayerMask::GetRelative(Index index, MxRenderingLayerRelative relative) {
    switch (relative) {
        case MxRenderingLayerRelative::Self:
            return index;
        case MxRenderingLayerRelative::Teammate:
            // `GetTeammate` throws for layers that aren't a fighter's, so those are answered here.
            return IsFighter(index) ? GetTeammate(index) : Index::Count;
        case MxRenderingLayerRelative::ActiveOpponent:
            return GetActiveOpponent(index);
        case MxRenderingLayerRelative::InactiveOpponent:
            return GetTeammate(GetActiveOpponent(index));
        default:
            return Index::Count;
    }
}

Index MxRenderingLayerMask::ResolveLayer(Type authored, MxFighterRenderingLayerIndex byDefault,
                                         MxFighterRenderingLayerIndex fighter) {
    const auto set = [](MxFighterRenderingLayerIndex index) {
        // Both enums number their layers alike, so the cast keeps the layer. An unset 0 would
        // become the scene, hence the fallback.
        return static_cast<Index>(Bits(IsUnset(index) ? UnsetFallback : index));
    };
    Index highest;
    if (!TryGetHighestBitId(authored, highest) || highest == Index::Default) return set(byDefault);
    // Indices 2 to 6 take `fighter`, while 1, 7 and 8 pass through.
    return highest >= Index::DefaultFighter && highest <= Index::RightSecondary ? set(fighter)
                                                                                : highest;
}

void MxRenderingLayerMask::AssignRenderingLayer(engine::Renderer& renderer,
                                                MxFighterRenderingLayerIndex byDefault,
                                                MxFighterRenderingLayerIndex fighter) {
    // Replaces the authored mask with a single bit, so a later call resolves from the layer
    // assigned here.
    renderer.RenderingLayerMask =
        render::Bits(ToMask(ResolveLayer(GetType(renderer), byDefault, fighter)));
}

MxRenderingLayerType MxRenderingLayerMask::GetType(const engine::Renderer& renderer) {
    return static_cast<Type>(renderer.RenderingLayerMask);
}

engine::Ref<engine::Node>& MxCharacterTransforms::operator[](MxCharacterTransformId id) {
    // Must list the members in the enum's order, since the id is the index.
    static constexpr engine::Ref<engine::Node> MxCharacterTransforms::*Places[] = {
        &MxCharacterTransforms::Head,
        &MxCharacterTransforms::Neck,
        &MxCharacterTransforms::Hips,
        &MxCharacterTransforms::BackAttach,
        &MxCharacterTransforms::BackBeltAttach,
        &MxCharacterTransforms::FrontBeltAttach,
        &MxCharacterTransforms::LeftHipAttach,
        &MxCharacterTransforms::RightHipAttach,
        &MxCharacterTransforms::LeftHolsterAttach,
        &MxCharacterTransforms::RightHolsterAttach,
        &MxCharacterTransforms::LeftHand,
        &MxCharacterTransforms::RightHand,
        &MxCharacterTransforms::LeftFoot,
        &MxCharacterTransforms::RightFoot};
    if (id < MxCharacterTransformId::Head || id >= MxCharacterTransformId::Count) {
        throw base::ArgumentError("Unhandled transform id" + base::TextOf(id));
    }
    return this->*Places[static_cast<size_t>(id)];
}

}  // namespace render
