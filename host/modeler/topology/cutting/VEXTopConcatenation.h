#pragma once

#include "VEXCellHistory.h"
#include "VEXTopOperator.h"

// One cell in place of several, which may be deformed a little for it.

class VEXTopConcatenation : public VEXTopOperator {
public:
  using VEXTopOperator::VEXTopOperator;
  void SetThreshold(double most) { _threshold = most; }  // the greatest deformation allowed
  int GetThreshold(double& least);                       // that allows it, never 0; answers 0
  void SetOption(int) {}                                 // the new cell is always smooth
  double GetDeformation() const { return _deformation; } // of the last run
  int Run() override;                                    // VEXError when the threshold is exceeded

protected:
  void Report(VEXHDKJournalList* journal) override { _made.Write(journal); }

  struct Joined {
    VEXBody_var body; // of the one cell
    double deformation;
    std::vector<VEXCell_var> from;
  };
  virtual Joined Join(double tolerance) = 0;

private:
  double _threshold = 0.001, _deformation = 0;
  VEXCellHistory _made;
};

/// The edges of a wire as one.
class VEXTopConcatenateCrvOperator : public VEXTopConcatenation {
public:
  VEXTopConcatenateCrvOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody* wire)
      : VEXTopConcatenation(factory, data), _wire(wire) {}

private:
  Joined Join(double tolerance) override;
  VEXBody_var _wire;
};

/// Two faces with a common edge as one. It is a whole side of the rectangle of parameters around each of them.
class VEXTopConcatenateSurOperator : public VEXTopConcatenation {
public:
  VEXTopConcatenateSurOperator(VEXGeoFactory* factory, VEXTopData* data, VEXBody*, VEXFace* first, VEXFace* second)
      : VEXTopConcatenation(factory, data), _faces{first, second} {}
  int Check() const; // 0: they can be joined, 1: no common edge, 2: it is no such side

private:
  Joined Join(double tolerance) override;
  VEXFace_var _faces[2];
};

VEXTopConcatenateCrvOperator* VEXCreateTopConcatenateCrvOperator(VEXGeoFactory*, VEXTopData*, VEXBody* wire);
VEXTopConcatenateSurOperator* VEXCreateTopConcatenateSurOperator(VEXGeoFactory*, VEXTopData*, VEXBody*, VEXFace* first,
                                                                 VEXFace* second);
