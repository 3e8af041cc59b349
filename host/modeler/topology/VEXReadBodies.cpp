#include "VEXReadBodies.h"

#include <BRepCheck_Analyzer.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>

#include <fstream>

#include "VEXKernelBridge.h"
#include "VEXShapeCopier.h"

std::vector<VEXBody*> VEXReadBodies(VEXGeoFactory* factory, const std::string& name) {
  const auto refuse = [&name](const char* why) { return VEXError((name + " " + why).c_str()); };
  std::ifstream file(name);
  if (!file)
    throw refuse("cannot be read");
  file.exceptions(std::ios::failbit | std::ios::badbit); // on a truncated file the kernel's reader never ends without
  TopoDS_Shape shape;
  try {
    BRepTools::Read(shape, file, BRep_Builder());
  } catch (const std::ios_base::failure&) {
    throw refuse("breaks off or is no body file");
  } catch (const Standard_Failure&) {
    throw refuse("is no body file");
  }
  if (shape.IsNull())
    throw refuse("is no body file");
  return VEXGuard([&] {
    if (!BRepCheck_Analyzer(shape).IsValid())
      throw refuse("holds an invalid body");
    const std::vector<VEXDomain_var> domains = VEXDomainsOf(factory, VEXShapeCopier(VEXShapeCopier::Geometry::Keep).Copy(shape));
    if (domains.empty())
      throw refuse("holds no body");
    std::vector<VEXBody*> bodies;
    for (VEXDomain* domain : domains) {
      bodies.push_back(factory->CreateBody());
      bodies.back()->AddDomain(domain);
    }
    return bodies;
  });
}
