/*
 * Connects the switches for fights to the places where their values live. Most toggles and the
 * drop-downs write to preferences, the slider writes to a variable, and the two toggles for the UI
 * in the world dispatch actions to the game's store. The fight panel nests the other two panels,
 * which can also be added to a menu by themselves. The callbacks outlive the functions that create
 * them, so what they refer to has static lifetime, is copied or is looked up when they run.
 */
#include "devtools/debugmenu/FightDebugMenu.h"

#include "devtools/debuglayer/FighterLabels.h"
#include "devtools/debuglayer/Watermark.h"
#include "devtools/framedata/FrameDataSettings.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/foundation/tween/InWorld.h"

namespace devtools {

DebugPanel& AddFightMenu(IDebugMenuPanel& parent) {
    // Static, because the toggle's callback uses it after this function has returned.
    static const engine::BoolPref isInstantWinOffered("debug_enable_instant_win_btn", false);
    DebugPanel& panel = parent.AddPanel("Fight");
    panel.AddToggle("Knock Out (from the next fight on)", isInstantWinOffered,
                    [](bool value) { isInstantWinOffered.SetValue(value); });
    panel.AddButton("Watermark", &ToggleWatermark);
    // Passing this panel as the parent places the next two panels inside it.
    AddTrainingMenu(panel);
    AddEntityInWorldMenu(panel);
    return panel;
}

namespace {

/// Adds a drop-down with the values of an enum. The preference saves the name of the selected
/// value.
template <class T>
void AddChoice(DebugPanel& panel, const char* label, const engine::StringPref& preference) {
    std::vector<std::string> names;
    for (const auto& value : EnumNamesOf(T())) names.emplace_back(value.Name);
    // The callback refers to the caller's preference, which must outlive the panel. The preference
    // is also the last argument, so the saved name is the initial selection.
    panel.AddDropDown(
        label, std::move(names), [&](const std::string& name) { preference.SetValue(name); },
        preference);
}

}  // namespace

DebugPanel& AddTrainingMenu(IDebugMenuPanel& parent) {
    DebugPanel& panel = parent.AddPanel("Overlays in training fights");
    // Holds pointers, so that one loop can read and write preferences that are defined elsewhere.
    constexpr std::pair<const char*, const engine::BoolPref*> switches[] = {
        {"Frame meter", &FrameDataDebugSettings::FrameMeter},
        {"Frame data", &FrameDataDebugSettings::Panel},
        {"Tint fighters", &FrameDataDebugSettings::CharacterTint},
        {"Hit boxes", &FrameDataDebugSettings::Hitboxes},
        {"Fingers", &InputDebugSettings::TouchMarkers},
        {"Touch regions", &InputDebugSettings::Regions}};
    for (const auto& [label, preference] : switches) {
        // The lambda copies the pointer and thus doesn't depend on the local array. The preference
        // itself gives the toggle its initial state.
        panel.AddToggle(label, *preference,
                        [preference](bool isOn) { preference->SetValue(isOn); });
    }
    AddChoice<DrawMethod>(panel, "Joints", JointsGizmoSettings::Method);
    // Both styles offer the same values but save them separately, so selected joints can look
    // different from the others.
    AddChoice<DrawStyle>(panel, "Joint style", JointsGizmoSettings::DefaultStyle);
    AddChoice<DrawStyle>(panel, "… when selected", JointsGizmoSettings::SelectedStyle);
    return panel;
}

DebugPanel& AddEntityInWorldMenu(IDebugMenuPanel& parent) {
    // Looks up the manager when a control is used, so the callbacks hold no reference to a store.
    // It is generic because the actions have different types.
    const auto dispatch = [](const auto& action) {
        ui::GameUIManager::Instance().Store.Dispatch(action);
    };
    DebugPanel& panel = parent.AddPanel("EntityInWorld");
    // Starts from the current size and changes it directly. No preference is written, so the
    // choice isn't saved here.
    panel.AddSlider("UIPixelsToWorldSize", 0.1f, 10, ui::InWorld::UIPixelsToWorldSize,
                    [](float size) { ui::InWorld::UIPixelsToWorldSize = size; });
    panel.AddToggle("Set InWorldUIVisibility", false,
                    [=](bool value) { dispatch(ui::SetInWorldUIVisibility(value)); });
    panel.AddToggle("InWorldDebugView", false,
                    [=](bool value) { dispatch(ui::SetInWorldDebugView(value)); });
    return panel;
}

}  // namespace devtools
