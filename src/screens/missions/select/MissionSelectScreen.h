#pragma once

#include "missions/campaigns/CampaignWithState.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A mission in the list of its book.
class MissionSelectListItemData : public ItemVisualElementData {
public:
    explicit MissionSelectListItemData(missions::campaigns::MissionPtr mission);

    /// Updates the row with the mission's current state.
    void Update(bool isInProgress);

    const missions::campaigns::MissionPtr Mission;
    std::function<void()> OnMissionSelected;

    UI_PROP(std::string, MissionTitle)
    UI_PROP(std::string, MissionSubtitle)
    UI_PROP(std::string, MissionNumberDescription)
    UI_PROP(std::string, LockedText)  ///< what the player must do first
    UI_PROP(bool, IsLockedByPreReqs)
    UI_PROP(bool, IsInProgress)
    UI_PROP(bool, HasEverBeenCompleted)
};

class MissionSelectScreenData : public ScreenData {
public:
    explicit MissionSelectScreenData(std::string bookId = {});
    /// Returns the data for the book that contains the mission.
    static std::shared_ptr<MissionSelectScreenData> FromMission(const std::string& missionId);

    const std::string BookID;

    /// The number of completed missions and the total, as in "3/8".
    UI_PROP(std::string, Description)
    UI_PROP(std::string, Cover)  ///< an image key
    UI_PROP(toolkit::ItemsPtr, MissionSelectListItems)
};

class MissionSelectListItem final
    : public VisualElementWithSubscriptionsOf<MissionSelectListItemData> {
public:
    MissionSelectListItem();

protected:
    void Bind() override;

private:
    PressHandler _press;
};

/// Lists the missions of a book. Tapping a mission starts or continues it.
class MissionSelectScreen final : public Screen<MissionSelectScreenData> {
protected:
    void Bind() override;

private:
    void ShowBook(const missions::campaigns::BookWithState& book);
    void Go(const std::string& missionId);

    std::vector<std::shared_ptr<MissionSelectListItemData>> _rows;
    base::Task<> _going = base::Task<>::FromResult();
};

}  // namespace ui
