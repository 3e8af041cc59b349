/*
 * Checks the merging of adjoining edges or faces of a body into one, within a threshold on how far
 * the shape may be deformed. Together assembles the pieces into one body, which is handed to the
 * operator with a list of cells; the empty list stands for the whole body. ComputeThresholdValue
 * can be asked without Run and tells the threshold that Run needs. Run returns 0 on success, and a
 * refusal leaves a null result.
 */
#include "VEXHybAssemble.h"
#include "VEXKyConcatenationOper.h"
#include "VEXKyTopologyServices.h"
#include "host/modeler/topology/TopOperators.h"

namespace {

class Concatenation : public TopOperators {
protected:
  VEXBody* Together(std::initializer_list<VEXBody*> bodies) {
    VEXListPtrVEXBody pieces;
    for (VEXBody* body : bodies)
      pieces.Append(body);
    return Run(VEXCreateTopAssemble(&factory, &data, pieces));
  }
  const VEXListPtrVEXCell none;
};

TEST_F(Concatenation, TheEdgesOfAWireBecomeOne) {
  VEXBody* wire = Together({Line({0, 0, 0}, {10, 0, 0}), Line({10, 0, 0}, {20, 0.1, 0})});
  VEXHDKJournalList notes;
  double least;
  // Its second line rises 0.1 over a length of 10, so a threshold of 1e-6 cannot absorb the
  // corner.
  VEXKyConcatenationOper strict(&factory, wire, none, 1e-6, &notes);
  EXPECT_EQ(strict.ComputeThresholdValue(least), 0);
  EXPECT_GT(least, 1e-6);
  EXPECT_EQ(strict.Run(), -1);
  EXPECT_EQ(strict.GetResult(), nullptr);

  VEXKyConcatenationOper op(&factory, wire, none, least, &notes);
  ASSERT_EQ(op.Run(), 0);
  EXPECT_EQ(All(op.GetResult(), 1).Size(), 1);
  double deformation = -1;
  EXPECT_EQ(op.GetDeformation(deformation), 0);
  EXPECT_GT(deformation, 0);
  EXPECT_LE(deformation, least);
  VEXBody* result = op.GetResult();
  EXPECT_EQ(op.Run(), 0); // nothing anew
  EXPECT_EQ(op.GetResult(), result);
  VEXListPtrVEXGeometry later;
  // Both operators wrote to the same journal, so finding exactly one successor also shows that the
  // refused run added none.
  notes.FindLasts(All(wire, 1)[1], later);
  ASSERT_EQ(later.Size(), 1);
  EXPECT_EQ(later[1], All(result, 1)[1]);
}

TEST_F(Concatenation, AJointIsDeformedNoMoreThanIsAllowed) {
  for (const double length : {7.0, 10.0, 23.0})
    for (const double threshold : {0.003, 0.01, 0.03}) {
      const VEXMathPoint joint(10, 0, 0);
      // The slope is 0.02 whatever the length, so only the proportion of the two pieces varies
      // between the cases.
      VEXBody* wire = Together({Line({0, 0, 0}, joint), Line(joint, joint + VEXMathVector(length, 0.02 * length, 0))});
      VEXKyConcatenationOper op(&factory, wire, none, threshold, nullptr);
      ASSERT_EQ(op.Run(), 0);
      double deformation = 0;
      op.GetDeformation(deformation);
      VEXCurve* curve = GetFirstCurve(static_cast<VEXEdge*>(All(op.GetResult(), 1)[1]));
      const double distance = CreateProjectionOnCrv(curve, joint)->GetMathPoint().DistanceTo(joint);
      // The old joint is measured against the merged curve, which ties the reported deformation to
      // the real one; the factor leaves room for rounding.
      EXPECT_LE(distance, 1.0001 * deformation) << length << " " << threshold;
      EXPECT_LE(deformation, threshold);
    }
}

TEST_F(Concatenation, TwoFacesBecomeOne) {
  VEXBody* shell = Together({Square(0), Square(10), Square(20)});
  VEXHDKJournalList notes;
  VEXListPtrVEXCell faces = All(shell, 2), apart, many = All(shell, 0);
  apart.Append(faces[1]), apart.Append(faces[3]);
  VEXKyConcatenationOper first(&factory, shell, none, 0.001, &notes), refused(&factory, shell, apart, 0.001, &notes);
  ASSERT_EQ(first.Run(), 0);
  EXPECT_EQ(All(first.GetResult(), 2).Size(), 1);
  EXPECT_GT(refused.Run(), 0); // they don't touch
  EXPECT_EQ(refused.GetResult(), nullptr);
  double least = 5;
  // Vertices are neither edges nor faces to merge, so the question itself is answered with 1.
  VEXKyConcatenationOper confused(&factory, shell, many, 0.001, &notes);
  EXPECT_EQ(confused.ComputeThresholdValue(least), 1);
}

TEST_F(Concatenation, TheThresholdToldIsTheLeast) {
  const auto sheet = [this](double from, double slope) { // waves across a crease at x = 0
    VEXMathGridOfPoints poles(8, 12);
    for (int i = 0; i < 8; ++i)
      for (int j = 0; j < 12; ++j) {
        const double x = from + 100 * i / 7.0;
        // At x = 0 the slope term vanishes and the cosine is 1, so both sheets get the same row of
        // border poles there. The cosine is also level at that place, which leaves the slopes 0
        // and 0.3 to make the crease.
        poles(i, j) = {x, 20.0 * j, slope * x + 8 * std::sin(1.7 * j) * std::cos(0.02 * x)};
      }
    VEXFace* face = nullptr;
    return CreateFaceFromSurface(
        &factory, factory.CreateNurbsSurface(VEXKnotVector(3, 0, 5), VEXKnotVector(3, 0, 9), 0, poles, nullptr), face);
  };
  VEXBody* shell = Together({sheet(-100, 0), sheet(0, 0.3)});
  double least = 0;
  VEXKyConcatenationOper asked(&factory, shell, none, 1, nullptr);
  ASSERT_EQ(asked.ComputeThresholdValue(least), 0);
  // Bounds the answer from both sides: the value told must suffice and half of it must not.
  VEXKyConcatenationOper enough(&factory, shell, none, least, nullptr), less(&factory, shell, none, least / 2, nullptr);
  EXPECT_EQ(enough.Run(), 0) << least;
  EXPECT_EQ(less.Run(), -1) << least;
}

TEST_F(Concatenation, NothingToMergeIsAFailure) {
  for (VEXBody* body : {static_cast<VEXBody*>(nullptr), Line({0, 0, 0}, {1, 0, 0}), Square(0)}) {
    VEXKyConcatenationOper op(&factory, body, none, 1, nullptr);
    // Starts at 5 so that the zero expected below must have been written by the call.
    double least = 5;
    EXPECT_EQ(op.ComputeThresholdValue(least), 1);
    EXPECT_EQ(least, 0);
    EXPECT_EQ(op.Run(), -1);
  }
}

} // namespace
