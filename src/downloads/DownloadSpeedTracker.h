#pragma once

#include <array>
#include <cstdint>

namespace downloads {

/// Measures the speed of a download over the last few seconds.
class DownloadSpeedTracker {
public:
    static constexpr float WindowSeconds = 3;
    static constexpr int Capacity = 64;

    /// `downloadedBytes` is the total since the download began.
    void Sample(std::int64_t downloadedBytes);
    void Reset();
    std::int64_t BytesPerSecond() const { return _bytesPerSecond; }

private:
    std::array<float, Capacity> _times{};
    std::array<std::int64_t, Capacity> _bytes{};
    int _head = 0, _count = 0;
    std::int64_t _bytesPerSecond = 0;
};

}  // namespace downloads
