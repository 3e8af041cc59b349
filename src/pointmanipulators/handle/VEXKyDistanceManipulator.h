#pragma once

#include "VEXKy3DAnnotationTextRep.h"
#include "VEXKyDistanceEditorDlg.h"
#include "VEXKyPointTranslator.h"
#include "VEXLine.h"

/// A signed distance along a line: people slide its end, or type it. It is written beside the end.
class VEXKyDistanceManipulator : public VEXClass<VEXKyDistanceManipulator, VEXKyPointTranslator> {
public:
  VEXKyDistanceManipulator(VEXCommand* father, VEXString& settingsSuffix);
  VEXKyDistanceManipulator(const VEXKyDistanceManipulator&) = delete;
  ~VEXKyDistanceManipulator() override { VEXKyDistanceManipulator::CleanUp(); }
  void CleanUp() override;

  double GetValue() const;
  void SetValue(double);
  // The distance stays.
  void SetDirection(const VEXMathVector&); // null: along x
  void SetOrigin(const VEXMathPoint&);

  using VEXKyPointTranslator::SetShowMode;
  HRESULT SetShowMode(unsigned char mode, int kinds, unsigned char apply, unsigned char force) override;

protected:
  void CallBackModify(VEXCommand*, VEXNotification*, void* event) override;
  void CallBackActionDialogEditor(VEXCommand*, VEXNotification*, void*) override;
  void CallBackContextualMenu(VEXCommand*, VEXNotification*, void* item) override;
  void ShowReps() override;

private:
  void Stand(const VEXMathPoint& origin, const VEXMathDirection&, double value);
  void ShowValue(); // in its panel and beside it
  void UpdateText();
  void OpenEditor();
  void CloseDialogEditor(VEXCommand*, VEXNotification*, void*);
  void EditorModifiedCB(VEXCommand*, VEXNotification*, void*);

  VEXMathPoint _Origin;
  VEXMathDirection _Direction;
  VEXLine* _SupportLine = nullptr; // null without a part
  VEXVar<VEXKyDistanceEditorDlg> _EditorDlg;
  VEXVar<VEXKy3DAnnotationTextRep> _TextRep;
  VEXKy3DVisuHandle* _TextHandle = nullptr;
};
