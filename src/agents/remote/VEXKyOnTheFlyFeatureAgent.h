#pragma once

#include "VEXKyFeatureImportAgent.h"

class VEXKyMoveOverElementNotif;

/// Works already while the mouse moves: it knows where on the picked element the mouse is.
class VEXKyOnTheFlyFeatureAgent : public VEXKyFeatureImportAgent {
public:
  VEXKyOnTheFlyFeatureAgent(const VEXString& name, const char* typeName, std::uint64_t behaviour,
                            unsigned long filterFlags, const VEXBaseUnknown_var& filter, unsigned long extraFlags);
  ~VEXKyOnTheFlyFeatureAgent() override;
  /// Whoever derives cleans up in its destructor too: what has been cleaned up before is left alone.
  void CleanUpDependencies();

  void* DecodeNotification(VEXCommand* sender, VEXNotification*) override;
  VEXPathElement* CheckPath(VEXPathElement*, int mode) override;

  /// In the edited part, on the value or on what the mouse was over last.
  VEXMathPoint GetOTFPointOnSpec();
  void SetOTFMode(unsigned char mode) { _onTheFlyMode = mode; } // 1: takes nothing but what is picked in a view
  VEXKyMoveOverElementNotif* GetMoveOverElementNotif() const { return _moveOverElement; }

protected:
  VEXMathPoint _onTheFlyPoint;
  unsigned char _onTheFlyMode = 0;
  unsigned char _isMove = 0;                   // the last notification was a move of the mouse
  VEXKyMoveOverElementNotif* _moveOverElement; // null after the clean-up
  VEXFrmEditor* _editor;                       // at the start; null possible

private:
  void FollowPick(VEXPathElement*);
};
using VEXKyOnTheFlyFeatureAgent_var = VEXVar<VEXKyOnTheFlyFeatureAgent>;
