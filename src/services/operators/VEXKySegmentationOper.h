#pragma once

#include <memory>
#include <vector>

#include "VEXBody.h"
#include "VEXTopData.h"

class VEXKyOffsetOper;
class VEXSegmentation;

/// Turns curves and surfaces into NURBS cut into polynomial segments. The first six constructors prepare the work for
/// Run, except for faces within a tolerance; the others have done it. What cannot be done gives no result. Results
/// belong to the factory and to the caller.
class VEXKySegmentationOper {
public:
  /// The edges of several bodies, all with so many segments.
  VEXKySegmentationOper(VEXGeoFactory*, const VEXListPtrVEXBody&, int segments, unsigned char inSpace);
  /// Likewise, segmented within a tolerance with switch 1, else only converted.
  VEXKySegmentationOper(VEXGeoFactory*, const VEXListPtrVEXBody&, double tolerance, int segmentation,
                        unsigned char oneArc, int maxDegree, unsigned char inSpace);
  /// An edge with so many segments; a face as one patch.
  VEXKySegmentationOper(VEXGeoFactory*, VEXBody*, int segments, int maxDegreeU, int maxDegreeV, double tolerance);
  /// An edge, cut at parameters.
  VEXKySegmentationOper(VEXGeoFactory*, VEXBody*, int segments, int numberOfParams, VEXCrvParam*);
  VEXKySegmentationOper(VEXGeoFactory*, VEXBody*, double tolerance, int segmentation, unsigned char oneSegment,
                        int maxDegreeU, int maxDegreeV);
  VEXKySegmentationOper(VEXGeoFactory*, VEXBody*, double tolerance, int numberOfParams, VEXCrvParam*);

  /// Exactly, where there is an exact form; the report is 1 then.
  VEXKySegmentationOper(VEXGeoFactory*, VEXBody*, VEXCell*, int& report, VEXTopData*);
  /// Within a tolerance. Of degrees and numbers of segments, 0 sets no bound.
  VEXKySegmentationOper(VEXGeoFactory*, VEXBody*, VEXCell*, int continuity, int maxDegreeU, int maxDegreeV,
                        double tolerance, int maxSegmentsU, int maxSegmentsV, unsigned char inSpace, VEXTopData*);
  /// The same for some cells of the body; null or none: for all.
  VEXKySegmentationOper(VEXGeoFactory*, VEXListPtrVEXCell*, VEXBody*, int& report, VEXTopData*);
  VEXKySegmentationOper(VEXGeoFactory*, VEXListPtrVEXCell*, VEXBody*, int continuity, int maxDegreeU, int maxDegreeV,
                        double tolerance, int maxSegmentsU, int maxSegmentsV, unsigned char inSpace, VEXTopData*,
                        unsigned char originalLimits);
  VEXKySegmentationOper(const VEXKySegmentationOper&) = delete;
  VEXKySegmentationOper& operator=(const VEXKySegmentationOper&) = delete;
  ~VEXKySegmentationOper();

  void SetIsolateMode(unsigned char isolate) { _isolate = isolate; } // 1: results share nothing with other bodies
  void Run();

  // Indices count the curves of several bodies from 0.
  VEXBody* GetResult();
  VEXBody* GetResult(int index);
  int GetNbSegments(int index) const;
  int GetNbSegmentsU() const;
  int GetNbSegmentsV() const;
  double GetDeviation() const; // in whole thousandths; 0 below the resolution
  double GetDeviation(int index) const;

private:
  struct Settings;
  VEXKySegmentationOper(VEXGeoFactory*, VEXBody*, VEXTopData*);
  double GetResolution() const;
  bool CollectCurves(const VEXListPtrVEXBody&, double tolerance, bool inSpace, bool oneArc, int maxDegree,
                     bool convertWires);
  void PrepareFace(VEXFace*, double tolerance, bool oneSegment, int maxDegreeU, int maxDegreeV);
  void Convert(VEXCell*, const VEXListPtrVEXCell* listed, const Settings&, int* report);
  const VEXCurve* GetCurve(int index) const;
  int CountPatches(const VEXKnotVector*) const;
  double Cut(double deviation) const;
  double MeasureConverted(int index) const;
  VEXBody* Isolate();
  void ReplaceByCopy();

  VEXGeoFactory* _factory;
  VEXBody_var _body;
  VEXTopData* _data;
  bool _onFace = false;
  unsigned char _isolate = 0;
  VEXListPtrVEXCurve _converted;
  std::vector<VEXCurve_var> _sources; // of each of them
  std::vector<VEXCurve*> _curves;
  VEXNurbsSurface* _surface = nullptr;
  VEXBody* _result = nullptr;
  VEXBody_var _isolated;        // the result given last
  VEXListPtrVEXGeometry _taken; // surfaces and curves of the source and of isolated results
  std::unique_ptr<VEXSegmentation> _segmentation;
  std::unique_ptr<VEXKyOffsetOper> _offset;
};
