#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "heroes/roster/CharacterAbilities.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/widgets/heroes/Badges.h"

namespace ui {

using SpecialMovePtr = std::shared_ptr<const heroes::SpecialMoveBuffs>;

/// A special move as a hero has it.
class SpecialMoveData : public ItemVisualElementData {
public:
    const SpecialMovePtr& SpecialMove() const { return SpecialMove_; }
    /// Without one, the icon stays as it was.
    virtual void SetSpecialMove(SpecialMovePtr move);
    UI_FIELD(SpecialMovePtr, SpecialMove)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Icon)
};

/// A card, which can follow a hero's move for as long as it lives.
class SpecialMoveCardData : public SpecialMoveData {
public:
    bool HideWhenEmpty = false;

    void SetSpecialMove(SpecialMovePtr move) override;

    /// Follows what is in one of the hero's slots: `BindTo(hero->SpecialMove1AsObservable(),
    /// hero)`.
    void BindTo(const base::Observable<heroes::CharacterTypes::EquippedMove>& slot,
                const heroes::ICharacterPtr& hero);
    void BindToCharacterSpecialMove(const heroes::ICharacterPtr& hero,
                                    const std::string& specialMoveId);
    /// The last one stays on the card.
    void UnbindSpecialMove() { _following.End(); }

    UI_PROP(SpecialMoveSize, Size, SpecialMoveSize::Large)
    UI_PROP(bool, IsLocked, true)  ///< there is none, or the hero doesn't own it yet
    UI_PROP(bool, IsEquipped, false)
    /// Tells the player that the move is in the hero's other slot. It goes by itself.
    UI_PROP(bool, IsPopLocked, false)

private:
    base::Subscription _following;
};

/// One of a hero's two places for moves.
class SpecialMoveSlotData : public SpecialMoveCardData {
public:
    SpecialMoveSlotData() { SetSize(SpecialMoveSize::Medium); }

    std::function<void()> OnSelected;

    /// Empty while the slot is.
    std::string SpecialMoveId() const {
        return SpecialMove() ? SpecialMove()->SpecialMoveId() : "";
    }

    UI_PROP(bool, IsSelected, false)
};

enum class SpecialMoveItemState : int32_t { Token, Equipped };
ENUM_NAMES(SpecialMoveItemState, Token, Equipped)

/// A reward or a cost: a token for the move, or the move itself.
class SpecialMoveItemData : public SpecialMoveData {
    UI_PROP(SpecialMoveItemState, State)
};

using SpecialMoveCards = std::vector<std::shared_ptr<SpecialMoveCardData>>;

class SpecialMoveGridData : public VisualElementData {
public:
    std::function<void(int index, const SpecialMovePtr& move)> OnSpecialMoveSelected;

    UI_PROP(SpecialMoveCards, SpecialMoves)
};

/// What a level of a move adds to it.
class LevelRowData : public ItemVisualElementData {
public:
    explicit LevelRowData(const heroes::AbilityLevel& level);

    UI_PROP(std::string, LevelText)
    UI_PROP(bool, Unlocked)
    UI_PROP(std::string, Description)
};

/// A special move in words.
class SpecialMoveDetailsData : public VisualElementData {
public:
    const SpecialMovePtr& SpecialMove() const { return SpecialMove_; }
    /// Null changes nothing.
    void SetSpecialMove(SpecialMovePtr move);

    /// Follows the hero's move of the newest id. An empty one changes nothing.
    void BindToCharacter(const heroes::ICharacterPtr& hero,
                         const base::Observable<std::string>& specialMoveIds);
    void Unbind() { _following.End(); }

    UI_FIELD(SpecialMovePtr, SpecialMove)
    UI_PROP(std::string, DisplayName)
    UI_PROP(std::string, LevelText)
    UI_PROP(bool, ShowLevelLock, false)  ///< in place of the level: the hero doesn't own it yet
    UI_PROP(std::string, Description)
    UI_PROP(std::string, LevelScalingDamageText)
    UI_PROP(std::vector<std::string>, Tags)  ///< by their ids
    UI_PROP(toolkit::ItemsPtr, Rows)         ///< a `LevelRowData` for each level after the first

private:
    base::Subscription _following;
};

}  // namespace ui
