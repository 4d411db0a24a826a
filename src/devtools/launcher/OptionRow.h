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

/// What the launcher is made of: rows with a name and one choice each, which a setting remembers.
namespace devtools {

/// A setting that remembers what was picked, and what it holds of an option.
template <class T>
struct OptionSetting {
    std::string Key;
    std::function<std::string(const T&)> ValueOf;
};

/// One of a list. No two options with different settings may have the same text.
template <class T>
struct OptionRow {
    std::string Label;
    /// An option is known again where all of these are the same.
    std::vector<OptionSetting<T>> Settings;
    base::Observable<std::vector<T>> Options;
    std::function<std::string(const T&)> Text;
    /// Also told what is chosen by itself when there is a new list. Settings hold only what the
    /// developer picks, so that his choice comes back with its option.
    std::function<void(const T&, bool isUserSelection)> OnSelected;
    /// What is chosen until he has picked something; the first option where it is no text of one.
    std::string Default = {};
};

/// Fills an instance of the document "LauncherDropDown", until it leaves its panel.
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

/// A new instance of one of the launcher's documents, below the others in `parent`.
toolkit::Element& AddRow(toolkit::Element& parent, const char* document, const char* name);

/// The same with a new row.
template <class T>
void AddDropDown(toolkit::Element& parent, const char* name, OptionRow<T> row) {
    CreateDropDownWithLabelFor(AddRow(parent, "LauncherDropDown", name), std::move(row));
}

/// Fills an instance of the document "LauncherTextField". `onChanged` is told each new text, but
/// not the first one.
toolkit::TextField& CreateTextFieldWithLabel(toolkit::Element& instance, const std::string& label,
                                             int maxLength, const std::string& text,
                                             std::function<void(const std::string&)> onChanged);

/// Fills an instance of the document "LauncherToggle". `value` is what it shows.
toolkit::Toggle& CreateToggleWithLabel(toolkit::Element& instance, const std::string& label,
                                       const engine::BoolPref& setting, bool& value);

}  // namespace devtools
