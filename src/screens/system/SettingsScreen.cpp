/*
 * Sets up the settings screen: Bind fills in the fixed labels, then each block of controls, and
 * builds the tab menu last. Controls mostly don't change anything themselves; a click sends a
 * message through GameUIManager, and an optional callback reports how it went. Blocks and tabs are
 * hidden by adding style classes, so their widgets stay in the layout and can still be updated.
 * Subscriptions are kept in Subs, while the volume controls and the promo code text are members.
 */
#include "screens/system/SettingsScreen.h"

#include "engine/device/Device.h"
#include "platform/services/PxManager.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "screens/system/NotificationSettingsModal.h"
#include "toolkit/controls/Button.h"
#include "ui/core/messages/EconomyMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/InfoButton.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/inputs/TrovTextField.h"
#include "ui/widgets/inputs/VolumeSlider.h"
#include "ui/widgets/menus/ContextMenu.h"
#include "ui/widgets/menus/TabMenu.h"

namespace ui {

using namespace SettingsStrings;

namespace {

// There are two classes so that changing tabs can't reveal a block that SetShown has hidden: one
// goes on the content of a whole tab, the other on a block inside it.
constexpr const char *HiddenTab = "settings__hidden-tab",
                     *HiddenElement = "settings__hidden-element";

// The order must match the Tab enum, whose values serve as indices: Tab::ACCOUNT is 1 and so
// selects "settings__account-content".
constexpr const char* TabContents[] = {"settings__options-content", "settings__account-content",
                                       "settings__socials-content"};

// Holds pointers, so the texts are read when Bind runs and not when this table is initialised.
constexpr std::pair<const char*, const Text*> Labels[] = {
    {"settings__music-label", &MusicLabelText},
    {"settings__sound-effects-label", &SfxLabelText},
    {"settings__language-label", &LanguageLabelText},
    {"settings__notifications-label", &NotificationsLabelText},
    {"settings__support-label", &SupportLabelText},
    {"settings__promocode-label", &PromoCodeLabelText},
    {"settings__warning-header", &SeizureAlertHeaderText},
    {"settings__photosensitivity-warning", &SeizureAlertText},
    {"settings__terms-label", &LegalTermsText},
    {"settings__privacy-label", &PrivacyPolicyText},
    {"settings__legal-label", &LegalNoticesText},
};

// Without a manager, nothing counts as entitled.
bool IsEntitled(const char* entitlement) {
    const auto* const manager = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    return manager && manager->IsEntitlementActive(entitlement);
}

}  // namespace

void SettingsScreen::Send(SettingsType type, std::function<void(bool)> callback) {
    TrovSettingMessage message(type);
    message.Callback = std::move(callback);
    GameUIManager::SendUIMessage(std::move(message));
}

void SettingsScreen::SetText(const char* label, const std::string& text) {
    MustQ<toolkit::Label>(*this, label).SetText(text);
}

void SettingsScreen::SetShown(const char* block, bool isShown) {
    MustQ(*this, block).EnableClass(HiddenElement, !isShown);
}

// Can be called again for the same button to replace its label and action, as
// UpdateAccountDeletionUI does when the deletion status changes.
void SettingsScreen::SetMenuButton(const char* instance, ContextButtonStyle style,
                                   const std::string& label, std::function<void()> click) {
    auto& button = MustQFromInstance<ContextMenuButtonItem>(*this, instance);
    button.SetData(style, label, std::move(click), instance);
}

void SettingsScreen::Bind() {
    for (const auto& [label, text] : Labels) SetText(label, *text);
    BindOptions();
    BindPromoCode();
    BindAccount();
    // Must come before the tabs are built: it may remove the socials content, and then the check
    // further down finds nothing and adds no tab for it.
    BindSocials();
    BindLinks();

    std::vector<TabMenuItemData> tabs;
    const auto add = [&](const Text& label, Tab tab) {
        tabs.push_back({.Label = label, .Callback = [this, tab] { SetSelectTab(tab); }});
    };
    add(TabOptionText, Tab::OPTIONS);
    add(TabAccountText, Tab::ACCOUNT);
    if (Q(TabContents[static_cast<int>(Tab::SOCIALS)])) add(TabSocialText, Tab::SOCIALS);
    auto& menu = MustQFromInstance<TabMenu>(*this, "settings__tab-menu");
    menu.SetData(tabs);
    // Index 0 is the options tab because that was added first. It has to agree with the tab
    // selected on the next line, or the highlight and the content would differ.
    menu.SetInitialHighlightIndex(0);
    SetSelectTab(Tab::OPTIONS);
}

void SettingsScreen::SetSelectTab(Tab tab) {
    for (const char* const content : TabContents) {
        // The socials content may be missing, so each element is checked. The names are compared
        // by address, which works because both sides come from the same array.
        if (auto* const element = Q(content)) {
            element->EnableClass(HiddenTab, content != TabContents[static_cast<int>(tab)]);
        }
    }
}

void SettingsScreen::BindOptions() {
    // The controls work on widgets of this screen, so Dispose releases them before the base class
    // is disposed.
    _volumes.emplace(MustQFromInstance<VolumeSlider>(*this, "settings__music-slider"),
                     MustQFromInstance<VolumeSlider>(*this, "settings__sound-effects-slider"),
                     MustQFromInstance<Checkbox>(*this, "settings__mute-checkbox"));
    // The checkbox starts with the stored preference. A click sends only the type of the setting,
    // without the new value, so the receiver has to do the toggling. The type is captured by
    // value, since the handler runs long after this method has returned.
    const auto addSwitch = [this](const char* instance, const Text& label, std::string_view key,
                                  SettingsType type) {
        MustQFromInstance<Checkbox>(*this, instance)
            .SetData(SettingsPrefStoreKeys::GetIsIntTrue(key), label, {}, [type] { Send(type); });
    };
    addSwitch("settings__haptics-checkbox", HapticsText, SettingsPrefStoreKeys::HAPTICS_ON_INT,
              SettingsType::ToggleHaptics);
    addSwitch("settings__battery-saver-checkbox", BatterySaverText,
              SettingsPrefStoreKeys::BATTERY_SAVER_ON_INT, SettingsType::ToggleBatterySaver);
    MustQFromInstance<InfoButton>(*this, "settings__battery-saver-info-icon")
        .SetTooltipData("battery_saver", "", BatterySaverTooltipText, UIPosition::Left);

    SetMenuButton("settings__language-button", ContextButtonStyle::TERTIARY, SelectLanguage,
                  [] { Send(SettingsType::SelectLanguage); });
    SetMenuButton("settings__notifications-button", ContextButtonStyle::TERTIARY,
                  DeviceSettingsLabelText, [] { Send(SettingsType::OpenDeviceSettings); });
    // The button is shown only on devices that provide OpenSettings.
    SetVisible(Q("settings__notifications-button"),
               static_cast<bool>(engine::Device::Current().OpenSettings));
    SetMenuButton("settings__notification-categories-button", ContextButtonStyle::TERTIARY,
                  NotificationCategoriesLabelText, [] {
                      if (auto* const screens = ScreenManager::Instance()) {
                          screens->ShowOverlay<NotificationSettingsModal>(
                              std::make_shared<ModalBaseScreenData>());
                      }
                  });
    SetMenuButton("settings__support-button", ContextButtonStyle::SECONDARY,
                  SupportTicketCreateText, [this] { OnSubmitATicketPressed(); });
}

void SettingsScreen::BindPromoCode() {
    _promoCode = std::make_shared<TrovTextFieldData>();
    auto& section = MustQ(*this, "promo-code-section");
    SetVisible(&section, IsEntitled("feature_couponcode"));
    MustQ<TrovTextField>(section).SetDataSource(_promoCode);
    // The text data is shared by the field, this button and the callback of the message, each with
    // its own reference, so an answer that comes after the screen has gone still has a valid
    // object to clear. Clearing the text also disables the button, through the subscription below.
    SetMenuButton("settings__promocode-button", ContextButtonStyle::TERTIARY, PromoCodeText,
                  [code = _promoCode] {
                      GameUIManager::SendUIMessage(
                          TrovPromoCodeMessage(code->Text(), [code] { code->SetText(""); }));
                  });
    auto& redeem = MustQFromInstance<ContextMenuButtonItem>(section, "settings__promocode-button");
    Subs.Add(_promoCode->TextAsObservable().Subscribe(
        [&redeem](const std::string& code) { redeem.SetIsEnabled(!code.empty()); }));
}

void SettingsScreen::BindLinks() {
    const auto follow = [this](const char* link, std::function<void()> click) {
        Subs.Add(MustQ<toolkit::Button>(*this, link).OnClicked(WithClickSound(std::move(click))));
    };
    const std::pair<const char*, const char*> documents[] = {
        {"settings__terms-of-service", TrovOpenLegalLinkMessage::TermsID},
        {"settings__privacy-policy", TrovOpenLegalLinkMessage::PrivacyID},
        {"settings__legal", TrovOpenLegalLinkMessage::LegalID}};
    // The handler copies the id, because this array is gone by the time of a click.
    for (const auto& [link, id] : documents) {
        follow(link, [id] { GameUIManager::SendUIMessage(TrovOpenLegalLinkMessage(id)); });
    }
    const auto format = [](const char* format, const Text& label, const std::string& value) {
        return base::CompositeFormat(format, std::string(label), value);
    };
    SetText("settings__version-label", format(VersionFormat, VersionText,
                                              GameUIManager::Instance().Store.State()->AppVersion));
    const auto* const support = GameUIManager::ManagerOfType<platform::PxManager>();
    // Without a manager the id is empty, which hides the whole block. Otherwise a click on the
    // block copies the bare id, without its label, to the clipboard.
    const std::string id = support ? support->CustomerServiceID() : "";
    SetText("settings__cs-id-label", format(CustomerServiceIDFormat, CustomerServiceIDText, id));
    SetVisible(Q("settings__cs-id"), !id.empty());
    follow("settings__cs-id", [id] { engine::Device::Current().SetClipboard(id); });
}

}  // namespace ui
