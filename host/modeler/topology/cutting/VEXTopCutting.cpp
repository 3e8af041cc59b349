#include "VEXTopCutting.h"

#include <algorithm>

namespace {

struct Mark {
  VEXBody_var cut, body;
};

/// The marks of bodies that are still in their part.
std::vector<Mark>& Marks() {
  static auto& marks = *new std::vector<Mark>;
  std::erase_if(marks, [](const Mark& mark) { return !mark.cut->GetContainer() || !mark.body->GetContainer(); });
  return marks;
}

} // namespace

void VEXTopCutting::ActivateCutting(VEXBody* cut, VEXBody* body, int) {
  const std::vector<VEXBody*> known = GetActive(body);
  if (cut && body && std::find(known.begin(), known.end(), cut) == known.end())
    Marks().push_back({cut, body});
}

void VEXTopCutting::DesactivateCutting(VEXBody* cut) {
  std::erase_if(Marks(), [cut](const Mark& mark) { return mark.cut == cut; });
}

int VEXTopCutting::IsActive(const VEXBody* cut) {
  const std::vector<Mark>& marks = Marks();
  return std::any_of(marks.begin(), marks.end(), [cut](const Mark& mark) { return mark.cut == cut; });
}

std::vector<VEXBody*> VEXTopCutting::GetActive(const VEXBody* body) {
  std::vector<VEXBody*> cuts;
  for (const Mark& mark : Marks())
    if (mark.body == body)
      cuts.push_back(mark.cut);
  return cuts;
}
