#pragma once

#include <functional>
#include <string>

#include "base/Subscription.h"
#include "base/UtcTime.h"

namespace toolkit {
class Label;
}

namespace ui {

/// Shows in a label how long it is until a moment, by the server's clock. The label outlives it.
/// Main thread.
class CountdownLabelController {
public:
    enum class FormatSpecificity {
        Basic,     ///< "2W 3D", "5H": the largest unit, rounded up
        Detailed,  ///< "1D 5H": two units, rounded down
        Numeric,   ///< "1:2:05"
    };
    struct Options {
        std::string Prefix, Suffix;
        std::string CompletedText;  ///< stands alone
        FormatSpecificity Format = FormatSpecificity::Basic;
        std::function<void()> Completed;  ///< once in its life
    };

    explicit CountdownLabelController(toolkit::Label& label)
        : CountdownLabelController(label, {}) {}
    CountdownLabelController(toolkit::Label& label, Options options)
        : _label(label), _options(std::move(options)) {}

    /// Where that is over it completes at once.
    void Start(base::UtcTime target);
    /// Empties the label.
    void Stop();

    static std::string FormatTimeRemaining(base::Ticks remaining, FormatSpecificity specificity);

private:
    void OnTick();

    toolkit::Label& _label;
    const Options _options;
    base::UtcTime _target;
    bool _hasCompleted = false;
    base::Subscription _ticks;
};

}  // namespace ui
