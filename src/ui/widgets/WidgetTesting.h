#pragma once

#include <gtest/gtest.h>

#include "ui/foundation/InterfaceTesting.h"

namespace ui {

/// For tests: shows the document of one widget at a time, and simulates touches.
class WidgetTest : public testing::Test {
protected:
    explicit WidgetTest(std::map<std::string, std::string> documents = {})
        : Test(std::move(documents)) {}

    template <class T>
    T& Show(const std::string& document = std::string(toolkit::TypeName<T>())) {
        Document = Test.Interface.Documents().Layout(document)->Instantiate();
        Panel.Root().Add(Document);
        Test.Application.Run(2);
        return *Document->Q<T>();
    }
    /// Removes the document and adds it again, as tabs and lists do.
    void LeaveAndComeBack() {
        Document->RemoveFromHierarchy();
        Panel.Root().Add(Document);
        Test.Application.Run(2);
    }
    void Pointer(toolkit::PointerInput::Kind what, toolkit::Vector2 at, int finger = 1) {
        Test.Touch(Panel, what, at, finger);
    }
    void Tap(const toolkit::Element& widget) { Test.Tap(widget); }

    TestInterface Test;
    toolkit::Panel& Panel = Test.Interface.PanelOf({.FixedScale = 1});
    std::shared_ptr<toolkit::Element> Document;
};

}  // namespace ui
