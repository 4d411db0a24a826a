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

/// The tabs of the friends screen: those for lists, and below them one for each chat.
class FriendsTabViewData : public TabViewData {
public:
    void UpdateComputedProperties() override;

    UI_PROP(toolkit::ItemsPtr, MainTabButtons)
    UI_PROP(toolkit::ItemsPtr, ChatTabButtons)
    UI_PROP(bool, ChatTabsLoading, true)
    UI_PROP(bool, ShowChats, true)  ///< there are some, or may be
};
class FriendsTabView : public TabViewOfType<FriendsTabViewData> {};

struct FriendsScreenData : ScreenData {
    using Chats = std::vector<social::DiscordChatPtr>;
    static constexpr size_t MaxChatTabs = 4;

    explicit FriendsScreenData(
        FriendsScreenState initialState = FriendsScreenState::OnlineFriendsTab);

    void SelectTab(FriendsScreenState state);

    /// The latest conversations get tabs. The one on show stays beside them.
    void ReconcileChatTabs(Chats chats);
    void OpenChat(const social::DiscordChatPtr& chat);
    /// With whoever has that account outside the game.
    void CloseChatTab(const std::string& externalId);

    /// An account outside the game: the screen opens the conversation with it, once.
    std::string PendingChatMemberId;
    const std::shared_ptr<FriendsTabViewData> Tabs = std::make_shared<FriendsTabViewData>();

private:
    /// Where a list is: on a tab of the screen, which has tabs of its own.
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

/// Friends, requests and other players, a search for new ones, and chats. A tap on a player opens a
/// menu of all that can be done with him.
///
/// Its parts are the `FriendsTabView` "friends-screen__tab-view" and those of a `ContextMenuPopup`.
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
