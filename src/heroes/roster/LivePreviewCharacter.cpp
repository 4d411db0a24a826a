/*
 * Keeps a hero's values in a subject that its owner replaces as a whole, so readers hold
 * consistent snapshots. The constructor fills the first snapshot; after that, values move on only
 * through `Change`, which raises the revision that `Changed` listens to. Buffs are worked out on
 * request from the snapshot of that moment.
 */
#include "heroes/roster/LivePreviewCharacter.h"

#include <algorithm>

namespace heroes {

namespace {

ICharacter::ValuesPtr Show(CharacterTypes::TemplatePtr config,
                           CharacterTypes::StatProfilePtr statProfile, int32_t level,
                           int32_t oversurgeLevel) {
    const auto values = std::make_shared<CharacterValues>();
    // The id has to be copied before the next line moves `config` away.
    values->TemplateID = config->i_d();
    values->Template = std::move(config);
    values->StatProfile = std::move(statProfile);
    values->AcquiredAt = base::UtcTime::FromUnix(0);
    // Levels count from 1, so a 0 or a negative number becomes 1.
    values->LevelXP.Level = std::max(level, 1);
    values->OversurgeLevel = std::max(oversurgeLevel, 1);
    values->Rank = 1;
    return values;
}

}  // namespace

LivePreviewCharacter::LivePreviewCharacter(CharacterTypes::TemplatePtr config,
                                           CharacterTypes::StatProfilePtr statProfile,
                                           int32_t level, int32_t oversurgeLevel,
                                           platform::StatTypesManager::StatTypeMap statTypes)
    : _statTypes(std::move(statTypes)),
      _now(Show(std::move(config), std::move(statProfile), level, oversurgeLevel)) {}

// The reference points into the current template and is valid as long as that template is held.
const std::string& LivePreviewCharacter::ID() const { return (*_now.Latest())->Template->i_d(); }

base::Observable<ICharacterPtr> LivePreviewCharacter::Changed() const {
    // Several changes within a frame are merged into one notification. The weak pointer keeps a
    // subscription from prolonging the hero's life; once the hero is gone, the null is filtered
    // out.
    return Observe(&CharacterValues::Revision)
        .DebounceFrame()
        .Select([weak = weak_from_this()](uint32_t) { return ICharacterPtr(weak.lock()); })
        .WhereNotNull();
}

std::shared_ptr<const OversurgeAbilities> LivePreviewCharacter::GetOversurgeAbilities() const {
    // One snapshot supplies both template and levels, so they belong together. `current` is passed
    // by address and lives until the call returns.
    const auto now = Now();
    const CharacterProgression current = now->Progression();
    return CharacterUtils::GetOversurgeAbilities(nullptr, now->Template, &current);
}

std::shared_ptr<const SpecialMoveBuffs> LivePreviewCharacter::GetSpecialMove(
    const std::string& specialMoveId) const {
    const auto now = Now();
    const CharacterProgression current = now->Progression();
    return CharacterUtils::GetSpecialMove(nullptr, now->Template, specialMoveId, &current);
}

}  // namespace heroes
