#pragma once

#include "VEXFrmDialog.h"
#include "VEXKyNotifications.h"

class VEXDlgFrame;
class VEXDlgSpinner;
class VEXKyStatePushButton;

/// The panel in which the order of a surface in U and V, or of a curve in U alone, is typed. With a link, both orders
/// change together.
class VEXKyOrdersDialog : public VEXFrmDialog {
public:
  VEXKyOrdersDialog(VEXCommand* father, VEXDialog* parent, int showV, unsigned char withLink);
  VEXKyOrdersDialog(const VEXKyOrdersDialog&) = delete;

  VEXNotification* GetDegreeModifyNotification() { return Event<VEXDlgSpinnerModifyNotification>(); }
  VEXNotification* GetLinkOrderChkBNotification(); // null without link

  void GetOrders(int& u, int& v) const; // 0 for a V that isn't shown
  void SetOrders(int u, int v);
  void SetURange(int minimum, int maximum);
  void SetVRange(int minimum, int maximum);
  void SetSensitivityOfOrderUFrame(unsigned long);
  void SetSensitivityOfOrderVFrame(unsigned long);
  unsigned char GetLinkOrderStatus() const;
  void SetLinkOrderStatus(unsigned char linked); // unlinked, both orders can be worked

  const char* GetResourceFilename(int level) const override;

private:
  /// One order: its frame and its spinner. Null when it isn't shown.
  struct Order {
    VEXDlgFrame* frame = nullptr;
    VEXDlgSpinner* spinner = nullptr;
  };
  Order BuildOrder(int row, const char* letter);
  void BuildLink();

  void DegreeCB(VEXCommand*, VEXNotification*, void* which); // 1: U, 2: V
  void LinkStatusModifiedCB(VEXCommand*, VEXNotification*, void*);
  void OKCB(VEXCommand*, VEXNotification*, void*);

  Order _u, _v;
  VEXKyStatePushButton* _link = nullptr;
};
