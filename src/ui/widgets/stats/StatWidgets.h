#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/foundation/tween/StillElement.h"

namespace ui {

struct StatMeterData {
    std::string StatLabel;
    float Percentage = 0;  ///< from 0 to 1
};

/// A labeled meter. Its bars "bar-1" to "bar-3" fill together behind their masks. It has the class
/// "full" while it is full.
class StatMeter : public VisualElementWithSubscriptions {
public:
    void SetData(const StatMeterData& data);
    void SetLabel(const std::string& text);
    void SetValue(float percentage, bool animate = false);
    void SetValue(int current, int max, bool animate = false);

private:
    Animation _animSetValue{*this};
};

/// An icon, a label and a value: "stat-icon", "stat-label" and "stat-value".
class StatGroup : public VisualElementWithSubscriptions {
public:
    /// Shows an image from the style sheets.
    void SetData(const std::string& iconClass, const std::string& label, const std::string& value);
    /// Shows the image with that key.
    void SetDataAddressable(const std::string& iconKey, const std::string& label,
                            const std::string& value);

private:
    void SetTexts(const std::string& label, const std::string& value);

    std::string _iconClass;
};

/// Labels and values, one below the other in "contents".
class StatNumberList : public VisualElementWithSubscriptions {
public:
    void ClearList();
    void AddRow(const std::string& label, const std::string& stat);
};

/// One line of `GearAttributes`: "icon" and the label "stat".
class StatAttribute : public toolkit::Element {
public:
    void SetData(const std::string& iconClass, const std::string& stat);
};

/// A titled list of attributes in "attributes-container", each an instance of the document
/// "StatAttribute".
class GearAttributes : public VisualElementWithSubscriptions {
public:
    struct Attribute {
        std::string IconClass, Stat;
    };
    void SetData(const std::vector<Attribute>& attributes);
    void AddAttribute(const std::string& iconClass, const std::string& stat);
};

}  // namespace ui
