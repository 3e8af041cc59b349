#pragma once

#include "VEXHybAssemble.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKyReport.h"
#include "VEXKyReportStack.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/TopOperators.h"

using Sizes = std::vector<double>;

/// Breaks bodies and measures their pieces.
class GlobalBreak : public TopOperators {
protected:
  std::unique_ptr<VEXKyGlobalBreakOper> oper{VEXCreateTopKyGlobalBreakOp(&factory, &data)};

  static VEXListPtrVEXBody List(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return list;
  }
  VEXBody* Joined(VEXListPtrVEXBody parts) {
    VEXBody* whole = Run(VEXCreateTopAssemble(&factory, &data, parts));
    for (VEXBody* part : parts)
      factory.Remove(part, 1);
    return whole;
  }
  int Break(std::initializer_list<VEXBody*> bodies, std::initializer_list<VEXBody*> cuttings) {
    oper->SetElementsToBreak(List(bodies));
    oper->SetCuttingElements(List(cuttings));
    return oper->Run();
  }
  static double SizeOf(const VEXBody* body) {
    const VEXMassProperties3D mass(body);
    return body->GetDimension() == 2 ? mass.GetArea() : mass.GetLength();
  }
  Sizes Result(int body) { // smallest first
    VEXListPtrVEXBody pieces;
    Sizes sizes;
    oper->GetResult(body, pieces);
    for (const VEXBody* piece : pieces)
      sizes.push_back(std::round(1000 * SizeOf(piece)) / 1000);
    std::sort(sizes.begin(), sizes.end());
    return sizes;
  }
  void RemoveResults() {
    VEXListPtrVEXBody pieces;
    oper->GetResults(pieces);
    for (VEXBody* piece : pieces)
      factory.Remove(piece, 1);
  }
  std::string Used(int cuttings, int body = 1) {
    VEXBaseUnknown_var stack, report;
    oper->GetReport(body, *stack.Out());
    static_cast<VEXKyReportStack*>(static_cast<VEXBaseUnknown*>(stack))->GetReport(1, *report.Out());
    std::string used;
    for (int i = 1; i <= cuttings; ++i)
      used += static_cast<VEXKyReport*>(static_cast<VEXBaseUnknown*>(report))->GetReport(i) == S_OK ? 'y' : 'n';
    return used;
  }
};
