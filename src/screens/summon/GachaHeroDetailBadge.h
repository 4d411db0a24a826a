#pragma once

#include "screens/summon/GachaData.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// Describes the featured hero of a summon: "content" holds the label "summon-title", a `RarityTag`
/// in "rarity" and the class in "ability-icon", and is covered by the button "interaction-button".
/// If a special move comes with the hero, "special-move-button-holder" shows it and opens its
/// drawer.
class GachaHeroDetailBadge : public ButtonOfParts {
public:
    GachaHeroDetailBadge();

    void SetVisualData(const GachaHeroData& hero);
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }

private:
    void ShowSpecialMove(const GachaHeroData& hero);
    void AnimData();

    Animation _animData{*this};
};

}  // namespace ui
