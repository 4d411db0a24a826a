#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class SubScreenData : public VisualElementDataWithComputedProperties {};

/// A place in a screen for one content at a time, each a layout document with data of its own.
class SubScreen : public VisualElementWithSubscriptionsOf<SubScreenData> {
public:
    Element* ActiveInstance() const { return _activeInstance.get(); }
    /// In the place of what there is. Throws where there is no such document.
    virtual void LoadContent(const std::string& document, const toolkit::DataPtr& data);
    void RemoveActiveInstance();

protected:
    void Bind() override;
    /// The name of the part that gets the content.
    virtual std::string ContentContainerName() const { return "subscreen-content-container"; }
    virtual void UpdateNewContentInstance(Element& content) { content.AddClass("flex-grow"); }

private:
    toolkit::ElementPtr _activeInstance;
};

}  // namespace ui
