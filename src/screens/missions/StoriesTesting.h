#pragma once

#include <vector>

#include "missions/testing/MissionsTest.h"
#include "screens/ScreensTesting.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/widgets/ScreenTesting.h"

namespace ui {

/// The screens of a player whose server has the game's own missions. The messages that they send to
/// the game are collected in `Sent`.
class StoriesTest : public missions::MissionsTest {
protected:
    using Outputs = TestScreens::Outputs;

    StoriesTest();
    ~StoriesTest() override;

    /// Replaces the screens by new ones of that width.
    void Reopen(Outputs output, float width);
    /// Runs the client and the screens for that long.
    void Run(float seconds = 1);
    void RunUntil(const std::function<bool()>& condition);
    template <class T>
    T Await(const base::Task<T>& task) {
        RunUntil([&] { return task.IsDone(); });
        return task.Get();
    }
    void Tap(const toolkit::Element& element);

    /// Returns the last message if it is a `T`, otherwise null.
    template <class T>
    std::shared_ptr<const T> LastSent() const {
        return Sent.empty() ? nullptr : std::dynamic_pointer_cast<const T>(Sent.back().Message);
    }

    std::vector<UICommand> Sent;
    std::optional<TestScreens> Stage;

private:
    base::Subscription _messages;
};

}  // namespace ui
