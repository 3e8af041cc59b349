/*
 * Declares an operator that breaks bodies by cutting elements, splits wires into equal pieces or
 * takes bodies apart, and holds its settings, results and reports. The setters written out here
 * only store a value, which takes effect at the next Run. Breaking goes from the cut to the pieces
 * and on to their relimitation and deviation, while Temporary owns what is needed only in between.
 * Bodies are known by their number from 1. The steps share _context, to which a Turn lends a
 * journal for one stretch of work, so what reads that journal must run while the Turn lives.
 */
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "VEXKyGlobalBreakOper.h"
#include "VEXKyReportStack.h"
#include "VEXKyWireExtension.h"
#include "VEXTemporary.h"

/// What the global break does, one source for each verb. While a body is broken, everything is reported into a journal
/// of its own, which joins that of the caller afterwards: so its reports tell of this body alone.
class VEXKyGlobalBreakOperImpl : public VEXKyGlobalBreakOper {
public:
  VEXKyGlobalBreakOperImpl(VEXGeoFactory* factory, VEXTopData* data)
      : VEXKyGlobalBreakOper(factory, data), _factory(factory) {}
  ~VEXKyGlobalBreakOperImpl() override;

  HRESULT SetCuttingElements(const VEXListPtrVEXBody&) override;
  HRESULT SetElementsToBreak(const VEXListPtrVEXBody&) override;
  HRESULT SetExtrapolationMode(int mode) override { return Set(_extrapolation, mode); }
  HRESULT SetDirectionMode(unsigned char mode) override { return Set(_seesAlong, mode); }
  HRESULT SetRelimitationMode(unsigned char mode) override { return Set(_relimits, mode); }
  HRESULT SetKeepOrdersMode(unsigned char mode) override { return Set(_keepsOrders, mode); }
  HRESULT SetDirection(const VEXMathDirection*) override;
  HRESULT SetOrders(int u, int v) override;
  HRESULT SetDeassembleMode(unsigned char mode) override { return Set(_deassembles, mode); }
  HRESULT SetExplodeMode(unsigned char mode) override { return Set(_explodes, mode); }
  HRESULT SetWireSplitMode(unsigned char mode) override { return Set(_splitsWires, mode); }
  HRESULT SetNbWirePieces(int number) override { return Set(_numberOfWirePieces, number); }
  HRESULT SetDeviationMode(unsigned char mode) override { return Set(_measures, mode); }
  HRESULT SetPiecesToKeep(const VEXListPtrVEXPieceToKeep&) override;
  HRESULT GetResultsAndPieces(VEXListPtrVEXBody&, VEXListPtrVEXPieceToKeep&) override;
  HRESULT GetResults(VEXListPtrVEXBody&) override;
  HRESULT GetResultAndPieces(int body, VEXListPtrVEXBody&, VEXListPtrVEXPieceToKeep&) override;
  HRESULT GetResult(int body, VEXListPtrVEXBody&) override;
  using VEXKyGlobalBreakOper::GetResult;
  HRESULT GetReport(int body, VEXBaseUnknown*&) override;
  HRESULT GetMaxDeviation(double&, VEXMathPoint&) override;
  HRESULT GetRelimitationDeviation(double&, VEXMathPoint&) override;
  HRESULT SetGlobalCuttingMode(unsigned char mode) override { return Set(_cutsTogether, mode); }
  int GetDiagnostic() override { return _diagnostic; }
  HRESULT SetPiecesPerBodyMode(unsigned char mode) override { return Set(_givesPiecesPerBody, mode); }
  HRESULT SetExtrapolationSides(const VEXRawCollint& bodies, const VEXRawCollint& cuttings) override;

  int Run() override;

private:
  using Temporary = VEXTemporary<VEXBody>;
  using PieceRecords = std::vector<std::unique_ptr<VEXPieceToKeep>>;
  // GetDiagnostic hands these out as plain numbers, so callers see the values themselves. 0 is a
  // real problem here, and 8 stands for none.
  enum Diagnostic {
    MissedInSpace = 0,
    MissedAlongDirection = 1,
    CutTooShort = 2,
    NotExtended = 3,
    NotDivided = 4,
    NotRelimited = 5,
    WiresMissedInSpace = 6,
    WiresMissedAlongDirection = 7,
    NoProblem = 8
  };
  struct Result { // of one body
    VEXListPtrVEXBody bodies;
    VEXListPtrVEXPieceToKeep pieces;
    bool isTaken = false;
  };
  struct Deviation {
    double distance = 0;
    VEXMathPoint place;
  };
  class Turn; // of one body, with its journal
  using Growth = VEXKyWireExtension::Growth;

  // No range is checked. The branches on modes such as _explodes, _relimits and _deassembles
  // compare with exactly 1, so a 2 counts there like a 0. Both arguments deduce the same T, so a
  // setter whose parameter differs in type from its field does not compile.
  template <class T> static HRESULT Set(T& kept, const T& value) {
    kept = value;
    return S_OK;
  }
  Result* Find(int body);
  void DropUntakenResults();
  void Note(Diagnostic); // the first one stays
  void ForgetShortCuts();

  // Tools
  Temporary Hold(VEXBody* body) { return Temporary(body, 1, _context.GetJournal()); }
  // Hold takes the journal that _context has at the moment of the call. A holder made during a
  // Turn must therefore end before it, as the Turn then gives that journal away.
  Temporary NewBody() { return Hold(_factory->CreateBody()); }
  VEXBody* Assemble(VEXListPtrVEXBody&, double factor);
  VEXListPtrVEXBody TakeApart(VEXBody*, unsigned char byDomains);

  // Algorithms
  bool StartsWithWire() const;
  bool IsReadyToCut();
  HRESULT BreakOneByOne();
  void Break(int number, VEXKyReportStack&);
  VEXBody* Cut(int number, VEXKyReportStack&, Growth*); // with its reports
  void ForgetCarriers(const VEXBody* cut, const VEXBody* body);
  HRESULT TrimTogether();
  void TrimShells(const std::vector<Temporary>& cuts, const VEXRawCollint& numbers);
  void StoreTrimmed(int number, const VEXBody* shell, VEXListPtrVEXBody&, VEXListPtrVEXPieceToKeep&);
  HRESULT Explode();
  HRESULT SplitWires();
  VEXListPtrVEXBody SplitWire(VEXEdge*);

  // Cuts: points or wires on the body, null without any.
  VEXBody* Intersect(const VEXBody* body, const VEXBody* cutting, bool isNoted);
  VEXKyWireExtension GetExtension();
  VEXBody* CutByEach(int number, Growth*); // without growth, wires stay as long as they are
  VEXBody* CutOneBy(int number, int cutting, Growth*);
  VEXBody* CutByAll(VEXBody*, VEXKyReportStack&);
  VEXBody* JoinWires(VEXListPtrVEXBody&);
  VEXBody* FollowBody(VEXBody* cut, VEXBody* body);

  // Pieces
  VEXListPtrVEXBody Disconnect(VEXBody*, VEXBody* cut, const Growth&); // one for each part between the cuts
  // Replaces the pieces in place. Without a report stack, those that get no new geometry are
  // removed from the factory. Records, when given, must run parallel to the pieces: the record of
  // a failed piece is deleted, so nothing else may own it.
  void Relimit(VEXListPtrVEXBody& pieces, const VEXBody* body, VEXKyReportStack*,
               VEXListPtrVEXPieceToKeep* records = nullptr);
  VEXBody* Relimit(const VEXBody* piece);
  VEXBody* PrepareRelimitation(const VEXBody* piece);
  void MeasureDeviation(const VEXBody*, const VEXListPtrVEXBody& pieces);

  // Reports
  template <class Report, class Inputs> void AddReport(VEXKyReportStack&, Inputs);
  template <class Report> void AddCuttingReport(VEXKyReportStack&);
  void AddExtrapolationReport(VEXKyReportStack&, VEXBody* cut, VEXBody* body);
  void AddRelimitationReport(VEXKyReportStack&, const VEXBody*, const VEXListPtrVEXBody& left);

  VEXGeoFactory_var _factory; // lives as long as the operator
  VEXTopData _context;        // of the body that is being broken
  VEXListPtrVEXBody _cuttings, _bodies;
  /// They may leave the part before the run.
  std::vector<VEXBody_var> _heldCuttings, _heldBodies;
  // Body number n has slot n - 1. A trim that gives one merged result puts it into slot 0,
  // whichever bodies it came from.
  std::vector<Result> _results; // for each body
  std::vector<VEXVar<VEXKyReportStack>> _reports;
  // Result::pieces only points at records that one of these two owns, so neither may be emptied
  // while a result still refers to it.
  PieceRecords _piecesToKeep, _madePieces; // the latter go with results
  int _extrapolation = 0;
  VEXRawCollint _bodySides, _cuttingSides;
  std::optional<VEXMathDirection> _direction;
  unsigned char _seesAlong = 0, _relimits = 0, _keepsOrders = 0, _deassembles = 0, _explodes = 0, _splitsWires = 0,
                _measures = 1, _cutsTogether = 0, _givesPiecesPerBody = 0;
  int _orderU = 11, _orderV = 11, _numberOfWirePieces = 2;
  int _diagnostic = NoProblem;
  Deviation _greatest, _ofRelimitation;
};

/// The journal of the caller gets what was reported meanwhile.
class VEXKyGlobalBreakOperImpl::Turn {
public:
  explicit Turn(VEXKyGlobalBreakOperImpl& oper) : _oper(oper) {
    VEXTopData* data = oper.GetTopData();
    oper._context = VEXTopData(data->GetSoftwareConfiguration(), new VEXHDKJournalList);
  }
  // The destructor of a copy would find the caller's journal in _context and take it for its own.
  // Two nested Turns would end the same way, so one must be over before the next begins.
  Turn(const Turn&) = delete;
  Turn& operator=(const Turn&) = delete;
  // The journal is taken out before _context is overwritten, or its pointer would be lost. If the
  // caller has no journal, it is deleted here with all its records.
  ~Turn() {
    std::unique_ptr<VEXHDKJournalList> journal(_oper._context.GetJournal());
    _oper._context = *_oper.GetTopData();
    if (VEXHDKJournalList* ofCaller = _oper._context.GetJournal())
      ofCaller->InsertJournal(journal.release());
  }

private:
  VEXKyGlobalBreakOperImpl& _oper;
};
