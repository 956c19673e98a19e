#include "runtime/ErrorStatus.h"

#include "text/CString.h"

CString quarnErrorStatusText(Quarn::ErrorStatus status) {
    switch (status) {
#define QUARN_STATUS_NAME(number, name) \
    case number:                        \
        return u"" #name;
        QUARN_STATUS_TABLE(QUARN_STATUS_NAME)
#undef QUARN_STATUS_NAME
    }
    CString digits;
    digits.Format(u"%u", status);
    return digits;
}
