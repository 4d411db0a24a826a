#pragma once

#include <vector>

namespace game {

/// A histogram with a fixed number of buckets. Each sample is split between the two nearest
/// buckets. Scenes use `render::Histogram` instead.
class Histogram {
public:
    enum class Mode { Linear, Exponential };

    /// Throws `ArgumentError` if the range is empty, if there are no buckets, or if `Exponential`
    /// is used with a range that has no logarithm.
    Histogram(Mode mode, float min, float max, int bucketCount);

    void Add(float value);
    void Reset();

    int ValueCount() const { return _valueCount; }
    // These functions return 0 if there are no samples.
    float MinValue() const { return _minValue; }
    float MaxValue() const { return _maxValue; }
    float AvgValue() const { return _valueCount ? _sumValue / _valueCount : 0; }

    /// `percentile` ranges from 0 to 100.
    float ValueAtPercentile(float percentile, float fallback = 0) const;
    float P90() const { return ValueAtPercentile(90); }
    float P99() const { return ValueAtPercentile(99); }
    /// Returns the percentage of samples above the threshold, from 0 to 100.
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
