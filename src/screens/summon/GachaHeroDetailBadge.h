#pragma once

#include "screens/summon/GachaData.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// Names the hero whom a summon features: the label "summon-title", the `RarityTag` of "rarity" and
/// the class in "ability-icon", all in "content", with the button "interaction-button" over them. A
/// special move that comes with him stands in "special-move-button-holder" and opens its drawer.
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
