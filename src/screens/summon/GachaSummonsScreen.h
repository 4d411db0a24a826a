#pragma once

#include "screens/boot/DownloadProgress.h"
#include "screens/summon/GachaBuildUp.h"
#include "screens/summon/GachaCube.h"
#include "screens/summon/GachaData.h"
#include "ui/foundation/screens/Screen.h"

namespace ui {

/// Where the player pays for a summon: he draws a cube onto the chest of the stage behind the
/// screen. The wall tells how rare the best hero is who comes for it, and then they come.
///
/// A cube is an element to drag with a panel for its price; "drop-zone" is where the chest stands.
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

    // The stage has come.
    void PrepareStage();
    void ComeIn(Callback done);
    void EnableCubes(bool enabled);

    // A drag. The rest of the screen makes room for it.
    void DragStarted(GachaCube& cube);
    void Dragged(GachaCube& cube, toolkit::Vector2 pointer, toolkit::Vector2 distance);
    void DragEnded(GachaCube& cube);
    void Parallax(toolkit::Vector2 pointer);
    void SnapBack(GachaCube& cube);
    void ShowChrome(bool shown);

    // A summon.
    void Drop(GachaCube& cube);
    void Summon(GachaCube& cube);
    void Summoned(GachaCube& cube, const economy::ExchangeResultPtr& result);
    void GiveBack(GachaCube& cube);
    void ShowDownload();
    void HideDownload();
    void Reveal(std::shared_ptr<GachaOpenScreenData> data, const char* timeline);

    std::vector<std::unique_ptr<GachaCube>> _cubes;
    GachaCube* _dragged = nullptr;
    bool _isSummoning = false;  // from the drop on
    bool _hasHeroes = false;
    SummonUnderWayPtr _underWay;

    // As it was when the drag began.
    float _startDistance = 0, _parallaxBaseline = 0;
    float _parallaxVelocity = 0, _scaleVelocity = 0;
    base::Subscription _focus;
    bool _hasFocusChanged = false;

    // What the heroes need for their own page.
    bool _areHeroesDownloaded = false;
    DownloadProgressBarUpdater::Handle _download;
    float _downloadsSince = 0;
    std::unique_ptr<DownloadProgressBarUpdater> _progress;
    GachaBuildUp _buildUp;
    Animation _animShowHide{*this}, _animStage{*this};
};

}  // namespace ui
