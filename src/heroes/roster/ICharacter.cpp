/*
 * Implements the parts of the hero interface that need the full message types, which the header
 * only forward declares. The observables all go through `Observe`, which picks one value out of
 * each new snapshot and drops repeats. Default values point at empty messages, so readers can use
 * them without null checks.
 */
#include "heroes/roster/ICharacter.h"

#include "heroes/gears/GearConfig.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "trov/assets/characters/common/characters_codegen.pb.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"
#include "trov/assets/gears/common/gears.pb.h"

namespace heroes {

namespace {

// Builds a pointer that isn't null but owns nothing: it shares the empty owner and points at
// protobuf's default instance, which is never freed through it.
template <class Message>
std::shared_ptr<const Message> None() {
    return {std::shared_ptr<void>(), &Message::default_instance()};
}

// A `NextLevelXP` of 0 gives 0 instead of a division by zero. With 250 XP of 1000 the result is
// 0.25.
float Progress(const CharacterValues& now) {
    return now.NextLevelXP == 0
               ? 0
               : static_cast<float>(now.LevelXP.XP) / static_cast<float>(now.NextLevelXP);
}

}  // namespace

const std::string& GearSet::ID() const { return Data->i_d(); }

std::vector<const zek::assets::buffs::common::BuffTemplatesContainer*> GearSet::GetActiveBuffs()
    const {
    return GetBuffsForPieces(*Data, EquippedPieces);
}

CharacterValues::CharacterValues()
    : Template(None<trov::assets::characters::common::Template>()),
      StatProfile(None<trov::assets::characters::common::StatProfile2>()),
      Cosmetic(None<trov::assets::cosmetics::common::presentables::CosmeticPresentable>()) {}

#define CHARACTER_VALUE(type, name)                                 \
    base::Observable<type> ICharacter::name##AsObservable() const { \
        return Observe(&CharacterValues::name);                     \
    }
CHARACTER_VALUES(CHARACTER_VALUE)
#undef CHARACTER_VALUE

base::Observable<int32_t> ICharacter::LevelAsObservable() const {
    return Observe([](const CharacterValues& now) { return now.LevelXP.Level; });
}

base::Observable<int32_t> ICharacter::XPAsObservable() const {
    return Observe([](const CharacterValues& now) { return now.LevelXP.XP; });
}

float ICharacter::LevelProgress() const { return Progress(*Now()); }

base::Observable<float> ICharacter::LevelProgressAsObservable() const { return Observe(Progress); }

base::Observable<float> CharacterStats::TotalAsObservable(CharacterStatId stat) const {
    // `AsShown` runs inside the selector, so repeats are judged by the shown value. The lambda
    // copies `stat` and doesn't capture this short-lived wrapper.
    return _hero.Observe(
        [stat](const CharacterValues& now) { return AsShown(stat, now.Stats[stat]); });
}

}  // namespace heroes
