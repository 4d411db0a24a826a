#pragma once

#include <vector>

namespace game {

/// How often which values have come, in a fixed number of buckets, each sample shared between the
/// two nearest ones. (A scene measures with `render::Histogram`.)
class Histogram {
public:
    enum class Mode { Linear, Exponential };

    /// Throws `ArgumentError` for a range without width or buckets, or, with `Exponential`, one
    /// from which no logarithm can be taken.
    Histogram(Mode mode, float min, float max, int bucketCount);

    void Add(float value);
    void Reset();

    int ValueCount() const { return _valueCount; }
    // These are 0 without values.
    float MinValue() const { return _minValue; }
    float MaxValue() const { return _maxValue; }
    float AvgValue() const { return _valueCount ? _sumValue / _valueCount : 0; }

    /// `percentile` is 0 to 100.
    float ValueAtPercentile(float percentile, float fallback = 0) const;
    float P90() const { return ValueAtPercentile(90); }
    float P99() const { return ValueAtPercentile(99); }
    /// The share of the values that lie above, from 0 to 100.
    float PercentOverThreshold(float threshold) const;

private:
    struct Bucket {
        float Weight = 0;
        float WeightedSum = 0;

        void Add(float value, float weight) {
            Weight += weight;
            WeightedSum += weight * value;
        }
        float Mean() const { return Weight > 0 ? WeightedSum / Weight : 0; }
    };

    float ApplyBucketDistribution(float value) const;

    const Mode _mode;
    const float _min, _max;
    const float _bucketMin, _bucketRange;
    std::vector<Bucket> _buckets;
    int _valueCount = 0;
    float _minValue = 0, _maxValue = 0, _sumValue = 0;
};

}  // namespace game
