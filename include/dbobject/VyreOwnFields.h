#pragma once

#include <vector>

#include "dbobject/VyreDbEntity.h"
#include "dbobject/VyreImpEnt.h"
#include "dbobject/base/PartialUndo.h"
#include "dbobject/base/RecordFields.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"

// What a product class keeps beside the attributes of its entities, described once for files, copies and undo:
//
//     class RoadSignImp : public VyreOwnFields<RoadSignImp, VyreImpEnt, 2> {
//     public:
//         void setHeight(double height) {
//             beginChange();  // undo brings back the fields as they are now
//             height_ = height;
//         }
//
//         template <class Fields>
//         void fields(Fields& record, int version) {
//             record.value(height_);
//             if (version >= 2) record.value(facesTraffic_);
//         }
//
// The number is the version of this class's part of the record, which is filed in front of it: raise it with each field
// that is added at the end. An object of a later version than this one becomes a proxy, and its drawing is marked as
// holding newer objects. A new field takes its member, its line in `fields`, its setter, and a line in the test.
//
// A class that may ever need fields begins with an empty `fields`: if they come later, older objects become proxies.
//
// RecordFields.h has what `value` takes: plain values, enumerations, vectors, structs, script parameters, … Each field
// is one `value` for the whole of it, never a loop over a vector: copies go by member. A copied bucket loses its flags
// and tables. A value that only some versions have is left out by `version` alone, never by another field.
//
// An id is a field of type OxDbHardPointerId when what it names must go along into other drawings, else of type
// OxDbSoftPointerId. The id of an attribute is one of type VyreAtom, since its number may be another one's in the next
// session. A size is scaled with its entity only where the class overrides `applyScaling`.
template <class Class, class Base, std::int16_t recordVersion>
class VyreOwnFields : public Base {
public:
    using Base::Base;

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override {
        if (const auto status = Base::dwgInFieldsVersioned(filer, version)) return status;
        std::int16_t ownVersion = 0;
        if (const auto status = filer->readInt16(ownVersion)) return status;
        if (ownVersion > recordVersion) {
            VyreDatabaseDataVyreBase::setHasNewerObjects(this->database());
            return Quarn::eMakeMeProxy;
        }
        return visit(VyreRecordFields<FieldReader>(filer, version, ownVersion));
    }

    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override {
        if (const auto status = Base::dwgOutFieldsVersioned(filer, version)) return status;
        if (const auto status = filer->writeInt16(recordVersion)) return status;
        return fileAll(filer);
    }

    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override {
        if (const auto status = Base::copyFrom(other)) return status;
        auto* const source = dynamic_cast<Class*>(const_cast<OxRxObject*>(other));
        if (!source) return Quarn::eWrongObjectType;
        FieldList fields;
        source->fields(fields, recordVersion);
        FieldCopier copier{fields.members.data()};
        self().fields(copier, recordVersion);
        return Quarn::eOk;
    }

    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override {
        if (recorder == VyreDbEntity::desc()) return Base::applyPartialUndo(filer, recorder);
        std::int32_t level = 0;
        if (const auto status = filer->readInt32(level)) return status;
        return replayFields(filer, level);
    }

protected:
    // Before own fields change: asserts write access, and records them for undo.
    void beginChange() {
        OxDbObject* const entity = this->dbObject();
        if (!entity) return this->assertWriteEnabled();
        entity->assertWriteEnabled(false, true);
        OxDbDwgFiler* const filer = getUndoFilerForPartialUndo(entity);
        if (!filer) return;
        filer->writeAddress(entity->isA());
        filer->writeInt32(ownLevel);
        fileAll(filer);
    }

    // Classes with fields may derive from each other, and each records its own.
    static constexpr std::int32_t ownLevel = [] {
        if constexpr (requires { Base::ownLevel; })
            return Base::ownLevel + 1;
        else
            return 1;
    }();
    Quarn::ErrorStatus replayFields(OxDbDwgFiler* filer, std::int32_t level) {
        if constexpr (ownLevel > 1)
            if (level < ownLevel) return Base::replayFields(filer, level);
        beginChange();
        return visit(VyreRecordFields<FieldReader>(filer, vyreCurrentObjectVersion(), recordVersion));
    }

private:
    struct FieldList {
        static constexpr bool reading = false;
        void value(const auto& member) { members.push_back(&member); }
        void bytes(const auto& member) { members.push_back(&member); }
        std::vector<const void*> members;
    };
    struct FieldCopier {
        static constexpr bool reading = true;
        template <class T>
        void value(T& member) {
            member = *static_cast<const T*>(*next++);
        }
        void bytes(auto& member) { value(member); }
        const void* const* next;
    };

    Class& self() { return static_cast<Class&>(*this); }
    template <class Record>
    Quarn::ErrorStatus visit(Record record) {
        self().fields(record, record.ownVersion);
        return record.status();
    }
    // Writing changes nothing, but the description is the one for both directions.
    Quarn::ErrorStatus fileAll(OxDbDwgFiler* filer) const {
        return const_cast<VyreOwnFields*>(this)->visit(
            VyreRecordFields<FieldWriter>(filer, vyreCurrentObjectVersion(), recordVersion));
    }
};
