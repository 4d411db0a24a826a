/*
 * Lists the headlines of the screen's messages and copies the title, text and picture of the
 * selected one into the elements beside the list.
 */
#include "screens/home/inbox/NewsScreen.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

void NewsScreen::OnInit() {
    auto& headlines = MustQ<ItemListView>(*this, "banner-list");
    std::vector<std::shared_ptr<NewsfeedHeadlineData>> items;
    for (const auto& item : Data()->NewsItems) {
        items.push_back(std::make_shared<NewsfeedHeadlineData>(item));
    }
    headlines.SetItemsSource(toolkit::MakeItems(std::move(items)));
    AddSubscription(headlines.SelectedItem().Subscribe([this](const SelectedItem& chosen) {
        // Null if no item is selected, and then the elements keep what they show.
        const auto* const headline = dynamic_cast<const NewsfeedHeadlineData*>(chosen.Item.get());
        if (!headline) return;
        MustQ<toolkit::Label>(*this, "title").SetText(headline->NewsItem->Title());
        MustQ<toolkit::Label>(*this, "long-description").SetText(headline->NewsItem->Text());
        MustQ<TrovImage>(*this, "image").SetImageIfThere(headline->NewsItem->Image());
    }));
    // Comes after the subscription, whose handler fills in the first message.
    headlines.SetSelection(0);
}

}  // namespace ui
