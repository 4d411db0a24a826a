#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class SubScreenData : public VisualElementDataWithComputedProperties {};

/// A part of a screen that shows one content at a time. Each content is a layout document with its
/// own data.
class SubScreen : public VisualElementWithSubscriptionsOf<SubScreenData> {
public:
    Element* ActiveInstance() const { return _activeInstance.get(); }
    /// Replaces the current content. Throws `base::ArgumentError` if there is no such document.
    virtual void LoadContent(const std::string& document, const toolkit::DataPtr& data);
    void RemoveActiveInstance();

protected:
    void Bind() override;
    /// Returns the name of the part that contains the content.
    virtual std::string ContentContainerName() const { return "subscreen-content-container"; }
    virtual void UpdateNewContentInstance(Element& content) { content.AddClass("flex-grow"); }

private:
    toolkit::ElementPtr _activeInstance;
};

}  // namespace ui
