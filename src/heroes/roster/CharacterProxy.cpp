/*
 * Builds a fixed snapshot of a hero from a config, a cosmetic and a set of levels. The constructor
 * publishes that snapshot first and then, if the root has a tags manager, replaces it with a copy
 * carrying new display tags whenever the tag map emits. Levels and equipped moves are therefore
 * settled once, in `Show`, and later updates touch nothing but the tags.
 */
#include "heroes/roster/CharacterProxy.h"

#include <algorithm>

#include "heroes/roster/CharacterUtils.h"
#include "platform/core/Root.h"
#include "trov/assets/cosmetics/common/presentables/cosmetics.pb.h"

namespace heroes {

CharacterProxyData::CharacterProxyData(int32_t level, int32_t oversurgeLevel, int32_t powerLevel,
                                       SpecialMoveLevels specialMoves,
                                       std::optional<std::string> specialMove1,
                                       std::optional<std::string> specialMove2)
    : CharacterProgression{std::max(level, 1), std::max(oversurgeLevel, 1),
                           std::move(specialMoves)},
      PowerLevel(powerLevel),
      SpecialMove1(std::move(specialMove1)),
      SpecialMove2(std::move(specialMove2)) {}

namespace {

ICharacter::ValuesPtr Show(CharacterTypes::TemplatePtr config, CharacterTypes::CosmeticPtr cosmetic,
                           const CharacterProxyData& data) {
    const auto values = std::make_shared<CharacterValues>();
    // The ids must be read before the pointers they come from are moved into the values.
    values->TemplateID = config->i_d();
    values->Template = std::move(config);
    values->CosmeticItemId = cosmetic->i_d();
    values->Cosmetic = std::move(cosmetic);
    values->PowerLevel = data.PowerLevel;
    values->LevelXP.Level = data.Level;
    values->OversurgeLevel = data.OversurgeLevel;
    values->Rank = 1;
    // Walks the config's moves, not the given ones: an ownable move missing from the data gets
    // level 0, and a move in the data that isn't ownable in this config is dropped.
    for (const auto& move : CharacterUtils::GetOwnableSpecialMoves(values->Template)) {
        const auto known = data.SpecialMoves.find(move->special_move_i_d());
        values->SpecialMoves[move->special_move_i_d()] =
            known == data.SpecialMoves.end() ? 0 : known->second;
    }
    // Equips a move only if it is ownable and at level 1 or more. With levels {a: 2, b: 0}, asking
    // for a gives {a, 2}, while b, an unknown id or nullopt leaves the slot empty.
    const auto find = [&values](const std::optional<std::string>& id) {
        const auto known = id ? values->SpecialMoves.find(*id) : values->SpecialMoves.end();
        return known == values->SpecialMoves.end() || known->second < 1
                   ? CharacterTypes::EquippedMove()
                   : SpecialMoveProgression{known->first, known->second};
    };
    values->SpecialMove1 = find(data.SpecialMove1);
    values->SpecialMove2 = find(data.SpecialMove2);
    return values;
}

}  // namespace

CharacterProxy::CharacterProxy(platform::Root& root, CharacterTypes::TemplatePtr config,
                               CharacterTypes::CosmeticPtr cosmetic,
                               const CharacterProxyData& current,
                               std::optional<CharacterProgression> newData)
    : CharacterWithRoot(root),
      _id(config->i_d()),
      _newData(std::move(newData)),
      _now(Show(config, std::move(cosmetic), current)) {
    const auto* const manager = root.GetManagerOfType<platform::TagsManager>();
    if (!manager) return;
    _tags =
        manager->TagMapAsObservable().Subscribe([this](const platform::TagsManager::Tags& tags) {
            // Changes a copy, since readers may still hold the pointer they got from `Now()`.
            const auto values = std::make_shared<CharacterValues>(*Now());
            values->DisplayTags.clear();
            for (const std::string& id : values->Template->tags()) {
                if (auto tag = tags.Find(id)) values->DisplayTags.push_back(std::move(tag));
            }
            _now.OnNext(values);
        });
}

base::Observable<ICharacterPtr> CharacterProxy::Changed() const {
    // `shared_from_this` throws unless a shared_ptr already owns the proxy, so this can't be
    // called during construction.
    return base::Return(ICharacterPtr(shared_from_this()));
}

}  // namespace heroes
