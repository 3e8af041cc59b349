#pragma once

#include <memory>
#include <optional>

#include "VEXDlgFrame.h"
#include "VEXDlgSpinner.h"
#include "VEXGeometry.h"
#include "VEXKyNotification.h"
#include "VEXMathGridOfPoints.h"
#include "VEXMathMatrix.h"

class VEXVertexSmoothing;

enum SmoothOperatorMode { VEXKySmoothAtOnce = 0 }; // any other value: the parent does it
enum TypeOfSmoothAction { VEXKySmoothButton = 0, VEXKySmoothFactor = 1 };

/// Smooths control points in place: its button as they are, another factor the last time anew. The parent hears of it
/// and tells of the change (VEXKyAnnounceGeometry), or a net on show writes the old shape back.
class VEXKySmoothOperator : public VEXClass<VEXKySmoothOperator, VEXDlgFrame> {
public:
  VEXKySmoothOperator(VEXDialog* parent, const VEXString& name, VEXGeometry*, SmoothOperatorMode, std::uint64_t style,
                      unsigned char sideBySide);
  VEXKySmoothOperator(const VEXKySmoothOperator&) = delete;
  ~VEXKySmoothOperator() override;
  void CleanUp(); // smooths nothing until it gets a geometry again

  /// A NURBS surface or curve, also one on a surface, or the first of a body. Anything else changes nothing.
  void SetGeometry(VEXGeometry*);
  /// The points with a 1 move; at first all do. Null changes nothing.
  void SetControlPointToSmooth(const VEXMathMxNFullMatrix*);
  void SetSmoothValue(double factor); // above 0, up to 1000; others are ignored
  double GetSmoothValue() const { return _factor; }

  /// With reuse from where the last smoothing began, else from what the geometry is now.
  HRESULT Run(unsigned char reuse);
  TypeOfSmoothAction GetTypeOfAction() const { return _lastAction; }
  VEXNotification* GetModifyNotification() { return Event<VEXKyNotification>(); }

  const char* GetResourceFilename(int level) const override;

private:
  void Build(unsigned char sideBySide);
  void Prepare();
  HRESULT KeepClosed();
  void ActionCB(VEXCommand*, VEXNotification*, void*);

  VEXGeometry_var _geometry;
  VEXMathGridOfPoints _source; // what the next smoothing starts from
  std::optional<VEXMathMxNFullMatrix> _mayMove;
  std::unique_ptr<VEXVertexSmoothing> _smoothing;
  const SmoothOperatorMode _mode;
  double _factor = 1;
  TypeOfSmoothAction _lastAction = VEXKySmoothButton;
  VEXDlgSpinner* _spinner = nullptr;
};
