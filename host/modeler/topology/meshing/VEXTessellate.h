#pragma once

#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXMathSetOfPointsND.h"

/// How finely a body is dissolved into points and triangles. Neighbouring points lie no farther apart than the step.
class VEXTessSettings {
public:
  VEXTessSettings(double sag, double step, double angle, int = 0, int = 2, int = 3, const char* = "")
      : _sag(sag), _curveSag(sag), _step(step), _angle(angle) {}
  void Set1DSag(double sag) { _curveSag = sag; }
  void SetMaxAngle(double angle) { _angle = angle; }
  double GetSag() const { return _sag; }
  double Get1DSag() const { return _curveSag; }
  double GetStep() const { return _step; }
  double GetMaxAngle() const { return _angle; }

private:
  double _sag, _curveSag, _step, _angle;
};

/// Points one after the other.
class VEXTessPointIter {
public:
  explicit VEXTessPointIter(const std::vector<VEXMathPoint>& points) : _points(points) {}
  int Next(double xyz[3]); // 0 at the end

private:
  const std::vector<VEXMathPoint>& _points;
  std::size_t _next = 0;
};

/// Receives what is delivered; every delivery is empty here.
class VEXTessStore {
public:
  virtual ~VEXTessStore() = default;
  virtual void AddFace(VEXFace*, VEXTessPointIter&) {}
  /// For each face round the edge, its points on the edge: n indices, from 0, into the face's own points.
  virtual void AddEdge(VEXEdge*, int numberOfFaces, VEXFace** faces, int n, const int** indices) {}
  virtual void AddVertex(VEXVertex*, int n, VEXFace** faces, const int* indices) {}
  virtual void AddEdge(VEXEdge*, const VEXMathSetOfPointsND&) {}
  virtual void AddCurve(VEXCurve*, const VEXMathSetOfPointsND&) {}
  virtual void AddPoints(int n, const double* xyz, const double* params) {}
  void SetCurvesAsPoints(int on) { _curvesAsPoints = on; } // 1: points instead of the last two
  int IsCurvesAsPoints() const { return _curvesAsPoints; }

private:
  int _curvesAsPoints = 0;
};

/// Dissolves bodies, single faces and curves. Run computes; the rest delivers on request, in the order of the body.
class VEXTessellate {
public:
  VEXTessellate(VEXBody*, VEXTessSettings*, VEXSoftwareConfiguration* = nullptr, const char* = "");
  ~VEXTessellate();
  void Reset(VEXBody*);
  void AddFace(VEXFace*);
  void AddCurve(VEXCurve*, const VEXCrvLimits&);
  void Run(VEXTessStore&); // VEXError, also out of memory
  void GetFaces(VEXTessStore&);
  void GetEdges(VEXTessStore&);
  void GetVertices(VEXTessStore&);

private:
  struct State;
  std::unique_ptr<State> _state;
};
