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
    std::vector<std::string> AvailableLanguagesCodes;  ///< in this order
    base::TaskCompletionSource<std::string> SelectLanguageCompletion;
    std::function<void()> OnLanguageSelected;  ///< after the screen has closed
};

/// A button with a language's name as a picture, "button-image".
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

/// The player's language. The device's own is chosen already. Its parts are "top", "middle" and
/// "bottom", the picture "title", "options-container" and "confirm-button".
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
    std::string _selectedLanguageCode;  // empty for none
};

}  // namespace ui
