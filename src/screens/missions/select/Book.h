#pragma once

#include "screens/missions/select/VolumeData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// How many missions of a book the player has completed: "progress-text", and "fill" in its bar.
class BookProgressBar final : public VisualElementWithSubscriptions {
public:
    void SetData(int total, int completed);
};

/// A book of the story: a comic with its cover, title and progress, or why it is locked.
class Book final : public VisualElementWithSubscriptionsOf<BookData> {
public:
    Book();

    std::function<void(Book&)> OnSelected;

protected:
    void Bind() override;

private:
    PressHandler _press;
};

}  // namespace ui
