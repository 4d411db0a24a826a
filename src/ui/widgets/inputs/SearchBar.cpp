/*
 * Keeps the search text in one data object shared with the field, whose changes lead to
 * `TextChanged`, where the search button, the label and the icon are brought in line with it. A
 * search starts from the button or a submit event, and both run the same lambda, which emits the
 * current text.
 */
#include "ui/widgets/inputs/SearchBar.h"

#include "base/Text.h"
#include "toolkit/controls/Button.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/strings/SocialStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

namespace {
// Counted in characters: "ab" leaves the search button disabled, "abc" enables it.
constexpr size_t ShortestSearch = 3;
}

void SearchBar::SetData(SearchBarData data) {
    // The old classes must go while `_icons` still holds their names; afterwards nothing could
    // find them and the icon would keep both styles.
    if (auto* const icon = Q("icon")) {
        icon->RemoveClass(_icons.PasteIcon);
        icon->RemoveClass(_icons.ResetIcon);
    }
    _icons = std::move(data);
    if (IsBound()) TextChanged(_text->Text());
}

void SearchBar::Bind() {
    _text->SetPlaceholderText(FriendsStrings::SearchDefault);
    auto& field = MustQ<TrovTextField>(*this);
    field.SetDataSource(_text);
    const auto search = [this] { _searches.OnNext(_text->Text()); };
    const auto searchButton =
        MustQFromInstance<StandardButton>(*this, "action-button")
            .SetUp(StandardButtonStyle::Secondary, FriendsStrings::SearchText, search);
    AddSubscription(field.On<toolkit::SubmitEvent>([search, searchButton](auto& enter) {
        enter.StopPropagation();
        // A submit event bypasses the button, so the minimum length is enforced here through the
        // button's state.
        if (searchButton->IsEnabled()) search();
    }));
    if (auto* const button = Q<toolkit::Button>("paste-reset-button")) {
        AddSubscription(button->OnClicked([this] { PasteOrReset(); }));
    }
    AddSubscription(_text->TextAsObservable().Subscribe(
        [this](const std::string& text) { TextChanged(text); }));
    TrovVisualElement::Bind();
}

void SearchBar::TextChanged(const std::string& text) {
    MustQFromInstance<StandardButton>(*this, "action-button")
        .GetOrCreateData()
        ->SetIsEnabled(base::CountCharacters(text) >= ShortestSearch);
    Q<TrovTextField>()->EnableClass("search-bar--active", !text.empty());
    WriteText(*this, "paste-reset-button__label",
              text.empty() ? FriendsStrings::Paste : CommonStrings::ResetText);
    if (auto* const icon = Q("icon")) {
        icon->EnableClass(_icons.PasteIcon, text.empty());
        icon->EnableClass(_icons.ResetIcon, !text.empty());
    }
}

void SearchBar::PasteOrReset() {
    PlayAudioEvent(AudioEvents::Click);
    // Tests the same condition as the label in `TextChanged`, so the action matches what the
    // button shows.
    if (_text->Text().empty()) {
        MustQ<toolkit::TextField>(*this).Paste();
    } else {
        _text->SetText("");
    }
}

}  // namespace ui
