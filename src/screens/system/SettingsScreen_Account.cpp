/*
 * Keeps the account and social parts of the settings in step with what the game reports. The Bind
 * methods set up the controls in a neutral state, and OnAttach then reads or requests the real
 * values. Requests go out as messages whose answers come back through WhileShown, since the screen
 * may have closed in the meantime. After a change the state is read again instead of being
 * assumed, so a failed request doesn't leave a wrong value on display.
 */
#include <algorithm>

#include "base/Operators.h"
#include "engine/services/NativeWebView.h"
#include "google/protobuf/struct.pb.h"
#include "platform/login/LoginManager.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/system/SettingsScreen.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "ui/modals/SocialHelpers.h"
#include "ui/modals/SubmitTicketModal.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "zek/services/login/game/v1/login.pb.h"

/// The parts of the settings that concern accounts, friends and marketing consent.
namespace ui {

using namespace SettingsStrings;

namespace {

constexpr const char *DeleteButton = "settings__delete-account-button",
                     *DeletionLabel = "settings__deletion-pending-label",
                     *MarketingCheckbox = "settings__marketing-consent-checkbox",
                     *LockInvitesCheckbox = "settings__lock-invites-checkbox";

/// Returns the name of the linked publisher account, or an empty string if there is none.
std::string NameIn(const std::vector<platform::LoginManager::LinkedAccountInfo>& accounts) {
    const auto account =
        std::ranges::find(accounts, "mx", &platform::LoginManager::LinkedAccountInfo::auth_type);
    if (account == accounts.end()) return {};
    const auto& details = account->auth_data().fields();
    const auto name = details.find("primary");
    // An empty result means that no account is linked, so a linked account whose name is missing
    // or empty gets the general player name instead.
    return name == details.end() || name->second.string_value().empty()
               ? std::string(CommonStrings::Player)
               : name->second.string_value();
}

/// Does nothing if the checkbox already shows the value, because `SetValue` always plays a sound.
void ShowValue(Checkbox& checkbox, bool value) {
    if (checkbox.IsActive() != value) checkbox.SetValue(value);
}

}  // namespace

void SettingsScreen::BindAccount() {
    SetText("settings__sign-in-header", SigninHeaderText);
    SetText("settings__sign-in-description", LinkAccountDescriptionText);
    SetText("settings__linked-act-header", XJAccountText);
    SetText("settings__delete-account-header", XJAccountDeleteText);
    SetText("settings__marketing-header", MarketingConsentText);
    MustQFromInstance<StandardButton>(*this, "settings__sign-in-button")
        .SetUp(StandardButtonStyle::Primary, SigninHeaderText, [this] {
            // Only a successful sign-in can have changed the linked account, so a failure leaves
            // the block as it is.
            Send(SettingsType::XJSignIn, WhileShown(*this, [this](bool succeeded) {
                     if (succeeded) FetchAccounts();
                 }));
        });
    MustQFromInstance<StandardButton>(*this, "settings__signout-account-button")
        .SetUp(StandardButtonStyle::Primary, SignoutHeaderText,
               [] { Send(SettingsType::SignOut); });
    // Gives the delete button its label and action at once. The answer to FetchDeletionStatus
    // replaces them later if a deletion is pending.
    UpdateAccountDeletionUI({});

    MustQFromInstance<Checkbox>(*this, MarketingCheckbox)
        .SetData(false, MarketingConsentToggle, {}, [this] {
            // The result is ignored, because the value is read back from LoginManager either way.
            // If the box shows true after a failed request but the manager still says false,
            // ShowValue sets it back to false.
            Send(SettingsType::ToggleMarketingConsent,
                 WhileShown(*this, [this](bool) { RefreshMarketingConsent(); }));
        });
    Subs.Add(GameUIManager::Instance()
                 .Store.Select(RootSelectors::SelectCountry)
                 .Subscribe([this](const std::string& country) {
                     SetShown("settings__marketing-consent", country == "US");
                 }));
}

void SettingsScreen::BindSocials() {
    auto* const content = Q("settings__socials-content");
    if (!content) return;
    // Removing the content makes Bind leave out the tab. Returning here also means that the
    // subscription to the Discord account is never made, so SetLinkedDiscordAccount doesn't go
    // looking for labels that are gone.
    if (SocialHelpers::IsSocialAgeRestricted()) return content->RemoveFromHierarchy();
    SetText("settings__discord-header", DiscordHeaderText);
    SetText("settings__discord-description", DiscordLinkText);
    SetText("settings__discord-linked-account", DiscordLinkedText);
    SetMenuButton("settings__link-discord-button", ContextButtonStyle::SECONDARY,
                  DiscordLinkActionText, SocialHelpers::AttemptDiscordLink);
    SetMenuButton("settings__unlink-discord-button", ContextButtonStyle::PRIMARY,
                  DiscordUnlinkActionText, SocialHelpers::AttemptDiscordUnlink);
    // Shows the unlinked state until the subscription below reports a name.
    SetLinkedDiscordAccount("");
    Subs.Add(SocialHelpers::SubscribeToDiscordAccountLinkage(
        [this](const std::string& name) { SetLinkedDiscordAccount(name); }));

    MustQFromInstance<Checkbox>(*this, LockInvitesCheckbox)
        .SetData(false, LockInvitesText, {}, [this] {
            Send(SettingsType::ToggleLockInvites,
                 WhileShown(*this, [this](bool) { RefreshLockInviteStatus(); }));
        });
    MustQFromInstance<InfoButton>(*this, "settings__lock-invites-info-icon")
        .SetTooltipData("lock_invites", "", LockInvitesTooltipText, UIPosition::Left);
}

void SettingsScreen::OnAttach() {
    // Shows the last known name right away, so the block isn't blank or outdated in layout while
    // FetchAccounts waits for its answer, which then replaces it.
    SetLinkedXJAccount(_linkedXJAccount);
    RefreshMarketingConsent();
    RefreshLockInviteStatus();
    FetchAccounts();
    FetchDeletionStatus();
}

void SettingsScreen::FetchAccounts() {
    TrovFetchAccountsMessage message;
    message.Callback =
        WhileShown(*this, [this](const auto& accounts) { SetLinkedXJAccount(NameIn(accounts)); });
    GameUIManager::SendUIMessage(std::move(message));
}

// Chooses between three states: a name shows the signed-in block, no name shows the sign-in block,
// and no name on a device without a web view shows neither. The name is kept for the next OnAttach
// and for the support ticket.
void SettingsScreen::SetLinkedXJAccount(const std::string& name) {
    _linkedXJAccount = name;
    // Signing in to the publisher account requires a web view.
    SetShown("settings__not-signed-in", name.empty() && engine::NativeWebView::IsAvailable());
    SetShown("settings__signed-in", !name.empty());
    SetText("settings__linked-act-value", name);
}

// Without the entitlement both blocks are hidden, whether or not an account is linked.
void SettingsScreen::SetLinkedDiscordAccount(const std::string& name) {
    const auto* const flags = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    const bool isThere = flags && flags->IsEntitlementActive("enable_discord_linking");
    SetShown("settings__discord-unlinked-content", isThere && name.empty());
    SetShown("settings__discord-is-linked-content", isThere && !name.empty());
    SetText("settings__discord-account-name", name);
}

void SettingsScreen::FetchDeletionStatus() {
    TrovFetchAccountDeletionStatusMessage message;
    message.Callback = WhileShown(*this, [this](const platform::AccountDeletionStatus& status) {
        UpdateAccountDeletionUI(status);
    });
    GameUIManager::SendUIMessage(std::move(message));
}

void SettingsScreen::UpdateAccountDeletionUI(const platform::AccountDeletionStatus& status) {
    // The old countdown has to go first, because it works on the same label that is given a new
    // countdown or a fixed text below.
    _deletionCountdown.reset();
    // The date and the pending flag are separate: a pending deletion without a date shows the
    // fixed text, and a status that isn't pending hides the label whatever it says.
    if (status.DeleteAfter) {
        _deletionCountdown.emplace(
            MustQ<toolkit::Label>(*this, DeletionLabel),
            CountdownLabelController::Options{
                .Prefix = DeletionPendingPrefix,
                .CompletedText = DeletionInProgressText,
                .Format = CountdownLabelController::FormatSpecificity::Detailed});
        _deletionCountdown->Start(*status.DeleteAfter);
    } else {
        SetText(DeletionLabel, DeletionPendingText);
    }
    SetShown(DeletionLabel, status.IsPending);

    // The dialog may stay open after the screen has closed. If the request fails, only its response
    // may have been lost, so the status is fetched in any case.
    const auto change = [changed = WhileShown(*this, [this](bool) { FetchDeletionStatus(); })](
                            SettingsType type) { Send(type, changed); };
    // Cancelling is sent at once, while deleting has to be confirmed first.
    if (status.IsPending) {
        return SetMenuButton(DeleteButton, ContextButtonStyle::SECONDARY, CancelDeletionText,
                             [=] { change(SettingsType::CancelAccountDeletion); });
    }
    // Both lambdas copy `change`, since the click and the confirmation come after this method has
    // returned.
    SetMenuButton(DeleteButton, ContextButtonStyle::PRIMARY, XJAccountDeleteText, [=] {
        ModalUtils::Confirm(
            StringUtils::ToUpper(std::string(DeleteAccountConfirmTitle)),
            DeleteAccountConfirmDescription, [=] { change(SettingsType::DeleteAccount); }, {},
            DeleteAccountConfirmButton);
    });
}

void SettingsScreen::RefreshMarketingConsent() {
    const auto* const login = GameUIManager::ManagerOfType<platform::LoginManager>();
    ShowValue(MustQFromInstance<Checkbox>(*this, MarketingCheckbox),
              login && login->IsMarketingOptIn());
}

void SettingsScreen::RefreshLockInviteStatus() {
    auto* const checkbox = TryQFromInstance<Checkbox>(*this, LockInvitesCheckbox);
    // The checkbox is gone if BindSocials removed the socials content, yet OnAttach calls this in
    // any case.
    if (!checkbox) return;
    const auto* const lists = GameUIManager::ManagerOfType<social::ISocialListsManager>();
    // The lock is a property of the list of invites; without a manager it shows as off.
    ShowValue(*checkbox,
              lists && lists->GetList(social::assets::lists::common::LIST_TYPE_INVITES)->Locked());
}

void SettingsScreen::OnSubmitATicketPressed() {
    const auto data = std::make_shared<SubmitTicketModalData>();
    data->Title = SupportModalTitle;
    data->Description = SupportModalDescription;
    // The account name needn't be an address: it may be the general player name from NameIn. The
    // field is filled in only if the name passes as an email.
    if (SubmitTicketModal::IsValidEmail(_linkedXJAccount)) data->Email = _linkedXJAccount;
    if (auto* const screens = ScreenManager::Instance()) {
        screens->ShowOverlay<SubmitTicketModal>(data);
    }
}

void SettingsScreen::Dispose() {
    // Both members work on widgets of this screen, so they are released before the base class
    // disposes of it.
    _volumes.reset();
    _deletionCountdown.reset();
    Screen::Dispose();
}

}  // namespace ui
