/*
 * Fills a symmetric system of 3 by 3 blocks, then checks the solution by multiplying it back with
 * a full copy of the matrix. The blocks are added first, then Factorize runs, then Solve;
 * equations without a single solution must make Factorize throw.
 */
#include <gtest/gtest.h>

#include <numeric>
#include <random>

#include "VEXEnvelopeSystem.h"

TEST(EnvelopeSystem, SolvesPointsThatSeeAnyNumberOfEarlierOnes) {
  const std::vector<int> first = {0, 0, 2, 1, 0, 4, 3, 2}; // that each point sees
  const std::size_t n = 3 * first.size();
  std::minstd_rand random;
  const auto next = [&] { return static_cast<double>(random()) / std::minstd_rand::max(); };
  std::vector<std::vector<double>> matrix(n, std::vector<double>(n));
  VEXEnvelopeSystem system(first);
  for (std::size_t point = 0; point < first.size(); ++point)
    for (auto other = static_cast<std::size_t>(first[point]); other <= point; ++other) {
      VEXEnvelopeSystem::Block block;
      for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = 0; j < 3; ++j) {
          double &value = matrix[3 * point + i][3 * other + j], &mirrored = matrix[3 * other + j][3 * point + i];
          // A diagonal block contains both an entry and its mirror, so the second keeps what the
          // first has set.
          if (value == 0)
            value = mirrored = &value == &mirrored ? 20 : next();
          block[3 * i + j] = value;
        }
      system.Add(static_cast<int>(point), static_cast<int>(other), block);
    }
  system.Factorize();
  std::vector<double> right(n);
  std::generate(right.begin(), right.end(), next);
  const std::vector<double> solved = system.Solve(right);
  for (std::size_t i = 0; i < n; ++i)
    EXPECT_NEAR(std::inner_product(solved.begin(), solved.end(), matrix[i].begin(), 0.0), right[i], 1e-13);
}

TEST(EnvelopeSystem, RefusesEquationsWithoutASingleSolution) {
  VEXEnvelopeSystem system({0});
  // The first two rows are equal, so the matrix is singular.
  system.Add(0, 0, {1, 1, 0, 1, 1, 0, 0, 0, 1});
  EXPECT_THROW(system.Factorize(), VEXError);
}
