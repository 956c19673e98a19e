#include "projects/ArrowheadNames.h"

#include "database/OxDmUtil.h"
#include "host/OxDbHostApplicationServices.h"

CString& getArrowheadName(CString& name, OxDbObjectId arrowhead) {
    name = OxDmUtil::globalArrowName(arrowhead).value_or(CString());
    name = name.Mid(name.ReverseFind(u'|') + 1);
    if (name.IsEmpty() || OxDmUtil::isBuiltInArrow(name)) return name;
    OxDbObjectId found;
    if (const CString builtIn = u"_" + name; OxDmUtil::isBuiltInArrow(builtIn))
        name = builtIn;
    else if (OxDmUtil::findArrowId(name, oxdbWorkingDatabase(), found))
        name.Empty();
    return name;
}

void setArrowheadByName(OxDbArrowheadOwner& object, OxDbObjectId arrowhead) {
    CString name;
    if (!object.setArrowhead(getArrowheadName(name, arrowhead)) || name.IsEmpty() || name[0] == u'_') return;
    if (const CString builtIn = u"_" + name; OxDmUtil::isBuiltInArrow(builtIn)) object.setArrowhead(builtIn);
}
