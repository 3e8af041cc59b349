/*
 * Trims shells with the wires of their cuts in a single operation, and stores either one merged
 * result or one for each shell. Each body is first cut in a Turn of its own, then one more Turn
 * covers the joint trim. The trim counts shells by their place in its own list, and numbers leads
 * from there back to the bodies, so both lists must keep the same order.
 */
#include <algorithm>

#include "VEXKyBreakServices.h"
#include "VEXKyGlobalBreakOperImpl.h"
#include "VEXTrimMultiShell.h"
#include "VEXXHContext.h"

/// Cuts all surfaces in one go, and keeps what was asked for.
HRESULT VEXKyGlobalBreakOperImpl::TrimTogether() {
  if (!IsReadyToCut())
    return E_FAIL;
  _reports.clear();
  std::vector<Temporary> cuts;
  VEXRawCollint numbers; // of the shells
  for (int i = 1; i <= _bodies.Size(); ++i) {
    const auto& reports = _reports.emplace_back(VEXVar<VEXKyReportStack>::Take(new VEXKyReportStack));
    if (!_bodies[i])
      continue;
    const Turn turn(*this);
    // The outcome is not asked for: a body that fails is left out of numbers, and the others go
    // on.
    VEXXHContext::Run([&] {
      if (VEXBody* cut = Cut(i, *reports, nullptr)) {
        // Held with the caller's journal, since the cut outlives this Turn and the journal that
        // goes with it.
        cuts.emplace_back(cut, 1, GetTopData()->GetJournal());
        numbers.Append(i);
      }
    });
  }
  if (std::none_of(cuts.begin(), cuts.end(), [](VEXBody* cut) { return cut->GetNumberOfDomains() > 0; }))
    return E_FAIL;
  // With cuts on bodies 1 and 3, numbers is 1, 3. A piece to keep on shell 2 makes it 1, 3, 2, so
  // it need not ascend.
  for (const auto& piece : _piecesToKeep) // a shell without a cut may be kept whole
    if (const int shell = piece ? piece->GetShellIndex() : 0;
        _givesPiecesPerBody != 1 && shell > 0 && _bodies[shell] && !numbers.Locate(shell))
      numbers.Append(shell);
  const Turn turn(*this);
  const bool isDone = VEXXHContext::Run([&] { TrimShells(cuts, numbers); });
  return isDone && (_givesPiecesPerBody == 1 || _results[0].bodies.Size() > 0) ? S_OK : E_FAIL;
}

void VEXKyGlobalBreakOperImpl::TrimShells(const std::vector<Temporary>& cuts, const VEXRawCollint& numbers) {
  std::vector<Temporary> held;
  VEXListPtrVEXBody wires, shells;
  for (VEXBody* cut : cuts)
    for (VEXBody* wire : TakeApart(cut, 1)) {
      held.push_back(Hold(wire));
      wires.Append(wire);
    }
  for (const int number : numbers)
    shells.Append(_bodies[number]);
  if (wires.Size() == 0)
    return;
  const std::unique_ptr<VEXTrimMultiShell> trim(VEXPGMCreateTrimMultiShellByWires(_factory, &_context, wires, shells));
  if (_givesPiecesPerBody != 1) {
    PieceRecords toKeep; // by the numbers that the shells have here
    VEXListPtrVEXPieceToKeep listed;
    for (const auto& piece : _piecesToKeep)
      if (piece) { // on an unknown shell it keeps nothing
        // With numbers 1, 3, 2, a piece on shell 3 is passed on as shell 2. Locate gives 0 for a
        // shell that is not listed.
        toKeep.push_back(std::make_unique<VEXPieceToKeep>(numbers.Locate(piece->GetShellIndex()), piece->GetPoint()));
        listed.Append(toKeep.back().get());
      }
    trim->SetPiecesToKeep(listed);
  }
  trim->SetOption(0);
  trim->Run();
  if (_givesPiecesPerBody != 1) {
    VEXListPtrVEXBody result;
    if (VEXBody* kept = trim->GetResult())
      result.Append(kept);
    VEXListPtrVEXPieceToKeep pieces;
    for (const auto& piece : _piecesToKeep)
      pieces.Append(piece.get());
    // The shell of the first piece to keep serves as the reference. Without one it is null, and
    // StoreTrimmed neither relimits nor measures.
    StoreTrimmed(1, pieces[1] ? _bodies[pieces[1]->GetShellIndex()] : nullptr, result, pieces);
    return;
  }
  VEXHDKJournalList unused;
  const Temporary together(trim->GetResult(&unused), 1);
  for (int i = 1; i <= shells.Size(); ++i) {
    VEXListPtrVEXBody result;
    VEXListPtrVEXPieceToKeep places, pieces;
    trim->GetResult(i, result, places);
    // Fewer than two bodies mean that the shell was not divided, so its slot is not written.
    if (result.Size() < 2) {
      for (VEXBody* body : result)
        _factory->Remove(body, 1, _context.GetJournal());
      continue;
    }
    for (const VEXPieceToKeep* place : places)
      pieces.Append(new VEXPieceToKeep(numbers[i], place->GetPoint()));
    StoreTrimmed(numbers[i], shells[i], result, pieces);
  }
}

void VEXKyGlobalBreakOperImpl::StoreTrimmed(int number, const VEXBody* shell, VEXListPtrVEXBody& bodies,
                                            VEXListPtrVEXPieceToKeep& pieces) {
  if (bodies.Size() == 0)
    return;
  VEXKyReportStack& reports = *_reports[number - 1];
  const Temporary whole = Hold(_deassembles == 1 ? Assemble(bodies, 1) : nullptr);
  ForgetShortCuts();
  if (_relimits == 1 && shell) {
    // Records are passed only when they were made for this run. In the merged case they belong to
    // _piecesToKeep, and Relimit would delete them there.
    Relimit(bodies, shell, &reports, _givesPiecesPerBody == 1 ? &pieces : nullptr);
    if (_measures == 1)
      MeasureDeviation(shell, bodies);
  }
  if (whole) {
    for (VEXBody* body : bodies)
      _factory->Remove(body, 1, _context.GetJournal());
    bodies = TakeApart(whole, 0);
  }
  // Comes after Relimit, which may have deleted some records. Those of _piecesToKeep already have
  // an owner, and a second one would delete them twice.
  if (_givesPiecesPerBody == 1)
    for (VEXPieceToKeep* piece : pieces)
      _madePieces.emplace_back(piece);
  _results[number - 1].bodies = bodies;
  _results[number - 1].pieces = pieces;
}
