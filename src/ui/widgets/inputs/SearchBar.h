#pragma once

#include "base/Observable.h"
#include "ui/widgets/inputs/TrovTextField.h"

namespace ui {

/// The style classes of the icon, which pastes into an empty field and clears a filled one.
struct SearchBarData {
    std::string PasteIcon = "icon-basic-paste", ResetIcon = "icon-basic-reset";
};

/// Searches for players by name. Its parts are a `TrovTextField`, a `StandardButton` in
/// "action-button", and the button "paste-reset-button" with "icon" and
/// "paste-reset-button__label".
class SearchBar final : public TrovVisualElement {
public:
    void SetData(SearchBarData data);
    /// Shows the text without searching for it.
    void SetText(const std::string& text) { _text->SetText(text); }
    /// Emits the text as it was typed, each time the player starts a search.
    base::Observable<std::string> SearchActionEvent() const { return _searches; }

protected:
    void Bind() override;

private:
    void TextChanged(const std::string& text);
    void PasteOrReset();

    SearchBarData _icons;
    const std::shared_ptr<TrovTextFieldData> _text = std::make_shared<TrovTextFieldData>();
    const base::Subject<std::string> _searches;
};

}  // namespace ui
