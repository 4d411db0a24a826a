/*
 * Adds callbacks to the image loading of the base class. `SetImage` queues a callback and sets the
 * key, the base class reports the end of the load through `Loaded`, and `Answer` empties the
 * queue. `Release` and the destructor empty it as well, with null, so no request stays unanswered.
 * `_isThere` and `_image` keep the last result for repeated requests.
 */
#include "ui/widgets/base/TrovImage.h"

#include "base/Unhandled.h"
#include "engine/device/Log.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/look/Image.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

namespace {

const toolkit::ImagePtr& MissingTexture() {
    static const toolkit::ImagePtr pink = [] {
        engine::Image pixel(1, 1);
        pixel.Pixels = {255, 105, 180, 255};
        return std::make_shared<toolkit::Bitmap>(pixel);
    }();
    return pink;
}

}  // namespace

TrovImage::~TrovImage() { Answer(nullptr); }

void TrovImage::SetImage(const std::string& key, Completed completed) {
    if (key.empty()) {
        engine::Log::Warning("TrovImage::SetImageAsync() addressable name is invalid.");
        Release();
        if (completed) completed(nullptr);
        return;
    }
    const bool isNew = key != ImageKey();
    if (!isNew && _isThere) {
        if (completed) completed(_image);
        return;
    }
    // Only a new key pushes out the callbacks that wait. A repeated key that is still loading
    // joins the queue, and one load answers them all.
    const auto replaced = isNew ? std::exchange(_waiting, {}) : std::vector<Completed>();
    if (completed) _waiting.push_back(std::move(completed));
    if (isNew) {
        _isThere = false;
        ReadinessStatus().SetStatus(ReadinessState::NotReady);
        // The callback has to be queued by now, because the load can end within this call.
        SetImageKey(key);
    }
    // Comes last, so that a callback that requests an image itself finds the new key and queue in
    // place.
    for (const Completed& answer : replaced) answer(nullptr);
}

void TrovImage::SetImageIfThere(const std::string& key, Completed completed) {
    SetVisible(this, !key.empty());
    if (key.empty()) return Release();
    SetImage(key, WhileAlive(*this, [this, key, completed = std::move(completed)](
                                        const toolkit::ImagePtr& image) {
                 // The null that a replaced request receives must not hide the element, which now
                 // belongs to another key.
                 if (key != ImageKey()) return;
                 SetVisible(this, image != nullptr);
                 if (completed) completed(image);
             }));
}

void TrovImage::Release() {
    _isThere = false;
    _image = nullptr;
    SetImageKey("");
    Answer(nullptr);
}

void TrovImage::Loaded(const toolkit::ImagePtr& image) {
    if (!image) SetBackgroundImage(*this, MissingTexture());
    // Also set for a missing image, so that asking for the same key again gets null at once.
    _isThere = true;
    _image = image;
    Answer(image);
}

void TrovImage::Answer(const toolkit::ImagePtr& image) {
    // The queue is emptied before the calls, so a callback can make a new request without
    // disturbing this loop.
    const auto waiting = std::exchange(_waiting, {});
    for (const Completed& answer : waiting) {
        try {
            answer(image);
        } catch (...) {  // the other callbacks must still be called
            base::ReportUnhandled(std::current_exception(), "a callback waiting for an image");
        }
    }
}

void TrovImage::DeclareAttributes(toolkit::Attributes& attributes) const {
    AsyncImage::DeclareAttributes(attributes);
    attributes.Add<std::string>("previz-image", [](Element& element, const std::string& key) {
        static_cast<TrovImage&>(element).PrevizImage = key;
    });
}

}  // namespace ui
