#pragma once

#include <memory>

namespace ui {

/// Lowers all other sounds and holds back toasts while the player is summoning, so that they don't
/// spoil heroes who are yet to be revealed. Each screen passes the object on to the next one. Its
/// destructor restores everything, whichever way the player leaves. Main thread only.
class SummonUnderWay {
public:
    SummonUnderWay();
    ~SummonUnderWay();
    SummonUnderWay(const SummonUnderWay&) = delete;
    SummonUnderWay& operator=(const SummonUnderWay&) = delete;

    void HoldToasts(bool hold);
    void PlayMusic();

private:
    bool _holdsToasts = false, _playsMusic = false;
};
using SummonUnderWayPtr = std::unique_ptr<SummonUnderWay>;

}  // namespace ui
