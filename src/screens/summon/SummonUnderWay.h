#pragma once

#include <memory>

namespace ui {

/// What holds while the player summons, from screen to screen: all other sounds step back, and
/// toasts wait, so that they don't tell of heroes who are still to be revealed. Each screen hands
/// it on to the next; whichever way the player leaves, it gives back what it took. Main thread.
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
