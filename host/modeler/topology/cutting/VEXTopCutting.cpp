/*
 * Keeps the pending cuts with the bodies themselves. One CutMark is shared by the body that cuts
 * and the body to be cut, so when either side ends it, the other sees it through isOver. MarksOf
 * drops the finished marks each time a list is asked for.
 */
#include "VEXTopCutting.h"

#include <algorithm>
#include <memory>

namespace {

struct CutMark {
  const VEXBody* body;
  VEXBody* cut;
  bool isOver = false;
};
using CutMarks = std::vector<std::shared_ptr<CutMark>>;

/// Kept with both bodies.
struct Marks {
  ~Marks() {
    for (const auto& mark : list)
      mark->isOver = true;
  }
  CutMarks list;
};

CutMarks& MarksOf(const VEXBody& body) {
  CutMarks& marks = body.Keep<Marks>().list;
  std::erase_if(marks, [](const auto& mark) {
    // isOver is tested first: ~Marks sets it when a body's list goes, and from then on the
    // pointers in the mark must not be followed.
    mark->isOver = mark->isOver || !mark->cut->GetContainer() || !mark->body->GetContainer();
    return mark->isOver;
  });
  return marks;
}

} // namespace

void VEXTopCutting::ActivateCutting(VEXBody* cut, VEXBody* body, int) {
  const std::vector<VEXBody*> known = GetActive(body);
  if (!cut || !body || std::find(known.begin(), known.end(), cut) != known.end())
    return;
  const auto mark = std::make_shared<CutMark>(body, cut);
  MarksOf(*body).push_back(mark);
  // A body that cuts itself holds the mark once, or GetActive would name it twice.
  if (cut != body)
    MarksOf(*cut).push_back(mark);
}

void VEXTopCutting::DesactivateCutting(VEXBody* cut) {
  // Marks in which this body is only the target stay.
  for (const auto& mark : cut ? MarksOf(*cut) : CutMarks())
    mark->isOver |= mark->cut == cut;
}

int VEXTopCutting::IsActive(const VEXBody* cut) {
  const CutMarks marks = cut ? MarksOf(*cut) : CutMarks();
  return std::any_of(marks.begin(), marks.end(), [cut](const auto& mark) { return mark->cut == cut; });
}

std::vector<VEXBody*> VEXTopCutting::GetActive(const VEXBody* body) {
  std::vector<VEXBody*> cuts;
  for (const auto& mark : body ? MarksOf(*body) : CutMarks())
    if (mark->body == body)
      cuts.push_back(mark->cut);
  return cuts;
}
