#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "base/Observable.h"
#include "engine/device/PrefStoreValue.h"
#include "screens/prototype/FormControls.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/TextField.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

/// Building blocks of the launcher: rows with a label and one choice each, which is saved in the
/// preferences.
namespace devtools {

/// A preference that saves a choice: its key, and the function that returns an option's value for
/// it.
template <class T>
struct OptionSetting {
    std::string Key;
    std::function<std::string(const T&)> ValueOf;
};

/// A choice from a list of options. Options that differ in their settings must also differ in their
/// texts.
template <class T>
struct OptionRow {
    std::string Label;
    /// The option for which all of these preferences match is the saved one.
    std::vector<OptionSetting<T>> Settings;
    base::Observable<std::vector<T>> Options;
    std::function<std::string(const T&)> Text;
    /// Also called when a new list selects an option by itself. Only the developer's own choices
    /// are saved, so that a choice returns as soon as its option is offered again.
    std::function<void(const T&, bool isUserSelection)> OnSelected;
    /// Text of the option selected until the developer has chosen one. If no option has this text,
    /// the first one is selected.
    std::string Default = {};
};

/// Sets up an instance of the document "LauncherDropDown". Follows the row's options until the
/// instance is removed from its panel.
template <class T>
void CreateDropDownWithLabelFor(toolkit::Element& instance, OptionRow<T> row) {
    ui::WriteText(instance, "label", row.Label);
    auto& dropDown = ui::MustQ<ui::UIDropdown>(instance);
    const auto select = [&dropDown, row](const std::vector<T>& options) {
        const auto isRemembered = [&row](const T& option) {
            return !row.Settings.empty() &&
                   std::ranges::all_of(row.Settings, [&option](const OptionSetting<T>& setting) {
                       return engine::Preferences::GetString(setting.Key) ==
                              setting.ValueOf(option);
                   });
        };
        auto chosen = std::ranges::find_if(options, isRemembered);
        if (chosen == options.end()) chosen = std::ranges::find(options, row.Default, row.Text);
        if (chosen == options.end()) chosen = options.begin();

        std::vector<std::string> texts;
        for (const T& option : options) texts.push_back(row.Text(option));
        dropDown.DrawButtons(texts, static_cast<int>(chosen - options.begin()));
        dropDown.ValueChangeEvent = [row, options](int index) {
            if (index < 0) return;
            for (const OptionSetting<T>& setting : row.Settings) {
                engine::Preferences::SetString(setting.Key, setting.ValueOf(options[index]));
            }
            row.OnSelected(options[index], true);
        };
        if (chosen != options.end()) row.OnSelected(*chosen, false);
    };
    dropDown.AddSubscription(row.Options.Subscribe(select));
}

/// Appends a new instance of one of the launcher's documents to `parent`.
toolkit::Element& AddRow(toolkit::Element& parent, const char* document, const char* name);

/// Appends a new drop-down row to `parent`.
template <class T>
void AddDropDown(toolkit::Element& parent, const char* name, OptionRow<T> row) {
    CreateDropDownWithLabelFor(AddRow(parent, "LauncherDropDown", name), std::move(row));
}

/// Sets up an instance of the document "LauncherTextField". Calls `onChanged` with each new text,
/// but not with the initial one.
toolkit::TextField& CreateTextFieldWithLabel(toolkit::Element& instance, const std::string& label,
                                             int maxLength, const std::string& text,
                                             std::function<void(const std::string&)> onChanged);

/// Sets up an instance of the document "LauncherToggle". Keeps `value` equal to the toggle's state;
/// it must outlive the instance.
toolkit::Toggle& CreateToggleWithLabel(toolkit::Element& instance, const std::string& label,
                                       const engine::BoolPref& setting, bool& value);

}  // namespace devtools
