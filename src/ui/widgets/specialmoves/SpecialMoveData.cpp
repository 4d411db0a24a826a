/*
 * Turns a hero's special moves into the values that cards, slots and detail views display.
 * `Observe` joins a stream of move ids with the hero's progress, and each move it emits goes to a
 * `SetSpecialMove`, which derives the texts, flags and rows. The move itself is stored and
 * announced last, after the values derived from it. Cards and details each hold one subscription,
 * so binding again replaces the earlier source.
 */
#include "ui/widgets/specialmoves/SpecialMoveData.h"

#include "base/Operators.h"
#include "ui/core/lattix/LattixAssetLoader.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/StringUtils.h"

namespace ui {

namespace {

/// Emits the hero's move with the latest id, for each new id and whenever the hero's progress
/// changes.
base::Observable<SpecialMovePtr> Observe(const heroes::ICharacterPtr& hero,
                                         const base::Observable<std::string>& ids) {
    // The progress value is ignored and serves only as a trigger: the move is looked up again, so
    // a level that rises from 1 to 3 arrives as a new move under the same id.
    return base::CombineLatest(
        [hero](const std::string& id, const heroes::CharacterProgression&) {
            // An empty id stands for "no move" and never reaches the hero.
            return id.empty() ? nullptr : hero->GetSpecialMove(id);
        },
        ids, hero->Observe(&heroes::CharacterValues::Progression));
}

std::vector<std::string> TagsOf(const heroes::SpecialMoveBuffs& move) {
    auto* const assets = LattixAssetLoader::Instance();
    const std::string& guid = move.Asset->q_asset().guid();
    if (!assets || guid.empty()) return {};
    // An attack that the loader doesn't know counts as one without tags, just like a missing
    // loader or an empty guid above.
    return assets->FindSpecialAttack(guid).value_or(SpecialAttackAsset()).Tags;
}

}  // namespace

void SpecialMoveData::SetSpecialMove(SpecialMovePtr move) {
    SetName(move ? move->Name() : "");
    if (move) {
        SetIcon(move->Icon());
        SetItemVisualElementNameSpecifier("special-move-card__" + move->SpecialMoveId());
    }
    // Moving from `move` has to come last, because the lines above still read it.
    SetAndNotify(SpecialMove_, std::move(move), "SpecialMove");
}

void SpecialMoveCardData::SetSpecialMove(SpecialMovePtr move) {
    // Level 0 is a move that the hero doesn't own yet, so the lock opens at level 1. This reads
    // `move` before the next line gives it away.
    SetIsLocked(!move || move->Level < 1);
    SpecialMoveData::SetSpecialMove(std::move(move));
}

void SpecialMoveCardData::BindTo(const base::Observable<heroes::CharacterTypes::EquippedMove>& slot,
                                 const heroes::ICharacterPtr& hero) {
    // An unset slot becomes an empty id, which leads to a null move and so to a locked card
    // without a name.
    const auto ids = slot.Select([](const heroes::CharacterTypes::EquippedMove& move) {
        return move ? move->SpecialMoveId : std::string();
    });
    _following =
        Observe(hero, ids).Subscribe([this](const SpecialMovePtr& move) { SetSpecialMove(move); });
}

void SpecialMoveCardData::BindToCharacterSpecialMove(const heroes::ICharacterPtr& hero,
                                                     const std::string& specialMoveId) {
    // The id is constant, so after the first value only the hero's progress causes updates.
    _following =
        Observe(hero, base::Constant(specialMoveId)).Subscribe([this](const SpecialMovePtr& move) {
            SetSpecialMove(move);
        });
}

LevelRowData::LevelRowData(const heroes::AbilityLevel& level) {
    SetLevelText(StringUtils::Format(CommonStrings::LVLWithValue, level.Level));
    SetUnlocked(level.Unlocked);
    SetDescription(level.Description());
}

void SpecialMoveDetailsData::SetSpecialMove(SpecialMovePtr move) {
    if (!move) return;
    // Level 0 gives an empty text because the lock takes its place. Level 3 gives "LEVEL 3".
    SetLevelText(move->Level == 0 ? ""
                                  : StringUtils::ToUpper(StringUtils::Format(
                                        SpecialMovesStrings::LevelWithValue, move->Level)));
    SetShowLevelLock(move->Level == 0);
    SetDisplayName(move->Name());
    SetDescription(move->Description());
    SetLevelScalingDamageText(move->Levels.empty() ? "" : move->Levels.front().Description());
    std::vector<std::shared_ptr<LevelRowData>> rows;
    // Starts at 1 because the first level's description is already the damage text. Levels 1, 2
    // and 4 thus give two rows, for 2 and 4.
    for (size_t i = 1; i < move->Levels.size(); ++i) {
        rows.push_back(std::make_shared<LevelRowData>(move->Levels[i]));
    }
    SetRows(toolkit::MakeItems(std::move(rows)));
    SetTags(TagsOf(*move));
    SetAndNotify(SpecialMove_, std::move(move), "SpecialMove");
}

void SpecialMoveDetailsData::BindToCharacter(const heroes::ICharacterPtr& hero,
                                             const base::Observable<std::string>& specialMoveIds) {
    _following = Observe(hero, specialMoveIds).Subscribe([this](const SpecialMovePtr& move) {
        SetSpecialMove(move);
    });
}

}  // namespace ui
