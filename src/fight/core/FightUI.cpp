/*
 * Gathers a fighter's status badges during a frame and tells whether the result looks new. `Add`
 * merges effects with the same ID into one badge, and `Update` then publishes the list if it
 * changed and empties it for the next frame.
 */
#include "fight/core/FightUI.h"

#include <algorithm>
#include <cmath>

namespace fight {
namespace {

/// Ignores differences in the remaining time that are too small to see on a badge.
bool LooksAlike(const UIStatusEffect& a, const UIStatusEffect& b) {
    return a.ID == b.ID && a.StackCount == b.StackCount && a.IsDestroyed == b.IsDestroyed &&
           std::abs(a.NormalizedTimeRemaining - b.NormalizedTimeRemaining) < 1 / 64.f;
}

}  // namespace

void UIStatusEffects::Add(const UIStatusEffect& effect) {
    if (!TryAddToStack(effect)) _effects.push_back(effect);
}

bool UIStatusEffects::TryAddToStack(const UIStatusEffect& effect) {
    const auto same = std::find_if(_effects.begin(), _effects.end(),
                                   [&](const auto& one) { return one.ID == effect.ID; });
    if (same == _effects.end()) return false;
    // A stack shows its shortest remaining time, 0.3 for effects at 0.8 and 0.3, and counts as
    // destroyed only when all of its effects are.
    same->NormalizedTimeRemaining =
        std::min(same->NormalizedTimeRemaining, effect.NormalizedTimeRemaining);
    same->IsDestroyed = same->IsDestroyed && effect.IsDestroyed;
    ++same->StackCount;
    return true;
}

bool UIStatusEffects::Update() {
    // Compares with the last published badges, not the last frame, so slow changes add up: from
    // 0.50, a step to 0.49 is ignored, but 0.48 differs by more than 1/64.
    const bool isNew = !std::ranges::equal(_effects, _shown, &LooksAlike);
    if (isNew) _shown = _effects;
    _effects.clear();
    return isNew;
}

}  // namespace fight
