#pragma once

#include "VEXKyPointTranslator.h"
#include "VEXKyTangencyManagement.h"

/// A point that is moved in a plane and carries an angle, in degrees from a start direction about an axis. Both are
/// dragged, and told as moves of the point.
class VEXKyAngleAndPoint : public VEXClass<VEXKyAngleAndPoint, VEXKyPointTranslator> {
public:
  VEXKyAngleAndPoint(VEXCommand* father, VEXMathPlane&); // at its origin, the angle from its first direction
  VEXKyAngleAndPoint(const VEXKyAngleAndPoint&) = delete;
  ~VEXKyAngleAndPoint() override;
  void CleanUp() override;

  double GetAngle() const { return _AngleManager->GetAngle(); }
  void SetAngle(double);
  // After these it reads 45, until the point is dragged or typed.
  void SetPoint(VEXMathPoint&);
  void SetRotation(VEXMathPoint& at, VEXMathDirection& axis, VEXMathDirection& start); // the point stays

protected:
  void CallBackModify(VEXCommand*, VEXNotification*, void* event) override;
  void CallBackActionDialogEditor(VEXCommand*, VEXNotification*, void*) override;
  void ShowReps() override;

private:
  void PlaceAngle(const VEXMathPoint&);
  void FollowPoint(); // with the angle as it was
  void CallBackAngleModify(VEXCommand*, VEXNotification*, void*);
  void CallBackAngleModifyBegin(VEXCommand*, VEXNotification*, void*);

  const VEXMathPlane _Plane;
  VEXMathDirection _Normal, _StartDirection;
  VEXVar<VEXKyTangencyManagement> _AngleManager;
  double _Angle = 0; // set or dragged last
};
