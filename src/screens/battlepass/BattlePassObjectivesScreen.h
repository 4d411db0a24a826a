#pragma once

#include <set>

#include "screens/objectives/ReworkedObjectivesItem.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// An objective as a line under a heading, which also says in words that it is done.
class ObjectivesScreenRow final : public ReworkedObjectivesItem {
public:
    /// Its rewards have just been given out.
    void ShowClaimedAnim();

protected:
    void Bind() override;

private:
    Animation _animClaimed{*this};
};

struct BattlePassObjectivesScreenData : ScreenData {
    BattlePassObjectivesScreenData();

    std::string SelectedCategory;  ///< the tab that the player chose last; empty for the first one
};

/// What brings XP for the season: the objectives of the categories with its tag, each with a tab,
/// in sections by their groups.
class BattlePassObjectivesScreen final : public Screen<BattlePassObjectivesScreenData> {
public:
    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    using Categories = std::vector<economy::objectives::CategoryPtr>;

    void ShowTabs(const Categories& categories);
    void Select(const std::string& category);
    void ShowObjectives(const ObjectiveList& objectives);
    void AddSection(const std::string& title, const ObjectiveList& objectives);
    std::vector<Element*> MovingParts();
    void AddRow(Element& section, const economy::objectives::ObjectivePtr& objective);

    Categories _categories;                          // those with tabs
    std::map<std::string, ObjectiveItemPtr> _items;  // of the chosen one, by their objectives
    std::optional<std::set<std::string>> _claimed;   // among them; none until they were shown
    base::Subscription _objectives;
    base::DisposableCollection _counts;
    Animation _animShowHide{*this}, _animList{*this};
};

}  // namespace ui
