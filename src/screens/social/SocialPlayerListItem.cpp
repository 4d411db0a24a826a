/*
 * Runs the buttons of a player row and opens its context menu. Button actions go through `Act`,
 * which hands the row's current data to one of the free functions below and keeps the task in
 * `_acting`, so that a second action can't start before the first is done. A change of data source
 * clears that task. While the player can answer a duel invite, a scheduled item refreshes the time
 * meter.
 */
#include "screens/social/SocialPlayerListItem.h"

#include "screens/social/SocialPlayerElement.h"
#include "toolkit/controls/Button.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/core/utils/AvailabilityWindow.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/modals/FriendActionCommands.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

namespace {

constexpr PressLook DuelLook{.Ground = "background",
                             .DownSound = AudioEvents::Select,
                             .DisabledSound = AudioEvents::NonActive};

constexpr double MeterInterval = 100;  // milliseconds

base::Task<> Befriend(const PlayerRow& row) {
    // The lambda holds the row itself, not the list element, so the result reaches the right
    // player even if the element shows another one by then.
    return FriendActionCommands::Invite(row->PlayerID(), [row](bool isSent) {
        if (!isSent) return;
        PlayerRelations relations = row->Relations();
        // Marks the request as sent locally: `UpdateComputedProperties` hides the add button for
        // this flag and shows the pending one. A failed request returns earlier and leaves the add
        // button usable.
        relations.HasLocalUserSentFriendRequest = true;
        row->SetRelations(relations);
    });
}

// The answer is a template parameter because `Action` is a plain function pointer, which can't
// carry a captured flag.
template <bool Accept>
base::Task<> AnswerRequest(const PlayerRow& row) {
    return FriendActionCommands::RespondToFriendRequest(row->SocialListMember, row->PlayerID(),
                                                        Accept);
}

template <bool Accept>
base::Task<> AnswerInvite(const PlayerRow& row) {
    const auto& invite = row->Relations().IncomingDuelInvite;
    // The invite may have expired since the buttons were last updated.
    if (!invite) return base::Task<>::FromResult();
    return FriendActionCommands::ResponseToInvite(invite, Accept);
}

base::Task<> SendInvite(const PlayerRow& row) {
    return FriendActionCommands::SendDuelInvite(row->PlayerID());
}

base::Task<> ShowProfile(const PlayerRow& row) {
    return FriendActionCommands::ShowProfile(row->PlayerID());
}

base::Task<> Unblock(const PlayerRow& row) {
    return FriendActionCommands::Unblock(row->PlayerID());
}

}  // namespace

// Without this call the button would have neither of its two state classes until something else
// set them.
DuelButton::DuelButton() : ButtonOfParts("button", DuelLook) { SetIsEnabled(true); }

void DuelButton::SetIsEnabled(bool enabled) {
    Press.IsEnabled = enabled;
    EnableClass("duel-button--enabled", enabled);
    EnableClass("duel-button--disabled", !enabled);
}

void DuelButton::DeclareAttributes(toolkit::Attributes& attributes) const {
    ButtonOfParts::DeclareAttributes(attributes);
    attributes.Add("is-enabled", &DuelButton::SetIsEnabled);
}

void SocialPlayerListItem::Bind() {
    RegisterPropertyChangeCallback("PresenceGroup", [this](SocialPlayerListItemData& row) {
        EnableClass("friend-item--offline", row.PresenceGroup() == PresenceGroup::Offline);
        EnableClass("friend-item--elsewhere", row.PresenceGroup() == PresenceGroup::Elsewhere);
    });
    _meter = Schedule([this](auto) {
        if (auto* const row = DataSourceOfType()) {
            row->UpdateTimeoutMeter(AvailabilityWindow::ServerNow());
        }
    });
    // Starts paused, so rows without an invite to answer don't spend time on the meter.
    _meter->Every(MeterInterval)->Pause();
    RegisterPropertyChangeCallback(
        "ShowDuelInviteResponseButtons", [this](SocialPlayerListItemData& row) {
            // The delay of 0 updates the meter right away when the buttons appear, instead of
            // leaving an old value for an interval.
            row.ShowDuelInviteResponseButtons() ? _meter->ExecuteLater(0) : _meter->Pause();
        });
    AddSubscription(On<toolkit::ClickEvent>([this](const auto& click) { OpenMenu(click); }));

    using enum StandardButtonStyle;
    SetUpButton("friend-item__user-details-button", Tertiary, FriendsStrings::DetailsText,
                ShowProfile);
    SetUpButton("friend-item__unblock-button", Tertiary, FriendsStrings::UnblockText, Unblock);
    SetUpButton("friend-item__send-request-button", Secondary, FriendsStrings::AddText, Befriend)
        ->SetIcon("icon-friend-add");
    SetUpButton("friend-item__pending-button", Secondary, FriendsStrings::PendingText, nullptr);
    SetUpIcon("friend-item__friend-request-reject", "icon-x", AnswerRequest<false>);
    SetUpIcon("friend-item__friend-request-accept", "icon-check", AnswerRequest<true>);
    SetUpIcon("friend-item__duel-reject-button", "icon-x", AnswerInvite<false>);
    SetUpIcon("friend-item__duel-accept-button", "icon-check", AnswerInvite<true>);
    MustQFromInstance<DuelButton>(*this, "friend-item__send-duel-invite").ButtonCallback = [this] {
        base::FireAndForget(Challenge());
    };
}

bool SocialPlayerListItem::OnDataSourceChanged(SocialPlayerListItemData* data) {
    // The task belongs to the previous player. If it stayed, it would block the new player's
    // buttons until it ended.
    _acting = {};
    MustQ<SocialPlayerElement>(*this).SetDataSource(OwnDataSource());
    return data != nullptr;
}

std::shared_ptr<StandardButtonData> SocialPlayerListItem::SetUpButton(const char* name,
                                                                      StandardButtonStyle style,
                                                                      const std::string& label,
                                                                      Action act) {
    auto button = MustQFromInstance<StandardButton>(*this, name).SetUp(style, label, [this, act] {
        return Act(act);
    });
    // `Act` calls its pointer without a null check, so a button without an action has to stay
    // disabled.
    button->SetIsEnabled(act != nullptr);
    return button;
}

void SocialPlayerListItem::SetUpIcon(const char* name, const char* icon, Action act) {
    MustQFromInstance<IconButton>(*this, name).CreateAndConfigureData([&](IconButtonData& data) {
        data.SetIcon(icon);
        // `act` is copied because the click handler outlives this call.
        data.OnClick = [this, act] { return Act(act); };
    });
}

base::Task<> SocialPlayerListItem::Act(Action act) {
    const auto row = std::dynamic_pointer_cast<SocialPlayerListItemData>(OwnDataSource());
    // The row is looked up at the click, so a reused element acts for the player it shows now. A
    // second tap during a running action starts nothing and gets the first one's task.
    if (row && (!_acting || _acting.IsDone())) _acting = act(row);
    return _acting;
}

base::Task<> SocialPlayerListItem::Challenge() {
    // Keeps the element, and with it the button used after the wait, alive while the coroutine is
    // suspended.
    const auto hold = shared_from_this();
    auto& button = MustQFromInstance<DuelButton>(*this, "friend-item__send-duel-invite");
    // Kept in a local, since `_acting` may be cleared or replaced during the wait. If another
    // action is already running, this is that action's task and no invite is sent.
    const base::Task<> sent = Act(SendInvite);
    button.SetIsEnabled(false);
    co_await sent.Ended();
    button.SetIsEnabled(true);
}

void SocialPlayerListItem::OpenMenu(const toolkit::ClickEvent& click) {
    // Walks up from the innermost element hit, so a tap on an icon inside a button counts as a tap
    // on the button. Only the type is tested, so disabled buttons keep the menu closed too.
    for (Element* at = click.Target(); at && at != this; at = at->Parent()) {
        if (dynamic_cast<ButtonBase*>(at) || dynamic_cast<toolkit::Button*>(at)) return;
    }
    const auto row = std::dynamic_pointer_cast<SocialPlayerListItemData>(OwnDataSource());
    if (row && row->HasContextMenu()) Send(PlayerMenuEvent(row, click.Position));
}

}  // namespace ui
