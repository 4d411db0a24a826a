/*
 * Fills the profile screen for the local player or for someone else, as the screen's data decides
 * in Bind. The local view follows the player data in the store, so a change there is drawn without
 * a reload. The remote view watches the social lists for the friend request button and loads the
 * profile once, asynchronously. Both views end in AvatarPanel and SetAvatarIcon, and both give the
 * panel a callback that builds its context menu afresh at each opening.
 */
#include "screens/system/PlayerProfile.h"

#include "base/Operators.h"
#include "engine/device/Log.h"
#include "platform/notifications/PlayerProfileManager.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "screens/system/AvatarPanel.h"
#include "screens/system/EditProfile.h"
#include "screens/system/FeaturedStats.h"
#include "screens/system/ViewStats.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ChangeNameModal.h"
#include "ui/modals/FriendActionCommands.h"
#include "ui/modals/SocialHelpers.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/heroes/HeroPictures.h"

namespace ui {

namespace Strings = PlayerProfileStrings;
using namespace social::assets::lists::common;

namespace {

/// The images of the hero on a portrait: "aska_base_portrait" shows the hero "aska" in the costume
/// "base".
struct Portrayed {
    // HeroOf fills both or neither, so SetAvatarIcon needs to test only Pose.
    std::string Logo, Pose;  // empty for none
};

// Cuts the key at its first two underscores: "aska_base_portrait" gives the logo "aska_hero_logo"
// and the pose "aska_base_pose". With a single underscore the second search finds nothing and
// substr takes the whole key, so "aska_base" gives the same pose. The default avatar and a key
// without an underscore have no hero.
Portrayed HeroOf(const std::string& avatar) {
    const size_t hero = avatar.find('_');
    if (hero == avatar.npos || avatar == PlayerData().AvatarOrDefault()) return {};
    const size_t look = avatar.find('_', hero + 1);
    return {avatar.substr(0, hero) + "_hero_logo", avatar.substr(0, look) + "_pose"};
}

std::shared_ptr<StandardButtonData> MenuButton(
    const Text& label, ButtonAction click,
    StandardButtonStyle style = StandardButtonStyle::Tertiary) {
    return std::make_shared<StandardButtonData>(label, style, std::move(click));
}

}  // namespace

void PlayerProfile::OnInit() { MustQ<FeaturedStats>(*this).PlayerId = Data()->PlayerId; }

void PlayerProfile::Bind() {
    _menu.Bind(Subs);
    // Only OfferFriendRequest fills this row, and it doesn't run for the local player, so buttons
    // left in the row have to go here.
    MustQ<StandardButtonRow>(*this, "buttons").ClearButtons();
    auto& info = MustQ<InfoButton>(*this);
    SetVisible(&info, Data()->IsLocalPlayer());
    info.SetTooltipData("profile_legend_display", "", Strings::LegendDisplayTT, UIPosition::Top);
    if (Data()->IsLocalPlayer()) {
        ViewLocalPlayer();
    } else {
        base::FireAndForget(ViewRemotePlayer(Data()->PlayerId));
    }
}

void PlayerProfile::ViewLocalPlayer() {
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::SelectPlayerData)
                 .Subscribe([this](const PlayerData& player) {
                     MustQ<AvatarPanel>(*this).SetData(
                         AvatarData::FromPlayer(player), player.Name, player.Username, true,
                         [this](auto position) { OnLocalContextMenuOpened(position); });
                     SetAvatarIcon(player.Avatar);
                 }));
    Subs.Add(MustQ(*this, "stats-container").On<toolkit::ClickEvent>([](auto&) {
        if (auto* const screens = ScreenManager::Instance()) {
            screens->ShowScreen<ViewStats>(std::make_shared<ViewStatsData>());
        }
    }));
}

// Takes the id by value, because the coroutine can go on after Bind has returned, when a reference
// might no longer be valid. FollowRelationship comes before the first wait, so the friend request
// button doesn't depend on the profile being loaded.
base::Task<> PlayerProfile::ViewRemotePlayer(std::string playerId) {
    // Keeps the object alive during the wait, but not on display, hence the GetPanel checks before
    // widgets are touched.
    const auto self = shared_from_this();
    FollowRelationship();
    auto* const profiles = GameUIManager::ManagerOfType<platform::PlayerProfileManager>();
    if (!profiles) co_return;
    try {
        const auto profile = co_await profiles->GetPlayerAsync(playerId);
        if (!profile || !GetPanel()) co_return;
        const auto player = pursuits::TrovPlayerProfile::Map(*profile);
        MustQ<AvatarPanel>(*this).SetData(
            AvatarData::FromProfile(player), player.ShortName(), player.Username, false,
            [this](auto position) { OnRemoteContextMenuOpened(position); });
        SetAvatarIcon(player.ProfileImage);
    } catch (...) {
        // The failure is logged in any case, but the toast appears only if the screen is still on
        // a panel. Its name is looked up by id, as there may be no profile to take it from.
        engine::Log::Exception(std::current_exception(), "Loading a player's profile");
        if (!GetPanel()) co_return;
        GameUIManager::SendUIMessage(TrovToastMessage(
            {.Title = StringUtils::Format(Strings::FriendProfileError,
                                          TrovUtils::Highlight(SocialHelpers::NameOf(playerId)))}));
    }
}

// A friendship, a request or a block can change whether a request is possible, so these three
// lists together drive OfferFriendRequest.
void PlayerProfile::FollowRelationship() {
    const auto* const lists = GameUIManager::ManagerOfType<social::ISocialListsManager>();
    if (!lists) return;
    std::vector<base::Observable<social::MemberList>> changes;
    for (const auto type : {LIST_TYPE_FRIENDS, LIST_TYPE_INVITE_REQUESTS, LIST_TYPE_BLOCKED}) {
        changes.push_back(lists->GetList(type)->MembersObservable());
    }
    Subs.Add(base::CombineLatest(changes).Subscribe([this] { OfferFriendRequest(); }));
}

/// Shows the button for a friend request only if the player can send one now.
void PlayerProfile::OfferFriendRequest() {
    auto& buttons = MustQ<StandardButtonRow>(*this, "buttons");
    // Clearing first keeps repeated calls from piling up buttons, and leaves none once a request
    // is no longer possible.
    buttons.ClearButtons();
    const std::string id = Data()->PlayerId;
    const auto actions = SocialHelpers::GetActions(nullptr, id);
    if (!actions || !actions->CanAddGameFriend) return;
    // The answer may come after the screen has closed, so WhileShown guards the reference to the
    // row. If the invitation fails, the button stays for another try.
    const auto answered = WhileShown(*this, [&buttons](bool isInvited) {
        if (isInvited) buttons.ClearButtons();
    });
    buttons.AddButton(StandardButtonStyle::Secondary, FriendsStrings::ContextFriendText,
                      [id, answered] { return FriendActionCommands::Invite(id, answered); });
}

void PlayerProfile::SetAvatarIcon(const std::string& key) {
    // An empty pose means that there is no hero: the logo is hidden and the default portrait is
    // shown.
    const Portrayed hero = HeroOf(key);
    SetVisible(Q("hero-logo-0"), !hero.Pose.empty());
    MustQFromInstance<HeroLogo>(*this, "hero-logo-0").SetLogoAsset(hero.Logo);
    MustQ<AsyncImage>(*this, "hero-0")
        .SetImageKey(hero.Pose.empty() ? "default_base_portrait" : hero.Pose);
}

void PlayerProfile::OnLocalContextMenuOpened(toolkit::Vector2 position) {
    const auto rename = [] {
        if (auto* const screens = ScreenManager::Instance()) {
            screens->ShowOverlay<ChangeNameModal>(ChangeNameModal().MakeData());
        }
    };
    const auto changeAvatar = [] {
        if (auto* const screens = ScreenManager::Instance()) {
            screens->ShowScreen<EditProfile>(EditProfile().MakeData());
        }
    };
    _menu.Open(position, {MenuButton(Strings::ChangeName, rename),
                          MenuButton(Strings::ChangeAvatar, changeAvatar)});
}

void PlayerProfile::OnRemoteContextMenuOpened(toolkit::Vector2 position) {
    // The actions copy this id, so they don't need the screen or its data when they run.
    const std::string id = Data()->PlayerId;
    StandardButtons buttons;
    if (const auto actions = SocialHelpers::GetActions(nullptr, id)) {
        const auto add = [&](bool isPossible, const Text& label, ButtonAction act) {
            if (isPossible) buttons.push_back(MenuButton(label, std::move(act)));
        };
        add(actions->CanRemoveFriend, Strings::Unfriend,
            [id] { FriendActionCommands::Remove(id); });
        add(actions->CanUnblock, Strings::Unblock,
            [id] { return FriendActionCommands::Unblock(id); });
        add(actions->CanBlock, Strings::Block, [id] { FriendActionCommands::Block(id); });
    }
    buttons.push_back(MenuButton(
        Strings::Report, [=] { FriendActionCommands::Report(id); },
        StandardButtonStyle::Destructive));
    // back() is the report button added just above, so nothing may be added in between. The entry
    // is offered even if GetActions returns nothing, but is disabled for a player already
    // reported.
    buttons.back()->SetIsEnabled(!FriendActionCommands::IsPlayerReported(id));
    _menu.Open(position, buttons);
}

}  // namespace ui
