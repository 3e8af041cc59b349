#pragma once

#include "VEXKyManipulationFilter.h"
#include "VEXKyManipulationType.h"
#include "VEXKyPTSupportType.h"
#include "VEXMathGridOfPoints.h"
#include "VEXMathPlane.h"

class VEX3DViewpoint;
class VEXCommand;
class VEXCurve;
class VEXGeometry;
class VEXNotification;
class VEXSurface;

// How a point follows the mouse. All answer S_OK or E_FAIL, and what fails leaves its results alone. The view is that
// of the current window. Arrays of directions that come back are the caller's, who ends them with delete[].

// The view
HRESULT ChangeCursor(unsigned char manipulating); // 1: as the user wants it for that, else the usual one
/// Where the line under the mouse meets a plane, or the place that was picked. All in the scene.
HRESULT GetMousePosition(const VEXCommand*, const VEXNotification*, const VEXMathPlane&, VEXMathPoint& position);
/// The plane of the screen, along (up x sight) and up, and what VEX3DViewpoint::ComputePixelFromModel wants to know.
HRESULT GetScreenCharacteristics(VEXMathPlane&, float& width, float& height, float& mmInSupportUnit,
                                 float& stretchRatio, VEX3DViewpoint&);

// Meshes. Rows and columns count from 0.
/// The point or line of a mesh that lies nearest to the mouse, seen in a plane; what is out of view doesn't count. All
/// in the part. A point has row and column. A line has -1 for the one that runs along it, and the segment's is the
/// index of its nearer end, negative when that is the higher one.
HRESULT GetClosestPoint(const VEXMathPlane&, const VEXMathPoint& mouse, const VEXMathGridOfPoints&,
                        VEXMathPoint& closest, int& row, int& column, double& squareDistance, VEXKyManipulationFilter,
                        int* segmentRow = nullptr, int* segmentColumn = nullptr, unsigned char = 0);
/// The ends of what was found so, the nearer one first.
HRESULT GetCurrentAndOtherPoint(const VEXMathGridOfPoints&, int& row, int& column, int segmentRow, int segmentColumn,
                                VEXMathPoint& current, VEXMathPoint& other, unsigned char& isPoint);

// Directions
/// Which direction the mouse follows best, seen in a plane; the ratio stretches its second direction.
HRESULT GetTranslationDirection(const VEXMathPlane&, const VEXMathPoint& current, float ratio,
                                const VEXMathPoint& previous, const VEXMathVector* directions, short count,
                                short& index);
HRESULT GetPlane(const VEXMathPoint& origin, const VEXMathVector* directions, short count, VEXMathPlane&);
/// The nearest place in the plane of the directions or, without one, on their lines.
HRESULT CorrectPosition(const VEXMathPoint&, const VEXMathPoint& origin, const VEXMathVector* directions, short count,
                        VEXMathPoint& corrected);

// Supports
/// Between two points, on the surface if there is one: (1 - a) of the first and b of the second. Both are the part of
/// the way.
HRESULT ComputePosition(const VEXGeometry*, const VEXMathPoint& first, const VEXMathPoint& second, double a, double b,
                        VEXMathPoint& position);
HRESULT ComputePositionOnCurve(const VEXCurve*, const VEXMathPoint&, VEXMathPoint& position, VEXMathVector*& directions,
                               short& count);
HRESULT ComputePositionOnSurface(const VEXSurface*, const VEXMathPoint&, VEXMathPoint& position,
                                 VEXMathVector*& directions, short& count);
/// Where a moved point stands on its support; along a line, it stays on the parameter line of the reference.
HRESULT GetElementDirections(const VEXGeometry*, const VEXMathPoint& reference, const VEXMathPoint& current,
                             VEXKyPTSupportType, VEXKyManipulationType, VEXMathPoint& position,
                             VEXMathVector*& directions, short& count);
/// Normal or tangent directions at a control point; there must be room for four.
HRESULT GetElementDirections(const VEXGeometry*, int row, int column, VEXKyPTSupportType, VEXMathVector* directions,
                             short& count);
