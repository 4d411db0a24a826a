/*
 * Puts the element classes for friends, player rows and chats into the registry that the caller
 * passes in, and keeps no state of its own.
 */
#include "screens/social/Elements.h"

#include "screens/social/ChatThread.h"
#include "screens/social/FriendsScreen.h"
#include "screens/social/NewConversationModal.h"
#include "screens/social/SocialPlayerElement.h"
#include "toolkit/controls/Documents.h"

namespace ui {

void RegisterSocialElements(toolkit::ElementRegistry& registry) {
    // MessageRow is not in this list; its constructor needs a message and a callback.
    registry.Add<ChatTabContent, ChatThread, DuelButton, FriendChatButton, FriendsScreen,
                 FriendsScreenAddFriendState, FriendsScreenFriendsListState,
                 FriendsScreenPlayersState, FriendsTabView, NewConversationModal,
                 SocialPlayerElement, SocialPlayerListItem, StatusIndicator>();
}

}  // namespace ui
