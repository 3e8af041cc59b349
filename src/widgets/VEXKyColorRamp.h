#pragma once

#include <array>

#include "VEXColorEditorPanel.h"
#include "VEXDlgFrame.h"
#include "VEXKyColorRampCursorRep.h"
#include "VEXKyNotifications.h"
#include "VEXVar.h"

class VEX2DManipulator;
class VEX2DViewer;
class VEXDlgEditor;
class VEXPixelImage;

/// What the values of a colour ramp are: numbers, millimetres or degrees. The last two are shown in the user's units.
enum VEXKyUnitType : int { VEXKyNumberValues = 0, VEXKyLengthValues = 1, VEXKyAngleValues = 2 };

/// A colour ramp was changed.
class VEXKyCRModifNotif : public VEXKyLightNotification<VEXKyCRModifNotif> {};

/// A scale of colours that the user edits: five cursors, each with a colour, share out the values between a minimum
/// and a maximum. Cursors 0 and 4 stand at the ends; those between can be dragged, taken out and put back.
///
/// A cursor that is not placed has the value -1. What concerns no cursor changes nothing.
class VEXKyColorRamp : public VEXDlgFrame {
public:
  /// Interpolation: 0 linear, 1 the colour of the lower cursor, 2 of the nearer one, 3 of the upper one. With
  /// keepOrder a cursor can't pass its neighbours. A hand can drag cursors and choose colours only when the ramp has
  /// got its values or has been enabled.
  VEXKyColorRamp(double minimum, double maximum, int interpolation, VEXDialog* father, const VEXString& name,
                 std::uint64_t style, int keepOrder, VEXKyUnitType);
  VEXKyColorRamp(const VEXKyColorRamp&) = delete;
  ~VEXKyColorRamp() override;
  void CleanDependancies(); // ends what it shows; the values can still be read

  VEXNotification* GetModifyNotification() { return Event<VEXKyCRModifNotif>(); }

  void SetMinMaxValues(double minimum, double maximum, int notify); // evenly spaced; an empty range disables the ramp
  void SetAllCursorsPosition(const double values[5]);               // -1 outside the range: not placed
  int SetCursorPosition(int cursor, double value, int notify);      // 0: no such cursor
  double GetCursorPosition(int cursor) const;                       // its value; -2: no such cursor
  int SetCursorDisable(int cursor, int notify);                     // takes it out
  unsigned char IsCursorDisable(int cursor) const;
  int SetCursorColor(int cursor, unsigned red, unsigned green, unsigned blue, int notify);
  void SetInterpolationType(int type, int notify); // an unknown one makes the ramp black
  void SetPrecision(const VEXString& format);      // of a real number, as "%5.3f"; others are ignored
  void SetUnitType(VEXKyUnitType unit) { _unit = unit; }
  void EnableNegativeValue() { _negativeValues = true; } // -1 typed is a value, it takes no cursor out
  void SetSensitivity(unsigned long);
  void SetSensitivity(int cursor, unsigned long);

  void Reset() override;
  // The last change, back and forth.
  void Undo();
  void Redo();

  void GetColor(double value, unsigned& red, unsigned& green, unsigned& blue) const; // black outside the range
  void GetColorRGB(unsigned char* out, int count) const;                             // evenly over the whole range
  void GetPixelImage(VEXPixelImage*& image, int width) const;                        // changes it, or makes one
  /// Arrays of five, each of which may be null.
  void GetRampParameters(unsigned* red, unsigned* green, unsigned* blue, double* values) const;

  // What hands do. The data is the number of the cursor.
  void InitMoveCB(VEXCommand*, VEXNotification*, void*);
  void MoveCursorCB(VEXCommand*, VEXNotification*, void*);
  void EditColorCB(VEXCommand*, VEXNotification*, void*);
  void EditColorOK_CB(VEXCommand*, VEXNotification*, void*);
  void EditColorAPPLY_CB(VEXCommand*, VEXNotification*, void*);
  void EditColorCANCEL_CB(VEXCommand*, VEXNotification*, void*);
  void IMEditorCB(VEXCommand*, VEXNotification*, void*);
  void ActivateTrapCB(VEXCommand*, VEXNotification*, void*) {} // clicks go no further

private:
  static constexpr int CursorCount = 5, Last = CursorCount - 1;
  static constexpr int Between[] = {1, 2, 3}; // the cursors that can be moved
  static constexpr double Unplaced = VEXKyColorRampCursorRep::Unplaced;
  static constexpr double Gap = 0.000625; // that cursors keep, as a part of the ramp
  static constexpr int ColumnCount = 1024;
  static constexpr double RampWidth = ColumnCount - 1, EditorDistance = 255;
  static constexpr double RestingY = -14.25; // of the handle of a cursor that is not placed

  struct Colour {
    double red, green, blue;
  };
  class Scale;
  struct State {
    double minimum, maximum;
    std::array<double, 3> positions; // of the cursors between the ends
    std::array<Colour, CursorCount> colours;
  };
  enum class UndoState { Nothing, CanUndo, CanRedo };

  static bool IsCursor(int cursor) { return cursor >= 0 && cursor < CursorCount; }
  static bool IsEnd(int cursor) { return cursor == 0 || cursor == Last; }
  static double GetTolerance(); // lengths of the model's part that are taken for equal; 0 without a part
  void MakeEditors();
  void MakeCursor(int cursor);
  Colour GetColourOf(int cursor) const;
  void SetColourOf(int cursor, const Colour&);

  std::vector<int> OrderTab() const;
  Scale GetScale() const;
  double GetPositionOf(double value) const;
  bool CheckPosition(int cursor, double value) const;
  int IsInOtherPosition(int cursor, double position) const;
  double PushAside(int cursor, double position) const;
  void SetInternalPosition(int cursor, double value);
  void SetEnd(int cursor, double value);

  void StoreValue();
  State GetState() const;
  void SwapWithStored();

  void OrderEditor();
  VEXUnicodeString Write(double value) const;
  VEXUnicodeString WriteValueOf(int cursor) const;
  bool Read(const VEXUnicodeString&, double& value) const;
  void SetManipPosition(int cursor);
  void CreateModifyRamp();
  void ShowAll();
  void Tell(int notify = 1);
  void EndColourPanel();

  VEX2DViewer* _viewer;
  VEXVar<VEX2DCustomRep> _ramp;
  // Ended by CleanDependancies, but readable as long as the ramp.
  std::array<VEXVar<VEXKyColorRampCursorRep>, CursorCount> _cursors;
  std::array<VEXVar<VEX2DManipulator>, CursorCount> _manipulators;
  std::array<VEXDlgEditor*, CursorCount> _editors{};
  VEXVar<VEXColorEditorPanel> _colourPanel; // null while none is open

  double _minimum, _maximum, _nominalMinimum, _nominalMaximum;
  int _interpolation;
  bool _keepsOrder, _negativeValues = false;
  VEXKyUnitType _unit;
  VEXString _precision = "%5.3f";
  unsigned long _sensitivity;
  State _stored;
  UndoState _undoState = UndoState::Nothing;
};
