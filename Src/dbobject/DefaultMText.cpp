/*
 * Turns plain text into MText, and wraps it in a font code only if it contains \U+ escapes. The
 * font code comes from the settings or else from the host's language.
 */
#include "dbobject/DefaultMText.h"

#include "Utils/ModuleText.h"
#include "framework/KivAppMox.h"
#include "framework/KivSettings.h"
#include "host/OxDbHostApplicationServices.h"

static CString fontEscape() {
    const KivAppMox* const application = KivAppMox::find(vyreResourceModule);
    const CString chosen =
        application ? application->settings().readText(u"VyrePropertyField", u"DefaultContentFontEscape", u"") : u"";
    // A setting without a place for the text would lose the text, so it is ignored.
    if (chosen.Find(u"%1") >= 0) return chosen;
    switch (oxdbHostApplicationServices()->language) {
        case 38:
            return u"{\\fMS UI Gothic|b0|i0|c0|p34;%1!s!}";
        case 39:
            return u"{\\fSimSun|b0|i0|c0|p54;%1!s!}";
        case 40:
            return u"{\\fGulim|b0|i0|c0|p34;%1!s!}";
        case 41:
            return u"{\\fPMingLiU|b0|i0|c0|p18;%1!s!}";
        case 42:
            return u"{\\fGulim|b0|i0|c0|p54;%1!s!}";
        default:
            return u"{\\fTahoma|b0|i0|c0|p34;%1!s!}";
    }
}

CString formatDefaultMText(const CString& text) {
    // Read once per process, so a later change of the setting has no effect until a restart.
    static const CString escape = fontEscape();
    return formatDefaultMText(text, escape);
}

CString formatDefaultMText(const CString& text, const CString& fontEscape) {
    CString result = text;
    result.Replace(u"\n", u"\\P");
    if (result.Find(u"\\U+") < 0) return result;
    // Users can change the font escape, which is the code that selects the font. So don't use it as a format string.
    CString whole = fontEscape;
    // The longer placeholder must be tried first. If "%1" were replaced first, "{%1!s!}" would
    // become "{text!s!}".
    if (!whole.Replace(u"%1!s!", result)) whole.Replace(u"%1", result);
    return whole;
}
