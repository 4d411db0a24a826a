#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/texts/Requirement.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"
#include "zek/assets/presentables/common/presentables/standard.fwd.h"

namespace ui {

struct RuneTooltipData : TrovTooltipData {
    RuneTooltipData() { Position = UIPosition::Right; }
    /// Sets the name and the icon of the rune's set.
    void SetBonus(
        const zek::assets::presentables::common::presentables::NameDescriptionIconPresentable& set);

    std::string RuneImageAddress;
    std::optional<Rarity> RuneRarity;
    bool RuneIsOwned = false;
    std::string SetBonusImageAddress, SetBonusTitle;  ///< empty for a rune without a set
};

/// Describes a rune, whether or not the player owns it. In addition to the parts of every tooltip,
/// it has the `TrovImage`s "rune-tooltip__rune-image" and "rune-tooltip__set-bonus-image", the
/// labels "rune-tooltip__not-owned-label" and "rune-tooltip__set-bonus-title", and a
/// `GearRarityElement`.
class RuneTooltip : public TrovBasicTooltip {
public:
    void SetData(const TrovTooltipData& data) override;
};

struct TrovObjectivesTooltipData : TrovTooltipData {
    std::vector<RequirementData> Requirements;
};

/// Also has the `RequirementList` "requirements".
class TrovObjectivesTooltip : public TrovBasicTooltip {
public:
    void SetData(const TrovTooltipData& data) override;
};

}  // namespace ui
