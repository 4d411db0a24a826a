/*
 * Lets the player pick one of the available languages and reports the choice. OnInit creates a
 * button with a controller for each code and preselects the match for the device's language. A
 * click leads to Select, which updates all buttons and the title, and Confirm completes the task
 * in the data, closes the screen and then calls the callback.
 */
#include "screens/boot/LanguageSelectScreen.h"

#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "screens/boot/SystemLanguageConverter.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/ListViewController.h"

namespace ui {

LanguageOptionButtonController::LanguageOptionButtonController(
    toolkit::Element& root, std::string languageCode,
    std::function<void(const std::string&)> clicked)
    : LanguageCode(std::move(languageCode)),
      _button(root.Q<toolkit::Button>()),
      _face(root.Q<AsyncImage>("button-image")) {
    if (_face) _face->SetImageKey("option-" + LanguageCode);
    if (_button)
        _click =
            _button->OnClicked(WithClickSound([clicked, code = LanguageCode] { clicked(code); }));
}

void LanguageOptionButtonController::SetSelected(bool selected) {
    if (!_button) return;
    _button->EnableClass("selected", selected);
    if (_face) {
        _face->InlineStyle().SetBackgroundTint(selected ? toolkit::Color::Black
                                                        : toolkit::Color::White);
    }
}

void LanguageSelectScreen::OnInit() {
    auto* const container = Q("options-container");
    if (!container) {
        return engine::Log::Warning(":: LanguageSlectScreen - _optionsContainer is null");
    }
    _options.clear();
    const auto& codes = Data()->AvailableLanguagesCodes;
    ListViewController<toolkit::Element, std::string>(
        *container, "LanguageOptionButton",
        [this](toolkit::Element& option, const std::string& code) {
            _options.emplace_back(option, code, [this](const std::string& c) { Select(c); });
        })
        .SetItems(codes);
    // Without options the selected code isn't set here, and Confirm does nothing while it is
    // empty.
    if (_options.empty()) return;
    constexpr const char* english = "en-US";
    Select(SystemLanguageConverter::MatchSystemLanguageToIsoCode(engine::Device::Current().Language,
                                                                 codes, english));
    // Must follow Select, which has just set the title of the preselected language. If "de-DE" was
    // matched, its button is marked while the title is in English; a click on an option then shows
    // the title of that language.
    ShowTitle(english);  // in English until the player chooses
}

void LanguageSelectScreen::Bind() {
    if (auto* const confirm = Q<toolkit::Button>("confirm-button")) {
        AddSubscription(confirm->OnClicked(WithClickSound([this] { Confirm(); })));
    }
}

void LanguageSelectScreen::Select(const std::string& code) {
    _selectedLanguageCode = code;
    for (auto& option : _options) option.SetSelected(option.LanguageCode == code);
    ShowTitle(code);
}

void LanguageSelectScreen::ShowTitle(const std::string& code) {
    if (auto* const title = Q<AsyncImage>("title")) title->SetImageKey("language-title-" + code);
}

void LanguageSelectScreen::Confirm() {
    const auto data = Data();
    // TrySetResult fails if the task is already complete, so a second press neither closes the
    // screen again nor repeats the callback.
    if (_selectedLanguageCode.empty() ||
        !data->SelectLanguageCompletion.TrySetResult(_selectedLanguageCode)) {
        return;
    }
    OnClose();
    if (data->OnLanguageSelected) data->OnLanguageSelected();
}

}  // namespace ui
