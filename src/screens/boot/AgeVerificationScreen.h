#pragma once

#include "screens/boot/LoginScreenData.h"
#include "ui/core/utils/StagedScreen.h"

namespace ui {

/// Asks for the player's age and for consent to the terms. Its document contains "top", "middle"
/// and "bottom", the labels "title", "subtitle", "age-label", "min-age", "max-age" and
/// "terms-of-service-label", the slider "age-slider", a `TrovToggle`, and "confirm-button" with a
/// `StandardButton`.
class AgeVerificationScreen : public StagedScreen<AgeVerificationScreenData> {
protected:
    void OnInit() override;
    void Bind() override;
    Parts PartsIn() override { return {Q("top"), Q("middle"), Q("bottom"), Q("confirm-button")}; }
    float InitialDelay() const override { return 0.2f; }

private:
    using AgeGateOption = AgeVerificationScreenData::AgeGateOption;

    void InitializeAgeSlider();
    void SetChosenAgeOption(int index);
    void UpdateConfirmButton();
    void Confirm();
    void OpenDocument(const std::string& id);

    std::vector<AgeGateOption> _ageGateOptions;  // the slider's stops, youngest first
    int _chosen = 0;
    bool _tosToggleValue = false;
};

}  // namespace ui
