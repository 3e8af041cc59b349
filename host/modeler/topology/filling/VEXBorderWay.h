#pragma once

#include <functional>
#include <optional>

#include "VEXDepartures.h"
#include "VEXSplineApproximation.h"

/// The edges of a wire as one way from 0 to 1, each as long in it as in space, unless its corners are put elsewhere.
class VEXBorderWay {
public:
  VEXBorderWay(const VEXDomain* wire, bool byLength, bool isTurned = false); // or evenly in the parameter of each edge
  /// From now on lengths are followed only roughly, but smoothly, and fifty times as fast: by a share, at 0 each edge
  /// runs in its own parameters. False where an edge is too uneven for that; it follows its length exactly.
  bool RoundLengths(double share = 1);
  /// From now on the leader runs evenly in the parameters of its edges, so that their arcs are kept. Where it has gone
  /// so far, this one has as well, roughly. False, and both as before, where one of them rests or is too uneven for
  /// that, or where the leader runs by length anyway.
  bool FollowLengths(VEXBorderWay& leader);
  void Append(const VEXBorderWay&); // which begins where this one ends
  bool IsClosed() const;
  void BeginAt(const VEXMathPoint&);              // a closed one, before anything else is asked of it
  std::vector<double> GetJoints() const;          // of its edges
  std::vector<double> GetCorners() const;         // those where it turns
  void PutCorners(const std::vector<double>& at); // as many, rising

  void LeaveSupport(const VEXBody*);                                   // null: the surfaces of the edges' curves
  void LeaveTowards(const std::function<VEXMathPoint(double ratio)>&); // where no face tells the side
  /// The lines that leave both sides of a corner, or of a joint, turn until they meet there. At an end they follow the
  /// side of the support, where that is wanted and there is one, else they leave at a right angle.
  void MeetAtJoints(const bool followSides[2]);

  VEXMathPoint GetPoint(double ratio) const;
  VEXMathVector GetDerivative(double ratio) const;
  VEXDeparture Leave(double ratio) const;
  double GetLength() const { return _length; }
  std::vector<VEXFitBreak> GetBreaks() const; // where it bends suddenly, ends included
  /// The only edge, with its parameters at 0 and 1; null when there are several.
  const VEXEdge* GetOnlyEdge(double& from, double& to) const;

private:
  struct Bend { // what changes the departures next to an end of an edge
    double turn = 0, curvature = 0;
  };
  struct Part {
    VEXEdge_var edge;
    double low, high; // its parameters, in the sense of the way
    double length;
    double from = 0, to = 0;  // ratios of the way
    std::vector<double> pace; // rounded: what the parameter is ahead of the length, as a polynomial
    std::optional<VEXDepartures> departures;
    Bend bends[2];
  };
  struct Place {
    const Part& part;
    double t, ratio; // of the part
  };
  Place Find(double ratio) const;
  void SpreadByLength();
  void CutAt(const std::vector<double>& joints);
  double GoneAt(const Part&, double t) const;
  bool IsCorner(std::size_t before) const; // of a ring the last part is also before the first
  static void Meet(Part&, Part&);

  std::vector<Part> _parts;
  double _length = 0;
  bool _byLength;
};
