#pragma once

#include <memory>

#include "VEXBody.h"
#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXMathDirection.h"
#include "VEXMathSetOfPointsND.h"
#include "VEXUnicodeString.h"

class VEXKyDistanceOper;

/// What is told of a deviation.
enum VEXKyDeviationType {
  VEXKyGreatestDistance = 0,      // a line at the worst point, with its length
  VEXKyDeviationFromReference = 1 // how far distances differ from a wanted one, at an anchor
};
/// How densely the final body is looked at.
enum VEXKyQualityOptions { VEXKyCoarseQuality = 0, VEXKyFineQuality = 1, VEXKyFinestQuality = 2 };

/// How far a body strays from the geometry that it replaces: the largest distance of its points to the nearest of
/// several curves or surfaces. With an open editor the result is shown, until this object ends.
class VEXKyMaxDistanceComp {
public:
  explicit VEXKyMaxDistanceComp(VEXGeometry* initial = nullptr, VEXBody* final = nullptr);
  VEXKyMaxDistanceComp(const VEXKyMaxDistanceComp&) = delete; // both would take the result away
  VEXKyMaxDistanceComp& operator=(const VEXKyMaxDistanceComp&) = delete;

  void SetInitialSurface(VEXGeometry*);
  void SetInitialSurface(const VEXListPtrVEXGeometry& initial) { _initial = initial; }
  void SetFinalSurface(VEXBody* final) { _final = final; }
  void SetDeviationType(VEXKyDeviationType type) { _type = type; }
  void SetReferenceValue(double reference) { _reference = reference; }
  void SetCriticalDeviation(double critical) { _critical = critical; } // it is marked above that
  void SetRepAnchorPoint(const VEXMathPoint& anchor) { _anchor = anchor; }
  void SetNearEnough(double distance) { _nearEnough = distance; } // no place nearer than this is looked at closer
  void ImposeTriangleSize(double size, int mode) {                // mode 0: this one, else at most
    _size = size;
    _sizeMode = mode;
  }

  void Run(VEXKyQualityOptions);
  bool HasMeasured() const { return _hasMeasured; } // in the last run; else the distances are those from before
  double GetMaxDistance() const { return _max; }
  const VEXMathPoint& GetMaxDistancePoint() const { return _worst; }
  void GetMaxDirections(VEXMathDirection& toPoint, VEXMathDirection& perpendicular) const;
  double GetNumberOfDiscretPoints() const {
    return (_points ? _points->GetNumberOfPoints() : 0) + (_pointsWithin ? _pointsWithin->GetNumberOfPoints() : 0);
  }

  // What is hidden isn't measured either.
  void Show(unsigned char runAgain);
  void Hide(unsigned char remove);
  unsigned char IsHidden() const { return _isHidden; }
  void SetColor(unsigned int);

private:
  /// What is shown; it leaves the interactive set at its end.
  struct Display {
    Display(VEXISO*, VEXRep*);
    ~Display();
    void Update() const;
    VEXISO_var set;
    VEXKy3DISO_var object;
  };

  double FindStep(VEXKyQualityOptions, double diagonal) const;
  bool Discretise(VEXKyQualityOptions, double& step);
  bool Measure(double step);
  void TakeGreatest(const VEXKyDistanceOper&);
  VEXRep* Gather(std::initializer_list<VEXRep*>) const;
  VEXRep* DrawWorstPlace() const;
  VEXRep* DrawDeviation() const;

  VEXListPtrVEXGeometry _initial;
  VEXBody* _final;
  unsigned char _isHidden = 0;
  bool _hasMeasured = false;
  std::unique_ptr<const VEXMathSetOfPointsND> _points, _pointsWithin; // those within narrow faces by themselves
  VEXISO_var _set;
  std::unique_ptr<const Display> _display;
  double _max = 0, _min = 0;
  VEXMathPoint _worst, _foot;
  VEXMathDirection _toPoint, _perpendicular;
  VEXKyDeviationType _type = VEXKyGreatestDistance;
  double _reference = 0, _critical = 0, _size = 0, _nearEnough = 0;
  int _sizeMode = 0;
  VEXMathPoint _anchor;
  VEXUnicodeString _label;
};
