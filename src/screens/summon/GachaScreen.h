#pragma once

#include "screens/summon/GachaData.h"
#include "ui/core/utils/TrovAnim.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

class GachaPreviewItem;

/// Shows all summons, and the selected one with its featured hero. "button-summon", which has a
/// cube of the stage behind it, leads to the screen on which the player pays.
class GachaScreen : public Screen<GachaScreenData> {
public:
    static constexpr const char* OddsModalId = "GachaOddsModal";

    GachaScreen();

    std::shared_ptr<engine::Sequence> ShowSequence(Callback done, Direction direction) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;
    void TearDown() override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    using Summons = std::vector<GachaSummonInfoPtr>;

    /// Writes the label of the summon button, in a smaller font if the word is long.
    void ShowSummonText();
    void FollowSummons();
    void RefreshSummonsScreen(const Summons& summons);
    void InitializeSummonPreviewCards();
    size_t RememberedBanner() const;
    void OnSummonPreviewSelected(size_t index);
    void DisplayGachaSummon(size_t index);
    void ShowTexts();
    void SetCharacterStagePreview();
    void UpdateWishlistButton();
    void ShowSummonButton();
    void SetCubePosition();

    void OnSummonSelected();
    void OnRateInfoButtonClicked();
    void OnWishlistButtonPressed();

    /// Returns the selected summon; null if there is none.
    GachaSummonInfoPtr Selected() const;

    Summons _summons;
    std::vector<GachaPreviewItem*> _previews;  // in the order of `_summons`
    size_t _selected = 0;
    bool _isWishlistAllowed = false, _isWishlistButtonShowing = false;
    bool _isLeaving = false;  // to the cubes or to another screen
    Direction _direction;
    LatestRequest _conversion;
    TrovAnim _trovAnim, _previewAnim;
    Animation _animSummonButton{*this};
    PressHandler _summonPress;
};

}  // namespace ui
