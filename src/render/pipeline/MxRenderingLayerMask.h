#pragma once

#include <array>

#include "base/Fields.h"
#include "engine/core/Node.h"
#include "render/pipeline/MxBits.h"

namespace engine {
class Renderer;
}

namespace render {

using engine::Vector3, engine::Vector4;

/// The layers on which characters are drawn, so that each can be lit, ordered and changed
/// separately.
enum class MxRenderingLayerIndex : std::uint32_t {
    Default,            ///< the scene
    AbilityBackground,  ///< background of special moves
    DefaultFighter,     ///< a character without a fighter's layer
    LeftPrimary,
    LeftSecondary,
    RightPrimary,
    RightSecondary,
    Contact,       ///< in front of all fighters
    PriorityZero,  ///< behind all fighters
    Count,
};
ENUM_NAMES(MxRenderingLayerIndex, Default, AbilityBackground, DefaultFighter, LeftPrimary,
           LeftSecondary, RightPrimary, RightSecondary, Contact, PriorityZero, Count)

/// One bit for each index. `engine::Renderer::RenderingLayerMask` consists of these.
enum class MxRenderingLayerType : std::uint32_t {
    None = 0,
    Default = 1,
    AbilityBackground = 2,
    DefaultFighter = 4,
    LeftPrimary = 8,
    LeftSecondary = 16,
    RightPrimary = 32,
    RightSecondary = 64,
    Contact = 128,
    PriorityZero = 256,
    All = 511,
};
constexpr bool IsFlags(MxRenderingLayerType) { return true; }

/// The layer that a caller requests; 0 if none.
enum class MxFighterRenderingLayerIndex : std::uint32_t {
    AbilityBackground = 1,
    DefaultFighter,
    LeftPrimary,
    LeftSecondary,
    RightPrimary,
    RightSecondary,
    Contact,
    PriorityZero,
};

enum class MxRenderingLayerRelative { Self, Teammate, ActiveOpponent, InactiveOpponent };
ENUM_NAMES(MxRenderingLayerRelative, Self, Teammate, ActiveOpponent, InactiveOpponent)

/// A component that is told its rendering layer when the character is set up.
class IMxRenderingLayerComponent {
public:
    virtual ~IMxRenderingLayerComponent() = default;
    MxRenderingLayerIndex RenderingLayerIndex = MxRenderingLayerIndex::LeftPrimary;
};

/// Functions for rendering layers, and the order in which fighters cover each other. Main thread
/// only.
struct MxRenderingLayerMask : MxBitsEnumUtils<MxRenderingLayerIndex, MxRenderingLayerType> {
    using Index = MxRenderingLayerIndex;
    using Type = MxRenderingLayerType;

    static constexpr Type FighterLayers = static_cast<Type>(120);
    static constexpr Type FighterAndEffectsLayers = static_cast<Type>(252);
    static constexpr Index FighterLayerStart = Index::LeftPrimary;
    static constexpr Index FighterLayerEnd = Index::Contact;
    static constexpr MxFighterRenderingLayerIndex UnsetFallback =
        MxFighterRenderingLayerIndex::DefaultFighter;

    static inline Index ActiveFighterLeft = Index::LeftPrimary;
    static inline Index ActiveFighterRight = Index::RightPrimary;
    /// From the lowest priority to the highest.
    static inline std::array<Index, 4> FighterLayerIndices{
        Index::RightSecondary, Index::RightPrimary, Index::LeftSecondary, Index::LeftPrimary};
    /// The layers that each priority pass draws.
    static inline std::array<Type, 6> Prioritized{Type::PriorityZero,    Type::RightSecondary,
                                                  Type::RightPrimary,    Type::LeftSecondary,
                                                  static_cast<Type>(12), Type::Contact};

    /// Sets the order of fighters, from the lowest priority to the highest. The later fighter of
    /// each side is the active one.
    static void SetPrioritizedFighterLayers(Index a, Index b, Index c, Index d);

    static constexpr bool IsFighter(Index index) {
        return index >= FighterLayerStart && index < FighterLayerEnd;
    }
    static constexpr bool IsRightSide(Index index) {
        return index == Index::RightPrimary || index == Index::RightSecondary;
    }
    static Index GetActiveOpponent(Index index) {
        return IsRightSide(index) ? ActiveFighterLeft : ActiveFighterRight;
    }
    /// Throws `ArgumentError` for layers that have no teammate.
    static Index GetTeammate(Index index);
    /// Returns `Count` if there is no such layer.
    static Index GetRelative(Index index, MxRenderingLayerRelative relative);
    static constexpr Vector3 ApplyMirror(Index index, Vector3 direction) {
        if (IsRightSide(index)) direction.x = -direction.x;
        return direction;
    }
    /// Returns a mask in which each fighter has its own channel.
    static constexpr Vector4 GetFighterLayerChannelMask(Index index) {
        return {index == Index::LeftPrimary ? 1.f : 0, index == Index::LeftSecondary ? 1.f : 0,
                index == Index::RightPrimary ? 1.f : 0, index == Index::RightSecondary ? 1.f : 0};
    }
    static constexpr bool IsUnset(MxFighterRenderingLayerIndex index) { return Bits(index) == 0; }

    /// Returns the layer for an object that was authored for the layers `authored`. Objects without
    /// a layer get `byDefault`, and those on a fighter's layer get `fighter`. Backgrounds and
    /// contacts keep their layer.
    static Index ResolveLayer(Type authored, MxFighterRenderingLayerIndex byDefault,
                              MxFighterRenderingLayerIndex fighter);
    static void AssignRenderingLayer(engine::Renderer& renderer,
                                     MxFighterRenderingLayerIndex byDefault,
                                     MxFighterRenderingLayerIndex fighter);
    static Type GetType(const engine::Renderer& renderer);

private:
    static constexpr std::uint32_t Bits(MxFighterRenderingLayerIndex index) {
        return static_cast<std::uint32_t>(index);
    }
};

/// Where things can be attached to a character.
enum class MxCharacterTransformId {
    Head,
    Neck,
    Hips,
    BackAttach,
    BackBeltAttach,
    FrontBeltAttach,
    LeftHipAttach,
    RightHipAttach,
    LeftHolsterAttach,
    RightHolsterAttach,
    LeftHand,
    RightHand,
    LeftFoot,
    RightFoot,
    Count,
};
ENUM_NAMES(MxCharacterTransformId, Head, Neck, Hips, BackAttach, BackBeltAttach, FrontBeltAttach,
           LeftHipAttach, RightHipAttach, LeftHolsterAttach, RightHolsterAttach, LeftHand,
           RightHand, LeftFoot, RightFoot, Count)

/// The attachment places of one character. Each of them may be null.
struct MxCharacterTransforms {
    engine::Ref<engine::Node> Head, Neck, Hips, BackAttach, BackBeltAttach, FrontBeltAttach,
        LeftHipAttach, RightHipAttach, LeftHolsterAttach, RightHolsterAttach, LeftHand, RightHand,
        LeftFoot, RightFoot;
    FIELDS(MxCharacterTransforms, Head, Neck, Hips, BackAttach, BackBeltAttach, FrontBeltAttach,
           LeftHipAttach, RightHipAttach, LeftHolsterAttach, RightHolsterAttach, LeftHand,
           RightHand, LeftFoot, RightFoot)

    /// Throws `ArgumentError` for an invalid id.
    engine::Ref<engine::Node>& operator[](MxCharacterTransformId id);
};

}  // namespace render
