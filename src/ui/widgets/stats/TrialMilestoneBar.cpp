#include "ui/widgets/stats/TrialMilestoneBar.h"

#include <algorithm>

#include "ui/core/strings/TrialsFormat.h"
#include "ui/core/strings/TrialsStrings.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/texts/LineHeightLabel.h"

namespace ui {

namespace {

constexpr float MoveSeconds = 0.35f;

float Fraction(int64_t value, int64_t threshold) {
    return std::clamp(static_cast<float>(value) / static_cast<float>(threshold), 0.f, 1.f);
}

}  // namespace

void TrialMilestoneBarData::RefreshDerivedProperties() {
    const bool hasMilestone = Threshold() > 0;
    const int64_t projected = BestRunOnly() ? std::max(Banked(), AtRisk()) : Banked() + AtRisk();
    const std::string banked = TrialsFormat::Points(Banked());
    SetHasMilestone(hasMilestone);
    SetProgressText(hasMilestone ? banked + " / " + TrialsFormat::Points(Threshold()) : banked);
    SetBankedFraction(hasMilestone ? Fraction(Banked(), Threshold()) : 1);
    SetProjectedFraction(hasMilestone ? Fraction(projected, Threshold()) : 1);
}

void TrialMilestoneBar::Bind() {
    if (auto* const label = Q<LocalizedLabel>("trial-milestone-bar__label")) {
        label->SetLocalizationKey(TrialsStrings::NextMilestone);
    }
    _bankedFill = &MustQ(*this, "trial-milestone-bar__banked-fill");
    _projectedFill = &MustQ(*this, "trial-milestone-bar__projected-fill");
    auto* const progress =
        TryQFromInstance<OutlinedLabel>(*this, "trial-milestone-bar__progress-label");
    auto* const threshold =
        TryQFromInstance<OutlinedLabel>(*this, "trial-milestone-bar__threshold-label");
    RegisterPropertyChangeCallback("Banked", [progress](TrialMilestoneBarData& data) {
        if (progress) progress->SetText(TrialsFormat::Points(data.Banked()));
    });
    RegisterPropertyChangeCallback("Threshold", [threshold](TrialMilestoneBarData& data) {
        if (threshold) threshold->SetText(" / " + TrialsFormat::Points(data.Threshold()));
    });
    for (const char* const fraction : {"BankedFraction", "ProjectedFraction"}) {
        RegisterPropertyChangeCallback(fraction,
                                       [this](TrialMilestoneBarData& data) { MoveFills(data); });
    }
}

bool TrialMilestoneBar::OnDataSourceChanged(TrialMilestoneBarData* data) {
    if (!data) return false;
    MoveFills(*data);
    _animFills.End(true);
    return true;
}

void TrialMilestoneBar::MoveFills(const TrialMilestoneBarData& data) {
    const auto sequence = _animFills.Begin();
    for (const auto& [fill, fraction] : {std::pair(_bankedFill, data.BankedFraction()),
                                         {_projectedFill, data.ProjectedFraction()}}) {
        sequence->Insert(0, MarbolenTween::Width(*fill, fraction * 100, MoveSeconds,
                                                 engine::Ease::OutQuad, 0, {}, true));
    }
    _projectedFill->EnableClass("trial-milestone-bar__fill--hidden", !data.HasProjection());
}

}  // namespace ui
