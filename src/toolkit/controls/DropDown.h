#pragma once

#include "toolkit/controls/Button.h"

namespace toolkit {

/// Shows the selected one of several texts. Pressing it opens the list of choices on top of the
/// panel.
class DropDown : public Field<std::string> {
public:
    DropDown();
    ~DropDown() override;

    const std::vector<std::string>& Choices() const { return _choices; }
    /// Closes the open list if the choices have changed.
    void SetChoices(std::vector<std::string> choices);
    /// Returns the index of the selected choice, or -1.
    int Index() const;
    void SetIndex(int index);
    void SetValueWithoutNotify(const std::string& value) override;

    void Open();
    void Close();

protected:
    void DeclareLimits(Attributes& attributes) const override;

private:
    std::vector<std::string> _choices;
    std::shared_ptr<Button> _shown = std::make_shared<Button>();
    ElementPtr _menu;  // covers the whole panel, so that a press outside the list closes it
};

}  // namespace toolkit
