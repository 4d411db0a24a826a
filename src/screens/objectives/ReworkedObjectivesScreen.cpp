/*
 * Builds one tab for each objective category and keeps two counts, one behind the claim-all button
 * and one behind the progress text. Categories for the screen's tag arrive through a store
 * subscription and go to SetCategories, which refreshes the progress IDs each time but builds the
 * tabs just once. Choosing a tab writes its ID into the claim-all data, and that property change
 * starts a new count for the category. Bind must connect the widgets and the tab callback before
 * it subscribes to the categories, so that the first tab chosen already reaches the button.
 */
#include "screens/objectives/ReworkedObjectivesScreen.h"

#include "engagement/reddots/TrovRedDots.h"
#include "engine/device/Log.h"
#include "screens/objectives/CategoryObjectives.h"
#include "screens/objectives/ReworkedObjectiveStates.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovBackground.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "zek/assets/objectives/common/presentables/presentables.pb.h"

namespace ui {

using economy::objectives::CategoryPtr;
namespace presentables = zek::assets::objectives::common::presentables;

// --- Widgets.

void ReworkedObjectiveClaimAllButton::Bind() {
    // The category is read when the button is pressed, so this single setup serves whichever tab
    // is current then.
    MustQFromInstance<StandardButton>(*this, "objective-claim-all-button__button")
        .SetUp(StandardButtonStyle::Secondary, CommonStrings::ClaimAllText, [this] {
            using Claim = TrovClaimObjectiveMessage;
            return GameUIManager::Ask(
                Claim(Claim::ClaimType::ClaimCategory, DataSourceOfType()->CategoryID()));
        });
    // Each change of the category starts a new count, which takes the place of the former one in
    // _counts.
    RegisterPropertyChangeCallback("CategoryID", [this](ReworkedObjectiveClaimAllButtonData& data) {
        _counts =
            CountObjectives({data.CategoryID()}).Subscribe([&data](const ObjectiveCounts& counts) {
                data.SetHasAnyClaimable(counts.Claimable > 0);
            });
    });
}

// _counts is held apart from the base class's subscriptions, so it is ended here. Its callback
// refers to the data without owning it, which is why it stops before the base class cleans up.
void ReworkedObjectiveClaimAllButton::Dispose() {
    _counts.End();
    VisualElementWithSubscriptionsOf::Dispose();
}

// Works like the claim-all button, but counts over a list of categories, which SetCategories
// fills.
void ReworkedObjectiveProgressTracker::Bind() {
    RegisterPropertyChangeCallback("CategoryIDs", [this](
                                                      ReworkedObjectiveProgressTrackerData& data) {
        _counts =
            CountObjectives(data.CategoryIDs()).Subscribe([&data](const ObjectiveCounts& counts) {
                data.SetHasData(counts.Total > 0);
                // With 3 of 10 objectives done, the format receives 3 and then 10. With a total of
                // 0 the text is still written, but HasData is false.
                data.SetProgressText(StringUtils::Format(ObjectivesStrings::ProgressFormat,
                                                         counts.Done, counts.Total));
            });
    });
}

void ReworkedObjectiveProgressTracker::Dispose() {
    _counts.End();
    VisualElementWithSubscriptionsOf::Dispose();
}

// --- Tabs.

namespace {

// T is the data class of the tab's content; it is constructed from the category ID alone and must
// fit the given document.
template <class T>
TabDataPtr MakeTab(const CategoryPtr& category, const char* document, const Text& defaultName) {
    const std::string name = category->Name();
    // A category without a name of its own gets the default name of its display type.
    const auto button = std::make_shared<StandardButtonData>(
        name.empty() ? std::string(defaultName) : name, StandardButtonStyle::Secondary, nullptr);
    // Notification dots are optional: if the key is rejected, the warning is logged, the count
    // stays unset and the tab is still created.
    try {
        button->SetNotificationKeys(
            {engagement::RedDotKeys::ObjectivesCategory(category->ID()).Value()});
        button->SetShowNotificationCount(true);
    } catch (const base::ArgumentError& error) {
        engine::Log::Warning("[ObjectivesUI] a tab has no notification dots: " +
                             std::string(error.what()));
    }
    return std::make_shared<TabData>(TabData{.ID = category->ID(),
                                             .TabButtonData = button,
                                             .ContentAddressable = document,
                                             .ContentData = std::make_shared<T>(category->ID())});
}

TabDataPtr TabOf(const CategoryPtr& category) {
    const auto display = category->TryGetPresentable<presentables::ObjectivesDisplayPresentable>();
    // A category without the presentable is treated as unspecified and so ends in the default
    // case, as a list.
    switch (display ? display->display() : presentables::OBJECTIVES_DISPLAY_UNSPECIFIED) {
        case presentables::OBJECTIVES_DISPLAY_PANELS:
            return MakeTab<ReworkedObjectivesStateDailyData>(
                category, "ReworkedObjectiveStateDaily", ObjectivesStrings::Daily);
        case presentables::OBJECTIVES_DISPLAY_SUBTASK_LIST:
            return MakeTab<ReworkedObjectivesStateTasksData>(
                category, "ReworkedObjectiveStateTasks", ObjectivesStrings::Tasks);
        // Also takes display values that have no case here, so a category still gets a tab.
        default:
            return MakeTab<ReworkedObjectivesStateListData>(category, "ReworkedObjectiveStateList",
                                                            ObjectivesStrings::Achievements);
    }
}

}  // namespace

ReworkedObjectivesScreenData::ReworkedObjectivesScreenData(std::string categoryTag,
                                                           std::string initialTab,
                                                           bool showProgress)
    : CategoryTag(categoryTag.empty() ? DefaultCategoryTag : std::move(categoryTag)),
      InitialScreenTab(std::move(initialTab)),
      ShowObjectivesProgress(showProgress) {
    BgType = TrovBackgroundType::OBJECTIVES;
    HeaderState = TrovHeaderState::SHOW_BACK;
    // Reads the member, since the parameter of the constructor may have been moved from and
    // doesn't have the default tag filled in.
    HeaderTitle = CategoryTag == "achievements" ? ObjectivesStrings::AchievementsTitle
                                                : ObjectivesStrings::Objectives;
}

// Runs for every list that the subscription emits, so it must cope with repeated and empty lists.
void ReworkedObjectivesScreenData::SetCategories(const Categories& categories) {
    // Done before the early return below, so the progress covers categories that arrive after the
    // tabs are fixed.
    if (ShowObjectivesProgress) {
        std::vector<std::string> ids;
        for (const CategoryPtr& category : categories) ids.push_back(category->ID());
        Progress->SetCategoryIDs(std::move(ids));
    }
    // An empty list leaves WaitingForData set, and a later list with content can still create the
    // tabs.
    if (HasTabData() || categories.empty()) return;
    TabViewData::TabList tabs;
    for (const CategoryPtr& category : categories) tabs.push_back(TabOf(category));
    // With tabs "a" and "b", an initial tab "b" selects the second, while an unknown "x" falls
    // back to the first. There is a first one because empty lists have returned above.
    const auto initial = std::ranges::find(tabs, InitialScreenTab, &TabData::ID);
    // Copied out before the list is moved into SetTabs, after which the iterator must not be used.
    const TabDataPtr first = initial == tabs.end() ? tabs[0] : *initial;
    Tabs->SetTabs(std::move(tabs));
    Tabs->SetCurrentTab(first);
    SetHasTabData(true);
    SetWaitingForData(false);
}

void ReworkedObjectivesScreen::Bind() {
    const auto claimAll = std::make_shared<ReworkedObjectiveClaimAllButtonData>();
    MustQ<ReworkedObjectiveClaimAllButton>(*this).SetDataSource(claimAll);
    MustQ<ReworkedObjectiveProgressTracker>(*this).SetDataSource(Data()->Progress);
    // Sharing ownership of the button's data keeps it alive as long as the callback. Having no tab
    // clears the category ID.
    Data()->Tabs->OnCurrentTabChanged = [claimAll](const TabDataPtr& tab) {
        claimAll->SetCategoryID(tab ? tab->ID : "");
    };
    MustQFromInstance<TabView>(*this, "objectives-screen__tab-view").SetDataSource(Data()->Tabs);
    Subs.Add(RootSelectors::ObjectiveCategoriesConnector
                 .GetCategoriesForTag(GameUIManager::Instance().Store, Data()->CategoryTag)
                 .Subscribe(
                     [data = Data()](const auto& categories) { data->SetCategories(categories); }));
}

}  // namespace ui
