#pragma once

#include <optional>
#include <string>
#include <vector>

#include "base/DisposableCollection.h"
#include "base/Observable.h"
#include "devtools/launcher/ConnectionOptions.h"
#include "devtools/launcher/TeamOptions.h"
#include "engine/core/Component.h"
#include "engine/device/Preferences.h"
#include "platform/core/CloudBuildInfo.h"

namespace ui {
class ButtonAction;
class StandardButtonData;
}  // namespace ui

namespace devtools {

/// The launcher, in which developers choose a server, an account, what to start and who fights. It
/// is a component in the scene "selector", on the node with the tag "selector", which also has the
/// `UIDocument` that it fills.
class SelectorScreen final : public engine::Component {
public:
    static constexpr const char* Tag = "selector";
    OBJECT_FIELDS(SelectorScreen, Component)

    /// Null outside that scene.
    static SelectorScreen* Instance();

    /// True once the screen is visible and can be used.
    bool IsReady() const { return _isReady; }
    /// Whether a player is logged in. Set it after each login and logout; the launcher then shows
    /// the matching options.
    const base::BehaviorSubject<bool> LoginStatus;

    /// The current choices.
    LauncherPicks Picks() const;

    void OnStart() override;
    void Update() override;
    /// Saves the choices, also if the program is closed from the launcher.
    void OnDisable() override { engine::Preferences::Save(); }

private:
    using Buttons = std::vector<std::shared_ptr<ui::StandardButtonData>>;

    toolkit::Element& Root() const;
    std::shared_ptr<ui::StandardButtonData> AddButton(const char* name, const char* label,
                                                      ui::ButtonAction action, bool isMain = false);
    void BuildTabs();
    void BuildSessionOptions();
    void BuildSettings();
    void BuildButtons();
    void OnLogin();
    void ResetOptionPrefStoreIfVersionChanged();
    void ClearSelectorOptions();
    static base::Task<> OnResetPlayer();
    static base::Task<> OnResetEverything(engine::Ref<SelectorScreen> screen);

    std::string FooterText() const;

    bool _isReady = false, _showsSettings = false;
    LauncherPicks _picks;  // without the teams
    ConnectionOptionsBuilder _connectionOptions{_picks};
    TagTeamOptionsBuilder _leftTeam{"Left"}, _rightTeam{"Right"};
    const base::BehaviorSubject<std::vector<SceneInfo>> _scenes;
    const base::BehaviorSubject<std::vector<std::string>> _tutorials;  // "" stands for no tutorial
    std::optional<platform::CloudBuildInfo> _buildInfo;
    Buttons _connectionButtons;
    std::shared_ptr<ui::StandardButtonData> _playButton;
    base::DisposableCollection _session;  // subscriptions to the data of the logged-in player
    base::DisposableCollection _subscriptions;
};

}  // namespace devtools
