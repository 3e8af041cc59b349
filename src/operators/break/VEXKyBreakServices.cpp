/*
 * Answers questions about the dimension and borders of a body, and runs the intersection of two
 * bodies. The operator made for the intersection lives only within the call, while the result it
 * gives is handed to the caller.
 */
#include "VEXKyBreakServices.h"

#include <algorithm>
#include <cstdlib>

#include "VEXKyIntersectionOper.h"

int VEXKyBreakServices::GetDimension(const VEXBody* body) { return body ? body->GetDimension() : -1; }

unsigned char VEXKyBreakServices::IsAValidBody(const VEXBody* body) {
  if (!body || body->GetNumberOfDomains() != 1 || body->GetDimension() < 1)
    return 0;
  const int dimension = body->GetDimension();
  VEXListPtrVEXCell borders;
  body->GetAllCells(borders, dimension - 1);
  // A shell passes with four edges or more; a wire needs exactly two vertices and a volume six
  // faces.
  return dimension == 2 ? borders.Size() >= 4 : borders.Size() == 2 * dimension;
}

int VEXKyBreakServices::DefineIntersectionObject(VEXGeoFactory* factory, VEXTopData* data, unsigned char mode,
                                                 const VEXMathDirection* direction, const VEXBody* first,
                                                 const VEXBody* second, VEXBody*& onFirst, VEXBody*& onSecond) {
  onFirst = onSecond = nullptr;
  // Dimensions 1 and 2 or 2 and 3 pass, as do 1 and 1; 3 and 3 or 1 and 3 don't.
  const int dimensions[] = {GetDimension(first), GetDimension(second)}, apart = std::abs(dimensions[0] - dimensions[1]);
  if (std::min(dimensions[0], dimensions[1]) < 0 ||
      !(apart == 1 || (apart == 0 && (dimensions[0] == 1 || dimensions[0] == 2))))
    return 0;
  VEXKyIntersectionOper* made = nullptr;
  VEXCreateTopKyIntersectionOp(factory, data, first, second, mode, direction, made);
  if (made && made->Run() == 1)
    made->GetResultOnSecondBody(onSecond);
  Remove(made);
  return onSecond != nullptr;
}
