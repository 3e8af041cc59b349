#pragma once

#include "VEXEdge.h"
#include "VEXKyCurvatureAnalysis.h"

/// A comb without a panel on an edge. It follows with RefreshAnalysis, and ends by its delayed
/// destruction.
inline VEXKyCurvatureAnalysis* ShowComb(VEXEdge* edge, VEXFrmEditor* editor, unsigned more = 0) {
  using Analysis = VEXKyCurvatureAnalysis;
  VEXKyCurvatureParameters wanted(Analysis::Curvature | Analysis::AutomaticAmplitude | Analysis::Teeth |
                                      Analysis::Envelope | Analysis::ByLength | Analysis::InViews | more,
                                  101, 1, VEXMathPlane());
  constexpr int withoutPanel = 0;
  auto* analysis = new Analysis(&wanted, 1, 1, 1, withoutPanel, editor);
  VEXListPtrVEXEdge edges;
  edges.Append(edge);
  analysis->AddCurves(&edges, nullptr);
  analysis->SetVisibility(1, 1);
  analysis->RefreshAnalysis(-1);
  return analysis;
}
