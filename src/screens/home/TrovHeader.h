#pragma once

#include "screens/home/SettingsBackNav.h"
#include "ui/core/utils/TrovHeaderData.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/tween/Animation.h"

namespace ui {

class DownloadProgressBarUpdaterAny;
struct PlayerData;

/// The bar above every screen. On the home screen it shows the player, the player's currencies and
/// the menu button; elsewhere a back button, a home button and the screen's title. It exists as
/// long as the interface, so each scene sets the callbacks of its buttons.
///
/// Its document contains a `SettingsBackNav`, an `Avatar`, a `ResourceBar`, a `NotificationBadge`,
/// and further elements that are found by name.
class TrovHeader : public Header {
public:
    using Callback = std::function<void()>;
    enum class BackgroundState { Hidden, Hub, Clean };

    TrovHeader();
    ~TrovHeader() override;

    /// Starts to follow the player's data and notifications. Call it again for a new platform
    /// client.
    void Init();
    void SetState(const HeaderDataPtr& data) override;
    void SetHeaderBackgroundState(BackgroundState state);
    void SetResourceBarState(ui::ResourceBarState state);

    // Used unless the screen sets its own callback.
    void SetDefaultBackCallback(Callback callback) { _defaultBack = std::move(callback); }
    void SetDefaultHomeCallback(Callback callback) { _defaultHome = std::move(callback); }
    void SetDefaultHamburgerCallback(Callback callback) { _defaultHamburger = std::move(callback); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    void ShowPlayer(const PlayerData& player);
    void RefreshBadge();
    void ShowFull(engine::Sequence& sequence);
    void ShowBack(engine::Sequence& sequence, bool changed, bool isNewTitle);
    void ShowTitle(engine::Sequence& sequence, float textAt, float at);
    void SetNav(SettingsBackNavState state);
    void SetNavCallback(Callback callback);

    void PressBack();
    void PressHome();
    void PressHamburger();
    void PressPortrait();

    BackgroundState _backgroundState = BackgroundState::Hidden;
    Callback _defaultBack, _defaultHome, _defaultHamburger;
    bool _didInit = false;
    Animation _animState{*this};
    std::unique_ptr<DownloadProgressBarUpdaterAny> _downloads;
    base::Subscription _player, _dots;
};
ENUM_NAMES(TrovHeader::BackgroundState, Hidden, Hub, Clean)

}  // namespace ui
