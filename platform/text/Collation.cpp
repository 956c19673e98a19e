#include <unicode/ucol.h>

#include <memory>
#include <mutex>

#include "machine/Locale.h"
#include "machine/Machine.h"
#include "text/CString.h"

namespace {

struct CloseCollator {
    void operator()(UCollator* collator) const { ucol_close(collator); }
};

// Compares strings by the rules of the machine's locale. Creating a collator is slow, so it is kept until the locale
// changes.
class LocaleOrder {
public:
    explicit LocaleOrder(UCollationStrength strength) : strength_(strength) {}

    int compare(std::u16string_view a, std::u16string_view b) {
        if (sameText(a, b)) return 0;
        const std::lock_guard lock(mutex_);
        const std::string& locale = Machine::current().locale.name();
        if (!collator_ || locale != locale_) open(locale);
        if (!collator_) return compareText(a, b);
        return ucol_strcoll(collator_.get(), a.data(), static_cast<int32_t>(a.size()), b.data(),
                            static_cast<int32_t>(b.size()));
    }

private:
    void open(const std::string& locale) {
        UErrorCode error = U_ZERO_ERROR;
        collator_.reset(ucol_open(locale.c_str(), &error));
        locale_ = locale;
        if (collator_) ucol_setStrength(collator_.get(), strength_);
    }

    const UCollationStrength strength_;
    std::mutex mutex_;
    std::string locale_;
    std::unique_ptr<UCollator, CloseCollator> collator_;
};

}  // namespace

int CString::Collate(TextView other) const {
    static LocaleOrder order(UCOL_TERTIARY);
    return order.compare(View(), other);
}

// Removes differences in case. A collator that ignores case can't be used for this, because it ignores too much: it
// treats "１" as "1" and "か" as "カ". A Turkish one even distinguishes "I" from "i".
static CString withoutCase(TextView text) {
    CString lower = CString(text).MakeLower();
    lower.Replace(u'ς', u'σ');  // both are lower-case forms of "Σ"
    return lower;
}

int CString::CollateNoCase(TextView other) const {
    static LocaleOrder order(UCOL_IDENTICAL);
    return order.compare(withoutCase(View()), withoutCase(other));
}
