#pragma once

#include <array>

#include "VEXDlgCheckButton.h"
#include "VEXFrmDialog.h"
#include "VEXKyActivity.h"
#include "VEXKyCChkDialogNotifications.h"

class VEX2DManipulator;
class VEX2DPolygonRep;
class VEX2DViewer;
class VEXColorEditorPanel;
class VEXDlgEditor;
class VEXDlgLabel;
class VEXKyDlgSpinner;

/// The panel of the quick connection check: for gap, angle and curvature the threshold above which a connection is
/// flagged, in which colour, and the greatest value found. It edits and shows; its listener computes.
///
/// Lengths are in millimetres, angles in degrees, curvatures in percent; colours have red in the top byte.
class VEXKyCChkDialogQuick : public VEXClass<VEXKyCChkDialogQuick, VEXFrmDialog> {
public:
  enum Type { Distance = 1, Angle = 2, Curvature = 3, Overlap = 4 };

  VEXKyCChkDialogQuick(VEXDialog* parent, VEXCommand* listener, std::uint64_t style, int withTolerance,
                       int standardButtons, int withCheckButtons, int withMinMax, int severalAnalyses);
  VEXKyCChkDialogQuick(const VEXKyCChkDialogQuick&) = delete;
  ~VEXKyCChkDialogQuick() override;

  void GetAnalysesToDisplay(int& distance, int& angle, int& curvature) const;
  void SetAnalysesToDisplay(int distance, int angle, int curvature, int notify);
  int GetAnalysisType() const { return _type; }
  void SetAnalysisType(int type, int notify);
  int GetInfoMode() const { return _infoMode; }
  void SetInfoMode(int mode, int notify); // 1: least and greatest values are written into the view

  unsigned GetDistanceColor() const { return RowOf(Distance).colour; }
  unsigned GetAngleColor() const { return RowOf(Angle).colour; }
  unsigned GetCurvatureColor() const { return RowOf(Curvature).colour; }
  void SetDistanceColor(unsigned colour, int notify) { SetColor(Distance, colour, notify); }
  void SetAngleColor(unsigned colour, int notify) { SetColor(Angle, colour, notify); }
  void SetCurvatureColor(unsigned colour, int notify) { SetColor(Curvature, colour, notify); }

  double GetSpinnerDistance() const { return GetThreshold(Distance); }
  double GetSpinnerAngle() const { return GetThreshold(Angle); }
  double GetSpinnerCurvature() const { return GetThreshold(Curvature); }
  void SetSpinnerDistance(double value, int notify) { SetThreshold(Distance, value, notify); }
  void SetSpinnerAngle(double value, int notify) { SetThreshold(Angle, value, notify); }
  void SetSpinnerCurvature(double value, int notify) { SetThreshold(Curvature, value, notify); }

  void SetMaxComputedDistance(double);
  void SetMaxComputedAngle(double);
  void SetMaxComputedCurvature(double);

  // Only with the frames of the tolerance
  double GetNeighborsTolerance() const { return _tolerance; }
  void SetNeighborsTolerance(double, int notify);
  void SetNumberOfSurfacesSelected(int);
  void SetNumberOfConnectionsDetected(int, VEXKyActivity);

  void ChangeOKandCANCELButtons(); // they close an analysis that is kept

  VEXNotification* GetQuickAnalysisModifyNotification() const { return _parametersModified; }
  VEXNotification* GetMaxGapModifyNotification() const { return _toleranceModified; }
  VEXNotification* GetAnalysisTypeModifyNotif() const { return _typeModified; }
  VEXNotification* GetMinMaxInfoChkBNotif() const { return _infoModified; }
  const char* GetResourceFilename(int level) const override;
  /// Only what the panel sends itself reaches the listener.
  VEXNotifPropagationMode AnalyseNotification(VEXCommand*, VEXNotification*) override { return VEXNotifDontTransmit; }

private:
  struct Row {                           // of a quantity
    VEXDlgCheckButton* button = nullptr; // null: a label stands there
    VEX2DViewer* viewer = nullptr;
    VEX2DPolygonRep* square = nullptr;
    VEX2DManipulator* manipulator = nullptr;
    unsigned colour = 0;
    VEXKyDlgSpinner* threshold = nullptr;
    VEXDlgLabel* maximum = nullptr;
    int isDisplayed = 0;
  };
  Row& RowOf(int type) { return _rows[static_cast<std::size_t>(type - 1)]; }
  const Row& RowOf(int type) const { return _rows[static_cast<std::size_t>(type - 1)]; }

  void BuildRow(VEXDialog* frame, int type, bool withButton);
  void BuildColour(VEXDialog* frame, int type);
  VEXDlgCheckButton* BuildButton(VEXDialog* frame, const char* name, const char* texts, int row);
  void BuildToleranceFrames();
  void Subscribe(bool hasStandardButtons);

  void SetColor(int type, unsigned colour, int notify);
  double GetThreshold(int type) const;
  void SetThreshold(int type, double, int notify);
  void WriteMaximum(int type, const VEXUnicodeString&);
  std::vector<VEXDlgCheckButton*> GetTypeButtons() const; // by type from 1; null where there is none
  void ShowTolerance(int notify);                         // in the user's unit, which may have changed
  void ClosePanel();

  void AnalysisTypeModified(VEXCommand* button, VEXNotification*, void* type);
  void ChooseSeveral(VEXDlgCheckButton*, int type);
  void ToleranceModified(VEXCommand*, VEXNotification*, void*);
  void MinMaxInfoDisplayModified(VEXCommand*, VEXNotification*, void*);
  void EditColor(VEXCommand*, VEXNotification*, void* type);
  void TakeColor(VEXCommand*, VEXNotification*, void* type);
  void TakeColorAndClose(VEXCommand*, VEXNotification*, void* type);
  void CloseColor(VEXCommand*, VEXNotification*, void*);
  void PassOn(VEXCommand*, VEXNotification*, void*); // to the listener
  void TellParameters(VEXCommand*, VEXNotification*, void*);

  std::array<Row, 3> _rows;
  VEXDlgCheckButton *_overlap = nullptr, *_minMax = nullptr;
  VEXDlgEditor* _toleranceEditor = nullptr;
  VEXDlgLabel *_toleranceUnit = nullptr, *_surfaces = nullptr, *_connections = nullptr;
  VEXVar<VEXColorEditorPanel> _panel; // null while none is open
  bool _hasStandardButtons, _allowsSeveral;
  int _type = Distance, _infoMode = 0;
  double _factoryTolerance = 0, _tolerance = 0.3;
  VEXNotification *_parametersModified, *_toleranceModified, *_typeModified, *_infoModified;
};
