#pragma once

#include "VEXBody.h"
#include "VEXIKyCPServices.h"
#include "VEXISpecObject.h"
#include "VEXMathGridOfPoints.h"
#include "VEXRawColl.h"

using VEXParameterizationOption = int; // any value: the parameters are those of the knots that are given
using VEXListPtrVEXMathGridOfPoints = VEXListPtr<VEXMathGridOfPoints>;

/// Reads the control points of features and geometry into grids, and writes them back.
///
/// A grid has a row for each control point along U and a column for each along V; a curve has one column. Knot vectors
/// are copies for the caller to delete; weights are new[], U fastest, null unless the geometry is rational. NURBS
/// surfaces, NURBS curves and NURBS curves on surfaces have control points; others answer E_FAIL.
struct VEXKyCPServices {
  static HRESULT DecodeGeometryData(const VEXGeometry*, VEXKnotVector*& u, VEXKnotVector*& v, unsigned char& rational,
                                    double*& weights);
  static HRESULT DecodeGeometryGrid(const VEXGeometry*, VEXMathGridOfPoints&);
  /// The grid of Bezier patches where the user wants it.
  static HRESULT DecodeManipulatedGrid(const VEXGeometry*, VEXMathGridOfPoints&);
  static HRESULT DecodeSpecData(const VEXISpecObject_var&, VEXKnotVector*& u, VEXKnotVector*& v,
                                unsigned char& rational, double*& weights, unsigned char deextrapolated);
  /// The same, if the caller allows it.
  static HRESULT DecodeSpecGrid(const VEXISpecObject_var&, VEXMathGridOfPoints&, unsigned char deextrapolated,
                                unsigned char bezierAllowed);
  static HRESULT DecodeAndUpdateSpecGrid(const VEXISpecObject_var&, VEXMathGridOfPoints&);
  /// The geometry on the limits that it had before it was extrapolated, new in the factory; its own one with S_FALSE.
  static HRESULT GetDeextrapolatedGeometry(const VEXISpecObject_var&, const VEXGeometry*&, unsigned char = 0);

  static HRESULT ModifyGeometry(VEXGeometry*, const VEXMathGridOfPoints&, const VEXKnotVector* u,
                                const VEXKnotVector* v, unsigned char rational, const double* weights,
                                VEXParameterizationOption, unsigned char reportErrors);
  static HRESULT ModifyGeometry(const VEXISpecObject_var&, const VEXMathGridOfPoints&, const VEXKnotVector* u,
                                const VEXKnotVector* v, unsigned char rational, const double* weights,
                                VEXParameterizationOption, unsigned char reportErrors);

  /// A datum with the feature's shape in polynomial segments, of its own; or such a shape for a datum that there is.
  static HRESULT CreateManipulableDatum(VEXISpecObject_var& feature, VEXISpecObject_var& datum);
  static HRESULT ModifyManipulableDatum(VEXISpecObject_var& feature, VEXISpecObject_var& datum);
  static HRESULT UpdateDatum(VEXISpecObject_var& datum, const VEXBody*, const VEXTopData*); // no body: written in place

  /// Where two grids differ: rows, columns and the moves from the second to the first. E_FAIL when nowhere.
  static HRESULT RetieveModifFromCPGrids(const VEXMathGridOfPoints&, const VEXMathGridOfPoints&, VEXRawCollint& rows,
                                         VEXRawCollint& columns, VEXListValVEXMathVector& moves);

  // Grids of Bezier patches: neighbours share the row or column between them.
  /// Degrees of the patches; both 0 for curves on surfaces, which are not taken apart.
  static HRESULT DecodeBezierGeometryGrid(VEXGeometry*, VEXMathGridOfPoints&, int& degreeU, int& degreeV);
  /// Puts grids of one shape side by side where their borders agree, turning them (in place) as needed.
  static HRESULT ConcatenGridsPoints(VEXListPtrVEXMathGridOfPoints, VEXMathGridOfPoints&);
  /// A line is a row, or with row -1 a column. Orientation -1: in reverse order.
  static unsigned char IsLineEqual(const VEXMathGridOfPoints&, int row, int column, const VEXMathGridOfPoints& other,
                                   int otherRow, int otherColumn, int& orientation);
  static unsigned char IsPointEqual(const VEXMathGridOfPoints&, int row, int column, const VEXMathGridOfPoints& other,
                                    int otherRow, int otherColumn);
  /// Groups of control points that move together so that patches stay joined smoothly: one number a group, in all three
  /// coordinates; -1 for none. The tensor has the shape of the grid.
  static HRESULT CreateTensorMatrix(const VEXMathGridOfPoints&, const int& degreeU, const int& degreeV,
                                    VEXMathGridOfPoints& tensor);
  /// Moves the groups of the points that were moved; those points themselves too, or not.
  static HRESULT ModifyCPBezierWithTensor(VEXListValVEXMathVector& moves, VEXRawCollint& rows, VEXRawCollint& columns,
                                          const VEXMathGridOfPoints& tensor, VEXMathGridOfPoints&,
                                          unsigned char moveMovedPoints);
};

HRESULT VEXCreateKyCPServices(VEXIKyCPServices*& services); // null on entry
