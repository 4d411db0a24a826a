#pragma once

#include <set>

#include "screens/objectives/ReworkedObjectivesItem.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

/// A row of the objectives screen. Its label also says when the objective is completed.
class ObjectivesScreenRow final : public ReworkedObjectivesItem {
public:
    /// Plays the animation for rewards that have just been claimed.
    void ShowClaimedAnim();

protected:
    void Bind() override;

private:
    Animation _animClaimed{*this};
};

struct BattlePassObjectivesScreenData : ScreenData {
    BattlePassObjectivesScreenData();

    std::string SelectedCategory;  ///< category of the tab chosen last; empty for the first tab
};

/// Lists the objectives that give XP for the season. Each category with the season's tag has a tab,
/// with the objectives in sections by group.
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

    Categories _categories;                          // the categories that have a tab
    std::map<std::string, ObjectiveItemPtr> _items;  // of the selected category, by objective ID
    // IDs of the objectives last shown as completed. Unset until the category is first shown.
    std::optional<std::set<std::string>> _claimed;
    base::Subscription _objectives;
    base::DisposableCollection _counts;
    Animation _animShowHide{*this}, _animList{*this};
};

}  // namespace ui
