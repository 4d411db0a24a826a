#pragma once

#include "economy/objectives/ObjectiveWithState.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/menus/TabView.h"

namespace ui {

class ReworkedObjectiveClaimAllButtonData : public VisualElementData {
    UI_PROP(std::string, CategoryID)
    UI_PROP(bool, HasAnyClaimable, false)
};

/// Claims all available rewards of a category, with the button
/// "objective-claim-all-button__button".
class ReworkedObjectiveClaimAllButton
    : public VisualElementWithSubscriptionsOf<ReworkedObjectiveClaimAllButtonData> {
protected:
    void Bind() override;
    void Dispose() override;

private:
    base::Subscription _counts;
};

class ReworkedObjectiveProgressTrackerData : public VisualElementData {
    UI_PROP(std::vector<std::string>, CategoryIDs)
    UI_PROP(std::string, ProgressText)
    UI_PROP(bool, HasData, false)
};

/// Shows how many objectives of some categories are done.
class ReworkedObjectiveProgressTracker
    : public VisualElementWithSubscriptionsOf<ReworkedObjectiveProgressTrackerData> {
protected:
    void Bind() override;
    void Dispose() override;

private:
    base::Subscription _counts;
};

struct ReworkedObjectivesScreenData : ScreenData {
    using Categories = std::vector<economy::objectives::CategoryPtr>;
    static constexpr const char *DefaultCategoryTag = "home", *DefaultInitialScreenTab = "daily";

    /// Shows the categories with that tag. `initialTab` is the ID of the category to start with.
    explicit ReworkedObjectivesScreenData(std::string categoryTag = {},
                                          std::string initialTab = DefaultInitialScreenTab,
                                          bool showProgress = false);

    /// Creates a tab for each category. Once there are tabs, they don't change any more.
    void SetCategories(const Categories& categories);

    const std::string CategoryTag;
    const std::string InitialScreenTab;
    const bool ShowObjectivesProgress;
    const std::shared_ptr<TabViewData> Tabs = std::make_shared<TabViewData>();
    const std::shared_ptr<ReworkedObjectiveProgressTrackerData> Progress =
        std::make_shared<ReworkedObjectiveProgressTrackerData>();

    UI_PROP(bool, HasTabData, false)
    UI_PROP(bool, WaitingForData, true)
};

/// Shows the player's objectives, with a tab for each category and a button that claims all rewards
/// of the selected one.
///
/// The document contains the `TabView` "objectives-screen__tab-view" and the two widgets above,
/// "objectives-state-tasks__claim-all-button" and "objectives-state-tasks__progress-tracker".
class ReworkedObjectivesScreen final : public Screen<ReworkedObjectivesScreenData> {
protected:
    void Bind() override;
};

}  // namespace ui
