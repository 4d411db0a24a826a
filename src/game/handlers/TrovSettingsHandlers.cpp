/*
 * Handles the settings screens: volume and other local preferences, linked accounts, signing out,
 * account deletion, language, support tickets and legal documents. OnSettingsMessage switches on
 * the type of the message and either changes a preference on the device or awaits a manager of the
 * current root. Linking an account takes a detour: it is sent on as a LinkAccountMessage, which
 * runs beside the queue and answers the callback when it is done. Preferences work without a
 * login, while the account functions throw if there is no root.
 */
#include <algorithm>

#include "engine/audio/AudioGlobal.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "engine/device/Preferences.h"
#include "engine/services/Haptics.h"
#include "engine/services/NativeWebView.h"
#include "game/client/ZEK.h"
#include "game/flow/GameStateManager.h"
#include "game/handlers/HandlerFamilies.h"
#include "game/login/TrovLoginListener.h"
#include "game/login/WebView.h"
#include "game/operators/Operator.h"
#include "game/services/LocalStoreLanguageSelection.h"
#include "game/states/GameStateHome.h"
#include "game/states/GameStateSwitchAccount.h"
#include "game/util/NorvuUtils.h"
#include "platform/core/Authenticator.h"
#include "platform/core/Root.h"
#include "platform/login/LoginManager.h"
#include "platform/push/PushNotificationsManager.h"
#include "platform/services/DevicePerformanceManager.h"
#include "platform/services/PxManager.h"
#include "screens/boot/LanguageSelectScreen.h"
#include "social/assets/lists/common/lists.pb.h"
#include "social/lists/ISocialListsManager.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/core/strings/StoreStrings.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/modals/ModalUtils.h"
#include "zek/services/login/game/v1/login.pb.h"

namespace game {

using SettingsType = ui::TrovSettingMessage::SettingsType;
namespace Keys = ui::SettingsPrefStoreKeys;
namespace Preferences = engine::Preferences;
using platform::LoginManager;

namespace {

// Names of authenticators. The first is linked by XJSignIn and logged out by SignOut, and the
// second is used by FirstPartyLink and FirstPartyUnlink.
constexpr const char *MakerAccount = "mx", *GamesService = "gpg";

// Takes the volumes from the preferences, so callers must store a new value before calling this.
void ApplyVolumeToAudio() {
    auto* const audio = engine::AudioGlobal::Instance();
    if (!audio) return;
    const auto volume = [](std::string_view key) {
        // Muting leaves the stored volumes alone. Music at 0.6 is played at 0 while muted and
        // returns to 0.6 afterwards.
        return Keys::IsMuted() ? 0 : Keys::GetVolume(key);
    };
    audio->SetMusicVolume(volume(Keys::VOLUME_MUSIC_FLOAT));
    audio->SetSFXVolume(volume(Keys::VOLUME_SFX_FLOAT));
}

/// Applies a volume immediately. It is saved when the player releases the slider.
void AdjustVolume(const std::string& key, float value) {
    // Only the two known volume keys are accepted, so a wrong key can't overwrite another
    // preference.
    if (key != Keys::VOLUME_MUSIC_FLOAT && key != Keys::VOLUME_SFX_FLOAT) {
        return engine::Log::Warning("Couldn't adjust volume '" + key + "'");
    }
    // Must come before the next call, which reads the value back. While the sound is muted, the
    // new volume is stored but stays inaudible.
    Preferences::SetFloat(key, value);
    ApplyVolumeToAudio();
}

void ToggleMute(bool mute) {
    Preferences::SetInt(Keys::VOLUME_IS_MUTED_INT, mute ? 1 : 0);
    Preferences::Save();
    ApplyVolumeToAudio();
    // Sent last, so that subscribers who react to it find the preference and the audio already
    // changed. It passes through OnSettingsMessage, which does nothing for these two types.
    ui::GameUIManager::SendUIMessage(
        ui::TrovSettingMessage(mute ? SettingsType::SoundWasMuted : SettingsType::SoundWasUnmuted));
}

void HandleVolume(const ui::TrovVolumeMessage& message) {
    // A volume takes precedence: if a message carries both a key with a value and MuteAllSound,
    // the latter is ignored.
    if (!message.PrefStoreValueKey.empty() && message.NewFloatValue) {
        AdjustVolume(message.PrefStoreValueKey, *message.NewFloatValue);
    } else if (message.MuteAllSound) {
        // The condition tests whether a value is present, not whether it is true, so false gets
        // here as well and turns the sound back on.
        ToggleMute(*message.MuteAllSound);
    }
}

void StorePreference(const ui::TrovSettingMessage& message) {
    const std::string& key = message.PrefStoreValueKey;
    if (key.empty()) {
        return engine::Log::Warning("Failed to handle settings value change, no key present!");
    }
    // The first value present is used, in the order float, int, string. Presence is what counts,
    // so 0 is stored like any other number.
    if (message.NewFloatValue) {
        Preferences::SetFloat(key, *message.NewFloatValue);
    } else if (message.NewIntValue) {
        Preferences::SetInt(key, *message.NewIntValue);
    } else if (message.NewStringValue) {
        Preferences::SetString(key, *message.NewStringValue);
    }
    // Also makes permanent what AdjustVolume has set without saving while the slider moved.
    Preferences::Save();
}

void Toggle(std::string_view key) {
    // Flips the stored flag: 1 becomes 0, and 0 becomes 1.
    Preferences::SetInt(key, Keys::GetIsIntTrue(key) ? 0 : 1);
    Preferences::Save();
}

// Accounts. The functions take `root` to keep the managers alive until their task has ended.

using RootPtr = std::shared_ptr<platform::Root>;

template <class T>
T& Manager(const RootPtr& root) {
    // Makes a null root an ordinary exception, which the sender of a settings message hears as
    // false through OnError.
    if (!root) throw base::InvalidOperationError("Nobody is logged in");
    return root->MustGetManagerOfType<T>();
}

// The reference belongs to the root, so keep the shared pointer until the last use, across each
// co_await.
LoginManager& Login(const RootPtr& root) { return Manager<LoginManager>(root); }

base::Task<> ToggleInviteLock(RootPtr root) {
    auto& lists = Manager<social::ISocialListsManager>(root);
    const auto invites = lists.GetList(social::assets::lists::common::LIST_TYPE_INVITES);
    // Asks for the opposite of the state that the local list has at this moment.
    co_await lists.LockInvites(!invites->Locked());
}

/// A separate message for linking accounts. That waits for the player, who may never finish, so it
/// must run beside the queue.
struct LinkAccountMessage : ui::IUIMessage {
    LinkAccountMessage(std::string authenticator, std::function<void(bool)> callback)
        : Authenticator(std::move(authenticator)), Callback(std::move(callback)) {}
    // Also serves as the rate limit key, so requests for the same account are recognized as
    // duplicates.
    std::string Authenticator;
    std::function<void(bool)> Callback;
};

// Must name the types that OnSettingsMessage forwards as a LinkAccountMessage. If one were left
// out, its callback would hear true as soon as the message was sent, and then a second time when
// linking ended.
bool IsLink(const ui::TrovSettingMessage& message) {
    return message.Type == SettingsType::XJSignIn || message.Type == SettingsType::FirstPartyLink;
}

/// Links the account and uses it for the login at the next start.
base::Task<> LinkAccount(LinkAccountMessage message) {
    const auto root = ZEK::CurrentRoot();
    co_await Login(root).LinkAccount(message.Authenticator, false);
    // Comes after the link has succeeded, so a failed attempt leaves the earlier selection for the
    // next start in place.
    TrovLoginListener::SetNextAuthSelection(message.Authenticator);
}

base::Task<> UnlinkAccount(RootPtr root, std::string authenticator) {
    const auto accounts = co_await Login(root).GetLinkedAccounts();
    // Unlinking takes the complete account record, not just the name, so the record is looked up
    // by its auth_type first. If there is none, the function ends normally and the sender hears
    // success.
    const auto linked =
        std::ranges::find(accounts, authenticator, &LoginManager::LinkedAccountInfo::auth_type);
    if (linked != accounts.end()) co_await Login(root).UnlinkAccount(*linked);
}

base::Task<> RequestAccountDeletion(RootPtr root) { co_await Login(root).RequestAccountDeletion(); }

/// Logs the player out and continues as a guest. The tutorial settings for developers are kept.
base::Task<> SignOut(RootPtr root) {
    // This account has a login of its own, which is ended before that of the game. If it isn't
    // available, the step is skipped.
    if (const auto maker = Login(root).GetAuthenticator(MakerAccount)) co_await maker->Logout();
    co_await Login(root).Logout();
    // Undoes what LinkAccount has set. Otherwise the next start would use the linked account again
    // instead of the guest.
    TrovLoginListener::ClearNextAuthSelection();
    auto& states = *GameStateManager::Instance();
    // Null if there is no earlier home state or if its config has another type. Default tutorial
    // settings are used then.
    const auto home = std::dynamic_pointer_cast<const LoginGameStateConfig>(
        states.GetLastConfigForState<GameStateHome>());
    states.SwitchState<GameStateSwitchAccount>(
        std::make_shared<GameStateSwitchAccount::GameStateSwitchAccountConfig>(
            std::make_shared<platform::Config>(root->Config()),
            LoginManager::GuestAuthenticatorName,
            home ? home->TutorialConfig : GameStateTutorialConfig()));
}

/// Lets the player choose a language and then exits the app. Does nothing if the player leaves the
/// screen without a choice.
base::Task<> ChangeLanguage(std::vector<std::string> codes) {
    auto* const screens = ui::ScreenManager::Instance();
    if (!screens) co_return;
    auto data = std::make_shared<ui::LanguageSelectScreenData>(std::move(codes));
    data->HeaderState = ui::TrovHeaderState::SHOW_BACK;
    data->HeaderTitle = ui::SettingsStrings::SelectLanguage;
    screens->ShowScreen<ui::LanguageSelectScreen>(data);
    // The task has to be taken before `data` is released on the next line.
    const auto choice = data->SelectLanguageCompletion.Task();
    // Waiting for the choice must not keep the screen's data alive, so this coroutine gives up its
    // reference.
    data = nullptr;
    const std::string code = co_await choice;
    // The choice must be stored before the app exits, because nothing after the exit can be relied
    // on to run.
    engine::ServiceLocator::Resolve<LocalStoreLanguageSelection>()->SetCurrentLanguage(code);
    NorvuUtils::ExitApplication();
}

base::Task<> OpenLanguageSelectScreen() {
    const auto languages = engine::ServiceLocator::Resolve<LocalStoreLanguageSelection>();
    const auto codes = co_await languages->GetAvailableLanguageCodes();
    if (codes.size() == 1) {  // the default, because the server can't be reached
        ui::ModalUtils::Inform(ui::ZEKErrorStrings::RpcErrorTitle,
                               ui::StoreStrings::SaveFailedDescription);
        co_return;
    }
    // Doesn't wait for the answer, so the settings message is complete while the dialog is still
    // open. The lambda has its own copy of the codes, because this function may have ended when
    // the player confirms.
    ui::ModalUtils::Confirm(ui::SettingsStrings::ChangeLanguageTitle,
                            ui::SettingsStrings::ChangeLanguageDescription,
                            [codes] { base::FireAndForget(ChangeLanguage(codes)); });
}

base::Task<> OnSettingsMessage(ui::TrovSettingMessage message) {
    // Kept in a local variable so that the managers survive the awaits below.
    const auto root = ZEK::CurrentRoot();  // null before the first login
    switch (message.Type) {
        // The slider's final value is only stored here. HandleVolume applies it to the audio.
        case SettingsType::Volume:
        case SettingsType::PrefStoreValue:
            StorePreference(message);
            break;
        case SettingsType::OpenDeviceSettings:
            Manager<platform::PushNotificationsManager>(root).OpenDeviceSettings();
            break;
        case SettingsType::ToggleHaptics:
            Toggle(Keys::HAPTICS_ON_INT);
            // Reads the flag again after the toggle, so the engine gets the new state.
            engine::Haptics::SetEnabled(Keys::GetIsIntTrue(Keys::HAPTICS_ON_INT));
            break;
        case SettingsType::ToggleBatterySaver:
            Toggle(Keys::BATTERY_SAVER_ON_INT);
            // The saver can be switched without a login. The manager is informed only if there is
            // a root.
            if (root)
                root->MustGetManagerOfType<platform::DevicePerformanceManager>()
                    .TriggerSettingChange();
            break;
        case SettingsType::ToggleLockInvites:
            co_await ToggleInviteLock(root);
            break;
        case SettingsType::ToggleMarketingConsent:
            // Sends the opposite of the consent that the login manager reports now.
            co_await Login(root).SetMarketingOptIn(!Login(root).IsMarketingOptIn());
            break;
        case SettingsType::XJSignIn:
            // The callback travels with the new message. The registration below makes sure that it
            // isn't answered when this handler ends.
            ui::GameUIManager::SendUIMessage(LinkAccountMessage(MakerAccount, message.Callback));
            break;
        case SettingsType::FirstPartyLink:
            ui::GameUIManager::SendUIMessage(LinkAccountMessage(GamesService, message.Callback));
            break;
        case SettingsType::FirstPartyUnlink:
            co_await UnlinkAccount(root, GamesService);
            break;
        case SettingsType::DeleteAccount:
            co_await RequestAccountDeletion(root);
            break;
        case SettingsType::CancelAccountDeletion:
            co_await Login(root).CancelAccountDeletion();
            break;
        case SettingsType::SignOut:
            co_await SignOut(root);
            break;
        case SettingsType::SelectLanguage:
            co_await OpenLanguageSelectScreen();
            break;
        case SettingsType::OpenXJAccountSettings:  // not implemented
        case SettingsType::SoundWasMuted:          // these only notify subscribers
        case SettingsType::SoundWasUnmuted:
            break;
    }
}

base::Task<> OnSupportTicket(ui::TrovSupportTicketMessage message) {
    const auto root = ZEK::Instance().Root();
    const std::string id =
        co_await root->MustGetManagerOfType<platform::PxManager>().CreateSupportTicket(
            message.Email, message.TicketType, message.Description);
    // Reached only once the ticket exists. A failure throws above and leaves the callback
    // uncalled.
    if (message.OnTicketSubmitted) message.OnTicketSubmitted(id);
}

base::Task<> OnOpenLegalLink(ui::TrovOpenLegalLinkMessage message) {
    const auto root = ZEK::Instance().Root();
    std::string url = message.Url;
    // A URL in the message wins. The list of documents is fetched only if there is none, and
    // LegalDocID is used only then.
    if (url.empty()) {
        const auto documents = co_await Login(root).GetLegalDocuments();
        const auto document =
            std::ranges::find(documents, message.LegalDocID, &LoginManager::LegalDocument::id);
        // An unknown ID is logged and ends the handler without an exception, so no page opens.
        if (document == documents.end()) {
            engine::Log::Error("Failed to find doc for id " + message.LegalDocID);
            co_return;
        }
        // The restricted version is chosen only if the player is age restricted and the document
        // has one. A restricted player gets the general URL if the other is empty.
        const bool isForChildren =
            Login(root).IsAgeRestricted() && !document->url_age_restricted().empty();
        url = isForChildren ? document->url_age_restricted() : document->url();
    }
    // The page is shown inside the app where possible, and otherwise handed to the device.
    if (engine::NativeWebView::IsAvailable()) {
        WebView::Get().StartWebView(url);
    } else {
        engine::Device::Current().OpenUrl(url);
    }
}

base::Task<> OnFetchAccounts(ui::TrovFetchAccountsMessage message) {
    const auto root = ZEK::Instance().Root();
    // Without a login there are no accounts to fetch. The callback isn't called at all then, so a
    // sender must not depend on an answer.
    if (!Login(root).IsLoggedIn()) co_return;
    const auto accounts = co_await Login(root).GetLinkedAccounts();
    if (message.Callback) message.Callback(accounts);
}

base::Task<> OnFetchAccountDeletionStatus(ui::TrovFetchAccountDeletionStatusMessage message) {
    const auto root = ZEK::Instance().Root();
    // As with the linked accounts, the sender gets no answer if nobody is logged in.
    if (!Login(root).IsLoggedIn()) co_return;
    const auto status = co_await Login(root).GetAccountDeletionStatus();
    if (message.Callback) message.Callback(status);
}

}  // namespace

void TrovSettingsHandlers(Operator& registry) {
    registry.On<ui::TrovVolumeMessage>(HandleVolume);
    registry.On<ui::TrovSettingMessage>(OnSettingsMessage,
                                        {.OnComplete =
                                             [](const ui::TrovSettingMessage& message) {
                                                 // For a link, the end of this handler only means
                                                 // that the LinkAccountMessage has been sent. Its own
                                                 // registration reports the real outcome.
                                                 if (!IsLink(message)) TellCallback(true)(message);
                                             },
                                         .OnError = TellCallback(false)});
    // The key keeps the two authenticators apart: a second request for one account counts as a
    // duplicate while the first is known, but a request for the other account doesn't.
    registry.On<LinkAccountMessage>(
        LinkAccount, {.BesideQueue = true,
                      .OnComplete = TellCallback(true),
                      .OnError = TellCallback(false),
                      .RateLimit = RateLimit{RateLimit::Kinds::Dedupe},
                      .RateLimitKey = [](const auto& message) { return message.Authenticator; }});
    registry.On<ui::TrovSupportTicketMessage>(OnSupportTicket);
    registry.On<ui::TrovOpenLegalLinkMessage>(OnOpenLegalLink);
    // Both queries run beside the queue, so a slow reply doesn't hold up other messages.
    registry.On<ui::TrovFetchAccountsMessage>(OnFetchAccounts, {.BesideQueue = true});
    registry.On<ui::TrovFetchAccountDeletionStatusMessage>(OnFetchAccountDeletionStatus,
                                                           {.BesideQueue = true});
}

}  // namespace game
