#pragma once

#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/inputs/VolumeControls.h"

namespace ui {

class TrovTextFieldData;
enum class ContextButtonStyle : int32_t;

/// The settings of the game and the account. The screen doesn't store any settings: it sends each
/// change to the game as a message, and shows the result.
class SettingsScreen final : public Screen<ScreenData> {
public:
    enum class Tab : int32_t { OPTIONS, ACCOUNT, SOCIALS };

    void SetSelectTab(Tab tab);

protected:
    void Bind() override;
    void OnAttach() override;
    void Dispose() override;

private:
    using SettingsType = TrovSettingMessage::SettingsType;

    void BindOptions();
    void BindPromoCode();
    void BindAccount();
    void BindSocials();
    void BindLinks();

    /// `callback` is told whether the request succeeded.
    static void Send(SettingsType type, std::function<void(bool)> callback = {});
    void SetText(const char* label, const std::string& text);
    /// Shows or hides a block within its tab.
    void SetShown(const char* block, bool isShown);
    void SetMenuButton(const char* instance, ContextButtonStyle style, const std::string& label,
                       std::function<void()> click);

    void FetchAccounts();
    void SetLinkedXJAccount(const std::string& name);
    void SetLinkedDiscordAccount(const std::string& name);
    void FetchDeletionStatus();
    void UpdateAccountDeletionUI(const platform::AccountDeletionStatus& status);
    void RefreshLockInviteStatus();
    void RefreshMarketingConsent();
    void OnSubmitATicketPressed();

    std::optional<VolumeControls> _volumes;
    std::string _linkedXJAccount;  // name of the linked publisher account; empty for none
    std::optional<CountdownLabelController> _deletionCountdown;
    std::shared_ptr<TrovTextFieldData> _promoCode;
};

}  // namespace ui
