/*
 * Gives the break tests an operator, ways to build what it breaks, and ways to reduce its results
 * to numbers. A test sets modes on the operator, calls Break, and then reads sizes, reports or
 * diagnostics, which describe the last run. Bodies and reports are numbered from 1 in the order in
 * which they were given.
 */
#pragma once

#include "VEXHybAssemble.h"
#include "VEXKyGlobalBreakOper.h"
#include "VEXKyRelimitationReport.h"
#include "VEXKyReport.h"
#include "VEXKyReportStack.h"
#include "VEXKyTopologyServices.h"
#include "VEXTopMeasures.h"
#include "host/modeler/topology/TopOperators.h"

using Sizes = std::vector<double>;

/// Breaks bodies and measures their pieces.
class GlobalBreak : public TopOperators {
protected:
  // Settings last from one Break to the next; a test that needs a fresh start replaces the
  // operator.
  std::unique_ptr<VEXKyGlobalBreakOper> oper{VEXCreateTopKyGlobalBreakOp(&factory, &data)};

  static VEXListPtrVEXBody List(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody list;
    for (VEXBody* body : bodies)
      list.Append(body);
    return list;
  }
  // The parts are removed once they are joined, so the caller must not use them again.
  VEXBody* Joined(VEXListPtrVEXBody parts) {
    VEXBody* whole = Run(VEXCreateTopAssemble(&factory, &data, parts));
    for (VEXBody* part : parts)
      factory.Remove(part, 1);
    return whole;
  }
  VEXBody* LineOn(VEXSurface* surface, const VEXMathPoint2D& from, const VEXMathPoint2D& to) { // in its parameters
    VEXCurve* line =
        factory.CreatePLine(surface, surface->CreateParam(from.x, from.y), surface->CreateParam(to.x, to.y));
    return Run(VEXCreateTopWire(&factory, &data, 1, &line, nullptr, nullptr));
  }
  // A null body is passed on and keeps its place in the numbering.
  int Break(std::initializer_list<VEXBody*> bodies, std::initializer_list<VEXBody*> cuttings) {
    oper->SetElementsToBreak(List(bodies));
    oper->SetCuttingElements(List(cuttings));
    return oper->Run();
  }
  static double SizeOf(const VEXBody* body) {
    const VEXMassProperties3D mass(body);
    return body->GetDimension() == 2 ? mass.GetArea() : mass.GetLength();
  }
  // Rounded to three decimals and sorted, so that tests can compare lists exactly, whatever order
  // the pieces come in: 2 + sqrt(50) becomes 9.071.
  static Sizes SizesOf(const VEXListPtrVEXBody& pieces) {
    Sizes sizes;
    for (const VEXBody* piece : pieces)
      sizes.push_back(std::round(1000 * SizeOf(piece)) / 1000);
    std::sort(sizes.begin(), sizes.end());
    return sizes;
  }
  Sizes Result(int body) { // smallest first
    VEXListPtrVEXBody pieces;
    oper->GetResult(body, pieces);
    return SizesOf(pieces);
  }
  void RemoveResults() {
    VEXListPtrVEXBody pieces;
    oper->GetResults(pieces);
    for (VEXBody* piece : pieces)
      factory.Remove(piece, 1);
  }
  /// Of the first body: what its relimitation report hands out, smallest first.
  Sizes NotRelimited() {
    VEXBaseUnknown_var stack, report;
    oper->GetReport(1, *stack.Out());
    const auto* reports = static_cast<VEXKyReportStack*>(static_cast<VEXBaseUnknown*>(stack));
    VEXListPtrVEXBody pieces;
    for (int i = 1; i <= reports->GetNbReports(); ++i) {
      reports->GetReport(i, *report.Out());
      // The stack may hold reports of other kinds, which are passed over.
      if (const auto* one = dynamic_cast<const VEXKyRelimitationReport*>(static_cast<VEXBaseUnknown*>(report)))
        one->GetRelimitBody(pieces);
    }
    return SizesOf(pieces);
  }
  // One letter for each cutting body in the order given: "yn" means that the first of two took
  // part and the second didn't.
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
