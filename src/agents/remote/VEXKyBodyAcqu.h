#pragma once

#include <vector>

#include "VEXKy3DPixelImage.h"
#include "VEXKyRemoteAcqu.h"
#include "VEXTemporary.h"
#include "VEXUnicodeString.h"

class VEXKyTopologicalContext;

/// Builds a chain of picked elements, on a support if there is one: a point lands where its element crosses the
/// support, anything else is projected. With Control a further wire joins the chain: both are trimmed where they meet,
/// and the sides that were clicked stay. Moves show what a click would give.
class VEXKyBodyAcqu : public VEXKyRemoteAcqu {
public:
  VEXKyBodyAcqu(VEXGeoFactory*, const VEXString& name);
  ~VEXKyBodyAcqu() override;

  void SetDimension(int dimension); // 0 points, 1 wires
  int FindASolution(VEX3DRep*& figure) override;
  VEXStatusChangeRC Desactivate(VEXCommand*, VEXNotification*) override;
  VEXStatusChangeRC Cancel(VEXCommand*, VEXNotification*) override; // removes all that was selected
  void Reset() override;
  void ResetAll() override; // likewise

  VEXBody* GetCurrentBody() const; // the chain so far; null without a selection
  int GetNumberOfSelectedBodies() const { return _count; }
  int IsProjectionNeeded() const { return !_isOnSupport; }
  void UndoSelection();
  void RedoSelection(); // only what was undone last

protected:
  void RemoveASelection(int index); // from 0
  void ShowSolution();

private:
  struct Selection {
    VEXBody_var element, chain; // as taken, and with all before
    VEXMathPoint picked;
  };
  struct Image { // an icon with a text
    Image() = default;
    Image(const Image&) = delete;
    Image& operator=(const Image&) = delete;
    ~Image() { End(); }
    void Show(VEXKy3DPixelImage*, const VEXUnicodeString& text);
    void End();
    VEXVar<VEXKy3DPixelImage> shown;
  };
  using Body = VEXTemporary<VEXBody>;

  Body TakeElement(const VEXKyTopologicalContext&) const;
  Body MakePoint(const VEXKyTopologicalContext&, const VEXMathPoint&) const;
  bool BringOntoSupport(const VEXKyTopologicalContext&, Body&, VEXMathPoint& picked);
  bool FindCrossing(const VEXKyTopologicalContext&, VEXMathPoint& crossing) const;
  void Select(Body element, Body chain, const VEXMathPoint& picked);
  void RemoveSelections();
  void HideSolution();
  void EndPreview();
  VEX3DRep* BuildResultRep(VEXBody*, int highlighted);
  VEX3DRep* BuildAdditionnalRep(VEXBody*);
  bool DrawPoint(VEX3DBagRep&, VEXBody*, int highlighted);
  bool DrawWire(VEX3DBagRep&, VEXBody*, int highlighted);

  std::vector<Selection> _selections; // those above the count were undone
  int _count = 0, _dimension = 1;
  VEXMathPoint _meetings[2];
  int _numberOfMeetings = 0;
  int _isOnSupport = 0, _isCrossing = 0, _hasLabel = 1;
  VEXMathPoint _labelPoint;
  Image _message, _label;
  VEXKyShownFigure _solution;
  bool _isPreviewed = false; // in place of the solution
  VEXUnicodeString _messageText;
};
using VEXKyBodyAcqu_var = VEXVar<VEXKyBodyAcqu>;
