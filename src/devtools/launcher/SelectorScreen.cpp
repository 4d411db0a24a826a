/*
 * Fills the launcher's document with controls, gathers the choices in `_picks` and the two team
 * builders, and hands them to `LaunchPaths` when a button is pressed. `OnStart` builds the
 * controls and then follows the login status: a login subscribes to scenes and tutorials and tells
 * the teams to load their lists. `Update` derives visibility, texts and enabled buttons from the
 * current state, so a callback that changes a pick needs no refresh of its own.
 */
#include "devtools/launcher/SelectorScreen.h"

#include <algorithm>
#include <cmath>

#include "base/Clock.h"
#include "base/Operators.h"
#include "base/Text.h"
#include "devtools/launcher/LaunchPaths.h"
#include "devtools/launcher/LauncherFetches.h"
#include "devtools/launcher/OptionRow.h"
#include "engine/core/GameServices.h"
#include "engine/core/Node.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/client/ZEK.h"
#include "game/config/GameConfig.h"
#include "game/login/keychain/PrefStoreReset.h"
#include "pursuits/tutorials/TutorialsManager.h"
#include "ui/foundation/UIDocument.h"
#include "ui/modals/ModalUtils.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/menus/SideMenu.h"

namespace devtools {

using engine::Preferences::DeleteKey;
using ui::MustQ, ui::SetVisible, ui::WriteText;

namespace {

constexpr const char *PrefsKeyLastScene = "last_scene", *JumpToTutorialKey = "jump_to_tutorial",
                     *PrefsKeyHideHud = "hide_hud_for_fight";
constexpr const char *NoReplay = "None", *StoredReplay = "AutoReplay";

}  // namespace

// Searches for the node on each call, so there is no cached pointer to reset when the scene
// changes.
SelectorScreen* SelectorScreen::Instance() {
    const auto* const node = engine::World::Current().FindWithTag(Tag);
    return node ? node->GetComponent<SelectorScreen>() : nullptr;
}

toolkit::Element& SelectorScreen::Root() const {
    return *SceneNode().GetComponent<ui::UIDocument>()->Root();
}

// `_picks` lacks the teams, so they are read from their builders at the time of the call. The
// result is a copy that later changes in the launcher don't affect.
LauncherPicks SelectorScreen::Picks() const {
    LauncherPicks picks = _picks;
    picks.LeftTeam = _leftTeam.Team();
    picks.RightTeam = _rightTeam.Team();
    return picks;
}

// The order matters. `Update` uses the play button and the connection buttons without a null
// check, so they must be built before it runs. The version check comes before the login
// subscription, so that lists loaded for a player who is already logged in are not matched against
// outdated choices.
void SelectorScreen::OnStart() {
    BuildTabs();
    _connectionOptions.Build(MustQ(Root(), "ConnectionOptions"));
    BuildSessionOptions();
    BuildSettings();
    BuildButtons();
    ResetOptionPrefStoreIfVersionChanged();
    _subscriptions.Add(base::ToObservable(platform::CloudBuildInfo::ParseFromResources())
                           .Subscribe([this](const auto& info) { _buildInfo = info; }));
    _subscriptions.Add(LoginStatus.Subscribe([this](bool isLoggedIn) {
        // Ends the subscriptions of the previous login first. Otherwise a second login would leave
        // two sets of them feeding the same lists.
        _session.Clear();
        if (isLoggedIn) OnLogin();
    }));
    // Brings texts and visibility up to date before the screen reports that it is ready.
    Update();
    _isReady = true;
}

void SelectorScreen::BuildTabs() {
    auto& tabs = MustQ<ui::SideMenu>(Root());
    tabs.SetData({{.Icon = "icon-play", .Label = "Game", .Name = "GameOptionsNavBtn"},
                  {.Icon = "icon-settings", .Label = "Settings", .Name = "SettingsNavBtn"}});
    // The index follows the order of the entries above: 0 is the game tab and 1 the settings tab.
    // `Update` then shows the matching panel.
    tabs.MenuSelectionCallback = [this](int index) { _showsSettings = index == 1; };
    tabs.SetInitialHighlightIndex(0);
}

void SelectorScreen::BuildSessionOptions() {
    // The callback ignores who made the selection, because `_picks` must also follow the options
    // that a row selects by itself when its list arrives.
    CreateDropDownWithLabelFor<SceneInfo>(
        MustQ(Root(), "Scene"), {"Scene",
                                 {{PrefsKeyLastScene, &SceneInfo::SceneName}},
                                 _scenes,
                                 &SceneInfo::SceneName,
                                 [this](const SceneInfo& scene, bool) { _picks.Scene = scene; }});
    _leftTeam.Build(MustQ(Root(), "LeftCharacters"));
    _rightTeam.Build(MustQ(Root(), "RightCharacters"));
    const auto itself = [](const std::string& text) { return text; };
    // Without settings nothing is remembered, and without a default the first option counts. The
    // row therefore starts with "None" and `ShowsReplay` with false.
    CreateDropDownWithLabelFor<std::string>(
        MustQ(Root(), "Replay"),
        {"Replay",
         {},
         base::Constant<std::vector<std::string>>({NoReplay, StoredReplay}),
         itself,
         [this](const std::string& replay, bool) { _picks.ShowsReplay = replay != NoReplay; }});
    // The empty ID goes into the pick and the preference unchanged; only the displayed text turns
    // it into "None".
    CreateDropDownWithLabelFor<std::string>(
        MustQ(Root(), "Tutorial"),
        {"Tutorial",
         {{JumpToTutorialKey, itself}},
         _tutorials,
         [](const std::string& id) { return id.empty() ? "None" : id; },
         [this](const std::string& id, bool) { _picks.JumpToTutorial = id; }});
    CreateToggleWithLabel(MustQ(Root(), "HideHUD"), "Hide HUD",
                          engine::BoolPref(PrefsKeyHideHud, false), _picks.HideHUD);
}

void SelectorScreen::OnLogin() {
    _session.Add(LauncherFetches::Scenes().Subscribe(
        [this](const std::vector<SceneInfo>& scenes) { _scenes.OnNext(scenes); }));
    _leftTeam.OnLogin();
    _rightTeam.OnLogin();
    const auto& tutorials = game::ManagerOf<pursuits::TutorialsManager>();
    // `StartWith` runs the handler once right away, which covers assets that are already there.
    // Each change then rebuilds the whole list with the empty ID in front: two assets give three
    // options. `tutorials` is captured by reference, so the manager must live as long as this
    // subscription.
    _session.Add(tutorials.Changed().StartWith({}).Subscribe([this, &tutorials] {
        std::vector<std::string> ids = {""};
        for (const auto& [id, asset] : tutorials.TutorialsAssets()) ids.push_back(id.FullAssetID);
        _tutorials.SetValue(ids);
    }));
}

std::shared_ptr<ui::StandardButtonData> SelectorScreen::AddButton(const char* name,
                                                                  const char* label,
                                                                  ui::ButtonAction action,
                                                                  bool isMain) {
    using enum ui::StandardButtonStyle;
    using enum ui::StandardButtonSize;
    // The settings buttons drop the returned data. It is kept for the buttons that `Update` has to
    // enable and disable.
    return MustQ<ui::StandardButton>(MustQ(Root(), name))
        .SetUp(isMain ? Primary : Tertiary, label, std::move(action), isMain ? Large : Small);
}

void SelectorScreen::BuildButtons() {
    // Launch and login get a copy of the picks made at the press. Quick play gets a function
    // instead, so it can read the picks later; that function finds the screen through `Instance`
    // and therefore needs the launcher's scene whenever it is called.
    _connectionButtons = {
        AddButton("LaunchBtn", "Start Launch Flow",
                  [this] { return LaunchPaths::Launch(Picks()); }),
        AddButton("QuickPlayBtn", "Quick Play",
                  [] { return LaunchPaths::QuickPlay([] { return Instance()->Picks(); }); }),
        AddButton(
            "LoginBtn", "Login", [this] { return LaunchPaths::Login(Picks()); }, true)};
    _playButton = AddButton(
        "PlayButton", "Play", [this] { return LaunchPaths::Play(Picks()); }, true);
    AddButton("TryAgainBtn", "Try again", [this] { _connectionOptions.FetchNamespaces(); });
}

void SelectorScreen::BuildSettings() {
    const engine::Device& device = engine::Device::Current();
    WriteText(Root(), "DeviceModel", device.Model);
    WriteText(Root(), "GraphicsDevice", base::ToLower(device.GraphicsName));

    // Saves at once, so the reset doesn't depend on `OnDisable` running later.
    AddButton("clearSelectorOptionsBtn", "Reset Launcher Options", [this] {
        ClearSelectorOptions();
        engine::Preferences::Save();
        ui::ModalUtils::Inform("Build Launcher Options Reset",
                               "Build Launcher options have been reset to their default values.");
    });
    AddButton("resetPlayerIDBtn", "Reset Player", OnResetPlayer);
    AddButton("clearPrefStoreBtn", "Reset Everything", [this] { return OnResetEverything(this); });
}

base::Task<> SelectorScreen::OnResetPlayer() {
    // The message comes after the wait, so it appears only if the reset didn't throw.
    co_await game::PrefStoreReset::ResetPlayer();
    ui::ModalUtils::Inform(
        "Player Account Reset",
        "Player account has been reset (local data such as avatar choice will remain)");
}

// Static and with a reference that can be tested, because the screen may disappear while the reset
// is awaited. In that case the rest is skipped, including the message.
base::Task<> SelectorScreen::OnResetEverything(engine::Ref<SelectorScreen> screen) {
    co_await game::PrefStoreReset::ResetEverything();
    if (!screen) co_return;
    screen->ClearSelectorOptions();
    // `ClearSelectorOptions` leaves the tutorial alone, so the callers that want it gone delete
    // its key themselves.
    DeleteKey(JumpToTutorialKey);
    ui::ModalUtils::Inform("PrefStore Cleared", "All local data has been cleared from device");
}

void SelectorScreen::ClearSelectorOptions() {
    _connectionOptions.ClearPrefStore();
    DeleteKey(PrefsKeyLastScene);
    // Sending the same list again makes the row select anew. The key must be deleted before that,
    // so that the row falls back to the first scene instead of finding the old one.
    _scenes.OnNext(_scenes.Value());
    _leftTeam.ClearPrefStore();
    _rightTeam.ClearPrefStore();
}

void SelectorScreen::ResetOptionPrefStoreIfVersionChanged() {
    static bool isValidated = false;  // check only once per run
    const game::GameConfig& config = engine::ServiceLocator::Provider()->GetConfig();
    // `exchange` stands first so that the flag is set even if the version is unchanged. Later
    // starts of the screen in the same run then return here as well.
    if (std::exchange(isValidated, true) || !config.IsNewVersionSinceLastSession()) return;
    engine::Log::Error(
        "Resetting selector screen options (PrefStore) due to game version change "
        "from (" +
        config.LastSessionVersion + ") to (" + config.Version + ").");
    ClearSelectorOptions();
    DeleteKey(JumpToTutorialKey);
    engine::Preferences::Save();
}

std::string SelectorScreen::FooterText() const {
    // The build info may arrive later than the first frames. Until then a default object supplies
    // the texts, and the build number stays blank instead of showing the default object's number.
    const auto info = _buildInfo.value_or(platform::CloudBuildInfo());
    const engine::Device& device = engine::Device::Current();
    return base::Join(
        std::vector<std::string>{
            "Bundle: " + device.AppId,
            "Build Number: " + (_buildInfo ? std::to_string(info.BuildNumber) : ""),
            "Branch: " + info.Branch, "Commit: " + info.ShortCommitSHA(),
            "Norvu Version: " + info.NorvuVersion, "Version: " + device.AppVersion, "",
            "Server: " + _picks.Server.Name, "Namespace: " + _picks.Namespace,
            "Language: " + _connectionOptions.LanguageName(),
            "© " + std::to_string(static_cast<int>(base::Clock::Now().Date().year())) +
                " Marbolen"},
        "\n");
}

void SelectorScreen::Update() {
    toolkit::Element& root = Root();
    const bool isLoggedIn = LoginStatus.Value(), isLoading = _connectionOptions.IsLoading();
    const bool needsTeams = _picks.Scene.NeedsTeams();
    SetVisible(root.Q("Loading"), isLoading);
    if (isLoading) {
        // The fraction of the time gives the angle: at 12.25 the remainder is 0.25, which turns
        // the icon by 90 degrees. The angle thus stays below 360 however long the loading takes.
        const float turn = std::fmod(engine::Time().time, 1.f);
        MustQ(root, "LoadingIcon").SetTransformRotation({0, 0, 360 * turn});
    }
    WriteText(root, "FooterLabel", FooterText());
    SetVisible(root.Q("GameOptionsPanel"), !_showsSettings);
    SetVisible(root.Q("SettingsPanel"), _showsSettings);
    SetVisible(root.Q("ConnectionOptions"), !isLoggedIn);
    SetVisible(root.Q("ConnectionButtons"), !isLoggedIn && !_showsSettings);
    SetVisible(root.Q("SessionOptions"), isLoggedIn);
    SetVisible(root.Q("PlayButtonBuilder"), isLoggedIn);
    SetVisible(root.Q("Teams"), needsTeams);
    SetVisible(root.Q("HideHUD"), needsTeams);

    const std::string& error = _connectionOptions.Error();
    // Exactly one of the two containers is visible, so an error takes the place of the normal
    // screen until it is cleared.
    SetVisible(root.Q("ErrorContainer"), !error.empty());
    SetVisible(root.Q("ScreenContainer"), error.empty());
    WriteText(root, "ErrorLabel", error);

    // Only one of them may run at a time.
    const bool isStarting =
        _playButton->IsResting() ||
        std::ranges::any_of(_connectionButtons, &ui::StandardButtonData::IsResting);
    // Loading blocks only the connection buttons. Play depends on a chosen scene instead and, if
    // that scene needs teams, on a valid main character on both sides.
    for (const auto& button : _connectionButtons) button->SetIsEnabled(!isStarting && !isLoading);
    const bool canFight = _leftTeam.IsMainCharacterValid() && _rightTeam.IsMainCharacterValid();
    _playButton->SetIsEnabled(!isStarting && !_picks.Scene.SceneName.empty() &&
                              (!needsTeams || canFight));
    // The left team's problem hides the right team's until it is solved. For scenes without teams
    // the text is emptied, so that no old message remains.
    const std::string left = _leftTeam.Problem();
    WriteText(root, "Problem", !needsTeams ? "" : !left.empty() ? left : _rightTeam.Problem());
}

}  // namespace devtools
