#pragma once

#include "missions/campaigns/CampaignWithState.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A mission as a row of its book.
class MissionSelectListItemData : public ItemVisualElementData {
public:
    explicit MissionSelectListItemData(missions::campaigns::MissionPtr mission);

    /// What has become of it.
    void Update(bool isInProgress);

    const missions::campaigns::MissionPtr Mission;
    std::function<void()> OnMissionSelected;

    UI_PROP(std::string, MissionTitle)
    UI_PROP(std::string, MissionSubtitle)
    UI_PROP(std::string, MissionNumberDescription)
    UI_PROP(std::string, LockedText)  ///< what must be done first
    UI_PROP(bool, IsLockedByPreReqs)
    UI_PROP(bool, IsInProgress)
    UI_PROP(bool, HasEverBeenCompleted)
};

class MissionSelectScreenData : public ScreenData {
public:
    explicit MissionSelectScreenData(std::string bookId = {});
    /// The book in which the mission is.
    static std::shared_ptr<MissionSelectScreenData> FromMission(const std::string& missionId);

    const std::string BookID;

    UI_PROP(std::string, Description)  ///< how many missions are completed, of how many
    UI_PROP(std::string, Cover)        ///< an image key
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

/// The missions of a book. A tap leads into one, or on in one that is begun.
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
