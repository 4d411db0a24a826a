#pragma once

#include <set>

#include "missions/state/MissionWithState.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/heroes/HeroCardSlot.h"

namespace ui {

/// A strip of heroes. The player taps a hero to add it to the team or to take it off, or drags it
/// upwards onto one of the team's slots. The slots are elsewhere on the screen and aren't owned.
///
/// Its document contains a `ScrollView`, and "draggable-card" with the `HeroCard` that follows the
/// finger. "left-edge" and "right-edge" appear where more heroes can be scrolled into view.
class EditTeamComponent : public VisualElementWithSubscriptions {
public:
    using Ids = std::vector<std::string>;
    using MissionData = base::Observable<missions::MissionPayloadPtr>;

    /// If false, the cards ignore the player's input.
    bool Interactable = true;

    /// If `mission` is given, the cards show the heroes' health in that mission.
    void Initialize(const std::vector<heroes::ICharacterPtr>& heroes,
                    std::vector<HeroCardSlot*> slots,
                    const std::optional<MissionData>& mission = {});
    /// Sets the heroes in the slots. An empty ID frees the slot.
    void UpdateSelectedCharacters(const Ids& ids);
    const Ids& SlotHeroIds() const { return _ids; }
    base::Observable<Ids> SlotHeroIdsAsObservable() const { return _changes; }

protected:
    void Bind() override;

private:
    void ShowEdges();
    void Tap(const HeroCard& card);
    void Move(toolkit::PointerMoveEvent& move);
    void Drop(HeroCard& card);
    /// Shows a copy of the card in its place, to be dragged or to fly to a slot.
    void Lift(const HeroCard& card);
    /// Moves the copy of the card so that its center is at this point of the panel.
    void Place(const HeroCard& card, toolkit::Vector2 center);
    toolkit::Vector2 PositionAt(const HeroCard& card, toolkit::Vector2 center) const;
    void FlyTo(const HeroCard& card, int slot);
    /// Hides the dragged card and resets the slots.
    void LayDown();
    void ResetSlots();
    int SlotAt(toolkit::Vector2 at) const;
    /// Moves the hero to the slot, or takes it off the team if `slot` is -1.
    void Put(const std::string& id, int slot);

    Ids _ids;
    base::Subject<Ids> _changes;
    std::vector<HeroCardSlot*> _slots;
    HeroCard* _held = nullptr;  ///< the card under the finger
    bool _isDragging = false;
    int _over = -1;  ///< index of the slot under the dragged card, or -1
    toolkit::Vector2 _start;
    Animation _flight{*this};
};

class EditTeamOverlayData : public ScreenData {
public:
    explicit EditTeamOverlayData(std::string missionCategory = {},
                                 std::vector<HeroCardSlot*> slots = {})
        : MissionCategory(std::move(missionCategory)), HeroCardSlots(std::move(slots)) {
        IncludeBlockingScrim = false;
    }

    std::string MissionCategory;
    /// The slots of the screen below this overlay.
    std::vector<HeroCardSlot*> HeroCardSlots;
    /// Limits the choice to the heroes in this mission; null offers all heroes.
    missions::MissionPtr Mission;
    std::function<void()> OnCloseCallback;
};

/// An `EditTeamComponent` over a team screen, with `FilterButtons` for sorting and filtering. The
/// chosen team is kept in the interface's store under the mission's category, where the team screen
/// reads it. It slides in from the bottom.
class EditTeamOverlay : public Screen<EditTeamOverlayData> {
public:
    enum class SortOption : int32_t { Power, Name, Level, TimeAcquired };

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;

private:
    void CloseEditor();
    void ShowOrder();
    void OpenFilterDrawer();

    SortOption _sort = SortOption::Power;
    base::BehaviorSubject<bool> _isAscending{false};
    std::set<int> _rules;  // indices of the active rules; a hero has to match one of them
    Animation _animShowHide{*this};
};

}  // namespace ui
