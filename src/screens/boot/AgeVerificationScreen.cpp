/*
 * Offers the permitted ages as stops of a slider and completes the screen's request with the
 * chosen option. The slider's value is an index into `_ageGateOptions`, not an age. Events of the
 * toggle and the slider both lead to `UpdateConfirmButton`, which requires consent and an option
 * with an age above zero.
 */
#include "screens/boot/AgeVerificationScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Log.h"
#include "toolkit/controls/Slider.h"
#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/core/utils/TrovUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"
#include "ui/widgets/inputs/TrovToggle.h"

namespace ui {

namespace {

// The id comes back as `LinkId` when the link is pressed, and `OpenDocument` searches the legal
// documents for it, so the two must agree.
std::string LinkTo(const char* id, const std::string& text) {
    return "<link=\"" + std::string(id) + "\">" + TrovUtils::ColorizeText(text, "#79FFFF") +
           "</link>";
}

}  // namespace

void AgeVerificationScreen::OnInit() {
    WriteText(*this, "title", BootStrings::AgeVerification);
    WriteText(*this, "subtitle", BootStrings::SelectAge);
    WriteText(*this, "terms-of-service-label",
              StringUtils::Format(BootStrings::IAgreeText, LinkTo("terms", BootStrings::TermsOfUse),
                                  LinkTo("privacy", BootStrings::PrivacyPolicy)));
    if (auto* const confirm = TryQFromInstance<StandardButton>(*this, "confirm-button")) {
        confirm->SetUp(
            StandardButtonStyle::Primary, BootStrings::Confirm, [this] { Confirm(); },
            StandardButtonSize::Medium);
    }
    InitializeAgeSlider();
}

void AgeVerificationScreen::Bind() {
    if (auto* const agreement = Q<toolkit::Label>("terms-of-service-label")) {
        AddSubscription(
            agreement->On<toolkit::LinkUpEvent>([this](auto& link) { OpenDocument(link.LinkId); }));
    }
    if (auto* const toggle = Q<TrovToggle>()) {
        AddSubscription(toggle->On<toolkit::ChangeEvent<bool>>([this](auto& change) {
            _tosToggleValue = change.New;
            UpdateConfirmButton();
        }));
    }
    if (auto* const slider = Q<toolkit::Slider>("age-slider")) {
        AddSubscription(slider->On<toolkit::ChangeEvent<float>>([this, slider](auto& change) {
            const float stop = std::round(change.New);
            // Snaps the handle to the nearest stop, for example 1.3 to 1. Writing it without a
            // notification keeps the correction from calling this handler again.
            slider->SetValueWithoutNotify(stop);
            SetChosenAgeOption(static_cast<int>(stop));
        }));
    }
}

// Builds the stops from the options within the platform's limits. Ages 30, 18, 8 and 13 with a
// minimum of 13 become 13, 18 and 30. Without a minimum, an entry "0" comes first, so the slider
// rests on an option that can't be confirmed.
void AgeVerificationScreen::InitializeAgeSlider() {
    const auto minimum = Data()->NativeMinimumAge, maximum = Data()->NativeMaximumAge;
    AgeGateOption unselected;
    unselected.mutable_text()->set_translated("0");

    _ageGateOptions.clear();
    if (!minimum) _ageGateOptions.push_back(unselected);
    for (const AgeGateOption& option : Data()->AgeGateOptions) {
        // A missing limit is replaced by the option's own age, so the comparison is false and
        // nothing is dropped. Both limits are inclusive.
        if (option.age() < minimum.value_or(option.age())) continue;
        if (option.age() > maximum.value_or(option.age())) continue;
        _ageGateOptions.push_back(option);
    }
    if (_ageGateOptions.empty()) {
        engine::Log::Error(
            "AgeVerificationScreen: no age option is at or above the platform floor "
            "of " +
            std::to_string(minimum.value_or(0)) + "; falling back to an unselected slider.");
        // The list must not stay empty: `front()`, `back()` and `size() - 1` below need an entry.
        _ageGateOptions.push_back(unselected);
    }
    // The sort is stable, so the entry "0" stays ahead of other options without an age.
    std::ranges::stable_sort(_ageGateOptions, {}, &AgeGateOption::age);
    WriteText(*this, "min-age", _ageGateOptions.front().text().translated());
    WriteText(*this, "max-age", _ageGateOptions.back().text().translated());
    if (auto* const slider = Q<toolkit::Slider>("age-slider")) {
        slider->SetLow(0);
        slider->SetHigh(static_cast<float>(_ageGateOptions.size() - 1));
        slider->SetValueWithoutNotify(0);
    }
    // The slider was set without a notification, so the label and the button have to be brought up
    // to date here.
    SetChosenAgeOption(0);
}

void AgeVerificationScreen::SetChosenAgeOption(int index) {
    _chosen = index;
    WriteText(*this, "age-label", _ageGateOptions.at(index).text().translated());
    UpdateConfirmButton();
}

void AgeVerificationScreen::UpdateConfirmButton() {
    if (auto* const confirm = TryQFromInstance<StandardButton>(*this, "confirm-button")) {
        confirm->GetOrCreateData()->SetIsEnabled(_tosToggleValue &&
                                                 _ageGateOptions.at(_chosen).age() > 0);
    }
}

void AgeVerificationScreen::Confirm() {
    // The screen closes only if this call delivered the result, so a repeated press doesn't close
    // it again.
    if (Data()->AgeGateOptionCompletion.TrySetResult(_ageGateOptions.at(_chosen))) OnClose();
}

void AgeVerificationScreen::OpenDocument(const std::string& id) {
    const auto& documents = Data()->LegalDocuments;
    const auto document =
        std::ranges::find(documents, id, &AgeVerificationScreenData::LegalDocument::id);
    // A link without a matching document is still reported, with its id and an empty address.
    GameUIManager::SendUIMessage(
        TrovOpenLegalLinkMessage(id, document == documents.end() ? "" : document->url()));
}

}  // namespace ui
