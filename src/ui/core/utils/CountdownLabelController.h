#pragma once

#include <functional>
#include <string>

#include "base/Subscription.h"
#include "base/UtcTime.h"

namespace toolkit {
class Label;
}

namespace ui {

/// Shows the time until a given moment in a label, by the server's clock. The label must outlive
/// the controller. Main thread.
class CountdownLabelController {
public:
    enum class FormatSpecificity {
        Basic,     ///< "2W 3D", "5H": rounded up, in the largest unit (two units from a week on)
        Detailed,  ///< "1D 5H": rounded down, in two units
        Numeric,   ///< "1:2:05"
    };
    struct Options {
        std::string Prefix, Suffix;
        std::string CompletedText;  ///< shown without the prefix and suffix
        FormatSpecificity Format = FormatSpecificity::Basic;
        std::function<void()> Completed;  ///< called once in the controller's lifetime
    };

    explicit CountdownLabelController(toolkit::Label& label)
        : CountdownLabelController(label, {}) {}
    CountdownLabelController(toolkit::Label& label, Options options)
        : _label(label), _options(std::move(options)) {}

    /// Completes immediately if that time has passed.
    void Start(base::UtcTime target);
    /// Stops the countdown and clears the label.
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
