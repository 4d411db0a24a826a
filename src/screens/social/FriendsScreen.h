#pragma once

#include <map>

#include "screens/social/ChatTabContentData.h"
#include "screens/social/FriendsScreenStates.h"
#include "screens/social/SocialPlayerListItem.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "ui/widgets/menus/TabView.h"

namespace social {
class DiscordManager;
}

namespace ui {

/// The tabs of the friends screen: the lists of players, and below them one tab for each chat.
class FriendsTabViewData : public TabViewData {
public:
    void UpdateComputedProperties() override;

    UI_PROP(toolkit::ItemsPtr, MainTabButtons)
    UI_PROP(toolkit::ItemsPtr, ChatTabButtons)
    UI_PROP(bool, ChatTabsLoading, true)
    UI_PROP(bool, ShowChats, true)  ///< there are chats, or they are still loading
};
class FriendsTabView : public TabViewOfType<FriendsTabViewData> {};

struct FriendsScreenData : ScreenData {
    using Chats = std::vector<social::DiscordChatPtr>;
    static constexpr size_t MaxChatTabs = 4;

    explicit FriendsScreenData(
        FriendsScreenState initialState = FriendsScreenState::OnlineFriendsTab);

    void SelectTab(FriendsScreenState state);

    /// Creates tabs for the latest chats. The selected chat keeps its tab in any case.
    void ReconcileChatTabs(Chats chats);
    void OpenChat(const social::DiscordChatPtr& chat);
    /// Closes the chat with the person who has this external account.
    void CloseChatTab(const std::string& externalId);

    /// ID of an external account. The screen opens the chat with it once, then clears the ID.
    std::string PendingChatMemberId;
    const std::shared_ptr<FriendsTabViewData> Tabs = std::make_shared<FriendsTabViewData>();

private:
    /// The position of a list: a tab of the screen, and a tab within it.
    struct Place {
        TabDataPtr Outer, Inner;
    };
    void AddTabs(const std::string& label, const std::string& dots,
                 const std::vector<std::pair<FriendsScreenState, TabDataPtr>>& inner);

    TabDataPtr TabOf(const social::DiscordChatPtr& chat);
    void SetChatTabs(TabViewData::TabList tabs);

    TabViewData::TabList _mainTabs, _chatTabs;
    const std::shared_ptr<UserObserversManager> _chatPartners =
        std::make_shared<UserObserversManager>();
    std::map<FriendsScreenState, Place> _places;
};

/// Shows friends, friend requests, other players, a search for players, and chats. Tapping a player
/// opens a menu with everything that can be done with them.
///
/// The document contains the `FriendsTabView` "friends-screen__tab-view" and the parts of a
/// `ContextMenuPopup`.
class FriendsScreen final : public Screen<FriendsScreenData> {
protected:
    void Bind() override;
    void OnDetach() override;

private:
    void FollowChats(social::DiscordManager& discord);
    void RefreshChats();
    void OpenPendingChat(const FriendsScreenData::Chats& chats);
    void OpenChatWith(const social::MemberPtr& member);
    void OpenUserContextMenu(const PlayerMenuEvent& event);

    LatestRequest _refreshing, _opening;

    ContextMenuPopup _menu{*this};
};

}  // namespace ui
