/*
 * Keeps one `Marketing` for the whole process, at first an object whose methods do nothing, so
 * callers needn't check for null.
 */
#include "engine/services/Marketing.h"

namespace engine {
namespace {

class NoMarketing : public Marketing {
public:
    // Drops the callback without calling it, so no device id arrives.
    void Initialize(std::function<void(std::string)>) override {}
    void SetUser(const std::string&) override {}
    void SetAge(int) override {}
    void SetTracking(bool) override {}
    void RestrictToChild() override {}
    void ReportPurchase(const std::string&, const std::string&, double,
                        const std::string&) override {}
    void ReportTutorial(const std::string&) override {}
};

std::shared_ptr<Marketing>& Instance() {
    static std::shared_ptr<Marketing> instance = std::make_shared<NoMarketing>();
    return instance;
}

}  // namespace

Marketing& Marketing::Current() { return *Instance(); }
void Marketing::SetCurrent(std::shared_ptr<Marketing> marketing) {
    // The previous object loses an owner here, so references from `Current` mustn't be kept across
    // this call.
    Instance() = marketing ? std::move(marketing) : std::make_shared<NoMarketing>();
}

}  // namespace engine
