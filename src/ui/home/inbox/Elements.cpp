/*
 * Registers the element types of the inbox and the news in one call on the given registry.
 */
#include "ui/home/inbox/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/home/inbox/InboxContent.h"
#include "ui/home/inbox/InboxListItem.h"
#include "ui/home/inbox/InboxScreen.h"
#include "ui/home/inbox/MOTDBanner.h"
#include "ui/home/inbox/NewsScreen.h"

namespace ui {

void RegisterInboxElements(toolkit::ElementRegistry& registry) {
    // `NewsfeedHeadlineButton` comes with the header of another type.
    registry.Add<InboxContent, InboxListItem, InboxScreen, MOTDBanner, NewsScreen,
                 NewsfeedHeadlineButton>();
}

}  // namespace ui
