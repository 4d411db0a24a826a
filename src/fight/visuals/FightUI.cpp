/*
 * Collects the status effects to show until the next `Update`, merging those with the same ID into
 * one stack.
 */
#include "fight/visuals/FightUI.h"

#include <algorithm>

namespace fight {

void UIStatusEffects::Add(const UIStatusEffect& effect) {
    if (!TryAddToStack(effect)) _effects.push_back(effect);
    _isDirty = true;
}

bool UIStatusEffects::TryAddToStack(const UIStatusEffect& effect) {
    const auto same = std::find_if(_effects.begin(), _effects.end(),
                                   [&](const auto& one) { return one.ID == effect.ID; });
    if (same == _effects.end()) return false;
    // A stack shows its shortest remaining time, so 0.8 and 0.3 give 0.3, and it counts as
    // destroyed only if all its effects are.
    same->NormalizedTimeRemaining =
        std::min(same->NormalizedTimeRemaining, effect.NormalizedTimeRemaining);
    same->IsDestroyed = same->IsDestroyed && effect.IsDestroyed;
    ++same->StackCount;
    return true;
}

void UIStatusEffects::Update() {
    // The flag stays set for one more round after effects were shown, so that their disappearance
    // is noticed. An `Update` without new effects then clears it.
    _isDirty = !_effects.empty();
    _effects.clear();
}

}  // namespace fight
