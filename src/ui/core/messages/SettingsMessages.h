/*
 * Carries changes to settings, and requests about support, legal documents and accounts, to their
 * handlers. `TrovSettingMessage` pairs a type with at most one new value, and the constructor that
 * is chosen decides which optional field holds it; `TrovVolumeMessage` builds on it with a fixed
 * type. Some callbacks aren't constructor arguments and must be assigned before the message is
 * sent.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/login/LoginManager.h"
#include "ui/foundation/screens/IUIMessage.h"
#include "zek/services/px/game/v1/px.pb.h"

namespace ui {

struct TrovSettingMessage : IUIMessage {
    enum class SettingsType : int32_t {
        Volume,
        OpenDeviceSettings,
        ToggleHaptics,
        ToggleBatterySaver,
        ToggleLockInvites,
        XJSignIn,
        ToggleMarketingConsent,
        OpenXJAccountSettings,
        DeleteAccount,
        CancelAccountDeletion,
        SoundWasMuted,
        SoundWasUnmuted,
        SelectLanguage,
        FirstPartyLink,
        FirstPartyUnlink,
        PrefStoreValue,
        SignOut,
    };
    explicit TrovSettingMessage(SettingsType type) : Type(type) {}
    // The type of the third argument selects the field: `0.5f` fills `NewFloatValue`, `1` fills
    // `NewIntValue` and `"en"` fills `NewStringValue`. A plain `0.5` is a double and doesn't
    // compile, because it converts equally well to float and to `int32_t`.
    TrovSettingMessage(SettingsType type, std::string key, float value)
        : Type(type), PrefStoreValueKey(std::move(key)), NewFloatValue(value) {}
    TrovSettingMessage(SettingsType type, std::string key, int32_t value)
        : Type(type), PrefStoreValueKey(std::move(key)), NewIntValue(value) {}
    TrovSettingMessage(SettingsType type, std::string key, std::string value)
        : Type(type), PrefStoreValueKey(std::move(key)), NewStringValue(std::move(value)) {}
    SettingsType Type;
    /// The preference in which the value is stored. If there are several values, the first is used.
    std::string PrefStoreValueKey;
    // An empty optional means that no such value was given, which differs from a value of 0. Test
    // with `has_value()` rather than comparing with 0.
    std::optional<float> NewFloatValue;
    std::optional<int32_t> NewIntValue;
    std::optional<std::string> NewStringValue;
    // No constructor sets this, so it stays empty unless the sender assigns it.
    std::function<void(bool)> Callback;  ///< receives whether it succeeded
};

/// Either changes one volume, or mutes or unmutes all sounds.
struct TrovVolumeMessage : TrovSettingMessage {
    explicit TrovVolumeMessage(bool muteAllSound)
        : TrovSettingMessage(SettingsType::Volume), MuteAllSound(muteAllSound) {}
    TrovVolumeMessage(std::string key, float value)
        : TrovSettingMessage(SettingsType::Volume, std::move(key), value) {}
    // Has three states: empty when one volume changes, true to mute and false to unmute. `if
    // (MuteAllSound)` only tests whether a value is present and also passes for a stored false, so
    // read the value separately.
    std::optional<bool> MuteAllSound;
};

struct TrovSupportTicketMessage : IUIMessage {
    using SupportTicketCategory = zek::services::px::game::v1::SupportTicketCategory;
    TrovSupportTicketMessage(std::string email, SupportTicketCategory ticketType,
                             std::string description,
                             std::function<void(const std::string&)> onTicketSubmitted = {})
        : Email(std::move(email)),
          TicketType(ticketType),
          Description(std::move(description)),
          OnTicketSubmitted(std::move(onTicketSubmitted)) {}
    std::string Email;
    SupportTicketCategory TicketType;
    std::string Description;
    std::function<void(const std::string& ticketId)> OnTicketSubmitted;
};

struct TrovOpenLegalLinkMessage : IUIMessage {
    // Compare these with `LegalDocID`, a `std::string`, to compare the text. Comparing two of the
    // pointers with each other would compare addresses.
    static constexpr const char *PrivacyID = "privacy", *TermsID = "terms", *LegalID = "legal";
    explicit TrovOpenLegalLinkMessage(std::string legalDocId, std::string url = {})
        : LegalDocID(std::move(legalDocId)), Url(std::move(url)) {}
    std::string LegalDocID;
    std::string Url;
};

struct TrovFetchAccountsMessage : IUIMessage {
    // Assigned after construction. The list arrives by reference, so copy what is needed after the
    // call.
    std::function<void(const std::vector<platform::LoginManager::LinkedAccountInfo>&)> Callback;
};

struct TrovFetchAccountDeletionStatusMessage : IUIMessage {
    std::function<void(const platform::AccountDeletionStatus&)> Callback;
};

}  // namespace ui
