/*
 * Copies whole domains of one body into another, in the order Add for the wanted parts, Run, then
 * GetImage to find the copy of a source part.
 */
#include "VEXBodyDuplicate.h"

#include <map>

#include "VEXCellCopies.h"

struct VEXBodyDuplicate::State {
  VEXBody* into;
  VEXBody_var source;
  VEXHDKJournalList* journal;
  std::vector<VEXGeometry*> chosen;
  // One set of copies serves all domains and later GetImage.
  VEXCellCopies copies{VEXShapeCopier::Geometry::Keep};
};

VEXBodyDuplicate::VEXBodyDuplicate(VEXBody* into, const VEXBody* source, VEXTopData* data)
    : _state(new State{into, const_cast<VEXBody*>(source), data ? data->GetJournal() : nullptr, {}}) {}

// Defined here because the unique_ptr needs the complete State to delete it.
VEXBodyDuplicate::~VEXBodyDuplicate() = default;

void VEXBodyDuplicate::Add(VEXGeometry* part) { _state->chosen.push_back(part); }

int VEXBodyDuplicate::Run() {
  VEXGeoFactory* factory = _state->into->GetHome();
  const VEXBody* source = _state->source;
  for (int i = 1; i <= source->GetNumberOfDomains(); ++i) {
    VEXDomain* domain = source->GetDomain(i);
    const auto holds = [&](VEXGeometry* part) {
      const auto* cell = dynamic_cast<VEXCell*>(part);
      // A loop is no cell, so its face stands in for it.
      if (const auto* loop = dynamic_cast<VEXLoop*>(part))
        cell = loop->GetFace();
      return part == domain || part == source || (cell && cell->BelongsTo(domain));
    };
    // The choice is by domain: one chosen face brings its whole shell, and a cell shared by two
    // domains brings both. A part found nowhere in the source brings nothing, and Run still
    // returns 0.
    if (_state->chosen.empty() || std::any_of(_state->chosen.begin(), _state->chosen.end(), holds))
      _state->into->AddDomain(_state->copies.Copy(factory, domain));
  }
  _state->copies.Report(_state->journal);
  return 0;
}

VEXGeometry* VEXBodyDuplicate::GetImage(const VEXGeometry* source) const { return _state->copies.Find(source); }

VEXBodyDuplicate* VEXBody::CreateDuplicate(const VEXBody* source, VEXTopData* data) {
  return source ? new VEXBodyDuplicate(this, source, data) : nullptr;
}

VEXBody* VEXGeoFactory::CreateBody(int, const char*, int, int) {
  const VEXBody_var made = VEXBody_var::Take(new VEXBody);
  return Hold<VEXBody>(made);
}
