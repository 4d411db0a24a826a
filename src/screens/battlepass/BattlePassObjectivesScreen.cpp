/*
 * Shows the objectives of the battle pass in tabs, one per category, with a grouped list below.
 * Data flows in stages: the pass yields a category tag, the tag yields categories, ShowTabs builds
 * the menu, Select subscribes to one category, and ShowObjectives rebuilds the list whenever its
 * objectives or their states change. The set of completed IDs in _claimed carries over from one
 * rebuild to the next, which tells a first display from a refresh and lets AddRow animate just the
 * newly completed rows.
 */
#include "screens/battlepass/BattlePassObjectivesScreen.h"

#include "base/Operators.h"
#include "economy/objectives/ObjectivesManager.h"
#include "pursuits/assets/battlepasses/client/battlepasses.pb.h"
#include "screens/battlepass/BattlePassScreen.h"
#include "screens/battlepass/BattlePassSideMenu.h"
#include "toolkit/controls/ScrollView.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/messages/FightMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/SortByText.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/menus/TabMenu.h"

namespace ui {

using economy::objectives::CategoryPtr;
using economy::objectives::ObjectiveActivationMode;
using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectivesManager;
using economy::objectives::ObjectiveState;

// --- A row.

void ObjectivesScreenRow::Bind() {
    ReworkedObjectivesItem::Bind();
    WriteText(*this, "complete-label", ObjectivesStrings::Completed);
    RegisterPropertyChangeCallback("CanClaimReward", [this](ReworkedObjectivesItemData& data) {
        if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(data.CanClaimReward());
        Element* const status = Q("status-icon");
        if (!status) return;
        // An objective counts as done here as soon as it is fulfilled, even if its reward has not
        // been claimed yet.
        const bool isDone = data.Source->State() == ObjectiveState::Complete ||
                            data.Source->CanClaim() || data.Source->IsFulfilled();
        status->EnableClass("icon-objectives-complete", isDone);
        status->EnableClass("icon-objectives-in-progress", !isDone);
    });
}

// The rewards swell to 1.45 times their size by 0.15 seconds and settle back by 0.5. The label
// starts at 0.4, so the two overlap briefly.
void ObjectivesScreenRow::ShowClaimedAnim() {
    using engine::Ease;
    const auto sequence = _animClaimed.Begin();
    if (Element* const rewards = Q({}, "objective__rewards")) {
        sequence->Insert(0, MarbolenTween::ScaleFromTo(*rewards, 0.15f, 1, 1.45f));
        sequence->Insert(0.15f,
                         MarbolenTween::ScaleFromTo(*rewards, 0.35f, 1.45f, 1, Ease::OutBack));
    }
    if (Element* const label = Q("complete-label")) {
        sequence->Insert(0.4f, MarbolenTween::ScaleFromTo(*label, 0.25f, 0.75f, 1, Ease::OutBack));
        sequence->Insert(0.4f, MarbolenTween::FadeFromTo(*label, 0, 1, 0.25f));
        // The label's fade begins only at 0.4 seconds. Hiding it right away keeps it from being
        // visible until then.
        label->InlineStyle().SetOpacity(0);
    }
}

// --- The screen.

namespace {

// Sorts what the player can claim to the top and what is complete to the bottom, with every other
// state in between.
int RankOf(const ObjectivePtr& objective) {
    const ObjectiveState state = objective->State();
    return state == ObjectiveState::Claimable ? 0 : state == ObjectiveState::Complete ? 2 : 1;
}

/// True if the objective is listed under its group's heading.
bool IsInGroup(const ObjectivePtr& objective, bool isImmediate) {
    // AddSection places sub-objectives directly below their parent, so listing them here would
    // show them twice.
    if (objective->IsSubObjective()) return false;
    // In immediate categories only active objectives stay in their group. In other categories
    // completed ones stay as well, and only hidden ones are left out.
    return isImmediate ? objective->IsActive() : objective->State() != ObjectiveState::Hidden;
}

}  // namespace

BattlePassObjectivesScreenData::BattlePassObjectivesScreenData() {
    BgType = TrovBackgroundType::GACHA_REGULAR;
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = BattlePassStrings::BattlePassObjectivesText;
    // Reads HeaderState, which therefore has to be set first.
    HeaderData = std::make_shared<TrovHeaderData>(*HeaderState, ResourceBarState::Hidden);
    OnBackOverride = BattlePassScreen::GoBack;
}

void BattlePassObjectivesScreen::Bind() {
    auto& buttons = MustQ<StandardButtonRow>(*this, "claim-all-button-row");
    // Keeps a repeated Bind from adding a second button.
    buttons.ClearButtons();
    auto* const claimAll =
        buttons.AddButton(StandardButtonStyle::Secondary, CommonStrings::ClaimAllText, [] {
            using Claim = TrovClaimObjectiveMessage;
            return GameUIManager::Ask(Claim(Claim::ClaimType::ClaimAll));
        });
    // The button stays hidden until the manager reports something to claim, and for good if there
    // is no manager.
    claimAll->GetOrCreateData()->SetIsVisible(false);
    if (const auto* const manager = GameUIManager::ManagerOfType<ObjectivesManager>()) {
        AddSubscription(manager->CanClaimAllAsObservable().Subscribe(
            [claimAll](bool can) { claimAll->GetOrCreateData()->SetIsVisible(can); }));
    }

    // Once the season has ended, there is no active battle pass. Keep showing the last one until
    // the player has read the notice.
    const auto season = BattlePassTrack::Follow().WhereNotNull();
    // Each new pass replaces the window being watched, so the end date of an earlier pass no
    // longer counts. The state is passed on only when it changes, so the notice is not repeated
    // while the season remains ended.
    AddSubscription(season
                        .SelectSwitch([](const pursuits::BattlepassPtr& pass) {
                            return AvailabilityWindow{.EndAt = pass->EndDate()}.Observe();
                        })
                        .DistinctUntilChanged()
                        .Subscribe([](AvailabilityState state) {
                            if (state == AvailabilityState::Ended) BattlePassScreen::TellEnd();
                        }));

    // Forgetting the old categories makes ShowTabs build the menu again after a new Bind, even if
    // the same categories arrive.
    _categories.clear();
    const auto& store = GameUIManager::Instance().Store;
    // A pass can arrive again with the same tag. Only a different tag switches to another category
    // query.
    const auto categories =
        season
            .Select([](const pursuits::BattlepassPtr& pass) {
                return pass->Data()->objectives_category_tag();
            })
            .DistinctUntilChanged()
            .SelectSwitch([&store](const std::string& tag) {
                return RootSelectors::ObjectiveCategoriesConnector.GetCategoriesForTag(store, tag);
            });
    // Categories without objectives get no tab.
    AddSubscription(base::CombineLatest(
                        [](const Categories& all, const ObjectiveList& objectives) {
                            // Runs again when either the categories or the objectives change, so a
                            // tab can appear or vanish while the screen is open. A category whose
                            // objectives are all sub-objectives gets no tab.
                            Categories shown;
                            std::ranges::copy_if(
                                all, std::back_inserter(shown), [&](const CategoryPtr& category) {
                                    return std::ranges::any_of(
                                        objectives, [&](const ObjectivePtr& objective) {
                                            return !objective->IsSubObjective() &&
                                                   objective->Category() == category->ID();
                                        });
                                });
                            return shown;
                        },
                        categories, store.Select(RootSelectors::ObjectivesConnector.SelectEntities))
                        .Subscribe([this](const Categories& shown) { ShowTabs(shown); }));
    BattlePassSideMenu::Open();
}

void BattlePassObjectivesScreen::Dispose() {
    // These subscriptions are kept apart from those given to AddSubscription. They end before the
    // base class disposes of the screen, since their callbacks work on its elements and tabs.
    _objectives.End();
    _counts.Clear();
    Screen::Dispose();
}

void BattlePassObjectivesScreen::ShowTabs(const Categories& categories) {
    const auto idOf = [](const CategoryPtr& category) { return category->ID(); };
    // Compares IDs in order. The new category objects are stored even if the IDs match, because
    // ShowObjectives reads the activation mode from them.
    const bool areSame = std::ranges::equal(categories, _categories, {}, idOf, idOf);
    _categories = categories;
    if (areSame) return;  // keep the selected tab
    // The counters belong to the tabs about to be replaced.
    _counts.Clear();
    std::vector<TabMenuItemData> tabs;
    for (const CategoryPtr& category : categories) {
        // One subject per tab carries the number of claimable objectives to the tab's
        // notification, so a changed count needs no new menu.
        const base::BehaviorSubject<int> count;
        _counts.Add(
            CountObjectives({category->ID()}).Subscribe([count](const ObjectiveCounts& counts) {
                count.OnNext(counts.Claimable);
            }));
        tabs.push_back({.Label = category->Name(),
                        .Callback =
                            [this, id = category->ID()] {
                                // Picking the selected tab again would otherwise reset the list
                                // and replay its entrance.
                                if (id != Data()->SelectedCategory) Select(id);
                            },
                        .NotificationSubject = count,
                        .Id = category->ID()});
    }
    auto& menu = MustQ<TabMenu>(*this);
    menu.SetData(tabs);
    // Keeps the player's tab across a rebuild if it still exists. With tabs a, b and c and b
    // selected, the index is 1; if b is gone, it falls back to 0.
    const auto chosen = std::ranges::find(tabs, Data()->SelectedCategory, &TabMenuItemData::Id);
    const int first = chosen == tabs.end() ? 0 : static_cast<int>(chosen - tabs.begin());
    if (!tabs.empty()) menu.SetInitialHighlightIndex(first);
    Select(tabs.empty() ? "" : tabs[first].Id);
}

void BattlePassObjectivesScreen::Select(const std::string& category) {
    Data()->SelectedCategory = category;
    // Both are reset before subscribing, because the first list may be delivered during the call.
    // An empty _claimed marks the next display as the first one for this category.
    _items.clear();
    _claimed.reset();
    _objectives =
        ObjectivesOf({category})
            .SelectSwitch([](const ObjectiveList& objectives) {
                // Turns each state change back into the full list, so that the rows are regrouped
                // and not merely the list's membership is followed.
                return StatesOf(objectives).Select([objectives](const auto&) {
                    return objectives;
                });
            })
            .Subscribe([this](const ObjectiveList& objectives) { ShowObjectives(objectives); });
}

void BattlePassObjectivesScreen::ShowObjectives(const ObjectiveList& objectives) {
    auto& list = MustQ<toolkit::ScrollView>(*this, "bp-objectives__list");
    // A refresh keeps the scroll position, while a newly selected category starts at the top. The
    // offset must be read before the list is cleared.
    const float offset = _claimed ? list.ScrollOffset().y : 0;
    list.Clear();
    const auto category = std::ranges::find(_categories, Data()->SelectedCategory,
                                            [](const CategoryPtr& each) { return each->ID(); });
    // A category that is not found is treated as not immediate.
    const bool isImmediate = category != _categories.end() &&
                             (*category)->ActivationMode() == ObjectiveActivationMode::Immediate;

    ObjectiveList done;
    std::map<std::string, ObjectiveList> groups;
    for (const ObjectivePtr& objective : objectives) {
        if (IsInGroup(objective, isImmediate)) {
            groups[objective->Group()].push_back(objective);
        } else if (objective->State() == ObjectiveState::Complete && !objective->IsSubObjective()) {
            // Reached only in immediate categories, since elsewhere a completed objective has
            // already gone into its group.
            done.push_back(objective);
        }
    }
    std::map<std::string, std::string> names;
    if (const auto* const manager = GameUIManager::ManagerOfType<ObjectivesManager>()) {
        for (const auto& group : manager->Groups()) names[group->ID()] = group->Name();
    }
    // Sections are ordered by group ID, not by the name displayed.
    std::vector<std::string> order;
    for (const auto& [id, members] : groups) order.push_back(id);
    SortByText(order, [](const std::string& id) { return id; });
    for (const std::string& id : order) {
        // Within equal ranks the given order remains: active A, complete B, claimable C and active
        // D become C, A, D, B.
        std::ranges::stable_sort(groups[id], {}, RankOf);
        // A group unknown to the manager gets an empty title.
        AddSection(names[id], groups[id]);
    }
    if (!done.empty()) AddSection(ObjectivesStrings::ObjectivesCompleted, done);

    // Must be read before the next line fills _claimed.
    const bool isFirst = !_claimed;
    // Replaced only after the rows exist, because AddRow compares with the previous set. An
    // objective that was claimable in the last display and is complete now is animated once; in
    // the following refresh its ID is in the set and the row stays still.
    _claimed.emplace();
    for (const ObjectivePtr& objective : objectives) {
        if (objective->State() == ObjectiveState::Complete) _claimed->insert(objective->ID());
    }
    list.SetScrollOffset({0, offset});
    if (!isFirst) return;
    const auto sequence = _animList.Begin();
    float at = 0;
    for (const auto& section : list.Children()) {
        // Sections enter one after another at 0, 0.15, 0.3 seconds and so on. Each is made
        // transparent at once so that it does not show before its turn.
        section->InlineStyle().SetOpacity(0);
        sequence->Insert(at, MarbolenTween::FadeFromTo(*section, 0, 1, 0.15f));
        sequence->Insert(at, MarbolenTween::TranslateYFromTo(*section, toolkit::Length(60),
                                                             toolkit::Length(0), 0.35f));
        at += 0.15f;
    }
    // Sent when the entrance has finished. Refreshes return earlier and do not send it.
    sequence->OnComplete = [] {
        GameUIManager::SendUIMessage(TrovFteEventMessage(FteEventType::ObjectiveListReady));
    };
}

void BattlePassObjectivesScreen::AddSection(const std::string& title,
                                            const ObjectiveList& objectives) {
    auto& list = MustQ<toolkit::ScrollView>(*this, "bp-objectives__list");
    Element& section = AddInstance(list, "ObjectivesScreenSection");
    ShowText(section, "objectives-label", title);
    for (const ObjectivePtr& objective : objectives) {
        AddRow(section, objective);
        // Parts follow their parent whatever their state; AddRow gives them a class for it.
        for (const ObjectivePtr& part : objective->SubObjectives()) AddRow(section, part);
    }
}

void BattlePassObjectivesScreen::AddRow(Element& section, const ObjectivePtr& objective) {
    const std::string& id = objective->ID();
    // The reference lets the next line store the new item in the map. Rows are recreated by each
    // refresh, but their data is reused until Select clears the map.
    ObjectiveItemPtr& item = _items[id];
    if (!item) item = ReworkedObjectivesItemData::CreateFrom(objective);
    auto& row = AddInstance<ObjectivesScreenRow>(MustQ(section, "objectives-holder"));
    std::string name = "objective-screen-row__" + id;
    // IDs may contain slashes: "a/b" gives the name "objective-screen-row__a-b".
    std::ranges::replace(name, '/', '-');
    row.SetName(name);
    if (objective->IsSubObjective()) {
        static const std::map<ObjectiveState, std::string> states = {
            {ObjectiveState::Hidden, "sub-objective--hidden"},
            {ObjectiveState::Active, "sub-objective--active"},
            {ObjectiveState::Inactive, "sub-objective--inactive"},
            {ObjectiveState::Claimable, "sub-objective--claimable"},
            {ObjectiveState::Complete, "sub-objective--complete"}};
        row.AddClass("sub-objective");
        SwapInClassList(row, objective->State(), states);
    }
    row.SetDataSource(item);
    // Without an earlier display there is nothing to compare with, so objectives completed before
    // the tab was opened do not animate.
    const bool isNewlyClaimed =
        _claimed && objective->State() == ObjectiveState::Complete && !_claimed->contains(id);
    if (isNewlyClaimed) row.ShowClaimedAnim();
}

std::vector<toolkit::Element*> BattlePassObjectivesScreen::MovingParts() {
    // Both sequences below dereference these pointers without a check, so the layout has to
    // contain all three parts. Their order is the order of appearance.
    return {Q("bp-objectives__list"), Q<TabMenu>(), Q("bp-objectives__season-details")};
}

std::shared_ptr<engine::Sequence> BattlePassObjectivesScreen::ShowSequence(Callback done,
                                                                           Direction) {
    using engine::Ease;
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = std::move(done);
    // The parts start at 0, 0.12 and 0.24 seconds. The last one finishes scaling at 0.54, after
    // the scrim has arrived at 0.5.
    float at = 0;
    for (Element* const part : MovingParts()) {
        part->InlineStyle().SetOpacity(0);
        sequence->Insert(at, MarbolenTween::FadeFromTo(*part, 0, 1, 0.25f));
        sequence->Insert(at, MarbolenTween::ScaleFromTo(*part, 0.3f, 0.9f, 1));
        at += 0.12f;
    }
    Element& scrim = MustQ(*this, "bp-objectives__scrim");
    scrim.InlineStyle().SetOpacity(0);
    sequence->Insert(0.1f, MarbolenTween::FadeFromTo(scrim, 0, 1, 0.3f, Ease::OutQuad));
    sequence->Insert(
        0.1f, MarbolenTween::TranslateXFromTo(scrim, toolkit::Length(-300), toolkit::Length(0),
                                              0.4f, Ease::OutCubic));
    return sequence;
}

// Shares _animShowHide with ShowSequence. All parts fade together here, without a stagger, and the
// scrim is gone by 0.25 seconds, so leaving takes less than half as long as entering.
std::shared_ptr<engine::Sequence> BattlePassObjectivesScreen::HideSequence(Callback done,
                                                                           Direction) {
    using engine::Ease;
    const auto sequence = _animShowHide.Begin();
    sequence->OnComplete = std::move(done);
    for (Element* const part : MovingParts()) {
        sequence->Insert(0, MarbolenTween::Fade(*part, 0, 0.15f));
    }
    Element& scrim = MustQ(*this, "bp-objectives__scrim");
    sequence->Insert(0,
                     MarbolenTween::TranslateX(scrim, toolkit::Length(-200), 0.25f, Ease::OutQuad));
    // Starts 0.1 seconds into the slide, so that both end together at 0.25.
    sequence->Insert(0.1f, MarbolenTween::Fade(scrim, 0, 0.15f, Ease::OutQuad));
    return sequence;
}

}  // namespace ui
