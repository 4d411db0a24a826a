/*
 * Builds the tabs of the friends screen and keeps its chats in step with Discord. The data object
 * creates the fixed tabs once and puts chat tabs behind them. New messages, sign-in and changes of
 * the friend list start a refresh, which requests the chats, leaves out people who are not friends
 * and passes the rest to the data object. Tabs are compared by pointer, so a chat has to keep its
 * tab object while it is shown. Tapping a player arrives as an event and opens a menu of the
 * possible actions.
 */
#include "screens/social/FriendsScreen.h"

#include <algorithm>

#include "base/Operators.h"
#include "engagement/reddots/TrovRedDots.h"
#include "engine/device/Log.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/modals/FriendActionCommands.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/SocialHelpers.h"

namespace ui {

using namespace social::assets::lists::common;
namespace RedDotKeys = engagement::RedDotKeys;

namespace {

// The document name decides what shows the content, so it has to fit the type of the content data.
// Without a red dot key, the button gets no notification count.
TabDataPtr MakeTab(const std::string& label, const std::string& document,
                   std::shared_ptr<VisualElementData> content, const std::string& dots = "") {
    const auto button =
        std::make_shared<StandardButtonData>(label, StandardButtonStyle::Secondary, nullptr);
    if (!dots.empty()) {
        button->SetNotificationKeys({dots});
        button->SetShowNotificationCount(true);
    }
    return std::make_shared<TabData>(TabData{.TabButtonData = button,
                                             .ContentAddressable = document,
                                             .ContentData = std::move(content)});
}

TabDataPtr PresenceTab(const Text& label, std::vector<PresenceGroup> groups) {
    return MakeTab(label, "FriendsScreenFriendsListState",
                   std::make_shared<FriendsScreenFriendsListStateData>(std::move(groups)));
}

TabDataPtr ListTab(const Text& label, ListType list, const Text& emptyText,
                   const std::string& dots = "") {
    return MakeTab(label, "FriendsScreenPlayersState",
                   std::make_shared<FriendsScreenPlayersStateData>(list, emptyText), dots);
}

// Takes over the tabs' own button objects in the same order, so a button and its tab stay
// connected.
toolkit::ItemsPtr ButtonsOf(const TabViewData::TabList& tabs) {
    std::vector<std::shared_ptr<BaseButtonData>> buttons;
    for (const TabDataPtr& tab : tabs) buttons.push_back(tab->TabButtonData);
    return toolkit::MakeItems(std::move(buttons));
}

/// Returns a button for everything that can be done with the player. `write` opens the chat.
StandardButtons ButtonsFor(const PlayerRow& row, std::function<void()> write) {
    using namespace FriendActionCommands;
    const std::string id = row->PlayerID();
    const auto actions = SocialHelpers::GetActions(row->SocialListMember, id);
    // Without actions the result is empty, and the caller then opens no menu.
    if (!actions) {
        engine::Log::Error("FriendsScreen: no actions for '" + id +
                           "', discord manager unavailable.");
        return {};
    }
    StandardButtons buttons;
    // An impossible action gets no button at all, while one that is possible but not enabled gets
    // a disabled button.
    const auto add = [&](bool isPossible, const Text& label, const char* icon, ButtonAction act,
                         bool isEnabled = true,
                         StandardButtonStyle style = StandardButtonStyle::Tertiary) {
        if (!isPossible) return;
        buttons.push_back(std::make_shared<StandardButtonData>(label, style, std::move(act)));
        buttons.back()->SetIcon(icon);
        buttons.back()->SetIsEnabled(isEnabled);
    };
    add(actions->CanViewProfile, FriendsStrings::DetailsText, "icon_side_menu_bio",
        [id] { return ShowProfile(id); });
    add(actions->CanAddFriend, FriendsStrings::ContextFriendText, "icon-friend-add",
        [id] { return Invite(id); });
    add(
        actions->CanInviteToGame, FriendsStrings::ContextDuelText, "icon_gamemode_duels",
        [id] { return SendDuelInvite(id); }, true, StandardButtonStyle::Primary);
    // Writing needs the list member, because the callback opens the chat with it. A row without
    // one shows the button disabled.
    add(actions->CanMessage, FriendsStrings::ContextSendMessageText, "icon-chat", std::move(write),
        row->SocialListMember != nullptr);
    // Captures the row itself, so that the member and the name are still there when the button is
    // tapped. Without a list member, the player ID has to do.
    add(actions->CanRemoveFriend, FriendsStrings::ContextUnfriendText, "icon-friend-block", [row] {
        if (row->SocialListMember) return Remove(row->SocialListMember, row->Name());
        Remove(row->PlayerID());
    });
    const bool isPlayer = !id.empty();  // the following actions need a player of this game
    add(
        actions->CanUnblock, FriendsStrings::UnblockText, "icon-block",
        [id] { return Unblock(id); }, isPlayer);
    add(
        actions->CanBlock, FriendsStrings::BlockText, "icon-block", [id] { Block(id); }, isPlayer);
    // A friend who is not blocked cannot be reported from here. Someone who was already reported
    // still gets the button, but disabled.
    add(
        actions->Snapshot.IsBlocked() || !actions->Snapshot.IsFriend(),
        FriendsStrings::ContextReportText, "icon-flag", [id] { Report(id); },
        isPlayer && !IsPlayerReported(id), StandardButtonStyle::Destructive);
    return buttons;
}

}  // namespace

void FriendsTabViewData::UpdateComputedProperties() {
    TabViewData::UpdateComputedProperties();
    // The chat section stays visible during loading even though it has no buttons yet. After that,
    // a missing or empty button list hides it.
    SetShowChats(ChatTabsLoading() || (ChatTabButtons() && ChatTabButtons()->Count() > 0));
}

FriendsScreenData::FriendsScreenData(FriendsScreenState initialState) {
    HeaderState = TrovHeaderState::SHOW_BACK;
    HeaderTitle = FriendsStrings::FriendsText;

    using enum FriendsScreenState;
    using enum PresenceGroup;
    // The calls to AddTabs fill the list of main tabs and the places, so they have to come before
    // the tabs are handed over and the first one is selected.
    AddTabs(
        FriendsStrings::FriendsTab, RedDotKeys::SocialFriends,
        {{OnlineFriendsTab, PresenceTab(FriendsStrings::OnlineTab, {Online, Elsewhere})},
         {OfflineFriendsTab, PresenceTab(FriendsStrings::OfflineTab, {Offline})},
         {FriendsRequestsTab,
          ListTab(FriendsStrings::RequestsText, LIST_TYPE_UNIFIED_FRIENDS_INVITES,
                  FriendsStrings::NoRequestsText, RedDotKeys::SocialFriendRequests)},
         {AddFriendScreen, MakeTab(FriendsStrings::AddFriendsText, "FriendsScreenAddFriendState",
                                   std::make_shared<FriendsScreenAddFriendStateData>())}});
    AddTabs(FriendsStrings::PlayersTab, "",
            {{RecentPlayersTab, ListTab(FriendsStrings::RecentText, LIST_TYPE_RECENT_PLAYERS,
                                        FriendsStrings::NoRecentText)},
             {BlockedPlayersTab, ListTab(FriendsStrings::BlockListText, LIST_TYPE_BLOCKED,
                                         FriendsStrings::BlockedEmptyDesc)}});
    Tabs->SetMainTabButtons(ButtonsOf(_mainTabs));
    Tabs->SetTabs(_mainTabs);
    SelectTab(initialState);
}

// Wraps a group of lists in one main tab and remembers where each list is. The place of
// OfflineFriendsTab, for example, is the friends tab outside and the offline tab inside.
void FriendsScreenData::AddTabs(
    const std::string& label, const std::string& dots,
    const std::vector<std::pair<FriendsScreenState, TabDataPtr>>& inner) {
    const auto view = std::make_shared<TabViewData>();
    const TabDataPtr outer = MakeTab(label, "TabView", view, dots);
    TabViewData::TabList tabs;
    for (const auto& [state, tab] : inner) {
        tabs.push_back(tab);
        _places[state] = {outer, tab};
    }
    view->SetTabs(std::move(tabs));
    _mainTabs.push_back(outer);
}

void FriendsScreenData::SelectTab(FriendsScreenState state) {
    const auto place = _places.find(state);
    // A state without a registered place leaves the selection as it is.
    if (place == _places.end()) return;
    const auto& [outer, inner] = place->second;
    // The cast holds because AddTabs gives every outer tab a TabViewData as its content. The inner
    // tab is selected first, so the outer one already has the right list when it appears.
    static_cast<TabViewData&>(*outer->ContentData).SetCurrentTab(inner);
    Tabs->SetCurrentTab(outer);
}

// --- Chat tabs.

namespace {

// Tells chat tabs from main tabs by the type of their content. The result is null for a main tab
// and for no tab.
ChatTabContentData* ChatOn(const TabDataPtr& tab) {
    return tab ? dynamic_cast<ChatTabContentData*>(tab->ContentData.get()) : nullptr;
}

// The ID is empty if there is no member or the member has no external account.
std::string ExternalIdOf(const social::MemberPtr& member) {
    const auto account = member ? member->ExternalAccount() : nullptr;
    return account ? account->ExternalId() : "";
}

bool Has(const social::MemberList& members, const std::string& externalId) {
    return std::ranges::find(members, externalId, ExternalIdOf) != members.end();
}

/// Removes chats with people who are no longer friends. Discord still lists them.
FriendsScreenData::Chats With(const social::MemberList& friends, FriendsScreenData::Chats chats) {
    // Works on its own copy, so the caller can still search the unfiltered chats for a pending
    // one.
    std::erase_if(chats,
                  [&](const auto& chat) { return !Has(friends, ExternalIdOf(chat->Member())); });
    return chats;
}

}  // namespace

// Reuses the tab of a known chat, which keeps its loaded content and its selection. A new tab is
// not stored here; that happens when the caller passes it to SetChatTabs.
TabDataPtr FriendsScreenData::TabOf(const social::DiscordChatPtr& chat) {
    const auto known = std::ranges::find(_chatTabs, chat,
                                         [](const TabDataPtr& tab) { return ChatOn(tab)->Chat(); });
    if (known != _chatTabs.end()) return *known;
    const ChatTabPtr content = ChatTabContentData::Of(chat, _chatPartners);
    return std::make_shared<TabData>(TabData{.TabButtonData = content->Button,
                                             .ContentAddressable = "ChatTabContent",
                                             .ContentData = content});
}

void FriendsScreenData::SetChatTabs(TabViewData::TabList tabs) {
    // Compares the tab pointers and their order. An unchanged list ends here, so a refresh without
    // news does not replace the buttons and tabs.
    if (tabs == _chatTabs) return;
    _chatTabs = std::move(tabs);
    // Starts from the main tabs each time, so old chat tabs drop out and the new ones follow the
    // fixed ones.
    TabViewData::TabList all = _mainTabs;
    all.insert(all.end(), _chatTabs.begin(), _chatTabs.end());
    Tabs->SetChatTabButtons(ButtonsOf(_chatTabs));
    Tabs->SetTabs(std::move(all));
}

void FriendsScreenData::ReconcileChatTabs(Chats chats) {
    // Has to come before sorting, which reads the time of the last message without checking that
    // there is one.
    std::erase_if(chats, [](const auto& chat) { return !chat->LastMessageAt(); });
    // The latest chat comes first, so that the cut below removes the oldest ones.
    std::ranges::sort(chats, std::ranges::greater(),
                      [](const auto& chat) { return *chat->LastMessageAt(); });
    if (chats.size() > MaxChatTabs) chats.resize(MaxChatTabs);
    TabViewData::TabList tabs;
    for (const auto& chat : chats) tabs.push_back(TabOf(chat));
    const TabDataPtr current = Tabs->CurrentTab();
    // The selected chat may be too old, or still without messages, and would lose its tab while
    // the player is using it. It is added after the cut: with six chats and the oldest selected,
    // the result is the four latest plus the selected one, five tabs in all.
    if (ChatOn(current) && std::ranges::find(tabs, current) == tabs.end()) tabs.push_back(current);
    // Runs before the tabs are compared, so that chats also load their messages when the set of
    // tabs stays the same.
    for (const TabDataPtr& tab : tabs) ChatOn(tab)->LoadNewMessages();
    SetChatTabs(std::move(tabs));
}

void FriendsScreenData::OpenChat(const social::DiscordChatPtr& chat) {
    const TabDataPtr tab = TabOf(chat);
    TabViewData::TabList tabs = _chatTabs;
    if (std::ranges::find(tabs, tab) == tabs.end()) {
        // Makes room at the end of the list. With four tabs, three stay and the new one becomes
        // the fourth again.
        if (tabs.size() >= MaxChatTabs) tabs.resize(MaxChatTabs - 1);
        tabs.push_back(tab);
        SetChatTabs(std::move(tabs));
    }
    // The tab is selected last, when the tab view already contains it.
    Tabs->SetCurrentTab(tab);
}

void FriendsScreenData::CloseChatTab(const std::string& externalId) {
    // Edits a copy, because SetChatTabs compares it with the current list. If no chat matches,
    // both are equal and nothing changes. Unlike in ReconcileChatTabs, the selected chat gets no
    // exception.
    TabViewData::TabList tabs = _chatTabs;
    std::erase_if(tabs, [&](const TabDataPtr& tab) {
        return ExternalIdOf(ChatOn(tab)->Chat()->Member()) == externalId;
    });
    SetChatTabs(std::move(tabs));
}

// --- The screen.

void FriendsScreen::Bind() {
    _menu.Bind(Subs);
    Subs.Add(On<PlayerMenuEvent>([this](const auto& event) { OpenUserContextMenu(event); }));
    Subs.Add(On<GotoScreenStateEvent>([this](const auto& to) { Data()->SelectTab(to.State); }));
    MustQ<FriendsTabView>(*this, "friends-screen__tab-view").SetDataSource(Data()->Tabs);
    if (auto* const discord = GameUIManager::ManagerOfType<social::DiscordManager>()) {
        FollowChats(*discord);
    } else {
        // Without the manager no refresh will run, and the loading state, which is on by default,
        // would keep the chat section visible.
        Data()->Tabs->SetChatTabsLoading(false);
    }
}

void FriendsScreen::OnDetach() {
    // Takes back what FollowChats reported. The manager is looked up again rather than kept, and
    // it may be absent.
    if (auto* const discord = GameUIManager::ManagerOfType<social::DiscordManager>()) {
        discord->Chats().SetOnChatScreen(false);
    }
}

void FriendsScreen::FollowChats(social::DiscordManager& discord) {
    discord.Chats().SetOnChatScreen(true);
    Subs.Add(discord.Chats().IncomingMessages().Subscribe([this](const auto&) { RefreshChats(); }));
    Subs.Add(discord.Chats().SignedIn().Subscribe([this] { RefreshChats(); }));
    const auto friends = discord.GetList(LIST_TYPE_UNIFIED_FRIENDS);
    Subs.Add(friends->MembersObservable().Subscribe([this](const auto&) { RefreshChats(); }));
    Subs.Add(friends->MemberRemovedObservable().Subscribe(
        [this, friends](const social::MemberPtr& member) {
            const std::string id = ExternalIdOf(member);
            // Without an ID, CloseChatTab would match chats whose member has no external account.
            // The chat also stays open if the list still holds an entry with the same account.
            if (!id.empty() && !Has(friends->Members(), id)) Data()->CloseChatTab(id);
        }));
}

void FriendsScreen::RefreshChats() {
    const auto data = Data();
    auto* const discord = GameUIManager::ManagerOfType<social::DiscordManager>();
    if (!discord) return;
    const auto friends = discord->GetList(LIST_TYPE_UNIFIED_FRIENDS);
    base::ToObservable(discord->Chats().GetChats())
        .Subscribe(WhileLatest(*this, _refreshing,
                               [this, data, friends](const FriendsScreenData::Chats& present) {
                                   // The tabs are set before loading ends, so the chat section
                                   // does not disappear in between. The pending chat comes last,
                                   // because otherwise the new set of tabs would be applied after
                                   // it was opened. It is searched in the unfiltered chats.
                                   data->ReconcileChatTabs(With(friends->Members(), present));
                                   data->Tabs->SetChatTabsLoading(false);
                                   OpenPendingChat(present);
                               }),
                   [data](const std::exception_ptr& error) {
                       engine::Log::Exception(error, "FriendsScreen: failed to load chats");
                       // Ends loading after a failure too; tabs that are already there remain. A
                       // pending ID is not touched and can be used by the next successful refresh.
                       data->Tabs->SetChatTabsLoading(false);
                   })
        .Keep();
}

void FriendsScreen::OpenPendingChat(const FriendsScreenData::Chats& chats) {
    // Clears the ID at once, so that later refreshes do not pull the player back into this chat.
    const std::string id = std::exchange(Data()->PendingChatMemberId, "");
    if (id.empty()) return;
    const auto chat =
        std::ranges::find(chats, id, [](const auto& one) { return ExternalIdOf(one->Member()); });
    if (chat != chats.end()) return Data()->OpenChat(*chat);
    // There is no chat with this friend yet.
    const auto friends = GameUIManager::ManagerOfType<social::DiscordManager>()
                             ->GetList(LIST_TYPE_UNIFIED_FRIENDS)
                             ->Members();
    const auto member = std::ranges::find(friends, id, ExternalIdOf);
    if (member != friends.end()) return OpenChatWith(*member);
    // An empty list cannot show whether the person is a friend. The ID is put back, and the
    // refresh that follows a change of the friend list tries again.
    if (friends.empty()) {  // the friends are loaded after the chats
        Data()->PendingChatMemberId = id;
        return;
    }
    // The friends are known and this person is not among them, so the ID stays cleared and no
    // further attempt follows.
    engine::Log::Error("FriendsScreen: no conversation found for member '" + id + "'.");
}

// The chat is requested first, and its tab opens when the answer arrives. This uses a request of
// its own, apart from the one for refreshing. As the player asked for this chat, a failure shows a
// message and is not just logged.
void FriendsScreen::OpenChatWith(const social::MemberPtr& member) {
    auto& chats = GameUIManager::ManagerOfType<social::DiscordManager>()->Chats();
    base::ToObservable(chats.GetChat(member))
        .Subscribe(WhileLatest(*this, _opening,
                               [data = Data()](const social::DiscordChatPtr& chat) {
                                   data->OpenChat(chat);
                               }),
                   [](const std::exception_ptr& error) {
                       engine::Log::Exception(error, "FriendsScreen: failed to open a chat");
                       ModalUtils::Inform(ZEKErrorStrings::RpcErrorTitle,
                                          StoreStrings::SaveFailedDescription);
                   })
        .Keep();
}

void FriendsScreen::OpenUserContextMenu(const PlayerMenuEvent& event) {
    // The callback runs when a menu button is tapped, after this event is over. It therefore
    // captures the member instead of the event and is bound to the lifetime of the screen.
    const StandardButtons buttons = ButtonsFor(
        event.Row,
        WhileAlive(*this, [this, member = event.Row->SocialListMember] { OpenChatWith(member); }));
    if (!buttons.empty()) _menu.Open(event.Position, buttons);
}

}  // namespace ui
