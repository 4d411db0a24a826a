/*
 * Answers questions about a hero's stats, abilities, Oversurge and special moves by passing its
 * current values and the managers of its root to `CharacterUtils`. The methods lock the weak root
 * first and return an empty result once it is gone. The levels come from `Now()`, those to be
 * previewed from `Proposed()`.
 */
#include "heroes/roster/CharacterWithRoot.h"

#include "heroes/roster/CharacterUtils.h"
#include "platform/buffs/BuffsManager.h"
#include "platform/core/Root.h"

namespace heroes {

// A `shared_ptr` must already own the root; otherwise, `weak_from_this` gives an empty pointer and
// the hero never finds its root.
CharacterWithRoot::CharacterWithRoot(platform::Root& root) : _root(root.weak_from_this()) {}

std::vector<CharacterStat> CharacterWithRoot::GetAllStats() const {
    const auto root = _root.lock();
    if (!root) return {};
    return CharacterUtils::ListStats(
        root->MustGetManagerOfType<platform::StatTypesManager>().StatTypes(), Now()->Stats);
}

std::vector<CharacterAbilityCategory> CharacterWithRoot::GetAbilitiesByOrder() const {
    const auto root = _root.lock();
    if (!root) return {};
    // Read the values once, so that the template and the levels belong to the same snapshot.
    const auto now = Now();
    return CharacterUtils::GetAbilitiesByOrder(now->Template, *root, now->Progression(),
                                               Proposed());
}

std::shared_ptr<const OversurgeAbilities> CharacterWithRoot::GetOversurgeAbilities() const {
    const auto root = _root.lock();
    if (!root) return nullptr;
    const auto now = Now();
    const CharacterProgression current = now->Progression();
    // If the root has no `BuffsManager`, the resolver is null and the levels are shown as the
    // config defines them.
    return CharacterUtils::GetOversurgeAbilities(root->GetManagerOfType<platform::BuffsManager>(),
                                                 now->Template, &current, Proposed());
}

std::shared_ptr<const SpecialMoveBuffs> CharacterWithRoot::GetSpecialMove(
    const std::string& specialMoveId) const {
    const auto root = _root.lock();
    if (!root) return nullptr;
    const auto now = Now();
    const CharacterProgression current = now->Progression();
    return CharacterUtils::GetSpecialMove(root->GetManagerOfType<platform::BuffsManager>(),
                                          now->Template, specialMoveId, &current, Proposed());
}

}  // namespace heroes
