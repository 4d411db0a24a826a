#pragma once

#include "heroes/roster/ICharacter.h"
#include "toolkit/core/Event.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/menus/SideMenu.h"

namespace ui {

/// A hero and his pages. `HeroInfoDataBuilder` makes it.
struct HeroInfoScreenData : ScreenData {
    explicit HeroInfoScreenData(heroes::ICharacterPtr hero = {},
                                std::vector<SideMenuItemData> pages = {}, bool isPreview = false);

    const heroes::ICharacterPtr Hero;
    const std::vector<SideMenuItemData> Pages;
    const bool IsPreview;
    /// The page that is shown first, and then the one that the player has chosen.
    int PageIndex = 0;
    /// The heroes to whom swipes lead, him among them; empty for none.
    std::vector<heroes::ICharacterPtr> Carousel;

    /// Shows that page first, if there is one of that name.
    void ChoosePage(const std::string& name);
};

/// One hero up close: a side menu of pages, and behind it the hero himself on the stage. A swipe
/// leads to the next one, once he stands there.
class HeroInfoScreen : public Screen<HeroInfoScreenData> {
protected:
    void Bind() override;
    void OnDestroy() override;

private:
    /// Over the place of the hero, on pages that show him.
    void ShowLoader();
    void FollowSwipes();
    void EndSwipe(const toolkit::PointerEvent& up);
    /// The one so many places further on, from the last one on to the first.
    const heroes::ICharacterPtr& Neighbour(int offset) const;
    void ShowNeighbour(int offset);

    bool _isLoadingModel = false, _isLeaving = false;
    std::optional<int> _swipe;  // the pointer's id
    toolkit::Vector2 _swipeStart;
};

}  // namespace ui
