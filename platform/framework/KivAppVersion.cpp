#include "framework/KivAppVersion.h"

CString KivAppVersion::text() const {
    CString text;
    text.Format(u"%d.%d.%d.%d", major, minor, build, revision);
    return text;
}
