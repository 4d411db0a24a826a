/*
 * Holds the non-template half of a drawer that is moved by a style sheet transition. One function
 * switches the class that starts the transition and returns a sequence of matching length, and the
 * other replaces the body with an instance of a layout document. Neither keeps state between
 * calls.
 */
#include "ui/drawers/SideDrawerBaseOverlay.h"

#include "engine/device/Log.h"
#include "ui/foundation/UserInterface.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/foundation/tween/MarbolenTween.h"

namespace ui::detail {

namespace {
constexpr float Seconds = 0.25f;  // duration of the transition in the style sheet
}

std::shared_ptr<engine::Sequence> SlideDrawer(ScreenBase& drawer, bool isIn,
                                              ScreenBase::Callback done) {
    const auto sequence = MarbolenTween::MarbolenTweenSequence();
    // Changes the class one frame later, because a transition needs an earlier state to start from.
    sequence->InsertCallback(
        0, WhileAlive(drawer, [&drawer, isIn] { drawer.EnableClass("drawer--animate-in", isIn); }));
    // The interval moves nothing itself. It holds back `done` until the transition has had time to
    // finish, so `Seconds` must change along with the style sheet.
    sequence->AppendInterval(Seconds);
    sequence->OnComplete = std::move(done);
    PlayAudioEvent(isIn ? AudioEvents::DrawerOpen : AudioEvents::DrawerClose);
    return sequence;
}

toolkit::Element* FillDrawer(ScreenBase& drawer, const std::string& container,
                             const std::string& document) {
    const auto fail = [](const std::string& what, const std::string& name) {
        engine::Log::Error("SideDrawerBaseOverlay > LoadAndAttachContent > " + what + " '" + name +
                           "' not found!");
        return nullptr;
    };
    toolkit::Element* const into = drawer.Q(container);
    if (!into) return fail("ContentContainerName", container);
    // Comes before the checks on the document, so an empty or unknown name leaves the container
    // empty and not with its previous body.
    into->Clear();
    if (document.empty()) return nullptr;
    const toolkit::TemplatePtr layout = UserInterface::Current().Documents().Layout(document);
    if (!layout) return fail("ContentAddressable", document);
    const toolkit::ElementPtr body = layout->Instantiate();
    body->InlineStyle().SetFlexGrow(1);
    into->Add(body);
    return body.get();
}

}  // namespace ui::detail
