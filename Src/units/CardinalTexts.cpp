/*
 * Supplies the localized names of the four cardinal directions. All of them are loaded once into
 * one flat array, and `getCardinalText` turns direction, format and letter case into an index for
 * `cardinalTextAt`.
 */
#include <array>

#include "Utils/ModuleText.h"
#include "text/Words.h"
#include "units/VyreStringAngular.h"

namespace {

// North, south, east and west, each with its short and its long name.
constexpr std::uint32_t textIds[] = {20674, 20673, 20676, 20675, 20672, 20671, 20678, 20677};

using CardinalTexts = std::array<CString, 3 * std::size(textIds)>;

// Each id fills three neighbouring places: as loaded, upper case, lower case.
CardinalTexts loadTexts() {
    CardinalTexts texts;
    auto text = texts.begin();
    for (const std::uint32_t id : textIds) {
        const CString loaded = vyreText(id);
        *text++ = loaded;
        (*text++ = loaded).MakeUpper();
        (*text++ = loaded).MakeLower();
    }
    return texts;
}

constexpr bool isLongForm(int directionFormat) {
    for (const int code :
         {kNameBefore, kNameAfter, kNamesAround, kNameBeforeSpaced, kNameAfterSpaced, kNamesAroundSpaced})
        if (directionFormat == code) return true;
    return false;
}

}  // namespace

const CString& VyreStringAngular::cardinalTextAt(int index) {
    static const CardinalTexts texts = loadTexts();
    static const CString none;
    return index >= 0 && index < std::ssize(texts) ? texts[index] : none;
}

const CString& VyreStringAngular::getCardinalText(int cardinal, int directionFormat, int caseCode) {
    const int group = cardinal >= 1 && cardinal <= 3 ? cardinal : 0;
    const int letterCase = caseCode == int{caseUpper} ? 1 : caseCode == int{caseLower} ? 2 : 0;
    // A direction has six texts, the short ones first. East (2), long and in lower case, is 12 + 3
    // + 2 = 17.
    return cardinalTextAt(6 * group + (isLongForm(directionFormat) ? 3 : 0) + letterCase);
}
