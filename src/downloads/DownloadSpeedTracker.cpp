/*
 * Keeps samples in a ring buffer and divides the bytes gained by the time passed between the
 * oldest sample inside the window and the newest.
 */
#include "downloads/DownloadSpeedTracker.h"

#include <algorithm>

#include "engine/assets/AddressableManager.h"

namespace downloads {

void DownloadSpeedTracker::Sample(std::int64_t downloadedBytes) {
    const float now = engine::DownloadClock::Now();
    _times[_head] = now;
    _bytes[_head] = downloadedBytes;
    _head = (_head + 1) % Capacity;
    _count = std::min(_count + 1, Capacity);

    // Once the ring is full this equals _head, the slot to be overwritten next. The loop below
    // ends at the newest sample at the latest, whose age is 0.
    int oldest = (_head - _count + Capacity) % Capacity;
    while (now - _times[oldest] > WindowSeconds) oldest = (oldest + 1) % Capacity;
    const float elapsed = now - _times[oldest];
    const std::int64_t bytes = downloadedBytes - _bytes[oldest];
    // A first sample has no elapsed time and gives 0; 6000 bytes in 2 seconds give 3000.
    _bytesPerSecond = elapsed > 0.1f && bytes >= 1
                          ? static_cast<std::int64_t>(static_cast<float>(bytes) / elapsed)
                          : 0;
}

void DownloadSpeedTracker::Reset() { _head = _count = _bytesPerSecond = 0; }

}  // namespace downloads
