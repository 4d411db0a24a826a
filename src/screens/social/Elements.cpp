#include "screens/social/Elements.h"

#include "screens/social/SocialPlayerElement.h"
#include "screens/social/SocialPlayerListItem.h"
#include "toolkit/look/Documents.h"

namespace ui {

void RegisterSocialElements(toolkit::ElementRegistry& registry) {
    registry.Add<DuelButton, FriendChatButton, SocialPlayerElement, SocialPlayerListItem,
                 StatusIndicator>();
}

}  // namespace ui
