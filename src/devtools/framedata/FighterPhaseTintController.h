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

/// Outlines both fighters of a training fight in the color of their move's current phase: startup,
/// active or recovery.
class FighterPhaseTintController {
public:
    /// Adds the glow effects to `node`, which must outlive this object.
    explicit FighterPhaseTintController(engine::Node& node);

    /// Call it once a frame, after the `FrameDataTracker` was updated.
    void Update();

private:
    struct TintEntry {
        // Applies the glow to a fighter's layer.
        render::MxCharacterEffectComponent* EffectComponent = nullptr;
        render::MxCharacterEffectOutlineGlow* Glow = nullptr;

        void Update(const SideState& side);
    };
    std::array<TintEntry, 2> _entries;
};

}  // namespace devtools
