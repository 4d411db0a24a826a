#pragma once

#include "screens/summon/GachaData.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// Reveals the heroes of a summon one by one on the stage. New rare heroes are preceded by a
/// silhouette. After the last hero the summary follows. If there is only one hero, the player can
/// go back or summon again right here.
class GachaOpenScreen : public Screen<GachaOpenScreenData> {
public:
    GachaOpenScreen();

    void Show(Callback done, Direction direction, bool reused) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    using Pages = std::vector<GachaOpenHeroPage>;

    const Pages& AllPages() const { return Data()->OpenData->GachaOpenPages; }
    const GachaHeroData& Hero() const { return AllPages()[_page].HeroData; }
    bool IsSingleSummon() const { return AllPages().size() == 1; }

    void SetUpButtons();
    void TellThatNobodyCame();
    void ShowHeroPreview(bool withSilhouette);
    void ShowWaysOn();
    void SetHeroData();
    void ShowSpecialMove();
    void PlaySilhouetteReveal();
    void PlayHeroRevealAnimation();

    void Continue();
    void Skip();
    void ShowSummary();
    void Inspect();
    void GoBackToGachaScreen();

    size_t _page = 0;
    bool _skipActivated = false;
    LatestRequest _silhouette;
    Animation _animShowHide{*this}, _animHeroReveal{*this};
    PressHandler _tap, _skip, _inspectName, _inspectBody;
};

}  // namespace ui
