#pragma once

#include <set>

#include "missions/state/MissionWithState.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/heroes/HeroCardSlot.h"

namespace ui {

/// Heroes in a strip, whom the player taps into and out of a team, or drags upwards onto one of its
/// slots. Those stand elsewhere and belong to somebody else.
///
/// Its parts are a `ScrollView` and "draggable-card", which holds the `HeroCard` that follows the
/// finger.
class EditTeamComponent : public VisualElementWithSubscriptions {
public:
    using Ids = std::vector<std::string>;
    using MissionData = base::Observable<missions::MissionPayloadPtr>;

    /// Otherwise the cards can't be touched.
    bool Interactable = true;

    /// With a mission's data the cards show the health that it has left the heroes.
    void Initialize(const std::vector<heroes::ICharacterPtr>& heroes,
                    std::vector<HeroCardSlot*> slots,
                    const std::optional<MissionData>& mission = {});
    /// Whoever stands in the slots; empty ids are free ones.
    void UpdateSelectedCharacters(const Ids& ids);
    const Ids& SlotHeroIds() const { return _ids; }
    base::Observable<Ids> SlotHeroIdsAsObservable() const { return _changes; }

protected:
    void Bind() override;

private:
    void Tap(const std::string& id);
    void Move(toolkit::PointerMoveEvent& move);
    void Drop(HeroCard& card);
    /// Nothing is dragged any more.
    void LayDown();
    int SlotAt(toolkit::Vector2 at) const;
    /// Puts the hero there, from wherever it stands; -1 takes it off the team.
    void Put(const std::string& id, int slot);

    Ids _ids;
    base::Subject<Ids> _changes;
    std::vector<HeroCardSlot*> _slots;
    HeroCard* _held = nullptr;  ///< under the finger
    bool _isDragging = false;
    int _over = -1;  ///< the slot below the dragged card
    toolkit::Vector2 _start;
};

class EditTeamOverlayData : public ScreenData {
public:
    explicit EditTeamOverlayData(std::string missionCategory = {},
                                 std::vector<HeroCardSlot*> slots = {})
        : MissionCategory(std::move(missionCategory)), HeroCardSlots(std::move(slots)) {
        IncludeBlockingScrim = false;
    }

    std::string MissionCategory;
    /// Those of the screen below.
    std::vector<HeroCardSlot*> HeroCardSlots;
    /// Only its heroes can be chosen; null for all.
    missions::MissionPtr Mission;
    std::function<void()> OnCloseCallback;
};

/// An `EditTeamComponent` over a team screen, with `FilterButtons` for its order and filters. What
/// the player chooses for the category of missions is in the interface's store, where the screen
/// reads it.
class EditTeamOverlay : public Screen<EditTeamOverlayData> {
public:
    enum class SortOption : int32_t { Power, Name, Level, TimeAcquired };

protected:
    void Bind() override;

private:
    void ShowOrder();
    void OpenFilterDrawer();

    SortOption _sort = SortOption::Power;
    base::BehaviorSubject<bool> _isAscending{false};
    std::set<int> _rules;  // the places of those that hold; one of them is enough for a hero
};

}  // namespace ui
