/*
 * Turns events of the platform's client into toasts on the screen, in two halves that meet in the
 * ToastService. ProduceToasts subscribes to the events and hands typed data to the service, and
 * ConsumeToasts registers a handler for each of these types, so a new type needs both. Duel
 * invites, friend requests and objectives are collected for a moment before they are shown.
 * Because time passes between an event and its display, handlers check the state again, and some
 * toasts carry a test that tells whether they are outdated. Request passes the result to the
 * ToastPresentationManager, which StartToasts sets up.
 */
#include "game/wiring/ToastHandlers.h"

#include <algorithm>
#include <map>

#include "economy/objectives/ObjectivesManager.h"
#include "game/client/ZEK.h"
#include "game/fight/MultiplayerHandlers.h"
#include "modes/invites/IInvite.h"
#include "platform/core/ClockManager.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "pursuits/username/TrovPlayerProfile.h"
#include "screens/objectives/ReworkedObjectivesScreen.h"
#include "screens/social/ChatFormatting.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/discord/DiscordManager.h"
#include "social/lists/ISocialListsManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/messages/MultiplayerMessages.h"
#include "ui/core/messages/PlatformMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/MissionStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/toasts/ToastService.h"
#include "ui/modals/FriendActionCommands.h"
#include "ui/modals/SocialHelpers.h"
#include "ui/widgets/items/Avatar.h"
#include "ui/widgets/toasts/ToastPresentationManager.h"
#include "ui/widgets/toasts/TrovToast.h"

namespace game {
namespace {

using economy::objectives::ObjectiveCompleteNotification;
using economy::objectives::ObjectivePtr;
using economy::objectives::ObjectivesManager;
using pursuits::TrovPlayerProfile;
using ui::StringUtils::Format;
using ui::TrovUtils::Highlight;

/// Toasts that are produced within this time are shown together. If there are more than
/// `MostSingleToasts` of a kind, a summary is shown instead.
constexpr base::Ticks BatchTime = std::chrono::milliseconds(200);
// The limit itself is still allowed: 3 friend requests become three toasts, 4 become one summary.
// Duel invites are merged by friend instead and don't use this limit.
constexpr size_t MostSingleToasts = 3;
/// Objectives that are completed by the login itself aren't shown.
constexpr base::Ticks QuietAfterLogin = std::chrono::seconds(10);

// `Friend` is the other player in either direction. `FriendIsSender` decides whether the toast
// asks for an answer or only confirms that the player's own invite was sent.
struct DuelInviteToast {
    modes::InvitePtr Invite;
    social::MemberPtr Friend;
    bool FriendIsSender;
};
// The wrapper gives friend requests a type of their own, because the service's handlers are
// registered by type.
struct FriendInviteToast {
    social::MemberPtr Member;
};
// Holds everything that was pending at one moment, so a single toast can stand for several
// objectives. ShowObjectives flattens a batch of these before it counts.
struct ObjectiveToast {
    ObjectivesManager::Notifications Notifications;
};

/// Produces a toast, unless nobody is logged in.
template <class T>
void Produce(T data) {
    // An event can arrive when the service doesn't exist, so that is tested before `Instance` is
    // used. Data that fails either test is dropped, not kept for later.
    if (ui::ToastService::IsInitialized() && ZEKUtils::IsLoggedIn()) {
        ui::ToastService::Instance().ProduceToast(std::move(data));
    }
}

// Registers a handler that only feeds a subject; `show` then gets what arrived within each
// `BatchTime`. `T` is deduced from the parameter of `show`, so the handler and the registered type
// can't differ. The `show` functions in use display nothing for an empty batch.
template <class T>
void ConsumeBatches(ui::ToastService& service, void (*show)(const std::vector<T>&)) {
    const auto arrived = std::make_shared<base::Subject<T>>();
    const auto batches =
        std::make_shared<base::Subscription>(arrived->Buffer(BatchTime).Subscribe(show));
    // The captures keep the subject and its subscription alive after this function returns. They
    // last as long as the service keeps the handler.
    service.RegisterToastConsumer<T>([arrived, batches](const T& data) { arrived->OnNext(data); });
}

// Without a presentation manager the toast is dropped here. This can happen if a profile arrives
// after EndToasts.
void Request(ui::TrovUIToastData toast) {
    if (auto* const toasts = ui::ToastPresentationManager::Instance()) {
        toasts->RequestToast(std::move(toast));
    }
}

/// Returns true if all entitlements are active, or if there is no client.
bool AreAllowed(std::initializer_list<const char*> entitlements) {
    const auto root = ZEK::CurrentRoot();
    if (!root) return true;
    const auto& manager = root->MustGetManagerOfType<pursuits::EntitlementsManager>();
    // A single inactive entitlement is enough to return false, so a general switch and one for the
    // kind of toast can be passed together.
    return std::ranges::all_of(entitlements,
                               [&](const char* id) { return manager.IsEntitlementActive(id); });
}

// Handles the client's notifications as well as toasts of this type that other code produces. The
// entitlements are read when the toast is consumed, so one that was queued follows their state at
// that time.
void ShowMessage(const ui::TrovUIToastData& toast) {
    if (AreAllowed({"enable_client_toasts", "enable_message_toasts"})) Request(toast);
}

// Other players

/// Calls `show` with the member's profile, which is empty if it is unknown. Does nothing if the
/// player has logged out in the meantime.
void WithProfile(const social::ISocialServerListMember& member,
                 std::function<void(const TrovPlayerProfile&)> show) {
    // The profile may arrive later, so `show` must own what it captures. `First` limits this to
    // one call; otherwise each change of the profile would request the toast again.
    member.Profile()
        .First()
        .Subscribe([show = std::move(show), self = LocalPlayerId()](const auto& profile) {
            // `self` was captured when the profile was requested. If another player has logged in
            // since then, the ids differ and the new player doesn't see a toast that was meant for
            // the previous one.
            if (LocalPlayerId() != self) return;
            show(profile ? TrovPlayerProfile::Map(*profile) : TrovPlayerProfile());
        })
        .Keep();
}

// An unknown profile has an empty name, which would leave a gap in the sentence. The fallback is
// highlighted like a real name.
std::string NameOf(const std::string& name) {
    return Highlight(name.empty() ? std::string(ui::DuelsStrings::OpponentNameFallback) : name);
}

/// Hides a toast with a question as soon as the question is no longer open.
void ShowWhile(const base::Observable<bool>& isOpen, ui::TrovToast& view) {
    // The callback refers to the view, so the view itself holds the subscription and the two end
    // together. A later true doesn't bring a hidden toast back.
    view.AddSubscription(isOpen.Subscribe([&view](bool stays) {
        if (!stays) view.Hide();
    }));
}

// Decides at the time of the event whether an invite deserves a toast. It returns nothing if the
// invite is null or no longer pending, if nobody is logged in, or if the other player isn't a
// friend.
std::optional<DuelInviteToast> ToastOf(platform::Root& root, const modes::InvitePtr& invite) {
    if (!invite || invite->State() != modes::InviteState::Pending) return std::nullopt;
    const std::string self = root.MustGetManagerOfType<platform::LoginManager>().LocalPlayerID();
    if (self.empty()) return std::nullopt;
    // If p1 is logged in, an invite from p1 to p2 gives p2 and `FriendIsSender` is false. An
    // invite from p2 to p1 also gives p2, but `FriendIsSender` is true.
    const std::string other = invite->To() == self ? invite->From() : invite->To();
    const auto friends = root.MustGetManagerOfType<social::ISocialListsManager>()
                             .GetList(social::assets::lists::common::LIST_TYPE_UNIFIED_FRIENDS)
                             ->Members();
    const auto found = std::ranges::find(
        friends, other, [](const social::MemberPtr& member) { return member->PlayerId(); });
    if (found == friends.end()) return std::nullopt;
    return DuelInviteToast{invite, *found, invite->From() == other};
}

void ShowDuelInvites(const std::vector<DuelInviteToast>& batch) {
    const auto now =
        ZEK::CurrentRoot()
            ? ZEK::CurrentRoot()->MustGetManagerOfType<platform::ClockManager>().ServerNow()
            : base::UtcTime();
    // Keep only the invite of each friend that expires last.
    std::vector<DuelInviteToast> merged;
    for (const DuelInviteToast& toast : batch) {
        const auto expiry = toast.Invite->ExpiresAt();
        // The invite may have been answered or have expired while its toast was queued. One
        // without an expiry passes, and so does one that expires exactly now.
        if (toast.Invite->State() != modes::InviteState::Pending || (expiry && *expiry < now)) {
            continue;
        }
        // The direction is part of the comparison, so a sent and a received invite of the same
        // friend both stay. Friends are compared as pointers, not by their ids.
        const auto same = std::ranges::find_if(merged, [&](const DuelInviteToast& other) {
            return other.Friend == toast.Friend && other.FriendIsSender == toast.FriendIsSender;
        });
        // A later invite takes the place of the earlier one only if both have an expiry and its
        // own is later: of 10:00 and 10:05, 10:05 stays. If they are equal or one is missing, the
        // first to arrive stays. Replacing in place keeps the order of arrival.
        if (same == merged.end()) {
            merged.push_back(toast);
        } else if (same->Invite->ExpiresAt() && expiry && *expiry > *same->Invite->ExpiresAt()) {
            *same = toast;
        }
    }
    for (const DuelInviteToast& toast : merged) {
        WithProfile(*toast.Friend, [toast](const TrovPlayerProfile& profile) {
            // Checked once more, because the invite may have been answered while the profile was
            // loading.
            if (toast.Invite->State() != modes::InviteState::Pending) return;
            const std::string name = NameOf(profile.Name);
            if (!toast.FriendIsSender) {
                return Request({.Title = Format(ui::FriendsStrings::DuelRequestSentText, name)});
            }
            // Both this and `isOutdated` follow the invite's state, but for different moments:
            // `isOutdated` is a test for a toast that still waits, while `isPending` hides one
            // that is already visible.
            const auto isPending = toast.Invite->StateAsObservable().Select(
                [](modes::InviteState state) { return state == modes::InviteState::Pending; });
            const auto isOutdated = [invite = toast.Invite] {
                return invite->State() != modes::InviteState::Pending;
            };
            Request(
                {.Title = ui::FriendsStrings::DuelReceivedTitle,
                 .Description = Format(ui::FriendsStrings::DuelReceivedText, name),
                 .IsOutdated = isOutdated,
                 .SetupAction = [profile, isPending, invite = toast.Invite](ui::TrovToast& view) {
                     // Builds the action for either button. The invite and the answer are copied
                     // into it, since it runs long after this function has returned. The answer is
                     // sent as a message, so this code doesn't talk to the invite's manager.
                     const auto respond = [invite](bool accept) {
                         return [=] {
                             ui::GameUIManager::SendUIMessage(
                                 ui::TrovRespondToInvite(invite, accept));
                         };
                     };
                     view.SetToastStyle(ui::ToastStyle::AVATAR);
                     view.SetAvatarData(ui::AvatarData::FromProfile(profile));
                     view.SetHasButtons(true);
                     view.SetAcceptAndCancelActions(respond(true), respond(false));
                     ShowWhile(isPending, view);
                 }});
        });
    }
}

/// Returns false if the member's friend request has been answered or withdrawn.
bool IsAsking(const social::MemberPtr& member) {
    // A member without known actions counts as still asking, so that missing data doesn't hide the
    // request. A request can come from the game or from the external account, and either is
    // enough.
    const auto actions = ui::SocialHelpers::GetActions(member, member->PlayerId());
    return !actions || actions->CanAcceptGameRequest || actions->CanAcceptExternalRequest;
}

void ShowFriendInvites(const std::vector<FriendInviteToast>& batch) {
    // With 4 requests in the batch, the summary says 4 and no profile is loaded.
    if (batch.size() > MostSingleToasts) {
        return Request({.Title = ui::FriendsStrings::FriendRequestsText,
                        .Description = Format(ui::FriendsStrings::FriendInvitesText,
                                              static_cast<int32_t>(batch.size()))});
    }
    for (const FriendInviteToast& toast : batch) {
        WithProfile(*toast.Member, [member = toast.Member](const TrovPlayerProfile& profile) {
            // The list of members serves only as a signal. On each change the captured member is
            // asked again, so the toast also closes if the request is answered elsewhere.
            const auto isAsking =
                ManagerOf<social::ISocialListsManager>()
                    .GetList(social::assets::lists::common::LIST_TYPE_UNIFIED_FRIENDS_INVITES)
                    ->MembersObservable()
                    .Select([member](const auto&) { return IsAsking(member); });
            const auto isOutdated = [member] { return !IsAsking(member); };
            Request(
                {.Title =
                     Format(ui::FriendsStrings::IncomingInviteText, NameOf(profile.DisplayName)),
                 .IsOutdated = isOutdated,
                 .SetupAction = [=](ui::TrovToast& view) {
                     view.SetToastStyle(ui::ToastStyle::AVATAR);
                     view.SetAvatarData(ui::AvatarData::FromProfile(profile));
                     view.SetHasButtons(true);
                     const auto answer = [member](bool accept) {
                         return [=] {
                             // Nothing here waits for the result. The toast disappears through
                             // `isAsking` once the answer has changed the member's actions.
                             base::FireAndForget(ui::FriendActionCommands::RespondToFriendRequest(
                                 member, member->PlayerId(), accept));
                         };
                     };
                     view.SetAcceptAndCancelActions(answer(true), answer(false));
                     ShowWhile(isAsking, view);
                 }});
        });
    }
}

/// Returns true if the friends screen is open, which displays new messages itself.
bool IsShowingChats() {
    const auto* const screens = ui::ScreenManager::Instance();
    // Without a screen manager the chats count as open, which suppresses the toast.
    return !screens || screens->ActiveScreen() == "FriendsScreen";
}

/// The latest message that each player has sent, by their Discord ids.
using LatestMessages = std::map<uint64_t, social::ChatMessagePtr>;

/// Shows a new message. If several arrive while other toasts are visible, only the latest one of
/// each sender follows.
void ShowChatMessage(const social::ChatMessagePtr& message,
                     const std::shared_ptr<LatestMessages>& latest) {
    // `From` must be tested before it is used below. Messages that arrive while the chats are open
    // aren't recorded as the latest either.
    if (message->FromSelf || !message->From || IsShowingChats()) return;
    (*latest)[message->FromDiscordId] = message;
    // If messages 1, 2 and 3 of one sender wait behind another toast, the map holds 3, so 1 and 2
    // are outdated and only 3 follows. `at` always finds an entry, because it was added above and
    // none is removed. The test is also true if the player has opened the chats in the meantime.
    const auto isOutdated = [=] {
        return IsShowingChats() || latest->at(message->FromDiscordId) != message;
    };
    // A message with both text and media shows only its text. One with neither keeps an empty
    // description.
    const bool isMediaOnly = message->Content.empty() && message->Media;
    const std::string text =
        isMediaOnly ? ui::ChatFormatting::MediaText(*message->Media) : message->Content;
    const auto account = message->From->ExternalAccount();
    const std::string link = "game://chat/" + (account ? account->ExternalId() : "");
    WithProfile(*message->From, [=](const TrovPlayerProfile& profile) {
        Request({.Title = profile.DisplayName.empty()
                              ? std::string(ui::FriendsStrings::ChatNewMessageText)
                              : profile.DisplayName,
                 .Description = ui::EmojiGlyphFix::PrepareForDisplay(text),
                 .ActionURL = link,
                 .IsOutdated = isOutdated,
                 .SetupAction = [profile](ui::TrovToast& view) {
                     view.SetToastStyle(ui::ToastStyle::AVATAR);
                     view.SetAvatarData(ui::AvatarData::FromProfile(profile));
                     // Players might write markup.
                     for (const char* const part : {"title", "description"}) {
                         if (auto* const label = view.Q<toolkit::Label>(part)) {
                             label->SetRichText(false);
                         }
                     }
                 }});
    });
}

// Objectives

/// Returns true if a screen with objectives is open. Completed objectives are visible there, so
/// their toasts wait until it is closed.
bool IsShowingObjectives() {
    // Without a screen manager the name is empty and the result is false, unlike in
    // IsShowingChats.
    const auto* const screens = ui::ScreenManager::Instance();
    const std::string active = screens ? screens->ActiveScreen() : "";
    return active == "ReworkedObjectivesScreen" || active == "BattlePassObjectivesScreen";
}

// If an objectives screen is open, the function returns before acknowledging, so the notifications
// stay pending for a later signal. Otherwise they are acknowledged before the toast is produced,
// so that the next signal doesn't show them again. `notifications` is a copy, which remains usable
// after that.
void ProduceObjectives(ObjectivesManager& manager) {
    const auto notifications = manager.GetPendingNotifications();
    if (notifications.empty() || IsShowingObjectives()) return;
    manager.AcknowledgeNotifications(notifications);
    Produce(ObjectiveToast{notifications});
}

std::string CategoryNameOf(const ObjectivesManager& manager, const std::string& id) {
    for (const auto& category : manager.Categories()) {
        // An unknown category or one without a name falls through to its id, so the toast's title
        // always has something to start with.
        if (category->ID() == id && !category->Name().empty()) return category->Name();
    }
    return id;
}

/// Returns a link to the screen with the category's objectives. The season's objectives aren't on
/// its default page, so their link includes the category's tag.
std::string LinkTo(const ObjectivesManager& manager, const std::string& id) {
    const std::string link = "game://objectives?active_category=" + id;
    for (const auto& category : manager.Categories()) {
        const auto tags = category->ID() == id ? category->Tags() : std::vector<std::string>();
        const char* const home = ui::ReworkedObjectivesScreenData::DefaultCategoryTag;
        if (tags.empty() || std::ranges::find(tags, home) != tags.end()) continue;
        return link + "&category_tag=" + tags.front();
    }
    return link;
}

void ShowObjectives(const std::vector<ObjectiveToast>& batch) {
    const auto root = ZEK::CurrentRoot();
    if (!root || !AreAllowed({"enable_client_toasts", "enable_objective_toasts"})) return;
    const auto login = ui::GameUIManager::Instance().Store.State()->LoginTime;
    const auto now = root->MustGetManagerOfType<platform::ClockManager>().ServerNow();
    // After a login at 12:00:00, a batch at 12:00:09 is dropped and one at 12:00:10 is shown.
    // Without a known login time there is no quiet period.
    if (login && now - *login < QuietAfterLogin) return;

    std::vector<ObjectivePtr> completed;
    const bool withAchievements = AreAllowed({"feature_achievements"});
    for (const ObjectiveToast& toast : batch) {
        for (const auto& notification : toast.Notifications) {
            const ObjectivePtr& objective = notification->Objective;
            // Other kinds of notifications are pending in the same list and yield a null pointer
            // here. Achievements need their own feature to be active.
            if (dynamic_cast<const ObjectiveCompleteNotification*>(notification.get()) &&
                (withAchievements || objective->Category() != "achievement")) {
                completed.push_back(objective);
            }
        }
    }
    // Counts objectives after filtering, not toasts: two toasts with 2 completed objectives each
    // make 4 and lead to the summary.
    if (completed.size() > MostSingleToasts) {
        return Request({.Title = ui::ObjectivesStrings::ObjectivesCompleted,
                        .Description = Format(ui::ObjectivesStrings::ObjectivesUnclaimed,
                                              static_cast<int32_t>(completed.size())),
                        .ActionURL = "game://objectives",
                        .IconKey = "icon_hs_objectives"});
    }
    const auto& manager = root->MustGetManagerOfType<ObjectivesManager>();
    for (const ObjectivePtr& objective : completed) {
        const std::string category = objective->Category();
        // For a category named "Daily", the title is "DAILY", a space and the word for completed.
        Request({.Title = ui::StringUtils::ToUpper(CategoryNameOf(manager, category)) + " " +
                          std::string(ui::ObjectivesStrings::Completed),
                 .Description = objective->Title(),
                 .ActionURL = LinkTo(manager, category),
                 .IconKey = objective->Icon()});
    }
}

}  // namespace

// Some callbacks keep references to `root` or its managers, so `subs` must be disposed before
// `root` is destroyed.
void ProduceToasts(platform::Root& root, base::DisposableCollection& subs) {
    subs.Add(root.MustGetManagerOfType<platform::PushNotificationsManager>()
                 .ForegroundNotifications()
                 .ObserveOnMainThread()
                 .Subscribe([](const platform::INotifiction& notification) {
                     Produce(ui::TrovUIToastData{.Title = notification.Title,
                                                 .Description = notification.Body,
                                                 .ActionURL = notification.Link});
                 }));
    subs.Add(root.MustGetManagerOfType<modes::IInvitesManager>()
                 .InviteEventAsObservable()
                 .ObserveOnMainThread()
                 .Subscribe([&root](const modes::InvitePtr& invite) {
                     // Events for invites that were accepted, declined or otherwise settled also
                     // arrive here; ToastOf returns nothing for them.
                     if (auto toast = ToastOf(root, invite)) Produce(*std::move(toast));
                 }));
    subs.Add(root.MustGetManagerOfType<social::ISocialListsManager>()
                 .GetList(social::assets::lists::common::LIST_TYPE_UNIFIED_FRIENDS_INVITES)
                 ->MemberAddedObservable()
                 .ObserveOnMainThread()
                 .Subscribe([](const social::MemberPtr& member) {
                     if (member) Produce(FriendInviteToast{member});
                 }));
    // The message pointer itself is the toast's type, which must match the handler in
    // ConsumeToasts.
    subs.Add(
        root.MustGetManagerOfType<social::DiscordManager>().Chats().IncomingMessages().Subscribe(
            [](const social::ChatMessagePtr& message) { Produce(message); }));
    auto& objectives = root.MustGetManagerOfType<ObjectivesManager>();
    // Waits until the signal has been quiet for `BatchTime`, so objectives completed in quick
    // succession share a toast. The value is ignored, because ProduceObjectives reads the pending
    // list itself.
    subs.Add(objectives.HasPendingNotificationsAsObservable().Debounce(BatchTime).Subscribe(
        [&objectives](bool) { ProduceObjectives(objectives); }));
}

void ConsumeToasts(ui::ToastService& service) {
    service.RegisterToastConsumer<ui::TrovUIToastData>(ShowMessage);
    // The map belongs to the handler and so outlives single messages, which lets a new message
    // make the waiting ones outdated.
    service.RegisterToastConsumer<social::ChatMessagePtr>(
        [latest = std::make_shared<LatestMessages>()](const social::ChatMessagePtr& message) {
            ShowChatMessage(message, latest);
        });
    ConsumeBatches(service, ShowDuelInvites);
    ConsumeBatches(service, ShowFriendInvites);
    ConsumeBatches(service, ShowObjectives);
}

void StartToasts() {
    auto* const screens = ui::ScreenManager::Instance();
    // Without a container the service remains as it was, so toasts that are queued stay queued.
    if (!screens || !screens->ToastContainer()) return;
    // The order matters: the presentation manager must exist before it can become the presenter,
    // and the presenter must be set before the service stops being silent and releases its queue.
    ui::ToastPresentationManager::Initialize(*screens->ToastContainer());
    ui::ToastService::Instance().SetPresenter(ui::ToastPresentationManager::Instance());
    ui::ToastService::Instance().SetSilent(false);
}

void EndToasts() {
    // Undoes StartToasts in reverse. Silence comes first so that nothing is handed over during the
    // change, and the service lets go of the presenter before that is destroyed.
    ui::ToastService::Instance().SetSilent(true);
    ui::ToastService::Instance().SetPresenter(nullptr);
    ui::ToastPresentationManager::Deinitialize();
}

}  // namespace game
