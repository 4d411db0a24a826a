/*
 * Passes expressions from content to an evaluator that the host program installs. The service
 * asset itself holds no state; the evaluator is shared by all simulations in the process.
 */
#include "simulation/variables/ExpressionService.h"

#include "base/Exception.h"
#include "base/Text.h"
#include "simulation/model/SimulationConfig.h"

namespace simulation {

namespace {
// Not guarded by a lock, which is why it has to be set before simulations start.
std::unique_ptr<IExpressionEvaluator> installed;
}

const ExpressionService* ExpressionService::Get(const Frame& f) {
    return f.FindAsset(f.Context().SimulationConfig<SimulationConfig>().ExpressionService);
}

void ExpressionService::SetExpressionEvaluator(std::unique_ptr<IExpressionEvaluator> evaluator) {
    // Replaces and destroys the previous evaluator. Passing null uninstalls it, after which
    // evaluation throws.
    installed = std::move(evaluator);
}

FP ExpressionService::EvaluateExpressionToFP(std::string_view id, std::string_view expression,
                                             std::string_view parameterSignature,
                                             std::span<const TrovVariable> parameters) const {
    if (!installed) throw base::InvalidOperationError("No expression evaluator is installed");
    return installed->EvaluateExpressionToFP(id, expression, parameterSignature, parameters);
}

FP ExpressionService::EvaluateExpressionToFP(std::string_view id,
                                             std::span<const std::string> lines,
                                             std::string_view parameterSignature,
                                             std::span<const TrovVariable> parameters) const {
    // Joins the lines into one text and indents each by a tab: "a" and "b" become "\ta\n\tb".
    return EvaluateExpressionToFP(id, "\t" + base::Join(lines, "\n\t"), parameterSignature,
                                  parameters);
}

}  // namespace simulation
