#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/FP.h"
#include "heroes/roster/ICharacter.h"
#include "platform/buffs/IBuffPresentation.h"
#include "platform/catalogs/StatTypesManager.h"
#include "trov/assets/buff_tracks/common/buff_track.fwd.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/trovpresentables/client/trovpresentables.pb.h"

/// What screens show of a hero in addition to its values: stats, abilities, and what each level
/// brings.
namespace heroes {

using BuffPresentations = std::vector<std::shared_ptr<const platform::IBuffPresentation>>;

/// A stat and the type that defines how it is shown.
struct CharacterStat {
    std::shared_ptr<const platform::StatTypesManager::StatType> StatType;
    base::FP Total;

    const std::string& Id() const { return StatType->i_d(); }
};

/// A buff of a hero, presented as an ability of the same name.
struct CharacterAbility : platform::INameDescriptionIcon {
    using Tag = std::shared_ptr<const platform::TagWithState>;

    /// The tag that names what the hero does, or null if there is none.
    Tag Action;
    std::vector<Tag> Tags;  ///< all other tags
    std::vector<trov::assets::trovpresentables::client::AbilityTagType> AbilityTags;
    std::shared_ptr<const platform::IBuffPresentation> Buff;

    std::string Name() const override { return Buff->Name(); }
    std::string Description() const override { return Buff->Description(); }
    std::string Icon() const override { return Buff->Icon(); }
};

/// The abilities that share a name.
struct CharacterAbilityCategory {
    std::string Category;
    std::vector<std::string> Icons;  ///< without duplicates
    std::vector<CharacterAbility> Abilities;
    BuffPresentations Buffs;
};

/// A level of the Oversurge or of a special move that grants buffs. It is presented as the first of
/// these buffs. Once the hero has reached the level, the buffs show the hero's own values.
struct AbilityLevel : platform::INameDescriptionIcon {
    int32_t Level = 0;
    bool Unlocked = false;
    BuffPresentations Buffs;

    std::string Name() const override { return Buffs.empty() ? "" : Buffs.front()->Name(); }
    std::string Description() const override {
        return Buffs.empty() ? "" : Buffs.front()->Description();
    }
    std::string Icon() const override { return Buffs.empty() ? "" : Buffs.front()->Icon(); }
};

struct OversurgeAbilities : platform::INameDescriptionIcon {
    std::shared_ptr<const trov::assets::characters::common::SigAbilityProfile> AbilityProfile;
    int32_t Level = 0;  ///< the hero's level, or 0 without a hero
    std::vector<AbilityLevel> Levels;

    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;
};

struct SpecialMoveBuffs : platform::INameDescriptionIcon {
    std::shared_ptr<const trov::assets::characters::common::SpecialMove> Asset;
    int32_t Level = 0;  ///< the hero's level, or 0 if it doesn't own the move
    std::vector<AbilityLevel> Levels;

    const std::string& SpecialMoveId() const { return Asset->special_move_i_d(); }
    int32_t MaxLevel() const;
    int32_t EnergyCost() const { return Asset->energy_cost(); }
    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;
};

}  // namespace heroes
