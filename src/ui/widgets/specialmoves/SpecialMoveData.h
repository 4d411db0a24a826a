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

/// The data of a hero's special move.
class SpecialMoveData : public ItemVisualElementData {
public:
    const SpecialMovePtr& SpecialMove() const { return SpecialMove_; }
    /// Null keeps the previous icon.
    virtual void SetSpecialMove(SpecialMovePtr move);
    UI_FIELD(SpecialMovePtr, SpecialMove)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Icon)
};

/// The data of a card, which can follow the changes of a hero's special move.
class SpecialMoveCardData : public SpecialMoveData {
public:
    bool HideWhenEmpty = false;

    void SetSpecialMove(SpecialMovePtr move) override;

    /// Follows the move in one of the hero's slots: `BindTo(hero->SpecialMove1AsObservable(),
    /// hero)`.
    void BindTo(const base::Observable<heroes::CharacterTypes::EquippedMove>& slot,
                const heroes::ICharacterPtr& hero);
    void BindToCharacterSpecialMove(const heroes::ICharacterPtr& hero,
                                    const std::string& specialMoveId);
    /// Stops following. The card keeps showing the last move.
    void UnbindSpecialMove() { _following.End(); }

    UI_PROP(SpecialMoveSize, Size, SpecialMoveSize::Large)
    UI_PROP(bool, IsLocked, true)  ///< whether there is no move, or the hero doesn't own it yet
    UI_PROP(bool, IsEquipped, false)
    /// Set this to tell the player that the move is in the hero's other slot. It resets itself.
    UI_PROP(bool, IsPopLocked, false)

private:
    base::Subscription _following;
};

/// The data of one of a hero's two slots for special moves.
class SpecialMoveSlotData : public SpecialMoveCardData {
public:
    SpecialMoveSlotData() { SetSize(SpecialMoveSize::Medium); }

    std::function<void()> OnSelected;

    /// Returns an empty id if the slot is empty.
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

/// What a level adds to a special move.
class LevelRowData : public ItemVisualElementData {
public:
    explicit LevelRowData(const heroes::AbilityLevel& level);

    UI_PROP(std::string, LevelText)
    UI_PROP(bool, Unlocked)
    UI_PROP(std::string, Description)
};

/// The data for the description of a special move.
class SpecialMoveDetailsData : public VisualElementData {
public:
    const SpecialMovePtr& SpecialMove() const { return SpecialMove_; }
    /// Null is ignored.
    void SetSpecialMove(SpecialMovePtr move);

    /// Follows the hero's special move with the latest id. An empty id is ignored.
    void BindToCharacter(const heroes::ICharacterPtr& hero,
                         const base::Observable<std::string>& specialMoveIds);
    void Unbind() { _following.End(); }

    UI_FIELD(SpecialMovePtr, SpecialMove)
    UI_PROP(std::string, DisplayName)
    UI_PROP(std::string, LevelText)
    /// Shown instead of the level if the hero doesn't own the move yet.
    UI_PROP(bool, ShowLevelLock, false)
    UI_PROP(std::string, Description)
    UI_PROP(std::string, LevelScalingDamageText)
    UI_PROP(std::vector<std::string>, Tags)  ///< tag ids
    UI_PROP(toolkit::ItemsPtr, Rows)         ///< a `LevelRowData` for each level after the first

private:
    base::Subscription _following;
};

}  // namespace ui
