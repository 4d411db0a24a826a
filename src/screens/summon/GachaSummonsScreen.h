#pragma once

#include "screens/boot/DownloadProgress.h"
#include "screens/summon/GachaBuildUp.h"
#include "screens/summon/GachaCube.h"
#include "screens/summon/GachaData.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// The screen on which the player pays for a summon by dragging a cube onto the chest of the stage
/// behind it. The wall then announces the rarity of the best hero, and the heroes are revealed.
///
/// A cube consists of a draggable element and a panel with its price. "drop-zone" marks the chest.
class GachaSummonsScreen : public Screen<GachaSummonsScreenData> {
public:
    void Show(Callback done, Direction direction, bool reused) override;
    std::shared_ptr<engine::Sequence> HideSequence(Callback done, Direction direction) override;

protected:
    void Bind() override;
    void Dispose() override;

private:
    GachaCube& AddCube(bool isSingle, const SummoningPricingData& pricing);
    void FollowPurse();
    void Leave();

    // Entering the stage.
    void PrepareStage();
    void ComeIn(Callback done);
    void EnableCubes(bool enabled);

    // Dragging. The other elements make room meanwhile.
    void DragStarted(GachaCube& cube);
    void Dragged(GachaCube& cube, toolkit::Vector2 pointer, toolkit::Vector2 distance);
    void DragEnded(GachaCube& cube);
    void Parallax(toolkit::Vector2 pointer);
    void SnapBack(GachaCube& cube);
    void ShowChrome(bool shown);

    // Summoning.
    void Drop(GachaCube& cube);
    void Summon(GachaCube& cube);
    void Summoned(GachaCube& cube, const economy::ExchangeResultPtr& result);
    void GiveBack(GachaCube& cube);
    void ShowDownload();
    void HideDownload();
    void Reveal(std::shared_ptr<GachaOpenScreenData> data, const char* timeline);

    std::vector<std::unique_ptr<GachaCube>> _cubes;
    GachaCube* _dragged = nullptr;
    bool _isSummoning = false;  // since a cube was dropped on the chest
    bool _hasHeroes = false;
    SummonUnderWayPtr _underWay;

    // State of the drag; the first two values are those from when it began.
    float _startDistance = 0, _parallaxBaseline = 0;
    float _parallaxVelocity = 0, _scaleVelocity = 0;
    base::Subscription _focus;
    bool _hasFocusChanged = false;

    // Downloads of the assets that the new heroes need.
    bool _areHeroesDownloaded = false;
    DownloadProgressBarUpdater::Handle _download;
    float _downloadsSince = 0;
    std::unique_ptr<DownloadProgressBarUpdater> _progress;
    GachaBuildUp _buildUp;
    Animation _animShowHide{*this}, _animStage{*this};
};

}  // namespace ui
