#pragma once

#include <algorithm>
#include <climits>
#include <cstdlib>

#include "VEXGeometry.h"
#include "VEXISpecObject.h"
#include "VEXKyCPCodes.h"
#include "VEXKyPTSelection.h"
#include "VEXKyPTSupportType.h"
#include "VEXMathGridOfPoints.h"

/// All that the deformation engine knows between two moves: what the panel chose, and for each mesh its feature, its
/// selection and its borders. The panel and the set of control points write here, the engine reads.
///
/// Meshes count from 1, rows and columns from 0. Setting at a mesh that isn't there yet appends. What fails answers
/// E_FAIL and changes nothing.
class VEXKyCPParameters : public VEXClass<VEXKyCPParameters, VEXBaseUnknown> {
public:
  virtual HRESULT SetParameter(int id, int value) = 0; // VEXKyCPParameterId
  virtual HRESULT GetParameter(int id, int& value) const = 0;

  virtual HRESULT SetSelection(int mesh, VEXKyPTSelection*) = 0;        // with a reference of its own; null possible
  virtual HRESULT RemoveSelection(int mesh) = 0;                        // later ones move down, here and below
  virtual HRESULT GetSelection(int mesh, VEXKyPTSelection*&) const = 0; // with a reference for the caller

  virtual HRESULT GetNumberOfElements(int&) const = 0;

  /// Where the hand pulls, and which of the support's directions that is, -1 for none. Null: nothing is pulled. The
  /// first one is kept as it is, those that replace another at length 1.
  virtual HRESULT SetManipulationDirection(const VEXMathVector*, short index) = 0;
  virtual HRESULT GetManipulationDirection(VEXMathVector&, short& index) const = 0;

  virtual HRESULT SetElement(int mesh, const VEXISpecObject_var&) = 0;
  virtual HRESULT RemoveElement(int mesh) = 0;
  virtual HRESULT GetElement(int mesh, VEXISpecObject_var&) const = 0;

  /// What the points of a mesh must lie on, itself or as a feature.
  virtual HRESULT SetGeometry(int mesh, VEXGeometry*) = 0;
  virtual HRESULT SetSupportElement(int mesh, const VEXISpecObject_var&) = 0;
  virtual HRESULT GetGeometry(int mesh, VEXGeometry*&) const = 0; // no reference added; null for a mesh without

  /// VEXKyCPContinuityLevel of low U, high U, low V and high V; of a curve its start and its end.
  virtual HRESULT SetContinuityLevels(int mesh, int first, int second, int third, int fourth) = 0;
  virtual HRESULT GetContinuityLevels(int mesh, int& first, int& second, int& third, int& fourth) const = 0;
  virtual HRESULT RemoveContinuityLevels(int mesh) = 0;

  /// The element's directions at all points of a mesh, for supports 5 and 6. Null: that grid stays as it is.
  virtual HRESULT SetDirectionGrids(int mesh, const VEXMathGridOfVectors* first,
                                    const VEXMathGridOfVectors* second) = 0;
  /// Each direction with its opposite, at length 1: two, or with support 6 up to four. There must be room for them.
  virtual HRESULT GetElementDirections(int mesh, int row, int column, int support, VEXMathVector* directions,
                                       short& count) const = 0;
  virtual HRESULT RemoveDirectionGrids() = 0;

  virtual HRESULT SetTension(double) = 0; // of smoothing
  virtual HRESULT GetTension(double&) const = 0;
  virtual HRESULT SetSymmetryPlane(const VEXBaseUnknown_var&) = 0;
  virtual HRESULT GetSymmetryPlane(VEXBaseUnknown_var&) const = 0;

  /// The point that stands for a line under the hand; their signs tell the end of the segment that was taken.
  virtual HRESULT SetReferenceIndices(int row, int column) = 0;
  virtual HRESULT GetReferenceIndices(int& row, int& column) const = 0;

  virtual HRESULT GetGlobalMode(int&) const = 0; // 0 also where the support lets each mesh go its own way
  virtual HRESULT GetSnapMode(unsigned char&) const = 0;
  virtual HRESULT SetSnapMode(unsigned char) = 0;

  /// Shapes of the laws along and across the line under the hand, and the one that is being weighed with.
  virtual HRESULT GetFirstFactor(double&) const = 0;
  virtual HRESULT SetFirstFactor(double) = 0;
  virtual HRESULT GetSecondFactor(double&) const = 0;
  virtual HRESULT SetSecondFactor(double) = 0;
  virtual HRESULT GetLawShape(double&) const = 0;
  virtual HRESULT SetLawShape(double) = 0;

  /// Moves all that is known of this mesh and of later ones up by one, and leaves its place empty to be set.
  virtual HRESULT InsertMesh(int mesh) = 0;
  /// Takes out all that is known of a mesh; what is known of later ones moves down.
  virtual HRESULT RemoveMesh(int mesh) = 0;
};

using VEXKyCPParameters_var = VEXVar<VEXKyCPParameters>;

VEXKyCPParameters* VEXCreateKyCPParameters();

/// The point that stands for a line under the hand: what is negative comes from the reference indices.
inline void VEXKyGetHandledPoint(const VEXKyCPParameters& parameters, int& row, int& column) {
  int reference[2] = {0, 0};
  parameters.GetReferenceIndices(reference[0], reference[1]);
  if (row < 0)
    row = std::abs(std::max(reference[0], -INT_MAX));
  if (column < 0)
    column = std::abs(std::max(reference[1], -INT_MAX));
}
