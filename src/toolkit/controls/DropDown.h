#pragma once

#include "toolkit/controls/Button.h"

namespace toolkit {

/// Shows one of several texts; a press opens the list of them on top of the panel.
class DropDown : public Field<std::string> {
public:
    DropDown();
    ~DropDown() override;

    const std::vector<std::string>& Choices() const { return _choices; }
    /// Others close the open list.
    void SetChoices(std::vector<std::string> choices);
    /// The chosen one's place among the choices, or -1.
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
    ElementPtr _menu;  // over the whole panel, so that a press elsewhere closes it
};

}  // namespace toolkit
