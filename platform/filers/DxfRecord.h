#pragma once

#include <string>
#include <variant>
#include <vector>

#include "filers/OxDbDxfFiler.h"

// A group: a code and a value.
struct DxfGroup {
    int code = 0;
    std::variant<std::int64_t, double, CString> value;

    friend bool operator==(const DxfGroup&, const DxfGroup&) = default;
};

// The fields of an object as a list of groups. Tests read and edit the list directly.
struct DxfRecord {
    std::vector<DxfGroup> groups;

    // Returns one line for each group, such as `100 "VyreDbStyle"`, `170 1214` or `40 0.5`. Text is written as in
    // `DwgRecord::toText`.
    std::string toText() const;

    friend bool operator==(const DxfRecord&, const DxfRecord&) = default;
};

// Writes groups to the end of a record, and reads from its beginning. By default, this is a bag filer, which objects of
// the product use for plain lists of groups.
class DxfRecordFiler final : public OxDbDxfFiler {
public:
    explicit DxfRecordFiler(DxfRecord& record, Type type = kBagFiler, OxDbDatabase* database = nullptr)
        : record_(record), type_(type), database_(database) {}

    Type filerType() const override { return type_; }
    Quarn::ErrorStatus filerStatus() const override { return status_; }
    OxDbDatabase* database() const override { return database_; }
    // Keeps only the first error.
    void setError(Quarn::ErrorStatus status, const CString& text) override;
    const CString& errorText() const { return errorText_; }
    // For tests: makes the n-th call from now fail with this status. 0 turns this off.
    void failAt(int n, Quarn::ErrorStatus status = Quarn::eBadDxfSequence);

    Quarn::ErrorStatus writeItem(int code, std::int64_t value) override { return write({code, value}); }
    Quarn::ErrorStatus writeItem(int code, double value) override { return write({code, value}); }
    Quarn::ErrorStatus writeItem(int code, const char16_t* text) override { return write({code, CString(text)}); }
    using OxDbDxfFiler::writeItem;

    bool atSubclassData(const char16_t* name) override;
    Quarn::ErrorStatus readItem(resbuf& item) override;
    void pushBackItem() override;

private:
    Quarn::ErrorStatus check();
    Quarn::ErrorStatus write(DxfGroup group);

    DxfRecord& record_;
    const Type type_;
    OxDbDatabase* const database_;
    std::size_t next_ = 0;
    bool justRead_ = false;  // the last item can be pushed back
    Quarn::ErrorStatus status_ = Quarn::eOk;
    CString errorText_;
    int callsToFailure_ = 0;
    Quarn::ErrorStatus statusToCome_ = Quarn::eOk;
};
