#include "text/Collation.h"

#include <unicode/ucol.h>

#include <memory>
#include <mutex>

#include "text/Encodings.h"

namespace {

struct CloseCollator {
    void operator()(UCollator* collator) const { ucol_close(collator); }
};
using Collator = std::unique_ptr<UCollator, CloseCollator>;

// Making a collator is slow, so each strength keeps its own until the locale changes.
class LocaleOrder {
public:
    explicit LocaleOrder(UCollationStrength strength) : strength_(strength) {}

    int compare(std::u16string_view a, std::u16string_view b) {
        if (sameText(a, b)) return 0;
        const std::lock_guard lock(mutex_);
        const CString locale = textLocale();
        if (!collator_ || locale != locale_) open(locale);
        if (!collator_) return compareText(a, b);
        return ucol_strcoll(collator_.get(), a.data(), static_cast<int32_t>(a.size()), b.data(),
                            static_cast<int32_t>(b.size()));
    }

private:
    void open(const CString& locale) {
        UErrorCode error = U_ZERO_ERROR;
        collator_.reset(ucol_open(utf8Of(locale).c_str(), &error));
        locale_ = locale;
        if (collator_) ucol_setStrength(collator_.get(), strength_);
    }

    const UCollationStrength strength_;
    std::mutex mutex_;
    CString locale_;
    Collator collator_;
};

}  // namespace

CString textLocale() {
    return u"en-US";
}

int CString::Collate(TextView other) const {
    static LocaleOrder order(UCOL_TERTIARY);
    return order.compare(View(), other);
}

int CString::CollateNoCase(TextView other) const {
    static LocaleOrder order(UCOL_SECONDARY);
    return order.compare(View(), other);
}
