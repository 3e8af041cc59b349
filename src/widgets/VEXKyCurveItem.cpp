/*
 * Maps the number of a curve to the data of its menu entry and builds such an entry in a menu. A
 * number it does not know gives an entry with an empty name, which callers can test for.
 */
#include "VEXKyCurveItem.h"

#include "VEXKyFeatureVocabulary.h"
#include "VEXMsgCatalog.h"

VEXKyCurveItem VEXKyCurveItem::Get(int number) {
  switch (number) {
  case IsoparamCurve:
    return {VEXKyIsoparamCurveFeatName, VEXKyIsoparamCurveFeatType, "I_KyIsoparamCurve", number};
  case Curve3D:
    return {VEXKy3DCurveFeatName, VEXKy3DCurveFeatType, "I_Ky3DCurve", number};
  default:
    return {"", "", "", None};
  }
}

VEXDlgPushItem* VEXKyCurveItem::AddTo(VEXDlgContextualMenu* menu, const char* catalogue, const char* verb,
                                      const VEXUnicodeString& name, const VEXString& icon) {
  // The message key is the verb joined directly to the name, so "Edit." and a name X look up
  // "Edit.X".
  const VEXUnicodeString text =
      VEXMsgCatalog::BuildMessage(catalogue, (std::string(verb) + name.ConvertToChar()).c_str());
  auto* item = new VEXDlgPushItem(menu, text.ConvertToChar());
  item->SetIconName(icon);
  item->SetTitle(text);
  return item;
}
