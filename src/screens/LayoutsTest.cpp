#include <gtest/gtest.h>

#include <filesystem>

#include "base/Files.h"
#include "engine/device/Log.h"
#include "screens/ScreensTesting.h"
#include "toolkit/example/ScoreCard.h"
#include "ui/foundation/screens/ScreenBase.h"

namespace ui {
namespace {

// Shows every layout document and checks that nothing is logged about missing or unknown parts.
TEST(Layouts, AreShownWithoutWarnings) {
    TestInterface test;
    toolkit::Documents& documents = test.Interface.Documents();
    documents.Registry().Add<example::ScoreCard>();
    toolkit::Panel& panel = test.Interface.PanelOf({});
    std::string complaints;
    const auto listening = engine::Log::Listen([&](const engine::Log::Message& message) {
        if (message.Type != engine::LogType::Information) complaints += message.Text + "\n";
    });
    // Scripts refer to screens by the IDs in this file. Only `ProcessingModal` has none, since it
    // merely waits for the server.
    const std::string texts = base::ReadFile("content/simulation/FrontEnd.json");
    for (const auto& file : base::ListFiles("content/layouts")) {
        const std::string name = file.Path.stem();
        complaints.clear();
        const auto layout = documents.Layout(name)->Instantiate();
        if (auto* screen = layout->Q<ScreenBase>()) {
            const bool isKnown = texts.find("/ScreenIDs/" + name + "\"") != std::string::npos;
            EXPECT_NE(isKnown, name == "ProcessingModal") << name;
            if (const ScreenDataPtr data = screen->MakeData()) screen->Setup(name, data, false);
        }
        panel.Root().Add(layout);
        test.RunSeconds(0.1f);
        layout->RemoveFromHierarchy();
        EXPECT_EQ(complaints, "") << name;
    }
}

}  // namespace
}  // namespace ui
