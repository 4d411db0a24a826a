#pragma once

#include <array>

namespace engine {
class Node;
}
namespace render {
class MxCharacterEffectComponent;
class MxCharacterEffectOutlineGlow;
}  // namespace render

namespace devtools {

struct SideState;

/// Outlines both fighters of a training fight in the colour of what they are at: the start of a
/// move, its hits or its recovery.
class FighterPhaseTintController {
public:
    /// The glows are components of `node`, which lives longer.
    explicit FighterPhaseTintController(engine::Node& node);

    /// Once a frame, after the `FrameDataTracker`.
    void Update();

private:
    struct TintEntry {
        render::MxCharacterEffectComponent* EffectComponent = nullptr;  // aims at a fighter's layer
        render::MxCharacterEffectOutlineGlow* Glow = nullptr;

        void Update(const SideState& side);
    };
    std::array<TintEntry, 2> _entries;
};

}  // namespace devtools
