#pragma once

#include <cstddef>
#include <cstdint>

#include "geometry/OxGePoint2d.h"
#include "geometry/OxGePoint3d.h"
#include "geometry/OxGeVector2d.h"
#include "geometry/OxGeVector3d.h"
#include "runtime/OxDbObjectId.h"

class OxDbAuditInfo;

// Reads or writes the fields of objects as typed values: for files, undo records, copies and clones.
//
// After the first error, all calls return this error and do nothing. A failed read leaves the caller's variable
// unchanged. Code that reads fields therefore initialises each variable, and checks the status only at the end. But a
// loop whose count was read must stop at the first failure, and must not reserve memory for that count.
class OxDbDwgFiler {
public:
    enum Type {
        kFileFiler = 0,
        kCopyFiler = 1,
        kUndoFiler = 2,
        kIdXlateFiler = 4,
        kDeepCloneFiler = 6,
        kPurgeFiler = 8,
        kWblockCloneFiler = 9,
        kIdCollector = 100
    };

    virtual ~OxDbDwgFiler() = default;

    virtual Type filerType() const = 0;
    virtual Quarn::ErrorStatus filerStatus() const = 0;
    virtual void setFilerStatus(Quarn::ErrorStatus status) = 0;
    // Returns the drawing that is read or written, or null.
    virtual OxDbDatabase* database() const { return nullptr; }
    // Returns the audit information while a damaged file is recovered, else null.
    virtual OxDbAuditInfo* getAuditInfo() const { return nullptr; }
    virtual int drawingVersion() const { return 0; }
    // Returns the number of unread bytes in the record. A count of elements that is higher than this must be wrong.
    virtual std::size_t remaining() const { return 0; }

    virtual Quarn::ErrorStatus writeBool(bool value) = 0;
    virtual Quarn::ErrorStatus writeUInt8(std::uint8_t value) = 0;
    virtual Quarn::ErrorStatus writeInt16(std::int16_t value) = 0;
    virtual Quarn::ErrorStatus writeUInt16(std::uint16_t value) = 0;
    virtual Quarn::ErrorStatus writeInt32(std::int32_t value) = 0;
    virtual Quarn::ErrorStatus writeUInt32(std::uint32_t value) = 0;
    virtual Quarn::ErrorStatus writeInt64(std::int64_t value) = 0;
    virtual Quarn::ErrorStatus writeUInt64(std::uint64_t value) = 0;
    virtual Quarn::ErrorStatus writeDouble(double value) = 0;
    virtual Quarn::ErrorStatus writePoint2d(const OxGePoint2d& value) = 0;
    virtual Quarn::ErrorStatus writeVector2d(const OxGeVector2d& value) = 0;
    virtual Quarn::ErrorStatus writePoint3d(const OxGePoint3d& value) = 0;
    virtual Quarn::ErrorStatus writeVector3d(const OxGeVector3d& value) = 0;
    virtual Quarn::ErrorStatus writeBytes(const void* bytes, std::size_t length) = 0;
    virtual Quarn::ErrorStatus writeText(const CString& value) = 0;
    virtual Quarn::ErrorStatus writeSoftPointerId(const OxDbObjectId& value) = 0;
    virtual Quarn::ErrorStatus writeHardPointerId(const OxDbObjectId& value) = 0;
    virtual Quarn::ErrorStatus writeSoftOwnershipId(const OxDbObjectId& value) = 0;
    virtual Quarn::ErrorStatus writeHardOwnershipId(const OxDbObjectId& value) = 0;
    // Writes a pointer, which is valid only in this process. Only undo filers support this.
    virtual Quarn::ErrorStatus writeAddress(const void* value) = 0;

    virtual Quarn::ErrorStatus readBool(bool& value) = 0;
    virtual Quarn::ErrorStatus readUInt8(std::uint8_t& value) = 0;
    virtual Quarn::ErrorStatus readInt16(std::int16_t& value) = 0;
    virtual Quarn::ErrorStatus readUInt16(std::uint16_t& value) = 0;
    virtual Quarn::ErrorStatus readInt32(std::int32_t& value) = 0;
    virtual Quarn::ErrorStatus readUInt32(std::uint32_t& value) = 0;
    virtual Quarn::ErrorStatus readInt64(std::int64_t& value) = 0;
    virtual Quarn::ErrorStatus readUInt64(std::uint64_t& value) = 0;
    virtual Quarn::ErrorStatus readDouble(double& value) = 0;
    virtual Quarn::ErrorStatus readPoint2d(OxGePoint2d& value) = 0;
    virtual Quarn::ErrorStatus readVector2d(OxGeVector2d& value) = 0;
    virtual Quarn::ErrorStatus readPoint3d(OxGePoint3d& value) = 0;
    virtual Quarn::ErrorStatus readVector3d(OxGeVector3d& value) = 0;
    virtual Quarn::ErrorStatus readBytes(void* bytes, std::size_t length) = 0;
    virtual Quarn::ErrorStatus readText(CString& value) = 0;
    virtual Quarn::ErrorStatus readSoftPointerId(OxDbObjectId& value) = 0;
    virtual Quarn::ErrorStatus readHardPointerId(OxDbObjectId& value) = 0;
    virtual Quarn::ErrorStatus readSoftOwnershipId(OxDbObjectId& value) = 0;
    virtual Quarn::ErrorStatus readHardOwnershipId(OxDbObjectId& value) = 0;
    virtual Quarn::ErrorStatus readAddress(void*& value) = 0;
};
