/*
 * Offers the ways to log in and shows the app's version. Each button passes the name of its
 * authenticator to `OnLoginSelected`, which reports it to the owner and then closes the screen.
 * The version label follows the store through a subscription.
 */
#include "screens/boot/StartScreen.h"

#include "engine/services/NativeWebView.h"
#include "toolkit/controls/Label.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/store/RootSelectors.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

void StartScreen::OnInit() {
    if (auto* const play = TryQFromInstance<StandardButton>(*this, "play-button")) {
        play->SetUp(
            StandardButtonStyle::Primary, Text{"ID_COMMON_BOOT_BASE_PLAY"},
            [this] { OnLoginSelected("guest"); }, StandardButtonSize::Large);
    }
    // Signing in to the publisher account requires a web view.
    const bool canLogIn = GameUIManager::Instance().Store.State()->AgeGatePassed &&
                          engine::NativeWebView::IsAvailable();
    // `canLogIn` is worked out once, so the button doesn't appear if the age gate is passed while
    // the screen is open.
    if (auto* const login = TryQFromInstance<StandardButton>(*this, "xj-login-button")) {
        login
            ->SetUp(
                StandardButtonStyle::Secondary,
                std::string(Text{"ID_LOGIN_BOOT_BASE_SIGN_UP"}) + " / " +
                    std::string(Text{"ID_LOGIN_BOOT_BASE_LOG_IN"}),
                [this] { OnLoginSelected("mx"); }, StandardButtonSize::Medium)
            ->SetIsVisible(canLogIn);
    }
    ui::Hide(Q("platform-login-button"));  // there is no platform account
}

void StartScreen::Bind() {
    auto* const version = Q<toolkit::Label>("version-label");
    if (!version) return;
    // The handler holds a bare pointer to the label, so the subscription must not outlive the
    // screen's document.
    AddSubscription(GameUIManager::Instance()
                        .Store.Select(RootSelectors::SelectAppVersion)
                        .Subscribe([version](const std::string& number) {
                            version->SetText(StringUtils::Format(BootStrings::Version, number));
                        }));
}

void StartScreen::OnLoginSelected(const std::string& authenticator) {
    // The copy stays valid even if the callback replaces the screen's data. Without a callback the
    // screen still closes.
    if (const auto callback = Data()->ButtonCallback) callback(authenticator);
    OnClose();
}

}  // namespace ui
