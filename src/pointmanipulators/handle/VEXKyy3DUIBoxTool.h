#pragma once

#include "VEX3DCuboidRep.h"
#include "VEXISO.h"
#include "VEXKy3DISO.h"
#include "VEXKySetOfPointTranslator.h"
#include "VEXKyy3DUIBoxNotif.h"

/// A box in the view that people change by handles at the centres of its faces. Its father hears a VEXKyy3DUIBoxNotif
/// of each move. The box lies in an axis system, which places it in the edited part.
class VEXKyy3DUIBoxTool : public VEXClass<VEXKyy3DUIBoxTool, VEXCommand> {
public:
  explicit VEXKyy3DUIBoxTool(VEXCommand* father = nullptr) : VEXClass(father, "VEXKyy3DUIBoxTool") {}
  ~VEXKyy3DUIBoxTool() override;
  void CleanDependencies();
  HRESULT LogicalDeath() override;

  void Create(); // nothing is shown before
  void SetBox(const VEXMathBox&);
  void SetBox(const VEXMathBox&, const VEXMathAxis&);
  void SetFix(unsigned char);                                     // 1: without handles
  void SetSyncronizm(unsigned char);                              // 1: opposite faces move together, the centre stays
  unsigned char UpdateBoxNotif(VEXCommand*, VEXKyy3DUIBoxNotif*); // 1: it tells of this box

private:
  void CreateHandles();
  void RemoveHandles();
  void Update(bool isTurned = false);
  void CallbackManipulate(VEXCommand*, VEXNotification*, void*);

  VEXISO_var _InteractiveSet;
  VEXKy3DISO_var _DisplayISO;
  VEX3DCuboidRep* _CuboidRep = nullptr;
  VEXKySetOfPointTranslator* _FaceTranslators = nullptr;
  VEXMathBox _Box;
  VEXMathAxis _Axis;
  const VEXVar<VEXKyy3DUIBoxNotif> _BoxNotif = VEXVar<VEXKyy3DUIBoxNotif>::Take(new VEXKyy3DUIBoxNotif);
  unsigned char _Fixed = 0, _Synchronism = 0;
};
