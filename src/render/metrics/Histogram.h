#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/DataAsset.h"

namespace render {

/// Frames per second. Derived classes measure them.
class FPSCounter : public engine::Component {
public:
    OBJECT_FIELDS(FPSCounter, Component)

    float HighestFPS() const { return _highest; }
    float LowestFPS() const { return _lowest; }
    float AverageFPS() const { return _average; }

protected:
    float _highest = 0, _lowest = 0, _average = 0;
};

/// Counts how many samples fall into each part of a range.
class Histogram : public engine::Component {
public:
    struct Bucket {
        float min, max;  ///< `max` is inclusive
        std::vector<float> dataPoints;
        int dataPointCount = 0;
    };

    /// Displays the buckets, and is notified of each change.
    class IHistogramVisualizer {
    public:
        virtual ~IHistogramVisualizer() = default;
        virtual void Init(const std::vector<Bucket>& buckets) = 0;
        virtual void AddBucket(int index) = 0;
        virtual void Reset() = 0;
        virtual void Update(int index) = 0;
        virtual void Cleanup() = 0;
        virtual void Enable(bool isShown, engine::Rect area) = 0;
    };

    OBJECT_FIELDS(Histogram, Component)

    /// `maximum` must be greater than `minimum`, and `bucketRange` greater than 0. If
    /// `trackDataPoints` is true, the buckets keep every sample.
    void Setup(std::shared_ptr<IHistogramVisualizer> visualizer, float minimum, float maximum,
               float bucketRange, bool trackDataPoints);
    /// Samples outside the range are counted in the first or last bucket.
    void AddDataPoint(float sample);
    void Reset();
    void ShowVisualization(bool isShown, engine::Rect area);
    void OnDestroy() override;

    const std::vector<Bucket>& Buckets() const { return _buckets; }

private:
    std::vector<Bucket> _buckets;
    float _min = 0, _max = 0, _bucketRange = 1;
    bool _trackDataPoints = false;
    std::shared_ptr<IHistogramVisualizer> _visualizer;
};

}  // namespace render
