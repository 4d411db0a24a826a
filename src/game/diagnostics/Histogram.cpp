/*
 * Keeps weighted buckets plus exact count, sum, minimum and maximum. `Add` spreads a sample over
 * buckets, and the percentile functions estimate from the bucket means.
 */
#include "game/diagnostics/Histogram.h"

#include <algorithm>
#include <cmath>

#include "base/Exception.h"

namespace game {

// `_mode` must be declared before `_bucketMin` and `_bucketRange`, whose initializers read it
// through `ApplyBucketDistribution`.
Histogram::Histogram(Mode mode, float min, float max, int bucketCount)
    : _mode(mode),
      _min(min),
      _max(max),
      _bucketMin(ApplyBucketDistribution(min)),
      _bucketRange(ApplyBucketDistribution(max) - _bucketMin) {
    // Also catches a minimum of 0 or less, for example 0 * 100000 < 10.
    if (mode == Mode::Exponential && min * 100000 < max) {
        throw base::ArgumentError("minimum * 100000 must be >= max for exponential histogram.");
    }
    if (min >= max) throw base::ArgumentError("Minimum must be less than maximum.");
    if (bucketCount <= 0) throw base::ArgumentError("Bucket count must be > 0.");
    _buckets.resize(bucketCount);
}

float Histogram::ApplyBucketDistribution(float value) const {
    return _mode == Mode::Exponential ? std::log(value) : value;
}

void Histogram::Add(float value) {
    // The first sample replaces the initial 0, which would otherwise pass for a real minimum or
    // maximum.
    _minValue = _valueCount ? std::min(_minValue, value) : value;
    _maxValue = _valueCount ? std::max(_maxValue, value) : value;
    ++_valueCount;
    _sumValue += value;

    if (value < _min) return _buckets.front().Add(value, 1);
    if (value >= _max) return _buckets.back().Add(value, 1);
    // In a linear range from 0 to 10 with ten buckets, 2.25 gives position 2.25: bucket 2 gets a
    // weight of 0.75 and bucket 3 gets 0.25. Both store the true value, so their means stay exact.
    const float position =
        (ApplyBucketDistribution(value) - _bucketMin) / _bucketRange * _buckets.size();
    const auto index = static_cast<size_t>(position);
    const float fraction = position - index;
    if (index < _buckets.size()) _buckets[index].Add(value, 1 - fraction);
    if (index + 1 < _buckets.size()) _buckets[index + 1].Add(value, fraction);
}

void Histogram::Reset() {
    std::ranges::fill(_buckets, Bucket());
    _valueCount = 0;
    _minValue = _maxValue = _sumValue = 0;
}

float Histogram::ValueAtPercentile(float percentile, float fallback) const {
    // Written as a negation so that NaN is rejected too.
    if (!(percentile >= 0 && percentile <= 100)) throw base::ArgumentError("percentile");
    if (!_valueCount) return fallback;
    const float target = percentile / 100 * _valueCount;
    float sum = 0;
    for (const Bucket& bucket : _buckets) {
        sum += bucket.Weight;
        if (sum >= target) return bucket.Mean();
    }
    return _maxValue;
}

float Histogram::PercentOverThreshold(float threshold) const {
    float sum = 0;
    for (const Bucket& bucket : _buckets) {
        // A bucket counts as a whole, depending on its mean, so the result is an estimate.
        if (bucket.Mean() > threshold) sum += bucket.Weight;
    }
    return _valueCount ? sum / _valueCount * 100 : 0;
}

}  // namespace game
