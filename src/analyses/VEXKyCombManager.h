#pragma once

#include <array>
#include <memory>

#include "VEX3DBagRep.h"
#include "VEXCommand.h"
#include "VEXFrmEditor.h"
#include "VEXIKyRepsContainer.h"
#include "VEXKyCombRep.h"
#include "VEXKyEventName.h"
#include "VEXKyToothScale.h"
#include "VEXMathSetOfLongs.h"
#include "VEXRawColl.h"

class VEXKy3DManipulator;
class VEXViewer;

/// The comb of one analysed curve: shows its teeth, marks the one under the mouse, leaves points on the curve and tells
/// its owner by events. It shows itself in the views of an editor, or hands its drawing over; then it never touches
/// that again, and the owner fetches a new one when a redraw is asked for.
///
/// An owner calls ResetDatas, fills the sets of GetData and then calls Set or Update. Teeth count from 0.
class VEXKyCombManager : public VEXClass<VEXKyCombManager, VEXCommand> {
public:
  /// With data of its own it makes and frees the sets of teeth, else the owner gives them to Set and keeps them.
  VEXKyCombManager(int = 1, int ownsData = 0, VEXFrmEditor* = nullptr, unsigned char withLocalTitles = 0);
  VEXKyCombManager(const VEXKyCombManager&) = delete;
  VEXKyCombManager& operator=(const VEXKyCombManager&) = delete;
  ~VEXKyCombManager() override;
  void RequestDelayedDestruction() override;
  void CleanDependencies(); // releases everything; it can be filled again

  // Published, without a notification
  static const char* ANALYSE_POINT() { return VEXKyEventName<"VEXKyCombManagerANALYSE_POINTEvt">(); }
  static const char* CONTEXTUAL_MENU_SELECTED() {
    return VEXKyEventName<"VEXKyCombManagerCONTEXTUAL_MENU_SELECTEDEvt">();
  }
  static const char* REFRESH_VISU_REQUESTED() { return VEXKyEventName<"VEXKyCombManagerREFRESH_VISU_REQUESTEDEvt">(); }

  // The teeth
  void ResetDatas(int count);
  void GetData(VEXMathSetOfPointsND*& feet, VEXMathSetOfPointsND*& tips, VEXMathSetOfLongs*& signs);
  /// Colours are 0xRRGGBBAA, one a tooth, and stay the caller's.
  void Set(VEXMathSetOfPointsND* feet, VEXMathSetOfPointsND* tips, const VEXMathBox&, double least, double greatest,
           const unsigned int* colours, int refresh);
  void Set(VEXMathSetOfPointsND* feet, VEXMathSetOfPointsND* tips, const VEXMathBox&, double least, double greatest,
           VEXMathSetOfLongs* colours, int refresh);
  void Set(double least, double greatest, const VEXMathBox*);
  void Update(); // the sets have changed
  void Refresh(int refresh);

  // Where it is shown
  VEX3DBagRep* GetRep(); // hands the drawing over; null while it shows itself
  void UnreferenceComb();
  void SetSpecificRepsContainer(VEXIKyRepsContainer*); // instead of one of its own
  void SetEditor(VEXFrmEditor*);                       // null: the current one
  void SetModelId(VEXModelIdentificator&);
  void SetPositioningTransfo(const VEXMathTransformation&); // of picked points

  // How it looks
  void SetState(int bits, int on, int redraw); // VEXKyCombState; on: these and no others, else: without these
  void SetScale(double, int redraw);
  void SetAbsMaxUserDist(double, int redraw);
  void SetLogMode(int, int redraw);
  void SetReferenceMaxValue(double);
  void SetThickness(int, int rebuild);
  void SetColor(const unsigned int* colours, int rebuild);
  void SetGlobalColor(unsigned int rgba);
  void SetSigns(VEXMathSetOfLongs*);
  void SetAditionnalText(VEXUnicodeString&);
  void SetHighlightMode(unsigned int);
  void SetG3ContinuityMode(unsigned char first, unsigned char second); // which differences of values count

  // The tooth that is analysed, and points on the curve
  void AnalysePoint(VEXMathPoint& foot, VEXMathPoint& tip, unsigned int* colours, int sign);
  void AnalysePoint(int tooth);
  void RemoveAnalysePoint();
  void CreatePoint(int tooth);
  int AddContextualMenuText(VEXUnicodeString&, int flag); // its position less 1
  void ResetContextualMenuText();
  void GetParticularValues(VEXMathSetOfPointsND*& localMinima, VEXMathSetOfPointsND*& localMaxima,
                           VEXMathSetOfPointsND*& globalMinima, VEXMathSetOfPointsND*& globalMaxima,
                           VEXMathSetOfPointsND*& inflections);
  /// The amplitude becomes that of a tenth of the box.
  void ComputeScaleDatas(double& amplitude, double& diagonal, double& least, double& greatest);
  int GetState() { return static_cast<int>(_state); }
  int GetItemSelected() { return _item; } // its position, from 1; -1 for none
  int GetCurrentAnalysedIndice() { return _current; }
  void UpdateVisu(); // asks the owner for a redraw

protected:
  void CreateManipulator();
  void CallbackMove(VEXCommand*, VEXNotification*, void*);
  void CallbackContextualMenu(VEXCommand*, VEXNotification*, void*);
  void CallbackContextualMenuSelected(VEXCommand*, VEXNotification*, void*);
  /// Whether a point lies on a tooth as it is drawn, a value of 1 being so long.
  unsigned char IsCursorOnCurrentCombSpike(VEXMathPoint& foot, VEXMathPoint& tip, VEXMathPoint& cursor, double ratio);
  float GetPixelFromModelRatio(); // with which the reference value takes a quarter of the window
  unsigned char AreSamePlanes(VEXMathPlane&, VEXMathPlane&, VEXTolerance&);

private:
  struct Analysed {
    VEXMathPoint foot, tip;
    const unsigned* colours;
  };
  struct MenuText {
    VEXUnicodeString text;
    int flag; // below 0 never shown, above 0 always, else as the state says
  };

  bool Has(unsigned states) const { return _state & states; }
  bool HasTooth(int tooth) const { return _feet && tooth >= 0 && tooth < _feet->GetNumberOfPoints(); }
  void LoadTexts(bool withLocalTitles);
  double ChooseResolution() const;
  double GetReference() const { return _comb ? _comb->GetReference() : std::abs(_reference); } // as it is drawn
  double RoundSmall(double value) const { return std::abs(value) < _resolution ? 0 : value; }

  void NeedDrawing();
  void MakeDrawing();
  void FillDrawing();   // with the teeth
  void ValuesChanged(); // what is labelled may be another tooth
  void ForgetDrawing(); // somebody else ends it
  void DestroyDrawing();
  void PutIntoContainer();
  void EnterSet(int refresh);
  void LeaveSet();
  void LeaveContainer();
  void EditorClosed(const char*, void*, VEXNotification*, void*, int);
  void StandInPart();
  void Redraw(int wanted = 1);

  void Mark(const Analysed&, int sign);
  VEXKyToothScale GetToothScale();
  int FindTooth(const VEXMathPoint& picked);
  double MeasureToTooth(const VEXMathPoint& foot, const VEXMathPoint& tip, const VEXMathPoint&, const VEXKyToothScale&);
  VEXViewer* GetViewer() const; // the one under the mouse; null possible, as the next
  VEX3DViewpoint* GetViewpoint() const;
  double GetPixel() const;                 // its length in the model
  VEXMathTransformation GetPlace() const { // where the part is shown
    return _editor ? _editor->GetModelTransformation() : VEXMathTransformation();
  }
  void DropPoint(const VEXMathPoint&);
  int CountItems(int position, const MenuText&) const;

  static inline VEXKyCombManager* _PreviousActivatedComb = nullptr; // the last one under the mouse

  const bool _ownsData;
  std::unique_ptr<VEXMathSetOfPointsND> _ownFeet, _ownTips;
  std::unique_ptr<VEXMathSetOfLongs> _ownSigns, _ownColours;
  VEXMathSetOfPointsND *_feet = nullptr, *_tips = nullptr;
  VEXMathSetOfLongs *_signs = nullptr, *_colourSet = nullptr;
  const unsigned* _colours = nullptr;
  VEXMathBox _box;
  double _least = 0, _greatest = 1;

  unsigned _state = VEXKyCombBaseMarkers | VEXKyCombTeeth | VEXKyCombEnvelope;
  unsigned _globalColour = 0;
  int _logMode = 0, _thickness = 1;
  double _reference = 1, _scale = 1, _longest = VEXMathInfinite, _resolution;
  unsigned char _continuityModes[2] = {0, 0};
  std::array<VEXUnicodeString, 5> _titles; // as VEXKy3DCombGP takes them
  VEXUnicodeString _additionalText;

  VEXFrmEditor* _editor;
  VEXISO_var _set; // the editor's, while it shows itself there
  VEXIKyRepsContainer_var _container;
  bool _isContainerGiven = false, _isInSet = false;
  VEX3DBagRep* _bag = nullptr;
  VEXKyCombRep* _rep = nullptr;
  VEXKy3DCombGP* _comb = nullptr; // the last two come and go together
  VEXModelIdentificator _modelId;
  VEXMathTransformation _positioning;

  VEXKy3DManipulator* _manipulator = nullptr;
  VEXViewer* _viewer = nullptr; // while the mouse moves on the comb
  std::optional<Analysed> _analysed;
  int _current = -1;
  std::optional<VEXMathPoint> _lastHit;
  std::vector<MenuText> _menu;
  VEXUnicodeString _dropInflections;
  int _item = -1;
  std::array<std::unique_ptr<VEXMathSetOfPointsND>, 5> _particulars; // while there is no drawing to ask
};
