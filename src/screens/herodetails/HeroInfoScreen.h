#pragma once

#include "heroes/roster/ICharacter.h"
#include "toolkit/core/Event.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/widgets/menus/SideMenu.h"

namespace ui {

/// A hero and the pages about the hero. Created by `HeroInfoDataBuilder`.
struct HeroInfoScreenData : ScreenData {
    explicit HeroInfoScreenData(heroes::ICharacterPtr hero = {},
                                std::vector<SideMenuItemData> pages = {}, bool isPreview = false);

    const heroes::ICharacterPtr Hero;
    const std::vector<SideMenuItemData> Pages;
    const bool IsPreview;
    /// Index of the page that is shown first, and later of the page that the player has chosen.
    int PageIndex = 0;
    /// The heroes through whom swipes lead, including `Hero`. Empty if there is nobody to swipe to.
    std::vector<heroes::ICharacterPtr> Carousel;

    /// Makes the page of that name the first one shown, if it exists.
    void ChoosePage(const std::string& name);
};

/// Shows one hero: a side menu of pages in front of the hero on the stage. A swipe leads to the
/// next hero, but not before the current one has appeared on the stage.
class HeroInfoScreen : public Screen<HeroInfoScreenData> {
public:
    /// Opens the screen. The previous hero leaves the stage at once, because the stage becomes
    /// visible while the current screen still closes.
    static void Open(const std::shared_ptr<HeroInfoScreenData>& data);

protected:
    void Bind() override;
    void OnDestroy() override;

private:
    /// Shows a loading indicator in the hero's place, on pages that show the hero.
    void ShowLoader();
    void FollowSwipes();
    void EndSwipe(toolkit::PointerEvent& up);
    /// Returns the hero `offset` places further on in the carousel, which wraps around.
    const heroes::ICharacterPtr& Neighbour(int offset) const;
    void ShowNeighbour(int offset);

    bool _isLoadingModel = false, _isLeaving = false;
    std::optional<int> _swipe;  // ID of the swiping pointer
    toolkit::Vector2 _swipeStart;
};

}  // namespace ui
