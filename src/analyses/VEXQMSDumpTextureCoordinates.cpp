/*
 * Copies the coordinates and vertices of a face and writes them as a tree into the surfacic dump:
 * one node for the face with a child for each vertex. When the dump is off, the methods return
 * without copying or writing. The setters must come before the writing.
 */
#include "VEXQMSDumpTextureCoordinates.h"

#include "VEXCell.h"
#include "VEXHDKName.h"
#include "VEXSurfacicDumpController.h"

int VEXQMSDumpTextureCoordinates::IsDumpOn() {
  // The static keeps the first answer, so switching the dump on later has no effect.
  static const int on = VEXSurfacicDumpController::DumpIsRequest("VEXQMSDumpTextureCoordinates");
  return on;
}

void VEXQMSDumpTextureCoordinates::SetTextureCoordinates(float* textureCoordinates, const float* vertices, int count,
                                                         VEXCell* cell) {
  if (!IsDumpOn())
    return;
  // Only the pointer is kept, so the cell must live until the dump is written.
  _cell = cell;
  _textureCoordinates.assign(textureCoordinates, textureCoordinates + 3 * count);
  _vertices.assign(vertices, vertices + 3 * count);
}

void VEXQMSDumpTextureCoordinates::SetDisplayMinMaxValues(double min, double max) {
  if (IsDumpOn())
    _minimum = min, _maximum = max;
}

void VEXQMSDumpTextureCoordinates::Dump() {
  if (!IsDumpOn())
    return;
  const VEXString cell = _cell ? VEXHDKName(_cell).GetText(3) : VEXString();
  VEXSurfacicDumpController::Push(VEXString("TextureCoordinates_") + cell);
  VEXSurfacicDumpController::Add("DumperName", "VEXQMSDumpTextureCoordinates");
  VEXSurfacicDumpController::Add("Cellule", cell);
  VEXSurfacicDumpController::Add("NbVertex", static_cast<int>(_vertices.size() / 3));
  // These are the extremes of the quantity mapped, whichever it is, or 0 if none were set.
  VEXSurfacicDumpController::Add("GaussMinValue", _minimum);
  VEXSurfacicDumpController::Add("GaussMaxValue", _maximum);
  const char* const names[] = {"X", "Y", "Z", "Coef1", "Coef2", "Coef3"};
  for (std::size_t i = 0; i < _vertices.size(); i += 3) {
    VEXSurfacicDumpController::Push("Vertex");
    for (std::size_t part = 0; part < 3; ++part)
      VEXSurfacicDumpController::Add(names[part], double(_vertices[i + part]));
    for (std::size_t part = 0; part < 3; ++part)
      VEXSurfacicDumpController::Add(names[part + 3], double(_textureCoordinates[i + part]));
    VEXSurfacicDumpController::Pull();
  }
  // Closes the node of the face; each Push needs its Pull, or the next face would be nested in
  // this one.
  VEXSurfacicDumpController::Pull();
}
