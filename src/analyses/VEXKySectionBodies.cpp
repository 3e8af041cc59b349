/*
 * Gathers the domains of several sections in one body, and enters the edges and then the vertices
 * of a body in a journal.
 */
#include "VEXKySectionBodies.h"

#include "VEXBody.h"
#include "VEXXHContext.h"

VEXBody* VEXKyAssembleSections(VEXGeoFactory* factory, std::vector<VEXTemporary<VEXBody>> sections) {
  // The temporaries end with this function, so the body that is returned must first be taken out
  // with Keep.
  if (sections.size() < 2)
    return sections.empty() ? nullptr : sections[0].Keep();
  VEXTemporary<VEXBody> all(factory->CreateBody(1, "Unknown", 0, 0), 1);
  for (const VEXTemporary<VEXBody>& section : sections)
    for (int i = 1; i <= section->GetNumberOfDomains(); ++i)
      all->AddDomain(section->GetDomain(i), 3);
  all->Complete();
  return all.Keep();
}

void VEXKyReportSections(const VEXBody* sections, VEXHDKJournalList* journal) {
  if (!sections || !journal)
    return;
  VEXXHContext::Run([&] {
    for (const int dimension : {1, 0}) {
      VEXListPtrVEXCell cells;
      sections->GetAllCells(cells, dimension);
      for (VEXCell* cell : cells)
        journal->ReportCreation(VEXListPtrVEXGeometry(), cell);
    }
    journal->Tass();
  });
}
