#pragma once

#include "VEXMathAxis.h"
#include "VEXMathBox.h"
#include "VEXNotification.h"

/// A box in the view was changed by one of its faces. Faces count from 0: low and high z, low and high x, low and high
/// y.
class VEXKyy3DUIBoxNotif : public VEXClass<VEXKyy3DUIBoxNotif, VEXNotification> {
public:
  static constexpr double Thinnest = 0.1; // opposite faces never fall together
  VEXKyy3DUIBoxNotif() { SetupAxes(_Box); }

  VEXMathBox GetBox() const { return _Box; }
  void SetBox(const VEXMathBox&);            // with its faces
  int GetAxis() const { return _AxisIndex; } // the face that moved
  void SetAxis(int index) { _AxisIndex = index; }

  /// Each face has an axis system at its centre, whose third direction leads out of the box.
  static void BuildAxes(const VEXMathBox&, VEXMathAxis* const axes); // six
  void SetupAxes(const VEXMathBox& box) { BuildAxes(box, _FaceAxes); }
  void GetAxis(int index, VEXMathAxis&) const; // outside 0 to 5 nothing is answered
  void GetOppositeAxis(int index, VEXMathAxis& axis) const { GetAxis(index ^ 1, axis); }
  void GetPosition(VEXMathPoint& point) const { point = _FaceAxes[0].GetOrigin(); }
  void SetPosition(const VEXMathPoint& point) { _FaceAxes[0].SetOrigin(point); }

  // What has happened
  unsigned char GetRotation() const { return _Rotation; }
  void SetRotation(unsigned char on) { _Rotation = on; }
  unsigned char GetTranslation() const { return _Translation; }
  void SetTranslation(unsigned char on) { _Translation = on; }
  unsigned char GetModify() const { return _Modify; }
  void SetModify(unsigned char on) { _Modify = on; }

private:
  VEXMathBox _Box;
  VEXMathAxis _FaceAxes[6];
  unsigned char _Rotation = 0, _Translation = 0, _Modify = 1;
  int _AxisIndex = 0;
};
