/*
 * Lets the player fill team slots from a strip of hero cards, by tap or by drag, and sort or
 * filter the strip. In EditTeamComponent a press sets `_held`, Move tells a drag from a scroll,
 * and Drop or Tap leads to Put, which stores the new `_ids` and publishes them. EditTeamOverlay
 * sends published ids to the store and brings the store's selection back to the cards. Initialize
 * must supply the slots before ids can be kept, because `_ids` has one place for each slot, empty
 * if the slot is free.
 */
#include "screens/fightsetup/EditTeam.h"

#include <algorithm>
#include <cmath>

#include "base/CompositeFormat.h"
#include "modes/fighting/FightingManager.h"
#include "screens/herodetails/HeroInfoDataBuilder.h"
#include "toolkit/controls/Documents.h"
#include "toolkit/controls/ScrollView.h"
#include "toolkit/core/Panel.h"
#include "trov/assets/characters/common/characters.pb.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/HeroStrings.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/utils/HeroUtils.h"
#include "ui/core/utils/RosterUtils.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/drawers/SideDrawerInventoryFilters.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/widgets/buttons/ModalCloseButton.h"
#include "ui/widgets/heroes/MissionHealth.h"
#include "ui/widgets/inputs/FilterButtons.h"
#include "ui/widgets/items/HeroClassElement.h"

namespace ui {

using engine::Ease;
using heroes::ICharacterPtr;
using toolkit::Length, toolkit::Vector2;

namespace {

// Names the floating copy that follows the finger. The card itself stays in the strip.
constexpr const char* Dragged = "draggable-card";
// How far the finger must move before a press is judged to be a drag or a scroll.
constexpr float Slack = 10;
/// The least upward share of a drag that lifts a card. Flatter drags scroll the strip.
constexpr float Steepness = 0.38f;

/// In the order of `EditTeamOverlay::SortOption`.
struct Sort {
    Text Name;
    // Negative if `a` comes first. The function itself takes account of `ascending`, so callers
    // don't reverse the result.
    int (*Compare)(const HeroCard& a, const HeroCard& b, bool ascending);
};
constexpr Sort Sorts[] = {{HeroStrings::PowerText, HeroCard::CompareByPower},
                          {SortingStrings::NameText, HeroCard::CompareByName},
                          {HeroStrings::LevelText, HeroCard::CompareByLevel},
                          {SortingStrings::AcquiredText, HeroCard::CompareByTimeAcquired}};

/// A filter that matches heroes of a class, or heroes in a range of levels.
struct Rule {
    // If set, the rule looks at the class alone and ignores the levels.
    const char* Class = nullptr;
    int Lowest = 0, Highest = 0;  ///< a `Highest` of 0 is no limit

    // Gives, for example, "11-20" for a closed range and "51+" for an open one. A class must be in
    // the lookup, since `at` throws for an unknown key.
    std::string Name() const {
        if (Class) return HeroUtils::RoleStringLookup.at(Class);
        return Highest ? base::CompositeFormat("{0}-{1}", Lowest, Highest)
                       : base::CompositeFormat("{0}+", Lowest);
    }
    // Both ends belong to the range: level 20 passes 11-20, and level 21 only the next rule.
    bool LetsBy(const heroes::ICharacter& hero) const {
        if (Class) return hero.Template()->class_() == Class;
        return hero.Level() >= Lowest && (!Highest || hero.Level() <= Highest);
    }
};
// `_rules` in the overlay holds indices into this table, and the drawer lists the rules in this
// order.
constexpr Rule Rules[] = {
    {.Class = "might"},
    {.Class = "resilience"},
    {.Class = "agility"},
    {.Class = "tactics"},
    {.Lowest = 1, .Highest = 10},
    {.Lowest = 11, .Highest = 20},
    {.Lowest = 21, .Highest = 30},
    {.Lowest = 31, .Highest = 40},
    {.Lowest = 41, .Highest = 50},
    {.Lowest = 51},
};

}  // namespace

void EditTeamComponent::Initialize(const std::vector<ICharacterPtr>& heroes,
                                   std::vector<HeroCardSlot*> slots,
                                   const std::optional<MissionData>& mission) {
    // The strip can be rebuilt in the middle of a drag. The floating copy and the marks on the old
    // slots must go before the slots are replaced.
    if (std::exchange(_isDragging, false)) LayDown();
    _slots = std::move(slots);
    // Keeps the team across a rebuild: with three slots, two ids get an empty third, and a fourth
    // id is dropped.
    _ids.resize(_slots.size());
    auto& roster = MustQ<toolkit::ScrollView>(*this);
    // Points to a card that Clear is about to remove.
    _held = nullptr;
    roster.Clear();
    for (const ICharacterPtr& hero : heroes) {
        auto& card = AddInstance<HeroCard>(roster, "HeroCardSmall");
        card.SetData(hero,
                     mission ? std::optional(HealthInMission(hero->ID(), *mission)) : std::nullopt);
        card.SetUseTimerForClick(true);
        card.CardSelectedCallback = [this, hero, &card](HeroCardRelease release) {
            // A release that belongs to a drag must neither change the team as a tap nor open the
            // details.
            if (!Interactable || _isDragging) return;
            if (release == HeroCardRelease::Pick) return Tap(card);
            // This element may be on an overlay.
            ScreenManager::Instance()->CloseAllOverlays();
            HeroInfoScreen::Open(HeroInfoDataBuilder::BuildHeroDetails(hero));
        };
        card.On<toolkit::PointerDownEvent>([this, &card](const toolkit::PointerDownEvent& down) {
                // A hero in the team can't be dragged, but a tap still takes it out.
                if (!Interactable || card.GetState() == HeroCardState::SELECTED) return;
                _held = &card;
                _start = down.Position;
            })
            .Keep();
    }
    // The new cards don't know the team yet, so mark those that are in it.
    UpdateSelectedCharacters(_ids);
}

void EditTeamComponent::Bind() {
    Hide(Q(Dragged));
    auto& roster = MustQ<toolkit::ScrollView>(*this);
    // What is hidden depends on the scroll position, the width of the strip and the width of its
    // content, so all three are watched.
    const auto showEdges = [this](auto&) { ShowEdges(); };
    Subs.Add(roster.HorizontalScroller().On<toolkit::ChangeEvent<float>>(showEdges));
    Subs.Add(roster.On<toolkit::GeometryEvent>(showEdges));
    Subs.Add(roster.ContentContainer().On<toolkit::GeometryEvent>(showEdges));
    // Listen on the panel, to follow the finger wherever it goes, and in the trickle phase, to see
    // movements before the strip scrolls by them.
    Element& panel = GetPanel()->Root();
    Subs.Add(panel.On<toolkit::PointerMoveEvent>(
        [this](toolkit::PointerMoveEvent& move) {
            if (_held) Move(move);
        },
        toolkit::Phase::Trickle));
    const auto end = [this] {
        // Without a drag, the release only forgets the card; taps arrive through
        // CardSelectedCallback. Move may already have let go of it to scroll.
        HeroCard* const card = std::exchange(_held, nullptr);
        if (card && _isDragging) Drop(*card);
        _isDragging = false;
    };
    Subs.Add(panel.On<toolkit::PointerUpEvent>([end](auto&) { end(); }));
    Subs.Add(panel.On<toolkit::PointerCancelEvent>([end](auto&) { end(); }));
}

void EditTeamComponent::ShowEdges() {
    auto& roster = MustQ<toolkit::ScrollView>(*this);
    const float offset = roster.ScrollOffset().x;
    // This is also the largest offset. With 900 of content in a strip of 600, 300 is hidden: at
    // offset 0 only the right edge shows, at 300 only the left. If all cards fit, neither does.
    const float hidden = roster.ContentContainer().LocalBound().width - roster.LocalBound().width;
    MustQ(*this, "left-edge").EnableClass("edit-team__edge--there", offset > 0);
    MustQ(*this, "right-edge").EnableClass("edit-team__edge--there", offset < hidden);
}

// Runs only while a card is held. The first movement beyond `Slack` decides the gesture, and later
// ones just move the copy.
void EditTeamComponent::Move(toolkit::PointerMoveEvent& move) {
    const Vector2 way{move.Position.x - _start.x, move.Position.y - _start.y};
    if (!_isDragging) {
        const float length = std::hypot(way.x, way.y);
        if (length <= Slack) return;
        // Moving 10 right and 10 up lifts the card, as 10 exceeds 0.38 * 20 = 7.6. Moving 20 right
        // and 10 up scrolls, as 10 is below 0.38 * 30 = 11.4. A downward movement can't lift a
        // card, because its upward share is negative.
        if (-way.y <= Steepness * (std::abs(way.x) + std::abs(way.y))) {
            // Letting go of the card leaves the rest of the gesture to the strip, even if it turns
            // upward later.
            _held = nullptr;
            return;
        }
        _isDragging = true;
        _held->Capture(move.PointerId);  // so that the strip doesn't scroll
        Lift(*_held);
        _held->SetState(HeroCardState::SELECTING);
        for (HeroCardSlot* const slot : _slots) slot->ShowSwap();
    }
    Place(*_held, move.Position);
    // Drop relies on this value from the last movement and doesn't look at the position of the
    // release.
    _over = SlotAt(move.Position);
    for (int i = 0; i < static_cast<int>(_slots.size()); ++i) {
        i == _over ? _slots[i]->Highlight() : _slots[i]->UnHighlight();
    }
    // The event is still on its way down from the panel, so stopping it here keeps it from the
    // strip.
    move.StopPropagation();
}

// Expects a position on the panel. Returns -1 outside all slots; if slots overlap, the first one
// wins.
int EditTeamComponent::SlotAt(Vector2 at) const {
    const auto found = std::ranges::find_if(
        _slots, [&](const HeroCardSlot* slot) { return slot->WorldBound().Contains(at); });
    return found == _slots.end() ? -1 : static_cast<int>(found - _slots.begin());
}

// Turns a center on the panel into the left and top that the copy needs inside this element. For a
// local center of (200, 150) and a card of 80 by 120, that is (160, 90).
Vector2 EditTeamComponent::PositionAt(const HeroCard& card, Vector2 center) const {
    const Vector2 at = PanelToLocal(center);
    const toolkit::Rect size = card.LocalBound();
    return {at.x - size.width / 2, at.y - size.height / 2};
}

void EditTeamComponent::Place(const HeroCard& card, Vector2 center) {
    const Vector2 at = PositionAt(card, center);
    Element& dragged = MustQ(*this, Dragged);
    dragged.InlineStyle().SetLeft(Length(at.x));
    dragged.InlineStyle().SetTop(Length(at.y));
}

// Gives the copy the hero's data and puts it exactly over the card, so that it seems to rise out
// of the strip.
void EditTeamComponent::Lift(const HeroCard& card) {
    Element& dragged = MustQ(*this, Dragged);
    MustQ<HeroCard>(dragged).SetData(card.CharacterData());
    Place(card, card.WorldBound().Center());
    Show(&dragged);
    const auto flight = _flight.Begin();
    flight->Insert(0, MarbolenTween::ScaleFromTo(dragged, 0.15f, 1, 1.95f));
    flight->Insert(0.15f, MarbolenTween::Scale(dragged, 1.2f, 0.45f, Ease::OutBack));
}

// `slot` must be a valid index, not the -1 that SlotAt may return.
void EditTeamComponent::FlyTo(const HeroCard& card, int slot) {
    Element& dragged = MustQ(*this, Dragged);
    const Vector2 to = PositionAt(card, _slots[slot]->WorldBound().Center());
    const auto flight = _flight.Begin();
    flight->Insert(0, MarbolenTween::Left(dragged, to.x, 0.24f, Ease::InOutQuad));
    flight->Insert(0, MarbolenTween::Top(dragged, to.y, 0.24f, Ease::InOutQuad));
    // The copy grows during the first 0.12 s and shrinks during the next 0.12 s, so it lands just
    // as the movement of 0.24 s ends.
    flight->Insert(0, MarbolenTween::Scale(dragged, 1.8f, 0.12f));
    flight->Insert(0.12f, MarbolenTween::Scale(dragged, 0.85f, 0.12f, Ease::InCirc));
    flight->OnComplete = [&dragged] { Hide(&dragged); };
}

// Ends a drag without touching the team.
void EditTeamComponent::LayDown() {
    _flight.End();
    Hide(Q(Dragged));
    ResetSlots();
}

// Takes back the marks that Move puts on the slots during a drag.
void EditTeamComponent::ResetSlots() {
    for (HeroCardSlot* const each : _slots) {
        each->UnHighlight();
        each->HideSwap();
    }
}

void EditTeamComponent::Drop(HeroCard& card) {
    // Takes back the state set by Move. If the card lands in a slot, Put marks it as selected
    // afterwards.
    card.SetState(HeroCardState::FULL);
    if (_over < 0) return LayDown();
    ResetSlots();
    FlyTo(card, _over);
    Put(card.Id(), _over);
}

// Toggles the hero: out of the team if it is in, otherwise into the first free slot. If no slot is
// free, nothing happens.
void EditTeamComponent::Tap(const HeroCard& card) {
    const std::string id = card.Id();
    if (std::ranges::find(_ids, id) != _ids.end()) return Put(id, -1);
    const auto free = std::ranges::find(_ids, "");
    if (free == _ids.end()) return;
    const int slot = static_cast<int>(free - _ids.begin());
    // A tap uses the same copy as a drag, so it must be lifted before it can fly.
    Lift(card);
    FlyTo(card, slot);
    Put(id, slot);
}

// A `slot` of -1 only removes the hero. Putting "c" into slot 1 of {"a", "b", ""} gives {"a", "c",
// ""}, so the hero who was there leaves the team.
void EditTeamComponent::Put(const std::string& id, int slot) {
    Ids ids = _ids;
    // Clearing the old place first keeps a hero from holding two slots.
    std::ranges::replace(ids, id, "");
    if (slot >= 0) ids[slot] = id;
    UpdateSelectedCharacters(ids);
    // Only changes by the player are published. UpdateSelectedCharacters stays silent, so a
    // selection that comes from the store isn't sent back to it.
    _changes.OnNext(_ids);
}

void EditTeamComponent::UpdateSelectedCharacters(const Ids& ids) {
    _ids = ids;
    // The incoming list may be shorter or longer than the team, but Put and Tap need one id for
    // each slot.
    _ids.resize(_slots.size());
    for (HeroCard* const card : MustQ<toolkit::ScrollView>(*this).All<HeroCard>()) {
        const bool isInTeam = std::ranges::find(_ids, card->Id()) != _ids.end();
        card->SetState(isInTeam ? HeroCardState::SELECTED : HeroCardState::FULL);
    }
}

void EditTeamOverlay::Bind() {
    if (auto* const buttons = Q<FilterButtons>()) {
        buttons->SetSortCallback([this] { OpenFilterDrawer(); });
        buttons->SetFilterCallback([this] { OpenFilterDrawer(); });
    }
    auto& roster = MustQ<EditTeamComponent>(*this);
    const std::string& category = Data()->MissionCategory;
    auto& store = GameUIManager::Instance().Store;
    const auto& mission = Data()->Mission;
    const auto* const fighting = GameUIManager::ManagerOfType<modes::FightingManager>();
    // Runs again whenever the selected heroes change. Initialize rebuilds the strip, so the chosen
    // order and filters must be applied anew.
    const auto show = [this, &roster, mission](std::vector<ICharacterPtr> heroes) {
        roster.Initialize(
            RosterUtils::SortForRoster(std::move(heroes)), Data()->HeroCardSlots,
            mission ? std::optional(mission->MissionDataAsObservable()) : std::nullopt);
        ShowOrder();
    };
    // A mission offers only its own characters. Without a mission or a fighting manager, the
    // player's whole collection is offered.
    Subs.Add(mission && fighting
                 ? store
                       .Select(RootSelectors::CharactersConnector.SelectEntitiesByIds,
                               fighting->GetMissionCharacterIDs(mission))
                       .Subscribe(show)
                 : store.Select(RootSelectors::CharactersConnector.SelectEntities).Subscribe(show));
    // Comes after the heroes' subscription, because ids that arrive before Initialize has set the
    // slots would be cut to an empty list.
    Subs.Add(store.Select(RootSelectors::SelectSelectedCharacterIDsByCategory, category)
                 .Subscribe([&roster](const auto& ids) { roster.UpdateSelectedCharacters(ids); }));
    // The callback keeps its own copy of the category, not a reference into the screen's data.
    Subs.Add(roster.SlotHeroIdsAsObservable().Subscribe([category](const auto& ids) {
        GameUIManager::Instance().Store.Dispatch(SetSelectedCharacterIds(category, ids));
    }));
    if (auto* const close = Q<ModalCloseButton>()) {
        close->ButtonCallback = [this] { CloseEditor(); };
    }
    Data()->OnBackOverride = WhileAlive(*this, [this] { CloseEditor(); });
}

void EditTeamOverlay::CloseEditor() {
    auto& screens = *ScreenManager::Instance();
    // Undoes the title that ShowSequence puts in the header.
    screens.SetHeaderState(
        std::make_shared<HeaderData>(TrovHeaderState::SHOW_BACK, screens.TopScreenTitle()));
    // Taken out first, so that it can be called after OnClose without reading the data again.
    const auto closed = Data()->OnCloseCallback;
    OnClose();
    if (closed) closed();
}

// Slides the editor up from one full height below its place. The header changes at the start, not
// when the movement is done.
std::shared_ptr<engine::Sequence> EditTeamOverlay::ShowSequence(Callback done, Direction) {
    ScreenManager::Instance()->SetHeaderState(std::make_shared<HeaderData>(
        TrovHeaderState::SHOW_BACK, Text{"ID_COMMON_TITLES_BASE_EDIT_TEAM"}));
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0, MarbolenTween::TranslateYFromTo(*this, Length::Percent(100),
                                                        Length::Percent(0), 0.3f, Ease::OutBack));
    sequence->OnComplete = std::move(done);
    return sequence;
}

// Names no starting point, unlike ShowSequence, and moves the editor down by its full height.
std::shared_ptr<engine::Sequence> EditTeamOverlay::HideSequence(Callback done, Direction) {
    const auto sequence = _animShowHide.Begin();
    sequence->Insert(0,
                     MarbolenTween::TranslateY(*this, Length::Percent(100), 0.35f, Ease::InBack));
    sequence->OnComplete = std::move(done);
    return sequence;
}

// Applies the current order and filters to the cards that are already in the strip, without
// rebuilding them.
void EditTeamOverlay::ShowOrder() {
    const Sort& sort = Sorts[static_cast<int>(_sort)];
    auto& roster = MustQ<toolkit::ScrollView>(*this);
    auto cards = roster.All<HeroCard>();
    std::ranges::sort(cards, [&](const HeroCard* a, const HeroCard* b) {
        return sort.Compare(*a, *b, _isAscending.Value()) < 0;
    });
    // Moving the cards to the end one by one leaves them sorted: b, c, a becomes b, c, a, then c,
    // a, b, then a, b, c.
    for (HeroCard* const card : cards) {
        // The strip holds the instance around the card, so that is what must be moved and hidden.
        // The pointer keeps it alive meanwhile.
        const toolkit::ElementPtr instance = card->Parent()->shared_from_this();
        roster.Add(instance);  // moves it to the end
        const auto letsBy = [&](int rule) { return Rules[rule].LetsBy(*card->CharacterData()); };
        // One matching rule is enough. With "might" and 1-10 chosen, a level 30 hero of might
        // stays, and so does a level 5 hero of tactics. Without rules, all heroes stay.
        instance->EnableClass("hidden", !_rules.empty() && std::ranges::none_of(_rules, letsBy));
    }
    auto* const buttons = Q<FilterButtons>();
    if (!buttons) return;
    const std::string filters = SortingStrings::FilterCardsText;
    // With two rules chosen, " (2)" follows the text.
    buttons->SetFilterText(
        _rules.empty() ? filters : base::CompositeFormat("{0} ({1})", filters, _rules.size()));
    buttons->UpdateSort(_isAscending.Value(), StringUtils::ToUpper(std::string(sort.Name)));
}

void EditTeamOverlay::OpenFilterDrawer() {
    // Wraps a change so that the strip shows it at once, while the drawer is still open.
    const auto apply = [this](auto change) {
        return WhileAlive(*this, [this, change] {
            change();
            ShowOrder();
        });
    };
    const auto direction = [&](const Text& name, bool ascending, const char* icon) {
        return FilterItem{.Name = name,
                          .Callback = apply([this, ascending] { _isAscending.OnNext(ascending); }),
                          .Value = _isAscending.Value() == ascending,
                          .Icon = icon};
    };
    FilterGroupData sorts{SortingStrings::SortOptionsText}, classes{HeroStrings::ClassText},
        levels{SortingStrings::LevelRangeText};
    for (int i = 0; i < std::ssize(Sorts); ++i) {
        // The position in `Sorts` is the option itself, and ShowOrder casts it back.
        const auto option = static_cast<SortOption>(i);
        sorts.FilterItems.push_back({.Name = Sorts[i].Name,
                                     .Callback = apply([this, option] { _sort = option; }),
                                     .Value = _sort == option});
    }
    for (int i = 0; i < std::ssize(Rules); ++i) {
        const Rule& rule = Rules[i];
        auto& group = rule.Class ? classes : levels;
        group.FilterItems.push_back(
            {.Name = rule.Name(),
             .Callback = apply([this, i] {
                 // Toggles the rule: if it can't be inserted, it was already on and is removed.
                 if (!_rules.insert(i).second) _rules.erase(i);
             }),
             .Value = _rules.contains(i),
             .Icon = rule.Class ? HeroClassUtility::GetHeroClassIconAddress(rule.Class) : ""});
    }
    const auto drawer = std::make_shared<FilterDrawerData>();
    // The groups are copied into the drawer here, so they must be complete by now.
    drawer->SortData = {
        {SortingStrings::SortOrderText,
         {direction(SortingStrings::AscendingText, true, "icon-sort-ascending"),
          direction(SortingStrings::DescendingText, false, "icon-sort-descending")}},
        sorts};
    drawer->FilterData = {classes, levels};
    // Returns to the strongest heroes first, without filters.
    drawer->ResetCallback = apply([this] {
        _sort = SortOption::Power;
        _isAscending.OnNext(false);
        _rules.clear();
    });
    ScreenManager::Instance()->ShowOverlay<SideDrawerInventoryFilters>(drawer);
}

}  // namespace ui
