#pragma once

#include "heroes/gears/GearsManager.h"
#include "screens/herodetails/Feeding.h"
#include "ui/core/utils/StagedScreen.h"

namespace ui {

class StandardButton;

struct UpgradeGearScreenData : ScreenData {
    explicit UpgradeGearScreenData(heroes::GearPtr rune = {});

    const heroes::GearPtr GearData;
};

/// Lets the player feed a rune, with a preview of what it would gain, or salvage it.
class UpgradeGearScreen : public StagedScreen<UpgradeGearScreenData> {
protected:
    void Bind() override;
    Parts PartsIn() override;

private:
    void ShowRune(const heroes::GearWithState::Values& now);
    void ShowMeal();
    void ShowMainStat(const std::optional<heroes::PreviewGearResult>& next);
    std::optional<heroes::PreviewGearResult> Preview() const;
    base::Task<> Feed();
    void AskToSalvage();
    base::Task<> Salvage();

    std::optional<Feeding> _meal;
    StandardButton *_salvage = nullptr, *_upgrade = nullptr;
    base::Subscription _untilGone;
};

}  // namespace ui
