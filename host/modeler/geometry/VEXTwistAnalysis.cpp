/*
 * Samples the normal on a grid of 41 by 41 places within the limits and compares each one with the
 * latest usable normals before it in both directions. Run ends after the row in which a turnover
 * shows; IsTwisted runs it if there is no answer yet.
 */
#include "VEXTwistAnalysis.h"

#include <algorithm>
#include <optional>

int VEXTwistAnalysis::Run() {
  constexpr int n = 40;
  std::vector<std::optional<VEXMathDirection>> before(n + 1);
  _twisted = 0;
  for (int i = 0; i <= n && !_twisted; ++i) {
    std::optional<VEXMathDirection> last;
    for (int j = 0; j <= n; ++j) {
      VEXSurParam at;
      at.SetParam(double(i) / n, double(j) / n, _limits);
      VEXMathVector du, dv;
      VEXMathDirection here;
      _surface->EvalFirstDeriv(at, du, dv);
      const bool isPole = std::min(du.Norm(), dv.Norm()) <= 1e-12 * std::max(du.Norm(), dv.Norm()); // all noise there
      if (isPole || !_surface->EvalNormal(at, here)) // a fold may run right through here
        continue;
      // Skipped places leave the former normal standing, so the comparison reaches across them.
      // Below -0.5 the directions are more than 120 degrees apart.
      for (const auto& beside : {last, before[static_cast<std::size_t>(j)]})
        if (beside && here * *beside < -0.5) // a sharp bend does not go that far
          _twisted = 1;
      before[static_cast<std::size_t>(j)] = last = here;
    }
  }
  return 0;
}

int VEXTwistAnalysis::IsTwisted() {
  if (_twisted < 0)
    Run();
  return _twisted;
}
