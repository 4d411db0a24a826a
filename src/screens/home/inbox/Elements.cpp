/*
 * Registers the inbox's element types in one call; a new type has to join this list before
 * documents can use it through the registry.
 */
#include "screens/home/inbox/Elements.h"

#include "screens/home/inbox/InboxContent.h"
#include "screens/home/inbox/InboxListItem.h"
#include "screens/home/inbox/InboxScreen.h"
#include "screens/home/inbox/MOTDBanner.h"
#include "screens/home/inbox/NewsScreen.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterInboxElements(toolkit::ElementRegistry& registry) {
    registry.Add<InboxContent, InboxListItem, InboxScreen, MOTDBanner, NewsScreen,
                 NewsfeedHeadlineButton>();
}

}  // namespace ui
