#pragma once

#include "screens/summon/GachaData.h"
#include "ui/core/utils/TrovAnim.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/screens/Screen.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

class GachaPreviewItem;

/// All summons, and one of them with the hero whom it features. "button-summon", with a cube of the
/// stage behind it, leads on to where that is paid.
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

    /// Long words are smaller.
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

    /// The one on show; null while there is none.
    GachaSummonInfoPtr Selected() const;

    Summons _summons;
    std::vector<GachaPreviewItem*> _previews;  // in the same order
    size_t _selected = 0;
    bool _isWishlistAllowed = false, _isWishlistButtonShowing = false;
    bool _isLeaving = false;  // for the cubes or another screen
    Direction _direction;
    LatestRequest _conversion;
    TrovAnim _trovAnim, _previewAnim;
    Animation _animSummonButton{*this};
    PressHandler _summonPress;
};

}  // namespace ui
