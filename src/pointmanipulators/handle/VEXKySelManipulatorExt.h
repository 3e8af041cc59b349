#pragma once

#include "VEXKyBaseComponent.h"
#include "VEXKySelManipulatorType.h"

/// A component that tells which of its points the mouse is on. While it is disabled, agents that select read it.
class VEXKySelManipulatorExt : public VEXKyBaseComponent {
public:
  using VEXKyBaseComponent::VEXKyBaseComponent;
  ~VEXKySelManipulatorExt() override;

  HRESULT GetManipulatorSelType(VEXKySelManipulatorType&) const;
  HRESULT SetManipulatorSelType(VEXKySelManipulatorType);
  HRESULT GetSelPosition(int& row, int& column) const;
  HRESULT GetSelPosition(VEXMathPoint*& points, int& count) const; // a copy for free(); E_FAIL without points
  HRESULT GetSelPosition(VEXMathGridOfPoints&) const;
  HRESULT GetSelPosition(VEXMathPoint& first, VEXMathPoint& second) const;
  HRESULT GetSelPosition(VEXMathPoint&) const;

protected:
  HRESULT SetSelPosition(const VEXMathGridOfPoints&);
  HRESULT SetSelPosition(const VEXMathPoint& first, const VEXMathPoint& second);
  HRESULT SetSelPosition(const VEXMathPoint&);
  HRESULT SetSelPosition(int row, int column);
  HRESULT SetSelPosition(VEXMathPoint* points, int count); // takes over what malloc gave

  VEXKySelManipulatorType _selType = VEXKySelManipulatorNone;
  VEXMathPoint _selPoint, _selFirstPoint, _selSecondPoint;
  VEXMathPoint* _selPoints = nullptr;
  int _selPointCount = 0, _selRow = 0, _selColumn = 0;
  VEXMathGridOfPoints _selGrid;
};
