#pragma once

#include <optional>

#include "VEXDepartures.h"
#include "VEXSplineApproximation.h"

/// The edges of a wire as one way from 0 to 1, each as long in it as in space.
class VEXBorderWay {
public:
  VEXBorderWay(const VEXDomain* wire, bool byLength, bool isTurned = false); // or evenly in the parameter of each edge
  void LeaveSupport(const VEXBody*);        // null: the surfaces of the edges' curves
  void LeaveTowards(const VEXBorderWay&);   // where no face tells the side

  VEXMathPoint GetPoint(double ratio) const;
  VEXDeparture Leave(double ratio) const;
  double GetLength() const { return _length; }
  std::vector<VEXFitBreak> GetBreaks() const; // where it bends suddenly, ends included

private:
  struct Part {
    VEXEdge_var edge;
    double low, high; // its parameters, in the sense of the way
    double from, to;  // lengths along the way
    std::optional<VEXDepartures> departures;
  };
  const Part& Find(double ratio, double& t) const;

  std::vector<Part> _parts;
  double _length = 0;
  bool _byLength;
};
