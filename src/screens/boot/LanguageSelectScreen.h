#pragma once

#include "base/Task.h"
#include "ui/core/utils/StagedScreen.h"

namespace toolkit {
class Button;
}

namespace ui {

class AsyncImage;

struct LanguageSelectScreenData : ScreenData {
    explicit LanguageSelectScreenData(std::vector<std::string> availableLanguagesCodes = {})
        : AvailableLanguagesCodes(std::move(availableLanguagesCodes)) {
        BgType = "ABSTRACT";
    }
    std::vector<std::string> AvailableLanguagesCodes;  ///< in the order of display
    base::TaskCompletionSource<std::string> SelectLanguageCompletion;
    std::function<void()> OnLanguageSelected;  ///< called after the screen has closed
};

/// Controls a button that shows a language's name as the picture "button-image".
class LanguageOptionButtonController {
public:
    LanguageOptionButtonController(toolkit::Element& root, std::string languageCode,
                                   std::function<void(const std::string&)> clicked);

    const std::string LanguageCode;
    void SetSelected(bool selected);

private:
    toolkit::Button* _button;
    AsyncImage* _face;
    base::Subscription _click;
};

/// Lets the player choose a language, with the device's language preselected. Its document contains
/// "top", "middle" and "bottom", the picture "title", "options-container" and "confirm-button".
class LanguageSelectScreen : public StagedScreen<LanguageSelectScreenData> {
protected:
    void OnInit() override;
    void Bind() override;
    Parts PartsIn() override { return {Q("top"), Q("middle"), Q("bottom")}; }
    float InitialDelay() const override { return 0.2f; }

private:
    void Select(const std::string& code);
    void ShowTitle(const std::string& code);
    void Confirm();

    std::vector<LanguageOptionButtonController> _options;
    std::string _selectedLanguageCode;  // empty if no language is available
};

}  // namespace ui
