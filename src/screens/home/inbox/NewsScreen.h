#pragma once

#include "engagement/motd/MotdManager.h"
#include "ui/foundation/items/ItemVisualElementData.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

class NewsFeedData : public ScreenData {
public:
    explicit NewsFeedData(std::vector<engagement::MotdMessagePtr> items = {})
        : NewsItems(std::move(items)) {}

    const std::vector<engagement::MotdMessagePtr> NewsItems;
};

/// The data of a headline's button.
class NewsfeedHeadlineData : public ItemVisualElementData {
public:
    explicit NewsfeedHeadlineData(engagement::MotdMessagePtr item) : NewsItem(std::move(item)) {
        SetTitle(NewsItem->Title());
    }

    const engagement::MotdMessagePtr NewsItem;

    UI_PROP(std::string, Title)
};

class NewsfeedHeadlineButton : public VisualElementWithSubscriptionsOf<NewsfeedHeadlineData> {};

/// Shows messages of the day as news: the headlines in the `ItemListView` "banner-list", and the
/// selected message beside them.
class NewsScreen : public Screen<NewsFeedData> {
protected:
    void OnInit() override;
};

}  // namespace ui
