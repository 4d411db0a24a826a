/*
 * Sorts samples into buckets of equal width and passes each change on to an optional visualizer.
 * `Setup` has to come first, as samples are ignored while there are no buckets.
 */
#include "render/metrics/Histogram.h"

#include <algorithm>
#include <cmath>

namespace render {

void Histogram::Setup(std::shared_ptr<IHistogramVisualizer> visualizer, float minimum,
                      float maximum, float bucketRange, bool trackDataPoints) {
    _visualizer = std::move(visualizer);
    _min = minimum;
    _max = maximum;
    _bucketRange = bucketRange;
    _trackDataPoints = trackDataPoints;
    _buckets.clear();
    // The visualizer gets the list while it is still empty, and then hears of each bucket once it
    // has been added.
    if (_visualizer) _visualizer->Init(_buckets);
    const int count = static_cast<int>(std::ceil((maximum - minimum) / bucketRange));
    float low = minimum, high = minimum + bucketRange;
    for (int i = 0; i < count; ++i) {
        Bucket& bucket = _buckets.emplace_back(Bucket{low, high, {}});
        if (trackDataPoints) bucket.dataPoints.reserve(36000);
        if (_visualizer) _visualizer->AddBucket(i);
        low = high;
        // The last bucket may be narrower: 0 to 100 in steps of 30 ends with 90 to 100.
        high = std::min(maximum, high + bucketRange);
    }
}

void Histogram::AddDataPoint(float sample) {
    if (_buckets.empty() || std::isnan(sample)) return;
    sample = std::clamp(sample, _min, _max);
    // Upper bounds are inclusive. With a width of 30 from 0, a sample of 30 gives 1 - 1 = 0 and
    // 30.5 gives 2 - 1 = 1. The minimum itself would give -1, hence the `max`.
    const int index = std::max(0, static_cast<int>(std::ceil((sample - _min) / _bucketRange)) - 1);
    Bucket& bucket = _buckets[static_cast<size_t>(index)];
    if (_trackDataPoints) bucket.dataPoints.push_back(sample);
    ++bucket.dataPointCount;
    if (_visualizer) _visualizer->Update(index);
}

void Histogram::Reset() {
    for (Bucket& bucket : _buckets) {
        bucket.dataPoints.clear();
        bucket.dataPointCount = 0;
    }
    if (_visualizer) _visualizer->Reset();
}

void Histogram::ShowVisualization(bool isShown, engine::Rect area) {
    if (_visualizer) _visualizer->Enable(isShown, area);
}

void Histogram::OnDestroy() {
    if (_visualizer) _visualizer->Cleanup();
}

}  // namespace render
