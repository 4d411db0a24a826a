/*
 * Declares controls that show a number as a position between two limits. The base class holds the
 * limits and clamps the value, while a derived class implements Show to move or size its own
 * parts. The slider also changes the value by pointer.
 */
#pragma once

#include "toolkit/controls/Field.h"

namespace toolkit {

/// A number between two limits.
class RangeField : public Field<float> {
public:
    float Low() const { return _low; }
    float High() const { return _high; }
    void SetLow(float low);
    void SetHigh(float high);
    void SetValueWithoutNotify(const float& value) override;

protected:
    void DeclareLimits(Attributes& attributes) const override;
    // Runs whenever the value or a limit is set, possibly with an unchanged share, so it should be
    // cheap and repeatable.
    virtual void Show(float share) = 0;  // 0 to 1
    float Share() const;

private:
    float _low = 0, _high = 100;
};

/// A handle on a track. Pressing the track moves the handle there.
class Slider : public RangeField {
public:
    Slider();

    Element& Handle() { return *_handle; }
    Element& Track() { return *_track; }

protected:
    void Show(float share) override;

private:
    void DragTo(Vector2 position);

    ElementPtr _track = std::make_shared<Element>();
    ElementPtr _handle = std::make_shared<Element>();
    // The pointer that drags the handle, or -1; others are ignored meanwhile.
    int _pointer = -1;
};

/// Shows the progress of something.
class ProgressBar : public RangeField {
public:
    ProgressBar();

    void SetTitle(const std::string& title) { _title->SetText(title); }

    void DeclareAttributes(Attributes& attributes) const override;

protected:
    void Show(float share) override;

private:
    ElementPtr _track = std::make_shared<Element>();
    ElementPtr _fill = std::make_shared<Element>();
    std::shared_ptr<toolkit::Label> _title = std::make_shared<toolkit::Label>();
};

}  // namespace toolkit
