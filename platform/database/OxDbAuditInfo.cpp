#include "database/OxDbAuditInfo.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"

void OxDbAuditInfo::printError(const CString& name, const CString& value, const CString& validation,
                               const CString& defaultValue) {
    printed_.push_back(name + u" " + value + u" " + validation + u" " + defaultValue);
}

void OxDbAuditInfo::printError(const OxDbObject* object, const CString& value, const CString& validation,
                               const CString& defaultValue) {
    CString name;
    if (object) name.Format(u"%s(%s)", object->isA()->name(), object->handle().text());
    printError(name, value, validation, defaultValue);
}

OxDbAuditInfo auditDatabase(OxDbDatabase& drawing, bool fix) {
    OxDbAuditInfo audit(fix);
    const ObjectStore& objects = drawing.objects();
    for (const int pass : {1, 2}) {
        audit.setPass(pass);
        for (std::size_t i = 0; i < objects.size(); ++i) {
            const SmartObject<OxDbObject> object(objects.idAt(i));
            if (!object) continue;
            // Objects on locked layers are repaired too.
            const accessOxDbObjectForWrite access(fix ? object.get() : nullptr);
            object->audit(&audit);
        }
    }
    return audit;
}
