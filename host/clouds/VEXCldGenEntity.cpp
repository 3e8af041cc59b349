/*
 * Answers for every kind of cloud from its runs alone, so that a cell and a body of many cells are
 * treated alike. References count on from run to run, and CopyCoordinates turns each back into a
 * place within one run.
 */
#include "VEXCldGenEntity.h"

#include <algorithm>
#include <numeric>

#include "VEXError.h"

namespace {

template <class T>
T* CopyCoordinates(const std::vector<std::span<const float>>& runs, int number, const int* references) {
  std::vector<int> ends; // the last reference of each run
  int last = 0;
  for (const auto& run : runs)
    ends.push_back(last += static_cast<int>(run.size() / 3));

  // The pointer owns the array until the end, so a bad reference throws without leaking it;
  // release then hands it to the caller.
  auto xyz = std::make_unique<T[]>(3 * static_cast<std::size_t>(number));
  for (int i = 0; i < number; ++i) {
    const int reference = references[i];
    // A 0, which stands for a deleted point, is refused here too.
    if (reference < 1 || reference > last)
      throw VEXError("The cloud has no such point");
    // The first run whose end isn't below the reference holds the point. With runs of 3 and 2
    // points the ends are 3 and 5; reference 4 falls into the second, and 5 - 4 + 1 = 2 points
    // back from its end is its first point. An empty run repeats the end before it and is never
    // chosen.
    const auto run = static_cast<std::size_t>(std::lower_bound(ends.begin(), ends.end(), reference) - ends.begin());
    std::copy_n(runs[run].end() - 3 * (ends[run] - reference + 1), 3, xyz.get() + 3 * i);
  }
  return xyz.release();
}

} // namespace

int VEXCldGenEntity::GetNumberOfPoints() const {
  std::size_t numbers = 0;
  for (const Run& run : GetRuns())
    numbers += run.size();
  return static_cast<int>(numbers / 3);
}

void VEXCldGenEntity::GetPoints(int& number, int*& references) const {
  number = GetNumberOfPoints();
  references = new int[static_cast<std::size_t>(number)];
  std::iota(references, references + number, 1);
}

void VEXCldGenEntity::GetCoordinates(int number, const int* references, float*& xyz) const {
  xyz = CopyCoordinates<float>(GetRuns(), number, references);
}

void VEXCldGenEntity::GetCoordinates(int number, const int* references, double*& xyz) const {
  xyz = CopyCoordinates<double>(GetRuns(), number, references);
}

void VEXCldGenEntity::GetBoundingBox(VEXMathBox& box) const {
  box = Derive<VEXMathBox>([this] {
    auto around = std::make_shared<VEXMathBox>();
    for (const Run& run : GetRuns())
      for (std::size_t i = 0; i < run.size(); i += 3)
        around->Add(VEXMathPoint(run[i], run[i + 1], run[i + 2]));
    return around;
  });
}
