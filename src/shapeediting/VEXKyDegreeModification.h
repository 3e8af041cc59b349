#pragma once

#include <optional>

#include "VEXGeoFactory.h"
#include "VEXKyDegreeModifNotification.h"
#include "VEXKyDegreeModifServices.h"
#include "VEXKySettingEar.h"
#include "VEXKyTaggedComponent.h"

class VEXKyOrdersDialog;

/// Tags that show the order of a NURBS curve, or the orders of a surface in U and V, and let people choose others. The
/// tags and their panel speak of orders, this class of degrees, one less; 0 is the automatic degree. With the link
/// option both orders can be tied together or typed in a panel.
class VEXKyDegreeModification : public VEXClass<VEXKyDegreeModification, VEXKyTaggedComponent> {
public:
  /// "redraw": the view shows changes at once; "reverseShift": the tags stand on the inside; "modifyGeometry": a chosen
  /// degree is given to the geometry, and there is no automatic one; "dashboard": the setting for orders shows the
  /// tags.
  VEXKyDegreeModification(VEXGeoFactory*, VEXGeometry*, VEXCommand* father, unsigned char redraw,
                          unsigned char reverseShift, unsigned char modifyGeometry, unsigned char dashboard,
                          unsigned char autoDegree, unsigned char linkOption);
  /// Orders of what doesn't exist yet, at places of the caller's.
  VEXKyDegreeModification(VEXGeoFactory*, VEXCommand* father, int degreeU, int degreeV, VEXMathPoint& positionU,
                          VEXMathPoint& positionV, VEXMathDirection& directionU, VEXMathDirection& directionV,
                          unsigned char redraw, unsigned char reverseShift, unsigned char dashboard,
                          unsigned char autoDegree, unsigned char linkOption);
  /// Without tags until it gets a geometry.
  VEXKyDegreeModification(const VEXCommand* father, const VEXString& name, unsigned char linkOption);
  VEXKyDegreeModification(const VEXKyDegreeModification&) = delete; // both would end the tags
  ~VEXKyDegreeModification() override;
  HRESULT CleanDependencies();

  void SetGeometry(VEXGeometry*); // stays the caller's; another kind than NURBS: no tags
  VEXGeometry* GetGeometry() const { return _geometry; }

  void GetDegrees(int& u, int& v) const;
  void SetSelectedOrders(int u, int v);        // degrees; one that isn't offered changes nothing
  void SetMinimumOrders(int u, int v);         // places in the menus, from which on people may choose
  void SetMinimumOrdersToActual(int u, int v); // 1: not below the present one; 0: as set before
  /// Derivatives that a change keeps, 0 to 2: low and high U, low and high V, or the two ends of a curve.
  void SetContinuityAtEnds(int, int, int, int);

  void SetColor(unsigned int);
  void SetVisibility(int visible, unsigned char redraw); // ignored when the setting for orders shows the tags
  int GetVisibility() const;
  unsigned char GetLinkOrderStatus(unsigned char ofTags = 0) const;
  void SetLinkOrderStatus(unsigned char linked);
  void ChangeUVTextPosition(const VEXMathPoint& positionU, const VEXMathPoint& positionV,
                            const VEXMathDirection& directionU, const VEXMathDirection& directionV);
  void UpdateUVManipsForPCS(VEXListPtrVEXCommand& tags, VEXRawCollint& codes) const; // adds to both

  VEXNotification* GetDegreeModifNotification() const { return _modified; }
  VEXNotification* GetDegreePreactivateNotification() const { return _preactivated; }

protected:
  /// Takes over what was chosen in a tag or in the panel, changes the geometry and tells the father. Without sender: as
  /// the degrees are now.
  virtual void CallbackModify(VEXCommand* sender, VEXNotification*, void* data);
  std::vector<VEXKy3DTextOption*> GetTags() const override;
  // Around each change of the geometry; the father hears of it afterwards.
  virtual void BeforeDegreesChange() {}
  virtual void AfterDegreesChange() {}
  /// An equal one, which is changed in place of what the tags were made for.
  void ReplaceGeometry(VEXGeometry* copy) { _geometry = copy; }
  void EndTags(); // until a geometry is set again

  int _tagDistance = 5; // from the shape, in millimetres of the screen
  VEXVar<VEXGeoFactory> _factory;
  VEXISpecObject_var _feature; // whose geometry it is, when a heir has one

private:
  /// What the texts of a menu depend on.
  struct Menu {
    VEXKyGeomType type = VEXKyNoGeomType;
    int lowest = 1, upper = 0; // degrees, without the upper one
    int arcs = 0, points = 0;  // control points of degree 0
    int current = 0;           // the degree that an automatic entry names
    bool operator==(const Menu&) const = default;
  };
  struct Direction {
    VEXVar<VEXKy3DTextOption> tag; // null: nothing to choose
    Menu menu;
    Texts shortTexts;             // what the tag shows for each entry
    bool showsOtherOrder = false; // than the menu offers, in place of the first entry
    int degree = -1, orderInDialog = 0;
    int minIndex = -1, shownMinIndex = -1;
    VEXMathPoint position;
    VEXMathDirection shift{1, 0, 0};
  };
  /// What else than a degree can stand in a menu.
  enum Entry { Automatic = 0, EditOrders = -1, LinkOrders = -2 };

  VEXKyDegreeModification(VEXCommand* father, const VEXString& name, VEXGeoFactory*, unsigned char redraw,
                          unsigned char reverseShift, unsigned char modifyGeometry, unsigned char dashboard,
                          unsigned char autoDegree, unsigned char linkOption);

  // The tags
  void CreateOrderManipulators();
  void CreateOrderTag(int which, const Menu&);
  void LimitClicks(Direction&, int minIndex);
  void Refresh(unsigned char redraw);
  void FindPlaces();
  void SetUVSelection(unsigned char redraw);
  int GetIndex(const Direction&) const;
  int GetEntry(const Direction&, int index) const;
  bool Offers(const Direction&, int degree) const;

  // What people choose
  void Choose(int which, int entry);
  void ToggleLink(int which);
  void Step(Direction&, bool backwards) const;
  void Follow(Direction&, const Direction& leader) const;
  bool HasOtherArcs() const;
  void ModifyGeometryWithNewDegrees();
  bool HasNewDegrees() const;
  bool GiveDegrees();
  void CallbackPreactivate(VEXCommand*, VEXNotification*, void*);
  void CallbackSettingsModification(const char*, void*, VEXNotification*, void*, int);

  // The panel
  void OpenOrdersDialog(int which);
  void CloseOrdersDialog();
  void ShowOrdersInDialog();
  int GetOrderOfDialog(const Direction&) const;
  void LetOneOrderLead(int which);
  void ManageOrdersFromOrdersDialog(int which);
  void CancelOrdersDlgCB(VEXCommand*, VEXNotification*, void*);
  void LinkStatusModifiedCB(VEXCommand*, VEXNotification*, void* which);

  static int _Counter;
  const unsigned char _redraw, _reverseShift, _modifyGeometry, _dashboard, _autoDegree, _linkOption;
  bool _hasLink = false; // a curve has nothing to link
  VEXKyGeomType _type = VEXKyNoGeomType;
  VEXVar<VEXGeometry> _geometry;
  Direction _directions[2]; // U and V
  int _maxOrder = 16;
  int _continuities[4] = {};
  int _isVisible = 1;
  std::optional<unsigned> _color;
  VEXKySettingEar _settingsEar;
  VEXVar<VEXKyOrdersDialog> _dialog;
  const VEXNotification_var _modified = VEXNotification_var::Take(new VEXKyDegreeModifNotification),
                            _preactivated = VEXNotification_var::Take(new VEXKy3DTextOptionPreactivated);
};
