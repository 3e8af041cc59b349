/*
 * Copies a cell and its geometry into a new body with one domain, and keeps the pairs of old and
 * new cells until the journal wants them.
 */
#include "VEXTopExtract.h"

#include "VEXCellCopies.h"

int VEXTopExtract::Run() {
  // A second run starts afresh, or pairs of an earlier copy would be reported too.
  _made.clear();
  VEXCellCopies copies(VEXShapeCopier::Geometry::Copy);
  const VEXCell_var copy = copies.Copy(GetFactory(), _cell);
  VEXBody* body = GetFactory()->CreateBody();
  VEXDomain* domain = body->CreateDomain(copy->GetDimension());
  domain->AddCell(copy);
  body->AddDomain(domain);
  SetResult(body);
  for (const auto& [from, to] : copies.GetCells())
    _made.emplace_back(from, to);
  return 1;
}

void VEXTopExtract::Report(VEXHDKJournalList* journal) {
  for (const auto& [from, to] : _made)
    journal->ReportCreation(from, to);
}
