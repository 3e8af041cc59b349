#pragma once

#include "VEXMathDirection.h"
#include "VEXPieceToKeep.h"
#include "VEXRawColl.h"
#include "VEXTopOperator.h"

/// Breaks wires and surfaces by points, wires and surfaces: each body falls into the parts between its cuts. Bodies and
/// cutting elements are numbered from 1, as they were given; they stay as they are. Run answers 1 when it has done
/// something. Results that nobody takes leave the factory with the next run, the next bodies or the operator.
class VEXKyGlobalBreakOper : public VEXTopOperator {
public:
  VEXKyGlobalBreakOper(VEXGeoFactory* factory, VEXTopData* data) : VEXTopOperator(factory, data, 1, nullptr) {}

  virtual HRESULT SetCuttingElements(const VEXListPtrVEXBody&) = 0;
  virtual HRESULT SetElementsToBreak(const VEXListPtrVEXBody&) = 0;
  virtual HRESULT SetExtrapolationMode(int) = 0;          // wires that miss each other: 0 stay as they are, else grow
  virtual HRESULT SetDirectionMode(unsigned char) = 0;    // 1: they meet as seen along the direction
  virtual HRESULT SetRelimitationMode(unsigned char) = 0; // 1: pieces get geometry that ends where they end
  virtual HRESULT SetKeepOrdersMode(unsigned char) = 0;   // 1: with the orders of the old one
  virtual HRESULT SetDirection(const VEXMathDirection*) = 0;
  virtual HRESULT SetOrders(int u, int v) = 0;                          // greatest ones of new geometry
  virtual HRESULT SetDeassembleMode(unsigned char) = 0;                 // 1: a body for each cell
  virtual HRESULT SetExplodeMode(unsigned char) = 0;                    // 1: no cuts, but a body for each arc or patch
  virtual HRESULT SetWireSplitMode(unsigned char) = 0;                  // 1: no cuts, but pieces of equal length
  virtual HRESULT SetNbWirePieces(int) = 0;                             // of that kind
  virtual HRESULT SetDeviationMode(unsigned char) = 0;                  // 1: new geometry is compared with the old one
  virtual HRESULT SetPiecesToKeep(const VEXListPtrVEXPieceToKeep&) = 0; // the operator's from now on

  // The bodies are the caller's from now on, the records stay the operator's. Without a number what is found is added.
  virtual HRESULT GetResultsAndPieces(VEXListPtrVEXBody&, VEXListPtrVEXPieceToKeep&) = 0;
  virtual HRESULT GetResults(VEXListPtrVEXBody&) = 0;
  virtual HRESULT GetResultAndPieces(int body, VEXListPtrVEXBody&, VEXListPtrVEXPieceToKeep&) = 0;
  virtual HRESULT GetResult(int body, VEXListPtrVEXBody&) = 0;
  using VEXTopOperator::GetResult;

  virtual HRESULT GetReport(int body, VEXBaseUnknown*&) = 0; // a VEXKyReportStack, with a reference
  virtual HRESULT GetMaxDeviation(double&, VEXMathPoint&) = 0;
  virtual HRESULT GetRelimitationDeviation(double&, VEXMathPoint&) = 0;
  virtual HRESULT SetGlobalCuttingMode(unsigned char) = 0; // 1: surfaces are cut by all elements together
  /// The first failure: 0 and 1 a cutting element missed, in space or along the direction, 6 and 7 likewise between two
  /// wires; 2 a cut that does not divide the body, 3 no way to extend a wire, 4 nothing was divided, 5 a piece without
  /// new geometry. 8 none.
  virtual int GetDiagnostic() = 0;
  virtual HRESULT SetPiecesPerBodyMode(unsigned char) = 0;
  /// Which ends may grow, of each body and of each cutting element: -1 start, 1 end, 2 both, 0 whichever is nearer.
  virtual HRESULT SetExtrapolationSides(const VEXRawCollint& bodies, const VEXRawCollint& cuttings) = 0;
};

VEXKyGlobalBreakOper* VEXCreateTopKyGlobalBreakOp(VEXGeoFactory*, VEXTopData*); // null without one of them
